#include "devtools/cheats/tutorial_cheats.h"

#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/engagement_cheats.h"
#include "pages/tutorial/tutorial_content.h"

namespace game {

CHEATS(TutorialCheats, "Game") {
    Category({.Id = EngagementCheats::CATEGORY_ID});
    Value(MEMBER(Lesson), {.GroupId = Self::LESSONS, .GetValuesFunctionName = "GetLessons"});
    Button(MEMBER(PlayLesson), {.Name = "Play Lesson", .GroupId = Self::LESSONS, .SortOrder = 1, .CloseAfterApply = true});
    Info(MEMBER(Checkpoint), {.GroupId = Self::LESSONS, .SortOrder = 2, .AutoUpdate = true});
    Function(MEMBER(GetLessons));
}

std::vector<Boxed> TutorialCheats::GetLessons() {
    std::vector<Boxed> all;
    for (const std::string lesson : {"AllSteps", "WorkersTutorial", "ChallengeButtonTutorial", "AirlineToggleFirstTutorial",
             "AirlineToggleTutorial", "EventToggleFirstTutorial", "EventToggleTutorial"})
        all.push_back(lesson);
    return all;
}
void TutorialCheats::PlayLesson() { TutorialContent::Start(Lesson, {}); }
std::string TutorialCheats::Checkpoint() {
    return TutorialContent::IsAnyCheckpointReached() ? Preferences::GetString(TutorialContent::CHECKPOINT_ID) : "none";
}

}  // namespace game
