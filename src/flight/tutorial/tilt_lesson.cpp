// The flight on which one learns to steer by tilting. It can't be lost, and nothing pauses it.
#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "backend/client/tutorial_api.h"
#include "career/session_menu_value.h"
#include "engine/ui_kit.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/guidance/flight_support.h"
#include "flight/overlay/manager.h"
#include "flight/missions/level_mission.h"
#include "flight/tutorial/tutorial_manager.h"
#include "flight/tutorial/tutorial_scene.h"

namespace game {

// Where he comes from is written before the scene change, so that it is already there when the
// menu loads.
static void GoToMenu() {
    SessionMenuValue::LastComingFromScene = ComingFromScene::MENU;
    Master::PlaySceneLevel(StaticConf::MainMenuSceneName, true);
}
// Null without a connection or without its tutorial part; callers test this before each use. The
// pointer is borrowed from the server object, so it is fetched anew for each call and not kept.
static TutorialAPI* Server() {
    auto server = ServerPlayFab::current();
    return server ? server->tutorialAPI.get() : nullptr;
}

// ---- What he is told, one tip after the other -------------------------------------------------------------------------------------------
class TutorialGyroStepperManager : public TutorialStepperManager {
public:
    std::function<void()> onFinishLastStep;
    // The steps come first, because building them also creates the stepper that is started here.
    // Until then the frame update of the base class has nothing to tick.
    void StartTutorial() override {
        SetTutorialSteps();
        m_tutorialStepper->StartTutorial();
    }

protected:
    // Both buttons begin hidden: the calibration step brings the one for skipping, the last tip
    // the one for the menu. A click on the latter locks both, so that a second press can't set off
    // another ending.
    void OnCreate() override {
        m_mainMenuButton->node->SetActive(false);
        m_skipTutorial->node->SetActive(false);
        m_mainMenuButton->clicked.Add(this, [this] { SetButtons(false); });
        m_skipTutorial->clicked.Add(this, &TutorialGyroStepperManager::SkipTutorial);
    }

private:
    // Long enough for a tip to fade out, 0.24 s by default, before the next one comes.
    static constexpr float DURATION_BETWEEN_STEPS = 1;                   // seconds

    void SetTutorialSteps();
    void SkipTutorial();
    // An id that the data doesn't know leaves the box as it is, without an error.
    void DisplayInformation(const std::string& id) {
        if (auto* tip = m_tutorialsData->GetDataFromId(id)) m_sceneTip->DisplayInformation(*tip);
    }
    void SetButtons(bool on) { for (auto& key : {m_mainMenuButton, m_skipTutorial}) key->SetInteractable(on); }

    Ref<TutorialStepScene> m_calibrationStep;
    std::shared_ptr<TutorialSequence> m_tutorialsData;
    Ref<TutorialSceneTip> m_sceneTip;
    Ref<Button> m_mainMenuButton, m_skipTutorial;
    FIELDS(m_calibrationStep, m_tutorialsData, m_sceneTip, m_mainMenuButton, m_skipTutorial)
};
COMPONENT(TutorialGyroStepperManager, TutorialStepperManager)

void TutorialGyroStepperManager::SetTutorialSteps() {
    // The plane is captured by value in the functions below: they are kept in the steps and run
    // long after this method has returned.
    const Ref<Aircraft> plane = FlownAircraft();
    // This only makes a function; the controls change when a step calls it. control(false) takes
    // them from the player, control(true) gives them back.
    const auto control = [plane](bool his) { return [plane, his] { plane->ControlsDisabled = !his; }; };
    const auto show = [this](const std::string& id) { DisplayInformation(id); };
    const auto hide = [this] { m_sceneTip->Hide(); };
    const auto pitch = [plane] { return plane->AsseV; };

    std::vector<std::shared_ptr<ITutorialStep>> steps;
    // The reference lets the caller change OnEnter or OnExit afterwards. It stays good while the
    // list grows, since the list moves its pointers and not the steps.
    auto wait = [&](float seconds) -> TutorialStepGyro& {
        auto step = std::make_shared<TutorialStepGyro>(std::make_shared<WaitForSecondsTutorialAction>(seconds));
        steps.push_back(step);
        return *step;
    };
    // The tip hides when its step ends, unless the caller puts something else into OnExit, as two
    // of the steps below do.
    auto tip = [&](const char* id, std::shared_ptr<ITutorialAction> until, std::function<void()> enter = {}) -> TutorialStepGyro& {
        auto step = std::make_shared<TutorialStepInformation>(show, id, std::move(until), std::move(enter), hide);
        steps.push_back(step);
        return *step;
    };
    const auto touch = [] { return std::make_shared<ClickAnywhereTutorialAction>(); };
    // The action gets its own copy of pitch, so it doesn't depend on the locals of this method.
    const auto tilt = [&](float goal) { return std::make_shared<AircraftTiltDetectionTutorialAction>(pitch, goal); };

    // For three seconds the airplane flies by itself, then he gets the controls.
    TutorialStepGyro& first = wait(3);
    first.OnEnter = control(false);
    first.OnExit = control(true);

    // As he holds it now will mean "straight ahead".
    m_calibrationStep->Init(touch(), [this] {
        m_skipTutorial->node->SetActive(true);
        // The flight stands still while he finds a comfortable position. The step can end all the
        // same, because it waits for a touch and not for seconds of play.
        Time::scale = 0;
    }, [control] {
        // The position is taken while the flight still stands, so it moves on with the new
        // "straight ahead" already set.
        Hands()->SetCalibration();
        Time::scale = 1;
        control(true)();
    });
    // The list deletes its steps when it goes. The empty deleter keeps it from doing so with this
    // component, which therefore has to live as long as the stepper does.
    steps.push_back(std::shared_ptr<ITutorialStep>(m_calibrationStep.Get(), [](auto*) {}));      // it belongs to the scene
    wait(DURATION_BETWEEN_STEPS);

    tip("TutorialGyro_Welcome", touch());
    wait(DURATION_BETWEEN_STEPS);
    // One entry here, but it runs a stepper of its own: a roll to a side he chooses, a second of
    // rest, then a roll to the other side.
    steps.push_back(std::make_shared<TutorialRollAircraftStep>(show, hide, plane));
    wait(DURATION_BETWEEN_STEPS);
    // The pitch is added up frame by frame: held at 0.5 it reaches 12 after 24 frames, held at 1
    // after 12. Frames with a negative pitch add nothing.
    tip("TutorialGyro_TiltAway", tilt(12));
    wait(DURATION_BETWEEN_STEPS);
    // With a negative goal only negative values count, so -0.25 takes 48 frames to reach -12.
    tip("TutorialGyro_TiltTowards", tilt(-12));
    wait(DURATION_BETWEEN_STEPS);

    // Clearing OnExit removes the hiding. These two seconds also keep the tip readable for one who
    // already holds the device level.
    tip("TutorialGyro_TiltNeutral", std::make_shared<WaitForSecondsTutorialAction>(2.f)).OnExit = {};            // it stays until he does
    // It has an id to report but shows no tip for it: the one from the step before is still up,
    // and this step hides it once he is back in the neutral position.
    steps.push_back(std::make_shared<TutorialStepGyro>(
        "TutorialGyro_TiltNeutral_Done", std::make_shared<AircraftNeutralPositionTutorialAction>(), TutorialStepGyro::Then(), hide));
    wait(DURATION_BETWEEN_STEPS);
    tip("TutorialGyro_AllDone", touch());
    wait(DURATION_BETWEEN_STEPS);

    // The action listens from the moment this list is built, yet no click can reach it early,
    // since the button appears only when this step begins.
    tip("TutorialGyro_MainMenu", std::make_shared<ClickButtonTutorialAction>(m_mainMenuButton), [this] {
        m_mainMenuButton->node->SetActive(true);
    }).OnExit = [this] {
        // This takes the place of the hiding, so the last tip stays while the lesson ends.
        if (onFinishLastStep) onFinishLastStep();
    };
    m_tutorialStepper = std::make_unique<TutorialStepper>(std::move(steps));
}

// The buttons are locked before the request, so a second press can't send it twice. Only success
// leads to the menu; an error unlocks them and he can try again. Without a server there is nobody
// to tell and he goes at once.
void TutorialGyroStepperManager::SkipTutorial() {
    SetButtons(false);
    if (onFinishLastStep) onFinishLastStep();
    if (!Server()) return GoToMenu();
    Server()->SetTutorialSkipped(TutorialManager::Code, "TutorialSkipped", {this, [](auto&) { GoToMenu(); }},
        {this, [this](const BackendError& error) {
             LogError("Error SkipTutorial SetTutorialCompleted: " + error.message);
             SetButtons(true);
         }});
}

// ---- The flight -------------------------------------------------------------------------------------------------------------------------
class Level_TutorialGyro : public Level_Mission {
public:
    using Level_Mission::GameOver;
    // An override hides the base's other overloads of the same name; the using declaration above
    // keeps them callable.
    void GameOver(const std::string&) override {}
    bool CanPause() const override { return false; }

    // High above land and clouds: there is nothing that he could hit.
    void setInitialPosition() override {
        // The base goes first, because the height is added to the position it leaves: the airplane
        // stays over the same spot, 3000 higher.
        Level_Mission::setInitialPosition();
        ActiveAircraft->SetPosition(ActiveAircraft->node->Position() + Vec3(0, 3000, 0));
    }

    void InitMission() override {
        SetCamerasView();
        TurnOffUnnecessaryElements();
        auto lesson = Node::FindFirst<TutorialGyroStepperManager>();
        if (!lesson) return;                           // then one just flies
        // It has to be set before the start: the steps call it only if it is there, and without it
        // the end of the lesson would go unnoticed and m_isLessonOver would stay false.
        lesson->onFinishLastStep = [this] { FinishGyroTutorial(); };
        lesson->StartTutorial();
    }

    void ScriptEnded() override {
        ActiveAircraft->ControlsDisabled = true;
        views.CameraSmooth->SetEnabled(false);
    }

    // Whatever the server says: nobody has to stay up there. It offers the lesson again if it has not heard of its end.
    void Win() override {
        // exchange hands back the old value: false on the first call, which goes on, true on later
        // ones, which return. So the end is reported once and the menu opened once.
        if (std::exchange(m_isLevelFinished, true)) return;
        if (!Server()) return GoToMenu();
        Server()->SetTutorialCompleted(TutorialManager::Code, {this, [](auto&) { GoToMenu(); }}, {this, [](const BackendError& error) {
            LogWarning("Error SetTutorialCompleted: " + error.message);
            GoToMenu();
        }});
    }

protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 700); }
    // The whole mission is a single step that asks for m_isLessonOver. The real course is kept by
    // the stepper of the lesson, which sets that flag through FinishGyroTutorial.
    void createLevelSteps() override {
        Told lesson(0);
        lesson.Until([this] { return m_isLessonOver; });
        Plan({lesson});
        helpsInStall = savesFromStall = false;
    }
    void Watch() override {}

private:
    // Both the last step and skipping come here. A second call changes nothing, as it sets the
    // same two values again.
    void FinishGyroTutorial() {
        TutorialManager::Instance().FinishGyroTutorial();
        m_isLessonOver = true;
    }
    void SetCamerasView() {
        views.BeginBehind(*ActiveAircraft);
        views.CameraView = 0;
        views.SetView(0);
        views.ActiveCockpit(false);
        Master::GameState = eGameState::PLAYING;
        Hands()->SetFlaps(StartFlap);
    }
    // Sky, land and an airplane.
    void TurnOffUnnecessaryElements() {
        Manager::instance->SetActiveInGameUI(false);
        // The list names its type because the members point to different component classes, from
        // which a plain brace list couldn't deduce a common one. Each of them may be absent.
        for (Component* part :
            std::initializer_list<Component*>{flightPathRibbon.Get(), taxiwayPathRibbon.Get(), takeoffAndLandingCheck.Get()})
            if (part) part->node->SetActive(false);
        if (auto pins = Manager::instance->ContainerHUDFlightPoint) pins->SetActive(false);
        if (auto support = node->GetBelow<FlightSupport>()) support->SetEnabled(false), support->CancelCalls();    // nobody lands here
    }
    // The first guards Win against a second run, the second ends the only step of the plan.
    bool m_isLevelFinished = false, m_isLessonOver = false;
};
COMPONENT(Level_TutorialGyro, Level_Mission)

}  // namespace game
