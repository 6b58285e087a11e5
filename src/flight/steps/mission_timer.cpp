#include "flight/steps/mission_timer.h"

#include "engine/ui_kit.h"
#include "flight/base_level.h"

namespace game {

COMPONENT(MissionTimer, UpdateEveryBase)

void MissionTimer::SetMissionTime(float seconds) {
    _missionTime = seconds;
    startTime = Time::now;
    SetEnabled(true);
    if (tick) tick->Pause();
    if (timeLabel) timeLabel->SetColor(Color("text"));
}
int MissionTimer::getResidualTime() const { return int(_missionTime - float(Time::now - startTime + 2)); }
void MissionTimer::UpdateEvery() { if (FlownLevel() && FlownLevel()->timerEnabled) formatTime(); }

void MissionTimer::formatTime() {
    int left = getResidualTime();
    if (left < 0) {
        left = 0;
        SetEnabled(false);
        node->SetActive(false);
        FlownLevel()->MissionTimeOut();
    }
    const std::string text = Format("{0:00}:{1:00}", left / 60, left % 60);
    if (!timeLabel || timeLabel->Text() == text) return;
    timeLabel->SetText(text);
    if (left > 9) return;
    if (tick) tick->Play();
    timeLabel->SetColor(Color("red"));
}

}  // namespace game
