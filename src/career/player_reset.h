#pragma once
#include "ui/application_context.h"

namespace game {

// What concerns the whole game and the player at once: he begins anew, or leaves the first-run tutorial in one of three ways. Each answers
// whether it worked; the player has been told when it didn't.
struct PlayerReset {
    static void ResetForDataResync();                 // offers and all: everything is read again
    static void SwitchPlayFabServer();                // logs in anew, at the server that the configuration names now
    static Task<bool> ResetUser();                    // forgets career and settings. The game starts again,
    static Task<bool> ResetUserAndQuit();             // or ends

    static Task<bool> TutorialCompletedLogin();
    static Task<bool> SkipTutorial();
    static Task<bool> ResetTutorial();
};

}  // namespace game
