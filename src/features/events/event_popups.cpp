#include "features/events/live_ops_event_manager.h"
#include "ui/annoying_popups_manager.h"

// What the home page greets with: an event that has ended, and one in which an airplane can be won.
namespace game {

using Turn = AnnoyingPopupsManager::Turn;

class EventSummaryAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
public:
    bool CanShowPopup() override { return LiveOps().HasOverdueRewards(); }
protected:
    void ShowPopup() override { LiveOps().ClaimOverdueRewards({nullptr, &AnnoyingPopupsManager::DequeuePopup}); }
};
[[maybe_unused]] static const auto beforeSummary = AnnoyingPopupsManager::Join<EventSummaryAnnoyingPopupProvider>(Turn::EventSummary);

class EventPlaneAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
public:
    bool CanShowPopup() override { return !m_isShown && LiveOps().GetPromotedEvent(); }
protected:
    void ShowPopup() override {
        m_isShown = true;                             // once a run
        LiveOps().TryToDisplayPromotedEvent();
    }
private:
    bool m_isShown = false;
};
[[maybe_unused]] static const auto beforePlane = AnnoyingPopupsManager::Join<EventPlaneAnnoyingPopupProvider>(Turn::EventPlane);

}  // namespace game
