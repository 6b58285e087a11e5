#pragma once
#include "features/events/live_ops_event_manager.h"
#include "pages/briefing/briefing_content_activity.h"
#include "ui/widgets/status_view.h"

namespace game {

// Before a flight of a live event: as before any other, with the next day's mark, too; in the weather of the task, and as hard as it says.
class BriefingContentLiveOps : public BriefingContentActivity {
protected:
    std::shared_ptr<RW_Weather> Weather() const override;
    std::string Wind(const RW_Weather& weather) const override;
    int Difficulty() const override;                   // how likely trouble is, as the event's page says it
    std::string FlightTitle() const override;
    void SetUpRewards() override;
    void SetExpirationTimer() override { ExpireIn(0); }
    void OnStartEasyButtonPressed() override;
    void SendStartFlightRequest() override;
private:
    bool IsAssisted() const;
};

// ---- With a load ------------------------------------------------------------------------------------------------------------------------

ENUM(TaskCargoBoostState, Active, InActive)
class LiveOpsEventTaskCargoBoostView : public StatusViewBase<TaskCargoBoostState> {};

// What helps on one cargo flight: to buy, or on board already.
class LiveOpsEventTaskCargoBoost : public Component {
public:
    void Refresh(const std::shared_ptr<EventTaskModel>& task, int planeCapacity);
protected:
    void OnCreate() override;
private:
    void BuyBoost();
    BoosterType m_boosterType = BoosterType::CargoInsurance;
    Ref<UIBaseButton> m_activateButton;
    Ref<LiveOpsEventTaskCargoBoostView> m_statusView;
    Ref<Label> m_prize, m_currentCapacity, m_capacityWithBoost;          // the last two: where there is more room to buy
    FIELDS(m_boosterType, m_activateButton, m_statusView, m_prize, m_currentCapacity, m_capacityWithBoost)
    std::shared_ptr<EventTaskModel> m_task;
    int m_planeCapacity = 0;
};

class BriefingContentEventCargo : public BriefingContentBase {
protected:
    void Init(const std::shared_ptr<RW_FlightActivity>& flightActivity) override;
    void ContentWillAppear() override;
    void SendStartFlightRequest() override;
private:
    Ref<LiveOpsEventTaskCargoBoost> m_insuranceCargo, m_capacityCargo;
    Ref<UIBaseButton> m_startTask;
    FIELDS(m_insuranceCargo, m_capacityCargo, m_startTask)
};

}  // namespace game
