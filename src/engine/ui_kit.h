// The engine and its UI kit: for pages, popups and the cockpit.
#pragma once
#include "engine/engine.h"
#include "engine/ui/blocks.h"
#include "engine/ui/effects.h"
#include "engine/ui/layout.h"
#include "engine/ui/look.h"
#include "engine/ui/pager.h"
#include "engine/ui/pinned.h"
#include "engine/ui/ui.h"
#include "engine/ui/widgets.h"
