#pragma once
#include "ui/update_every_base.h"

namespace engine { class Label; }

namespace game {

// The time that is left for a task. When it runs out, the flight is lost.
class MissionTimer : public UpdateEveryBase {
public:
    float missionTime() const { return _missionTime; }                   // seconds, as it was set
    void SetMissionTime(float seconds);                                  // begins anew
    int getResidualTime() const;
protected:
    void UpdateEvery() override;
    virtual void formatTime();
private:
    float _missionTime = 0;
    double startTime = 0;
    Ref<engine::Label> timeLabel;
    Ref<AudioSource> tick;
    FIELDS(timeLabel, tick)
};

}  // namespace game
