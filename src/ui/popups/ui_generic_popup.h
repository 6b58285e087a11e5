#pragma once
#include "ui/ui_content.h"

namespace game {

struct GenericPopupContext {};
class UIGenericPopup : public UIContent {
public:
    void InitContent(std::shared_ptr<GenericPopupContext> context) {}
};

}  // namespace game
