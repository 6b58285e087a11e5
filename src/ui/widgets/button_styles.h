#pragma once
#include "ui/view_config.h"

namespace game {

class UIBaseButton;

// The colours of popup buttons; their names are the ids of button styles.
ENUM(ButtonType, blue, red, yellow, green)

// A button's dress: one of the shared looks, and what goes beyond it.
class ButtonStyle : public DataAsset {
public:
    void AddStyle(UIBaseButton& button) const;
    bool OverrideFontColor() const { return _overrideFontColor; }
    Color FontColor() const { return _fontColor; }
    std::string _look;                                                   // "yellow", "blue" ...; empty: as in its template
    bool _overrideFontColor = false, _applyShine = false;
    Color _fontColor;
    FIELDS(_look, _overrideFontColor, _applyShine, _fontColor)
};
class GradientStyle : public DataAsset {
public:
    Gradient _effectGradient;
    float _gradientOffset = 0, _gradientZoom = 1;
    FIELDS(_effectGradient, _gradientOffset, _gradientZoom)
};

class SpriteObjectContainer : public BaseObjectContainer<std::shared_ptr<Sprite>> { FIELDS(_default, _container) };
class ButtonStyleObjectContainer : public BaseObjectContainer<std::shared_ptr<ButtonStyle>> { FIELDS(_default, _container) };
class GradientStyleObjectContainer : public BaseObjectContainer<std::shared_ptr<GradientStyle>> { FIELDS(_default, _container) };

// Named pictures and styles for whoever builds a popup from data.
class ObjectContainer {
public:
    static std::shared_ptr<Sprite> GetSprite(std::string_view id);
    static std::shared_ptr<ButtonStyle> GetButtonStyle(std::string_view id);
    static std::shared_ptr<GradientStyle> GetGradientStyle(std::string_view id);
};

}  // namespace game
