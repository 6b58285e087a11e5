#pragma once
#include "backend/host/local_backend.h"

namespace game {

// A player who knows his way already. The tutorial has a test of its own: tests/pages/first_hour.cpp
inline void MakePlayerPastTutorial(LocalBackend& backend, const Identity& identity = {IdentityKind::AndroidDevice, App::DeviceId()}) {
    backend.LogIn({.identity = identity, .createAccount = true});
    backend.Run({.FunctionName = "InitPilot", .FunctionParameter = Json::Of(R"({"Parameters": {}})")});
}

}  // namespace game
