#include "flight/controls/gui_update_every.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(GUI_UpdateEvery)
COMPONENT(GUI_UpdateEvery_Label, UpdateEveryBase)

void GUI_UpdateEvery::OnEnable() {
    UpdateEvery();
    Every(updateEvery, updateEvery, &GUI_UpdateEvery::UpdateEvery);
}
void GUI_UpdateEvery::OnDisable() { CancelCall(&GUI_UpdateEvery::UpdateEvery); }

void GUI_UpdateEvery_Label::OnCreate() { label = node->Get<Label>(); }

}  // namespace game
