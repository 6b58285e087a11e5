#pragma once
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
    std::string _look = "key.blue";
    std::optional<GradientStyle> _gradient;
    std::optional<Color> _fontColor;                                     // whoever has the texts gives it to them
    bool _applyShine = false;                                            // of a button that can shine
    void AddStyle(UIBaseButton& button) const;
    FIELDS(_look, _gradient, _fontColor, _applyShine)
};

// Named pictures and styles for whoever makes a popup from data: content/Styles.
class ObjectContainer : public Singleton<ObjectContainer> {
public:
    ObjectContainer();
    static const std::shared_ptr<Sprite>& GetSprite(std::string_view id) { return Instance()._sprites->Get(id); }
    static const ButtonStyle& GetButtonStyle(std::string_view id) { return Instance()._buttonStyles->Get(id); }
    static const GradientStyle& GetGradientStyle(std::string_view id) { return Instance()._gradientStyles->Get(id); }
private:
    std::shared_ptr<BaseObjectContainer<std::shared_ptr<Sprite>>> _sprites;
    std::shared_ptr<BaseObjectContainer<ButtonStyle>> _buttonStyles;
    std::shared_ptr<BaseObjectContainer<GradientStyle>> _gradientStyles;
};

}  // namespace game
