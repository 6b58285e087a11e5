#include "pages/events/event_plane_selector.h"

#include "app/texts/localization.h"
#include "app/texts/text_localized.h"
#include "career/player_statistics.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "features/skins/airplane_portrait.h"
#include "features/upgrades/airplane_upgrades_manager.h"
#include "pages/events/live_ops_event_content.h"
#include "pages/flight_words.h"

namespace game {

COMPONENT(ServicePointsBar)
COMPONENT(LiveOpsEventPlaneView)
COMPONENT(LiveOpsEventPlaneSelector)

// ---- Service ----------------------------------------------------------------------------------------------------------------------------

void ServicePointsBar::RefreshData(int64_t current, int64_t max, int64_t cost) {
    constexpr float seconds = 0.2f;
    const float full = float(std::max<int64_t>(max, 1)), points = Clamp01(float(current) / full), wanted = float(cost) / full;
    if (m_cost) m_cost->SetText(Format(Localization::Get("liveops_current_task_cost"), cost));
    if (wanted > points) Tweens::Shake(node->Rectangle(), seconds, 1.1f);

    m_way->Set(m_shown, {points, std::clamp(wanted, 0.f, points)}, seconds);
    m_way->StartAnimation();
}
void ServicePointsBar::Show(Vec2 parts) {
    m_shown = parts;
    const auto [points, taken] = std::pair(parts.x, parts.y);
    m_currentServicePoints->SetAnchors({0, 0}, {points, 1});
    m_taskCostServicePoints->SetAnchors({points > 0 ? 1 - taken / points : 1, 0}, {1, 1});
    if (!m_cost) return;
    constexpr float number = 0.35f;                    // takes that part of the bar: on what there is, or beside it
    const bool fits = points >= number;
    const float end = points + (fits ? 0 : number);
    m_cost->SetColor(Look::NamedColor(fits ? "ink" : "text"));
    m_cost->node->Rectangle()->SetAnchors({end, 0}, {end, 1});
}

// ---- What it could be given -------------------------------------------------------------------------------------------------------------

void LiveOpsEventPlaneView::Show(const EventModel& event, const PlaneStateModel& plane, int neededUpgrade) {
    const int level = AirplaneUpgradesManager::Instance().GetCurrentLevel(plane.Code);
    const auto toolbox = EventCardsManager::GetToolboxForEvent(event.Code);
    const Key* shown = !plane.IsUsable()     ? plane.CanRent ? &m_rent : nullptr
                       : level < neededUpgrade ? &m_upgrade
                       : !toolbox             ? &m_refill
                       : plane.IsFull()       ? nullptr
                                              : &m_toolbox;
    for (auto* key : {&m_refill, &m_rent, &m_upgrade, &m_toolbox}) key->button->node->SetActive(key == shown);

    m_rent.value->SetText(Format("-{0}", plane.RentCost));
    m_rent.price->SetActive(!plane.IsFreeRent());
    m_rent.button->node->GetBelow<TextLocalized>()->SetKey(plane.IsFreeRent() ? "liveops_main_get" : "liveops_main_rent");
    m_upgrade.value->SetText(std::to_string(level));
    m_neededLevel->SetText(std::to_string(neededUpgrade));
    m_refill.button->SetInteractable(!plane.IsFull());
    m_refill.price->SetActive(!plane.IsFull());
    m_refill.value->SetText(Format("-{0}", LiveOpsEventManager::RefillPrice(plane)));
    if (toolbox) {
        const int used = toolbox->GetRequiredAmount(plane, 0);
        m_toolbox.value->SetText(Format(Localization::Get("eventcards_toolbox_value"), used, toolbox->Amount));
        m_refillAmount->SetText(Format("+{0}", std::min(used * toolbox->GetValue(plane.MaxEventPoints), plane.MissingPoints())));
    }

    auto page = node->GetAbove<LiveOpsEventContent>();
    m_rent.button->Init({page, &LiveOpsEventContent::OfferRent});
    m_refill.button->Init({page, &LiveOpsEventContent::Refill});
    m_toolbox.button->Init({page, &LiveOpsEventContent::UseToolboxes});
    m_upgrade.button->Init({page, &LiveOpsEventContent::GoToUpgrades});
}

// ---- The airplanes of a task ------------------------------------------------------------------------------------------------------------

static bool IsKnown(const std::string& airplane) {
    return Datasets::current()->GetAirplane(airplane) || CharterFleetManager::Instance().HasAirplane(airplane);
}

// He stays with the airplane that he has chosen, as long as it may fly: else one that he has is there first. A task with a bonus begins with
// an airplane that brings it, but only that task.
void LiveOpsEventPlaneSelector::RefreshTask(const std::shared_ptr<EventModel>& event, const std::shared_ptr<EventTaskModel>& task) {
    const bool isAnotherEvent = !m_event || m_event->Id != event->Id;
    const bool isAnother = isAnotherEvent || !m_task || m_task->Id != task->Id;
    if (isAnotherEvent) m_ownChoice.reset();           // it was of that event alone
    m_event = event;
    m_task = task;
    m_planes.clear();
    for (auto& allowed : task->AllowedPlanes) if (auto plane = event->FindPlane(allowed.AirplaneCode)) m_planes.push_back(plane);
    if (task->AllowedPlanes.empty()) m_planes = event->Planes;
    std::erase_if(m_planes, [](auto& plane) { return !IsKnown(plane->Code); });

    auto index = [this](auto plane) { return int(plane - m_planes.begin()); };
    auto cheapest = [&](auto fits) {                   // what he has costs nothing
        auto price = [&](const Plane& plane) { return !fits(*plane) ? INT_MAX : plane->IsUsable() ? -1 : plane->RentCost; };
        auto plane = std::ranges::min_element(m_planes, {}, price);
        return plane != m_planes.end() && fits(**plane) ? index(plane) : -1;
    };
    const int best = cheapest([&](auto& plane) { return std::ranges::count(task->BonusCondition.ActivityPlanes, plane.Code) > 0; });
    if (isAnother && best >= 0) {
        if (!m_ownChoice) m_ownChoice = event->CurrentAirplaneId;
        return Turn(best);
    }
    const std::string wanted = isAnother && m_ownChoice ? *std::exchange(m_ownChoice, {}) : event->CurrentAirplaneId;
    auto chosen = std::ranges::find(m_planes, wanted, &PlaneStateModel::Code);
    Turn(chosen != m_planes.end() ? index(chosen) : std::max(0, cheapest([](auto&) { return true; })));
}
void LiveOpsEventPlaneSelector::Choose(int to) {
    m_ownChoice.reset();
    Turn(to);
}
void LiveOpsEventPlaneSelector::Take(const std::string& airplane) {
    const auto plane = std::ranges::find(m_planes, airplane, &PlaneStateModel::Code);
    if (plane != m_planes.end()) Choose(int(plane - m_planes.begin()));
}
void LiveOpsEventPlaneSelector::Turn(int to) {
    const int count = int(m_planes.size());
    m_current = count ? (to % count + count) % count : 0;
    if (auto plane = CurrentPlaneState()) m_event->CurrentAirplaneId = plane->Code;
    Refresh();
}

int LiveOpsEventPlaneSelector::NeededUpgrade() const {
    auto plane = CurrentPlaneState();
    auto* needs = plane ? m_task->FindPlane(plane->Code) : nullptr;
    return needs ? needs->NeededUpgrade : 0;
}

// One that is still to be rented comes with all its service.
void LiveOpsEventPlaneSelector::Refresh() {
    const Plane plane = CurrentPlaneState();
    for (auto& arrow : {m_next, m_previous}) arrow->SetActive(m_planes.size() > 1);
    m_view->node->SetActive(bool(plane));
    m_airplaneIconContainer->node->SetActive(bool(plane));
    m_airplaneName->SetText(plane ? FlightWords::Airplane(plane->Code) : "");
    if (plane) {
        const int64_t points = plane->IsUsable() ? plane->CurrentServicePoints : plane->MaxEventPoints;
        const std::string seen = plane->Code + ' ' + PlayerStatistics::Current()->GetCurrentSkinForAirplane(plane->Code);
        if (std::exchange(m_pictured, seen) != seen) {
            m_airplaneIconContainer->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(plane->Code)));
            AirplanePortrait::ShowWorn(m_airplaneIconContainer, plane->Code);
        }
        m_servicePoints->SetText(Format("<b>{0}</b>/{1}", points, plane->MaxEventPoints));
        m_servicePointsBar->RefreshData(points, plane->MaxEventPoints, m_task->Cost);
        m_view->Show(*m_event, *plane, NeededUpgrade());
    }
    PlaneChange(plane);
}

}  // namespace game
