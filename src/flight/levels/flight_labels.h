#pragma once
#include "ui/update_every_base.h"

namespace engine {
class Image;
class Label;
}

namespace game {

// When a whole flight arrives.
class GUI_TimeToArrive : public UpdateEveryBase {
public:
    virtual void SetText(const std::string& text);
protected:
    void OnCreate() override;
    void UpdateEvery() override;
    Ref<engine::Label> timeLabel;
    std::string extimatedTimeLabel;                                      // the caption
    FIELDS(timeLabel)
};

}  // namespace game
