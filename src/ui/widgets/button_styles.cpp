#include "ui/widgets/button_styles.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

DATA_ASSET(ButtonStyle)
DATA_ASSET(GradientStyle)
DATA_ASSET(SpriteObjectContainer)
DATA_ASSET(ButtonStyleObjectContainer)
DATA_ASSET(GradientStyleObjectContainer)

void ButtonStyle::AddStyle(UIBaseButton& button) const {
    button.SetStyle(_look);
    if (auto label = _overrideFontColor ? button.node->GetBelow<Label>() : nullptr) label->SetColor(_fontColor);
}

template<class Container> static auto Named(const char* path, std::string_view id) {
    auto container = Resources::Load<Container>(path);
    return container ? container->Get(id) : nullptr;
}
std::shared_ptr<Sprite> ObjectContainer::GetSprite(std::string_view id) { return Named<SpriteObjectContainer>("Styles/Sprites", id); }
std::shared_ptr<ButtonStyle> ObjectContainer::GetButtonStyle(std::string_view id) { return Named<ButtonStyleObjectContainer>("Styles/Buttons", id); }
std::shared_ptr<GradientStyle> ObjectContainer::GetGradientStyle(std::string_view id) { return Named<GradientStyleObjectContainer>("Styles/Gradients", id); }

}  // namespace game
