#include "features/tickets/skip_taxi_view.h"

#include "career/consumables_manager.h"
#include "career/popup_helper.h"
#include "flight/flown.h"
#include "flight/levels/level_live_base.h"
#include "ui/widgets/ui_base_button.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(SkipTaxiView)

static Level_LiveBase* LiveLevel() { return dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get()); }
static bool IsFree() { return RW_Main::Activity && RW_Main::Activity->IsFreeFlightActivity; }
static bool IsFlying() { return FlownAircraft() && FlownAircraft()->Flies(); }

void SkipTaxiView::OnCreate() { m_skipButton->Init({this, &SkipTaxiView::OnButtonClicked}); }
void SkipTaxiView::Show() {
    if (!ConsumablesManager::IsActive()) return;       // the flight has a key of its own then
    node->SetActive(true);
    m_counterView->SetActive(!IsFree() && !IsFlying());
}

void SkipTaxiView::OnButtonClicked() {
    auto* level = LiveLevel();
    if (!level) return;
    if (IsFlying()) {
        if (IsFree()) level->SkipFlightComplete(); else level->ShowSkipFlightCompletePopup();
    } else if (IsFree()) level->SkipTaxi();
    else AskForTicket(*level);
}

void SkipTaxiView::AskForTicket(Level_LiveBase& level) {
    if (!level.CanPause()) return;
    level.SetPaused(false, false);                     // the cockpit stays in sight behind the question
    auto skip = [](bool withTicket) {
        return Callback<>(nullptr, [withTicket] { if (auto* level = LiveLevel()) level->SkipTaxi(withTicket); });
    };
    PopupHelper::ShowSkipTaxiPopup(skip(true), skip(false), {nullptr, [] {
                                                                 if (auto* level = LiveLevel(); level && Master::Paused())
                                                                     level->SetResumed();
                                                             }});
}

}  // namespace game
