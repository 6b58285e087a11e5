/*
 * Rebuilds, resets or deletes the player from the cheat panel. For another career, the level and
 * the routes are held in private fields and brought into line with the level table after each
 * change, and RecreatePlayer sends them to the server with the currencies. The account cheats go
 * through PlayerReset, the login manager or the server. Where the server has to answer first, the
 * restart waits for that answer, so that a failure leaves the running game as it is and shows an
 * error in several of them.
 */
#include "devtools/cheats/player_cheats.h"

#include "app/master.h"
#include "app/player_settings.h"
#include "backend/client/server_playfab_game.h"
#include "backend/login/login_manager.h"
#include "career/player_reset.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_api.h"
#include "devtools/cheats/cheat_manager.h"
#include "features/activities/contracts_generator.h"
#include "features/economy/resource_popup_manager.h"
#include "pages/tutorial/hints_manager.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

CHEATS(PlayerCheats, "Game") {
    constexpr const char *career = Self::RECREATE_PLAYER_GROUP, *account = Self::USER_ACCOUNT_GROUP;
    Category({.Id = Self::CATEGORY_ID});
    Value(MEMBER(HardCurrency), {.GroupId = career, .AutoUpdate = true});
    Value(MEMBER(SoftCurrency), {.GroupId = career, .AutoUpdate = true});
    Value(MEMBER(PilotPoints), {.GroupId = career, .AutoUpdate = true});
    Value(MEMBER(Level), &Self::SetLevel, {.GroupId = career, .AutoUpdate = true});
    Value(MEMBER(Routes), &Self::SetRoutes, {.GroupId = career, .AutoUpdate = true});

    // After these the game begins again: the panel would lie over it.
    Button(MEMBER(RecreatePlayer), {.GroupId = career, .SortOrder = 1, .CloseAfterApply = true, .AutoUpdate = true});
    Button(MEMBER(ResetUser), {.Name = "Reset User", .GroupId = account, .CloseAfterApply = true, .AutoUpdate = true});
    Button(MEMBER(ResetUserAndQuit), {.Name = "Reset User And Quit", .GroupId = account});
    Button(MEMBER(ResetForDataResync), {.Name = "Read All Again", .GroupId = account, .CloseAfterApply = true});
    Button(MEMBER(ResetTutorial), {.Name = "Reset Tutorial", .GroupId = account, .CloseAfterApply = true});
    Button(MEMBER(DeleteUser), {.Name = "Delete User", .GroupId = account, .CloseAfterApply = true, .AutoUpdate = true});
    Button(MEMBER(RestartFromTutorial), {.Name = "Start Tutorial", .GroupId = account, .CloseAfterApply = true, .AutoUpdate = true});

    Button(MEMBER(ForgetPreferences), {.Name = "Like A New Device", .GroupId = account, .CloseAfterApply = true});
    Button(MEMBER(UpdatePilotData), {.Name = "Read Player Again", .GroupId = account, .CloseAfterApply = true, .AutoUpdate = true});
    Button(MEMBER(ShowRewardPopup), {.Name = "RewardViewTest", .GroupId = account, .CloseAfterApply = true, .AutoUpdate = true});
}

// The one form in which the errors of this file are shown: the message, then the name of its code.
static std::string Why(const BackendError& error) { return Format("{0} with code {1}", error.message, error.CodeName()); }

// ---- Another career ---------------------------------------------------------------------------------------------------------------------
void PlayerCheats::SetLevel(int level) {
    // 0 is allowed and means a player from the very beginning. Levels above the last one in the
    // table are allowed too; AdjustRoutesAmount treats them like the last.
    m_level = std::clamp(level, 0, 100);
    AdjustRoutesAmount();
}
void PlayerCheats::SetRoutes(int routes) {
    // The number is stored as it was typed and then pulled into the range of the level, so the
    // panel may show another number than the one entered.
    m_routes = routes;
    AdjustRoutesAmount();
}
void PlayerCheats::AdjustRoutesAmount() {
    const auto tables = Datasets::current();
    // Without the tables there is no range to check against, and the routes stay as they are until
    // the next change of level or routes.
    if (!tables) return;
    auto routesOf = [&](int level) {
        // A level without a row counts as 0 routes. Since the larger of the two bounds wins below,
        // a gap after the present level leaves it with exactly its own number.
        auto row = std::ranges::find(tables->levelData, level, [](auto& row) { return row->Level; });
        return row == tables->levelData.end() ? 0 : (*row)->Route;
    };
    const int last = tables->GetLastLevel();
    // Level 0 has no routes, and from the last level on it is exactly the last row's number. In
    // between, the range runs from this level's routes to the next level's: with 4 and 7, a wish
    // for 2 becomes 4, 9 becomes 7, and 5 stays.
    if (m_level == 0) m_routes = 0;
    else if (m_level >= last) m_routes = routesOf(last);
    else m_routes = std::max(routesOf(m_level), std::min(m_routes, routesOf(m_level + 1)));
}
void PlayerCheats::RecreatePlayer() {
    auto server = ServerPlayFab::current();
    // Level 0 is a reset and not a career, so the currencies and routes are not used. It comes
    // before the test for the server, which only the other way needs here.
    if (m_level == 0) return ResetUser();
    if (server)
        CheatAPI(*server).RecreatePlayerProgress(
            m_level, m_routes, HardCurrency, SoftCurrency, PilotPoints, {nullptr, [] { ApplicationContext::current()->Restart(); }});
}

// ---- Another account --------------------------------------------------------------------------------------------------------------------
void PlayerCheats::ResetUser() { PlayerReset::ResetUser(); }
void PlayerCheats::ResetUserAndQuit() { PlayerReset::ResetUserAndQuit(); }
void PlayerCheats::ResetForDataResync() { PlayerReset::ResetForDataResync(); }
void PlayerCheats::ResetTutorial() { BackToTutorial(); }
Task<> PlayerCheats::BackToTutorial() {
    // The game begins again only when the reset reports success.
    if (co_await PlayerReset::ResetTutorial()) ApplicationContext::current()->Restart();
}
void PlayerCheats::DeleteUser() { Delete(); }
Task<> PlayerCheats::Delete() {
    // DeleteUser drops the Task, so nobody outside could see a BackendError: it has to be caught
    // and shown in here.
    try {
        // A failed deletion throws past the restart, and the game goes on with the player it has.
        co_await LoginManager::Instance().UnlinkAndDeleteUser();
        ApplicationContext::current()->Restart();
    } catch (const BackendError& error) {
        CheatManager::ShowError("DeleteUserFromPlayFab", Why(error));
    }
}
void PlayerCheats::RestartFromTutorial() {
    auto server = ServerPlayFab::current();
    if (!server) return;
    auto ui = ApplicationContext::current()->ui();
    // The indicator covers the screen until the server has answered. Both callbacks have to hide
    // it, or it would stay there after a success or a failure.
    ui->ShowFullScreenActivityIndicatorImmediately();
    server->playerUtilsAPI->InitEmptyPilot({nullptr, [ui](auto&) {
        ui->HideFullScreenActivityIndicator();
        // What the device remembers is cleared only after the server has emptied the pilot; if
        // that fails, it all stays.
        RW_Main::FlightlistAllAirplanes = RW_Main::FlightlistOnlyShowGrinds = false;
        ContractsGenerator::ClearStoredPrefs();
        RPlayerSettings::Clear();
        HintsManager::Instance().Reset();
        // This has to be set before the restart, which is to lead into the tutorial.
        ApplicationContext::current()->forceTutorial = true;
        ApplicationContext::current()->Restart();
    }}, {nullptr, [ui](const BackendError& error) {
        ui->HideFullScreenActivityIndicator();
        CheatManager::ShowError("RestartFromTutorial", Why(error));
    }});
}

void PlayerCheats::ForgetPreferences() {
    Master::ResetPrefs();
    ApplicationContext::current()->Restart();
}
void PlayerCheats::UpdatePilotData() {
    // The cast gives null both without a server and with one of another kind; in either case
    // nothing is read.
    auto server = dynamic_cast<ServerPlayFabGame*>(ServerPlayFab::current().Get());
    if (!server) return;
    server->UpdatePilotData({nullptr, [](auto&) { CheatManager::ShowInfo("UpdatePilotData", "The game has what the server knows"); }},
        {nullptr, [](const BackendError& error) { CheatManager::ShowError("UpdatePilotData", Why(error)); }});
}

void PlayerCheats::ShowRewardPopup() {
    using enum RewardType;
    // Three popups are scheduled in a row: a long one with many kinds of rewards, a short one with
    // its own title and subtitle, and one with large sums of two currencies.
    auto& popups = ResourcePopupManager::Instance();
    // Each entry is a type, an amount and, where the type needs it, an id. The part after a dot
    // narrows the id down, as in "reduce_license_time.600" for a ticket of 600 seconds. Amounts
    // may be fractions, as the 1.25 for AirplanePremium shows.
    popups.ScheduleResourcePopup({.ResourceList = {
        {Xp, 1000}, {SC, 20'000}, {HC, 100}, {PP, 100'000}, {AirplaneSkin, 1, "A320.Aurora"},
        {Consumable, 10, "skip_taxi"}, {Consumable, 10, "skip_simple_activity"}, {Consumable, 10, "buy_airplane"},
        {Consumable, 10, "reduce_license_time.600"}, {Consumable, 10, "reduce_license_time.300"}, {GetAirplaneCharterFleet, 1, "S340B"},
        {Consumable, 50, "upgrade.bronze.S340"}, {Consumable, 20, "upgrade.silver.S340"}, {Consumable, 10, "upgrade.gold.S340"},
        {LootBox, 1, "big_gold_lootbox"}, {Consumable, 1000, "skill_token"}, {Consumable, 5, "rewind_time"},
        {AirplanePremium, 1.25f, "AT42"},
        {Toolbox, 10, "charter_plane_refill.1"}, {AirplaneCard, 5, "e:pcs10.S340B"}}});
    popups.ScheduleResourcePopup({.ResourceList = {{Consumable, 1, "upgrade.silver.S340"}, {Consumable, 1, "upgrade.gold.S340"}},
                                  .Title = "You won", .SubTitle = "Really cool prizes"});
    popups.ScheduleResourcePopup({.ResourceList = {{SC, 10'000}, {HC, 10'000}}});
}

}  // namespace game
