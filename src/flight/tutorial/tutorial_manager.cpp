/*
 * Prepares the tilt lesson and opens its scene. An event starts it: the flags are set, the server
 * is told, and a licence activity is made and written to the shared state of RW_Main. A coroutine
 * then loads the airplane, and the scene changes only when that has succeeded.
 */
#include "flight/tutorial/tutorial_manager.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "assets/asset_loaders.h"
#include "backend/client/server_playfab.h"
#include "backend/client/tutorial_api.h"
#include "backend/titledata/license_data.h"
#include "career/session_menu_value.h"
#include "foundation/feature_manager.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

TutorialManager::TutorialManager() { OnPlayTutorialGyro.Add(this, &TutorialManager::PlayTutorialGyro); }

bool TutorialManager::CanPlay() { return FeatureManager::IsGyroTutorialAvailable && !Master::InputKeyboard; }

// The airplane first: the scene takes it from there.
static Task<> Fly(std::shared_ptr<RW_FlightActivity> activity) {
    // The coroutine holds the activity by value, so it outlives the caller while the loading goes
    // on.
    auto airplane = co_await AssetLoaderFactory::GetAirplaneLoader(Node::Make("AirplaneLoader"))
                        ->LoadAirplane(activity->Flight->AircraftID());
    // Without an airplane no scene opens whose last step could clear the flag, so it is cleared
    // here.
    if (!airplane || !airplane->AirplaneTemplate) {
        TutorialManager::Instance().FinishGyroTutorial();
        LogError("There is no airplane for the lesson in tilting");
        co_return;
    }
    RW_Main::AirplaneAssetResult = airplane;
    SessionMenuValue::LastComingFromScene = ComingFromScene::EXAM;
    Master::PlaySceneLevel(StaticConf::TutorialGyroSceneName, true);
}

void TutorialManager::PlayTutorialGyro() {
    IsGyroTutorial = true;
    Master::SimulationMode = false;                    // that of a simulation doesn't lean as he holds his device
    if (auto server = ServerPlayFab::current(); server && server->tutorialAPI) server->tutorialAPI->SetTutorialStarted(Code);

    auto licence = std::make_shared<LicenseData>();
    licence->TutorialID = -2;
    licence->AirplaneID = "S340";
    auto activity = MissionHelper::CreateLicenseActivity(licence);

    RW_Main::Activity = activity;
    RW_Main::Flight = activity->Flight;
    RW_Main::Airport = activity->ActivtyAirport();
    RW_Main::Flights.push_back(activity->Flight);
    // It comes last, so that RW_Main is filled before the scene can change. Nobody awaits it: this
    // method may return while the airplane is still loading.
    Fly(activity);
}

}  // namespace game
