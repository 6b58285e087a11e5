/*
 * Dresses buttons and other widgets from shared style sets that are loaded by path and looked up
 * by id. Dress finds the style, lets AddStyle change the button's box, and then colours the labels
 * below the button. An unknown id gets the default entry of its set.
 */
#include "ui/widgets/button_styles.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

using SpriteObjectContainer = BaseObjectContainer<std::shared_ptr<Sprite>>;
using ButtonStyleObjectContainer = BaseObjectContainer<ButtonStyle>;
using GradientStyleObjectContainer = BaseObjectContainer<GradientStyle>;
DATA_ASSET(SpriteObjectContainer)
DATA_ASSET(ButtonStyleObjectContainer)
DATA_ASSET(GradientStyleObjectContainer)

void ButtonStyle::AddStyle(UIBaseButton& button) const {
    auto box = button.OwnBox();
    box->SetLook(m_look);
    if (m_gradient) m_gradient->AddStyleTo(box->node->GetOrAdd<GradientEffect>());
    // Unlike the gradient, a shine is not added when missing, only switched on or off.
    if (auto shine = box->node->Get<ShineEffect>()) shine->SetEnabled(m_applyShine);
}

void ObjectContainer::Dress(UIBaseButton& key, std::string_view id) {
    const ButtonStyle& style = GetButtonStyle(id);
    style.AddStyle(key);
    // Without a font colour in the style, the labels keep their own.
    if (style.m_fontColor) for (auto& words : key.node->GetAllBelow<Label>()) words->SetColor(*style.m_fontColor);
}

// In a template: one of the gradients that several widgets share.
class SharedGradient : public Component {
    void OnCreate() override { ObjectContainer::GetGradientStyle(m_style).AddStyleTo(node->GetOrAdd<GradientEffect>()); }
    std::string m_style;
    FIELDS(m_style)
};
COMPONENT(SharedGradient)

template<class T> static std::shared_ptr<T> Load(const char* path) {
    // A missing set is logged and replaced by an empty one, so lookups fall back to a default-made
    // entry and need no null check on the set.
    if (auto styles = Resources::Load<T>(path)) return styles;
    LogError(std::string("there is no ") + path);
    return std::make_shared<T>();
}
ObjectContainer::ObjectContainer()
    : m_sprites(Load<SpriteObjectContainer>("Styles/Pictures")), m_buttonStyles(Load<ButtonStyleObjectContainer>("Styles/Buttons")),
      m_gradientStyles(Load<GradientStyleObjectContainer>("Styles/Gradients")) {}

}  // namespace game
