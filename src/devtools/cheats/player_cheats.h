#pragma once
#include "engine/engine.h"

namespace game {

// Another career, another account.
struct PlayerCheats {
    static constexpr const char *CATEGORY_ID = "Player", *RECREATE_PLAYER_GROUP = "Recreate Player", *USER_ACCOUNT_GROUP = "User Account";

    static inline int HardCurrency = 0, SoftCurrency = 0, PilotPoints = 0;
    static int Level() { return m_level; }
    static void SetLevel(int level);                                     // 0 to 100; the routes follow
    static int Routes() { return m_routes; }
    static void SetRoutes(int routes);                                   // as many as a player of that level can have
    static void RecreatePlayer();                                        // level 0: from the very beginning

    static void ResetUser();
    static void ResetUserAndQuit();
    static void ResetForDataResync();                                    // the game starts again, with new offers
    static void ResetTutorial();                                         // back to its beginning, with what the career lacks made anew
    static void DeleteUser();
    static void RestartFromTutorial();
    static void ForgetPreferences();                                     // settings, hints and who played here; the accounts stay
    static void UpdatePilotData();                                       // for a player that somebody has changed on the server
    static void ShowRewardPopup();                                       // only to be looked at: nothing is given

private:
    static void AdjustRoutesAmount();
    static Task<> Delete();
    static Task<> BackToTutorial();
    static inline int m_level = 0, m_routes = 0;
};

}  // namespace game
