#pragma once
#include "engine/ui_kit.h"

namespace game {

class GraphicTransitionBehaviour;

// The game's button, which the shared blocks are made of, with its caption. A page binds it in code:
//     m_land->Init({this, &RunwayPage::OnLand});
class UIBaseButton : public Button {
public:
    void Init(Callback<> onButtonClicked);                               // in place of all others bound in code
    void ResetCallback() { clicked.RemoveAll(); }
    void SetLabelKey(const std::string& key);
    void SetLabelString(const std::string& text);
    void SetImage(const SpriteAtlas& atlas, std::string_view spriteName);
    void ReinitGraphicsTransition();                                     // after its looks were changed by code

protected:
    void Show(State state, Animate animate) override;

private:
    std::vector<Ref<GraphicTransitionBehaviour>> m_transitions;          // looks beside those of its box
    Ref<Image> m_image;
    FIELDS(m_transitions, m_image)
};

// One of a row of like buttons.
class UIIndexedButton : public UIBaseButton {
public:
    using UIBaseButton::Init;
    void Init(Callback<int> onClickIdx, int index);
    void OnPointerClick(PointerEvent& e) override;                       // is heard also where there is nothing to choose
private:
    void OnClick() { m_onClickIdx(m_index); }
    Callback<int> m_onClickIdx;
    int m_index = 0;
};
using UIIndexedProButton = UIIndexedButton;                              // every label takes tags

}  // namespace game
