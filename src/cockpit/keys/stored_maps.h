#pragma once
#include "engine/engine.h"

namespace game {

// What the player has changed of his keys and controllers, kept among the preferences: a map for each kind of device, and how a
// controller's axes are read. It is applied when the game starts and when a controller is plugged in. What can't be read counts as not
// there.
struct StoredControllerMaps {
    static constexpr const char* playerPrefsBaseKey = "UserJoypadRemapping";

    static void LoadAllMaps();
    static void LoadJoystickMaps(int controller);
    static void SaveJoystickMaps(int controller);                        // not yet on disk
    static void SaveAllMaps();
    static void LoadDefault();                                           // forgets everything that is stored
    static void UndoChange();                                            // back to what was saved last

    static std::string KeyOf(const Actions::Map& map);                   // the preference
    static std::string CalibrationKeyOf(const Input::Controller& controller);
    static std::string BehaviorKey();
};

}  // namespace game
