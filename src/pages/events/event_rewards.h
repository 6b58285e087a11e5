#pragma once
#include "app/texts/text_localized.h"
#include "engine/ui_kit.h"
#include "features/economy/reward_views.h"
#include "features/events/live_ops_event_manager.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// Events that have ended while the player was away, one after the other: his place, and what it has brought. The server has paid it
// already.
class LiveOpsEventOverdueClaimer : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return ClaimOverdueRewards(), true; }

protected:
    void ContentWillAppear() override;

private:
    void ShowFirst();
    void ClaimOverdueRewards();
    Ref<Image> m_trophy;
    Ref<TextLocalized> m_title;
    Ref<Node> m_rewardTitle;
    Ref<Label> m_place, m_placeInfoText;               // the first where there is no trophy
    Ref<RewardRow> m_rewardContainer;
    Ref<UIBaseButton> m_claim;
    std::vector<Reward> m_wonAirplanes;
    FIELDS(m_title, m_trophy, m_place, m_placeInfoText, m_rewardTitle, m_rewardContainer, m_claim)
};

// An airplane of the charter fleet can be won in an event.
class LiveOpsEventNewPlaneWindow : public UIContent, public IEventPage {
public:
    void Init(std::shared_ptr<EventModel> event) override;
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return Close(), true; }

private:
    void EnterEvent();
    void Close();
    std::shared_ptr<EventModel> m_currentEventModel;
    Ref<Image> m_airplaneIcon;
    Ref<Label> m_airplaneName, m_hint, m_price;
    Ref<Node> m_priceTag;
    Ref<UIBaseButton> m_enterEvent, m_close, m_closeBG;
    FIELDS(m_airplaneIcon, m_airplaneName, m_hint, m_price, m_priceTag, m_enterEvent, m_close, m_closeBG)
};

}  // namespace game
