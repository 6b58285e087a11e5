/*
 * Lets a developer choose another PlayFab server and revision. Choices stay in memory until
 * ReloadServer stores all three and has the player reset make the switch.
 */
#include "devtools/cheats/playfab_cheats.h"

#include "career/player_reset.h"
#include "devtools/cheatpanel/cheat_table.h"

namespace game {

CHEATS(PlayFabCheats, "Game") {
    Category({.Id = Self::CATEGORY_ID});
    Value(MEMBER(ServerType), &Self::SetServerType);
    Value(MEMBER(RevisionType), &Self::SetRevisionType, {.SortOrder = 1});
    Value(MEMBER(RevisionNumber), &Self::SetRevisionNumber, {.SortOrder = 2});
    Button(MEMBER(ReloadServer), {.Name = "Reload Server", .SortOrder = 3, .CloseAfterApply = true});
}

void PlayFabCheats::ReloadServer() {
    // Values nobody touched are stored too, as their getters return them; the number is then the
    // stored one, or -1.
    Preferences::SetInt(TestServerType, int(ServerType()));
    Preferences::SetInt(TestRevisionType, int(RevisionType()));
    Preferences::SetInt(TestRevisionNumber, RevisionNumber());
    Preferences::Save();
    PlayerReset::SwitchPlayFabServer();
}

}  // namespace game
