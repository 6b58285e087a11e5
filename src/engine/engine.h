// What game code sees of the engine but for its UI kit, which is in engine/ui_kit.h: land, airplanes and the backend have no use for that.
#pragma once
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/draw/trail.h"
#include "engine/draw/world_text.h"
#include "engine/files/asset.h"
#include "engine/files/files.h"
#include "engine/input/actions.h"
#include "engine/motion/clip_player.h"
#include "engine/net/socket.h"
#include "engine/net/web.h"
#include "engine/physics/physics.h"
#include "engine/platform/app.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/text/format.h"

#include <algorithm>
#include <cmath>

namespace game { using namespace engine; }            // a class of the game hides the engine's of the same name
