#pragma once
#include "engine/ui_kit.h"
#include "foundation/singleton.h"
#include "ui/view_config.h"

namespace game {

class UIBaseButton;

// The colours of popup buttons; their names are the ids of button styles.
ENUM(ButtonType, blue, red, yellow, green)

struct GradientStyle : GradientEffect::Style {
    void AddStyleTo(GradientEffect& effect) const { effect.SetStyle(*this); }
};

// A button's dress: one of the shared looks, and what goes beyond it.
struct ButtonStyle {
    std::string m_look = "key.blue";
    std::optional<GradientStyle> m_gradient;
    std::optional<Color> m_fontColor;                                     // whoever has the texts gives it to them
    bool m_applyShine = false;                                            // of a button that can shine
    void AddStyle(UIBaseButton& button) const;
    FIELDS(m_look, m_gradient, m_fontColor, m_applyShine)
};

// Named pictures and styles for whoever makes a popup from data: content/Styles.
class ObjectContainer : public Singleton<ObjectContainer> {
public:
    ObjectContainer();
    static const std::shared_ptr<Sprite>& GetSprite(std::string_view id) { return Instance().m_sprites->Get(id); }
    static void Dress(UIBaseButton& key, std::string_view style);        // and its words
    static const ButtonStyle& GetButtonStyle(std::string_view id) { return Instance().m_buttonStyles->Get(id); }
    static const GradientStyle& GetGradientStyle(std::string_view id) { return Instance().m_gradientStyles->Get(id); }
private:
    std::shared_ptr<BaseObjectContainer<std::shared_ptr<Sprite>>> m_sprites;
    std::shared_ptr<BaseObjectContainer<ButtonStyle>> m_buttonStyles;
    std::shared_ptr<BaseObjectContainer<GradientStyle>> m_gradientStyles;
};

}  // namespace game
