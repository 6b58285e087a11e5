#pragma once
#include "engine/engine.h"
#include "flight/overlay/manager.h"

namespace game {

class Level_LiveBase;
class UIBaseButton;

// The key in flight that skips what takes long. The way over the airport costs a ticket, and keeps its points; a free flight needs none.
class SkipTaxiView : public Component, public IConsumablePanel {
public:
    void Show() override;
    void Hide() override { node->SetActive(false); }
    void OnControlPanelChanged(const Ref<Node>&) override {}

protected:
    void OnCreate() override;

private:
    void OnButtonClicked();
    void AskForTicket(Level_LiveBase& level);
    Ref<UIBaseButton> m_skipButton;
    Ref<Node> m_counterView;
    FIELDS(m_skipButton, m_counterView)
};

}  // namespace game
