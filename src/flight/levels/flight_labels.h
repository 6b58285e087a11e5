#pragma once
#include "flight/controls/gui_update_every.h"

namespace game {

// When a whole flight arrives, on the screen and on the map's panel alike. Other flights hide it.
class GUI_TimeToArrive : public UpdateEveryBase {
public:
    virtual void SetText(const std::string& text);
protected:
    void OnCreate() override;
    void UpdateEvery() override;
    Ref<engine::Label> timeLabel;
    Ref<Node> box;                                                       // around it: only there while it says something
    std::string extimatedTimeLabel;                                      // the caption
    FIELDS(timeLabel, box)
};

// "UTC 14:08:05"
class GUI_CurrentUTCTime_Label : public GUI_UpdateEvery_Label {
protected:
    void UpdateEvery() override;
};

// The weather outside, as a symbol.
class GUI_CurrentWeather_Sprite : public GUI_UpdateEvery {
protected:
    void UpdateEvery() override;
};

}  // namespace game
