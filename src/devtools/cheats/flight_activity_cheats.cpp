/*
 * Cheats for a flight under way, for the charter fleet's fuel and for the clock of the embedded
 * backend. The flight cheats reach the level through Level::ActiveLevel and do nothing unless
 * IsFlying says yes, which also decides whether their buttons are active.
 */
#include "devtools/cheats/flight_activity_cheats.h"

#include "backend/host/local_backend.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/debug_test_flight_content.h"
#include "features/charter/charter_fleet_manager.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/levels/level.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

CHEATS(FlightActivityCheats, "Game") {
    Category({.Id = Self::CATEGORY_ID, .SortOrder = 2});
    Button(MEMBER(ShowFlightTestView), {.Name = "Show Flight Test View", .CloseAfterApply = true, .AutoUpdate = true});
    Button(MEMBER(WinFlight),
        {.Name = "Win Flight", .CloseAfterApply = true, .AutoUpdate = true, .ActivityFunctionName = "IsFlying", .Hotkey = "F9"});
    Button(MEMBER(CircleAirplane), {.Name = "Circle The Airplane", .CloseAfterApply = true, .AutoUpdate = true, .ActivityFunctionName = "IsFlying"});
    // The sensor is read anew every 0.2 seconds, five times a second, so the numbers follow the
    // phone as it is turned.
    Info(MEMBER(Tilt), {.AutoUpdate = true, .AutoUpdatePeriod = 0.2f});
    Function(MEMBER(IsFlying));
    Button(MEMBER(UseCharterFuel), {.Name = "Use Charter Fuel", .AutoUpdate = true});
    Value(MEMBER(Hours), {.GroupId = Self::TIME_GROUP});
    Button(MEMBER(LetTimePass), {.Name = "Let Time Pass", .GroupId = Self::TIME_GROUP, .SortOrder = 1, .CloseAfterApply = true});
}

void FlightActivityCheats::ShowFlightTestView() {
    ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<DebugTestFlightContent>()->Show();
}
bool FlightActivityCheats::IsFlying() { return Level::UnderWay(); }
void FlightActivityCheats::WinFlight() { if (IsFlying()) Level::ActiveLevel->Win(); }

void FlightActivityCheats::CircleAirplane() { if (IsFlying()) Level::ActiveLevel->views.CameraSmooth->ToggleRotation(); }
std::string FlightActivityCheats::Tilt() {
    const Vec3 tilt = Input::Tilt();
    return Format("{0:0.00}  {1:0.00}  {2:0.00}", tilt.x, tilt.y, tilt.z);
}

void FlightActivityCheats::UseCharterFuel() {
    auto& fleet = CharterFleetManager::Instance();
    // When no airplane is next to fly, nothing is used.
    if (auto airplane = fleet.NextToFly()) fleet.TestUseEnergy(airplane->airplaneId, 1);
}

void FlightActivityCheats::LetTimePass() {
    // Time can be moved only in the embedded backend; with another one the cast gives null and
    // nothing happens, not even the restart.
    auto* backend = dynamic_cast<LocalBackend*>(&Backend::Get());
    if (!backend || Hours <= 0) return;
    // The default of 6 hours makes 21,600 seconds. The limit of one year, 8,760 hours, makes
    // 31,536,000 seconds, which fits an int; without it the product would overflow from 596,524
    // hours on.
    backend->SkipTime(std::min(Hours, 24 * 365) * 3600);
    ApplicationContext::current()->Restart();
}

}  // namespace game
