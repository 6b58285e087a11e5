#pragma once
#include "../controls/cockpit_test.h"
#include "flight/overlay/gui_message.h"
#include "flight/steps/flow_steps.h"
#include "world/navigation/rw_navigation_manager.h"

namespace game {

// A level that plays the steps of its script and does nothing else.
class ScriptLevel : public Level {
public:
    std::string lostBy;                                // the reason, as the player reads it
    bool won = false;
    using Level::GameOver;
    void GameOver(const std::string& message) override { lostBy = message, Master::GameState = eGameState::GAMEOVER; }
    void Win() override { won = true, Master::GameState = eGameState::WIN; }
    void ScriptEnded() override {}
protected:
    void OnCreate() override {}
    void OnStart() override {}
};

struct ScriptTest : CockpitTest {
    ScriptTest() {
        flight = &Node::Make("Script").Add<ScriptLevel>();
        Level::ActiveLevel = flight;
        auto& box = Node::Make("Messages").Add<GUIMessage>();
        Manager::instance->GUIMessage = &box;
        navigation = &Node::Make("Navigation").Add<RW_NavigationManager>();
    }
    ~ScriptTest() override { Time::scale = 1; }

    Aircraft& Sit(const std::string& type) { return *(flight->ActiveAircraft = &CockpitTest::Sit(type)); }
    Aircraft& Fly(const std::string& type, float height = 1000) {
        flight->ActiveAircraft = &SitInTheAir(type, {0, height, 0}, 150);
        Frames(15);                                    // the instruments have seen it
        return *flight->ActiveAircraft;
    }
    template<class S, class... A> std::shared_ptr<S> Play(A&&... a) { return Play(std::make_shared<S>(std::forward<A>(a)...)); }
    template<class S> std::shared_ptr<S> Play(std::shared_ptr<S> step) {
        flight->script.Steps = {step, std::make_shared<LevelStep_NeverEnd>()};
        flight->script.SetStep(0);
        return step;
    }
    bool Done() const { return flight->script.CurrentStepIndex > 0; }
    std::string Said() const { auto& m = Manager::instance->GUIMessage->CurrentMessage(); return m ? m->key : ""; }
    static std::shared_ptr<TextMessageEntity> Text(float seconds) {
        return TextMessageEntity::CreateLocalized("Hello", {.duration = seconds});
    }

    Ref<ScriptLevel> flight;
    Ref<RW_NavigationManager> navigation;
};

}  // namespace game
