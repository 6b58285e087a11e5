#pragma once
#include "devtools/cheatpanel/boxed.h"

namespace game {

// Short tutorials, which a player sees once.
struct TutorialCheats {
    static constexpr const char* LESSONS = "Lessons";

    static inline std::string Lesson = "AllSteps";                       // shows what steps can do
    static std::vector<Boxed> GetLessons();
    static void PlayLesson();                                            // from home on
    static std::string Checkpoint();                                     // from where a newcomer would go on
};

}  // namespace game
