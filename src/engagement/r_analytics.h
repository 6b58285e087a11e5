#pragma once
#include "engine/engine.h"
namespace game { struct RAnalytics { static void Initialize() {} static void SendFabricSceneChangedEvent() {} template<class... A> static void DesignEvents(A...) {} }; }
