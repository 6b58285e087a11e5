#include "pages/events/event_windows.h"

#include "app/texts/localization.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "features/upgrades/airplane_upgrades_manager.h"
#include "pages/events/live_ops_event_content.h"
#include "pages/flight_words.h"

namespace game {

COMPONENT(LiveOpsEventTaskProxyWindow)
COMPONENT(LiveOpsEventRentProxyWindow, LiveOpsEventTaskProxyWindow)
COMPONENT(LiveOpsEventRefillProxyWindow, LiveOpsEventTaskProxyWindow)
COMPONENT(LiveOpsEventToolboxesProxyWindow, LiveOpsEventRefillProxyWindow)
COMPONENT(LiveOpsEventUpdateProxyWindow, LiveOpsEventTaskProxyWindow)

void LiveOpsEventTaskProxyWindow::OnCreate() {
    m_actionButton->Init({this, [this] { ClickButton(); }});
    for (auto& key : {m_close, m_bgClose}) key->Init({this, &LiveOpsEventTaskProxyWindow::Hide});
}
void LiveOpsEventTaskProxyWindow::Display(const LiveOpsEventTaskPackage& package) {
    m_package = package;
    node->SetActive(true);
    m_planeName->SetText(FlightWords::Airplane(Plane().Code));
    m_planeIcon->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(Plane().Code)));
    Refresh();
}
void LiveOpsEventTaskProxyWindow::Done() {
    Hide();
    m_package.ButtonAction();
}

// ---- A rent -----------------------------------------------------------------------------------------------------------------------------

void LiveOpsEventRentProxyWindow::OnCreate() {
    LiveOpsEventTaskProxyWindow::OnCreate();
    m_cancel->Init({this, &LiveOpsEventRentProxyWindow::Hide});
}
void LiveOpsEventRentProxyWindow::Refresh() {
    const bool isFree = Plane().IsFreeRent(), isForTask = m_package.WantsToStart && !isFree;
    m_priceContainer->SetActive(!isFree);
    m_close->node->SetActive(!isFree && !isForTask);
    m_cancel->node->SetActive(isForTask);
    m_bgClose->SetInteractable(!isFree);
    m_actionButton->SetInteractable(Plane().CanRent);
    SetPrice(Plane().RentCost);

    const std::string kind = isFree ? "liveops_main_free_rent_" : "liveops_main_rent_";
    m_title->SetText(Localization::Get(kind + "title"));
    m_description->SetText(Localization::Get(kind + "description"));
    if (isForTask) {                                   // he wanted to fly, and hears why he can't
        m_title->SetText(Localization::Get("liveops_main_rent_popup_title"));
        m_description->SetText(Localization::Get("liveops_main_rent_popup_description1") + "\n" +
                               Localization::Get("liveops_main_rent_popup_description2"));
    }
    m_buttonLabel->SetText(Localization::Get(kind + "button"));
    m_info->SetText(Localization::Get(Plane().IsPromoted ? "liveops_main_free_rent_info" : "liveops_main_rent_info"));
}
void LiveOpsEventRentProxyWindow::ClickButton() {
    LiveOps().TryRentPlane(Plane(), {this, &LiveOpsEventRentProxyWindow::Done}, {this, &LiveOpsEventRentProxyWindow::Hide});
}

// ---- Service ----------------------------------------------------------------------------------------------------------------------------

// What he gets for his diamonds or boxes, and not the sum: the bar shows that.
void LiveOpsEventRefillProxyWindow::ShowGain(int64_t points, int gain) {
    const auto say = [](const char* what, int64_t much) { return Localization::Labelled(Localization::Get(what), std::to_string(much)); };
    m_needs->SetText(
        say("liveops_main_airplane", Plane().CurrentServicePoints) + "  ·  " + say("liveops_main_task_cost", m_package.TaskCost));
    m_servicePointsBar->RefreshData(points, Plane().MaxEventPoints, gain);
    m_servicePoints->SetText(Format("+{0}", gain));
}
void LiveOpsEventRefillProxyWindow::Refresh() {
    ShowGain(Plane().MaxEventPoints, Plane().MissingPoints());
    SetPrice(LiveOpsEventManager::RefillPrice(Plane()));
}
void LiveOpsEventRefillProxyWindow::ClickButton() { LiveOps().TryRefillPlane(Plane(), {this, &LiveOpsEventRefillProxyWindow::Done}); }

void LiveOpsEventToolboxesProxyWindow::Refresh() {
    const auto toolbox = EventCardsManager::GetToolboxForEvent(m_package.Model->Code);
    if (!toolbox) return Hide();
    m_toolbox = toolbox->Id;
    m_toolboxAmount = toolbox->GetRequiredAmount(Plane(), m_package.TaskCost);
    const int gain = std::min(m_toolboxAmount * toolbox->GetValue(Plane().MaxEventPoints), Plane().MissingPoints());
    ShowGain(Plane().CurrentServicePoints + gain, gain);
    m_price->SetText(Format(Localization::Get("eventcards_toolbox_value"), m_toolboxAmount, toolbox->Amount));
}
void LiveOpsEventToolboxesProxyWindow::ClickButton() {
    EventCardsManager::UseToolbox(m_toolbox, Plane().Code, m_toolboxAmount, {this, &LiveOpsEventToolboxesProxyWindow::Done});
}

// ---- An upgrade -------------------------------------------------------------------------------------------------------------------------

// Cargo airplanes carry more, others earn more points.
void LiveOpsEventUpdateProxyWindow::Refresh() {
    auto& upgrades = AirplaneUpgradesManager::Instance();
    const std::string& plane = Plane().Code;
    const int level = upgrades.GetCurrentLevel(plane);
    auto *now = upgrades.GetLevel(plane, level), *then = upgrades.GetLevel(plane, m_package.NeededUpgrade);
    m_currentLevel->SetText(std::to_string(level));
    m_neededLevel->SetText(std::to_string(m_package.NeededUpgrade));

    auto charter = CharterFleetManager::Instance().GetCharterAirplane(plane);
    const bool isCargo = charter && charter->isCargo;
    auto capacity = [&](auto* upgrade) { return upgrade ? upgrade->cargoCapacity : charter->cargoCapacity; };
    auto multiplier = [](auto* upgrade) { return upgrade ? upgrade->scoreMultiplier : 1; };
    m_gainCaption->SetText(Localization::Get(isCargo ? "plane_upgrades_capacity" : "plane_upgrades_score_bonus"));
    m_gain->SetText(isCargo ? Format("+{0}", capacity(then) - capacity(now))
                            : Format(Culture::Device(), "+{0:P0}", multiplier(then) - multiplier(now)));
}
void LiveOpsEventUpdateProxyWindow::ClickButton() {
    Hide();
    node->GetAbove<LiveOpsEventContent>()->GoToUpgrades();
}

}  // namespace game
