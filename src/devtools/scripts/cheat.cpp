#include "devtools/scripts/cheat.h"

#include "backend/client/server_playfab.h"
#include "backend/client/utils_api.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_requests.h"
#include "devtools/scripts/developer_settings.h"
#include "features/flight_pass/flight_pass_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

CHEATS(Cheat, "Game") {
    Category({.Id = "Consumable", .SortOrder = 1});
    Button(MEMBER(AddFlightPassXP), {.Name = "Add Experience", .GroupId = "Flight Pass"});
    Button(MEMBER(CheckLootboxes), {.Name = "Open Those I Have", .GroupId = "Boxes", .SortOrder = 3, .CloseAfterApply = true});
}

void Cheat::AddFlightPassXP() {
    auto server = ServerPlayFab::current();
    if (!server || !FlightPassManager::IsActive()) return LogInfo("Cheat | Cannot add FlightPass XP, FlightPass not enabled for user");

    auto ui = ApplicationContext::current()->ui();
    const Callback<const BackendError&> failed{nullptr, [ui](const BackendError& error) {
        LogError("XP cheat is error = " + error.message);
        ui->HideFullScreenActivityIndicator();
    }};
    ui->ShowFullScreenActivityIndicatorImmediately();
    ServerRequest<Success>(*server).Request("FlightPass.GrantManually",
        Json(ExperienceRequest{DeveloperSettings::Get().experienceSecret, Experience}),
        {nullptr,
            [=](auto&) {
                server->utilsAPI->GetServerVersion({nullptr,
                                                       [ui](auto&) {
                                                           LogInfo(Format("Cheat | Added {0} FlightPass XP to user", Experience));
                                                           ui->HideFullScreenActivityIndicator();
                                                       }},
                    failed);
            }},
        failed);
}
void Cheat::CheckLootboxes() { LootboxesManager::Instance().CheckUnopenedLootboxes(); }

}  // namespace game
