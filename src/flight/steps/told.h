#pragma once
#include "flight/steps/flow_steps.h"

namespace game {

// What a step says: a key of the texts, and how it is said. {"m002_msg_06", {.duration = 5}}; nullptr: nothing.
struct Words {
    Words(std::nullptr_t) {}
    Words(const char* key, const MessageOptions& options = {}) : message(TextMessageEntity::CreateLocalized(key, options)) {}
    LevelStep::Message message;
};

// The words stay on the screen until the step is done, and the next one speaks.
inline const MessageOptions Stays{.hideAtEnd = false};

enum class Reminders { Repeated, Once };

// A phase, written as one tells it:
//     landing.Say("m004_msg_01").Wait(1)
//            .Then<LevelStep_GearDown>({"m006_msg_03", Stays})
//            .Say("m004_msg_03").At("0_Gear_And_AirBrakeBR", "brake");
// What stands behind a step belongs to it: where the hand points, and what is said again while it waits.
class Told : public LevelPhase {
public:
    using LevelPhase::LevelPhase;

    Told& Say(const char* key, const MessageOptions& options = {}) { return Then<LevelStep>(Words(key, options)); }
    Told& Wait(float seconds) { return Play<LevelStep_Wait>(seconds); }
    Told& Until(std::function<bool()> condition) { return Play<LevelStep_Until>(std::move(condition)); }
    Told& Do(std::function<void()> action) { return Play<LevelStep_Do>(std::move(action)); }

    // A step that says something while it waits for the pilot.
    template<class Step, class... Args> Told& Then(Words words, Args&&... args) {
        return Play<Step>(std::move(words.message), std::forward<Args>(args)...);
    }
    // One that has nothing to say.
    template<class Step, class... Args> Told& Play(Args&&... args) {
        return Add(std::make_shared<Step>(std::forward<Args>(args)...)), *this;
    }

    // ---- About the step before
    Told& At(std::string control, std::string verb) {                    // of the cockpit: "0_Throttle", "up"
        back()->tutorialControlName = std::move(control);
        back()->tutorialVerb = std::move(verb);
        return *this;
    }
    // One after another, so far apart; from the first again after the last.
    Told& Remind(float seconds, const std::vector<std::string>& keys, Reminders how = Reminders::Repeated) {
        back()->solicitMessagesPool = TextMessagePool::Of(seconds, keys);
        back()->solicitMessagesPool->repeat = how == Reminders::Repeated;
        return *this;
    }
    Told& After(float seconds) { return back()->delayFromStart = seconds, *this; }   // it speaks, and points, only then
    Told& Frozen() { return back()->pauseWithDarkBGOnExecute = true, *this; }        // the flight stands still until it is done
    Told& Keep(std::shared_ptr<LevelStep>& step) { return step = back(), *this; }    // somebody will ask how it went
};

}  // namespace game
