#pragma once
#include "flight/overlay/manager.h"

namespace engine { class CountBadge; }

namespace game {

class UIBaseButton;

// The key in flight that goes back in time, before anything was hit, with the number of tickets on it.
class RewindTimePanelView : public Component, public IConsumablePanel {
public:
    void Show() override;
    void Hide() override { node->SetActive(false); }
    void OnControlPanelChanged(const Ref<Node>& controlPanel) override;  // the map's panel has the flight's picture at its place

protected:
    void OnCreate() override;
    void OnEnable() override { UpdateView(); }

private:
    void UpdateView();
    void OnButtonClicked();
    void Answered();
    bool m_isRequestSent = false;
    std::optional<Vec2> m_place;                                         // where it stands on all other panels
    Ref<UIBaseButton> m_button;
    Ref<engine::CountBadge> m_counter;
    FIELDS(m_button, m_counter)
};

}  // namespace game
