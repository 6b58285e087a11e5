#include "features/events/event_cards_manager.h"

#include "app/texts/localization.h"
#include "backend/requests/events.h"
#include "career/player_belongings.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "features/events/live_ops_event_manager.h"
#include "foundation/logger.h"
#include "foundation/string_ext.h"

#include <charconv>

namespace game {

LOG_SETTINGS(EventCardsManager, "EventCards")

static constexpr const char* record = "EventCards";
ENGINE_AT_START((PlayerBelongings::RecordUpdated.Add(nullptr, [](const std::string& key, const std::string&) {
    if (key == record) EventCardsManager::ToolboxesUpdate();
}), true))

// ---- How they look as rewards -----------------------------------------------------------------------------------------------------------

static CharterFleetManager::CharterPlane AirplaneOf(const std::string& card) {
    return CharterFleetManager::Instance().GetCharterAirplane(EventCardsManager::GetAirplaneIdFromRewardId(card));
}
ENGINE_AT_START((RewardKind::Of(RewardType::AirplaneCard) = {.describe = [](ResourceViewData& view) {
    const auto airplane = AirplaneOf(view.itemId);
    view.Name = Localization::Get("eventcards_airplane_card");
    if (airplane) view.Description = Format(Localization::Get("eventcards_win_airplane_with"), airplane->airplaneName);
    view.Picture = "Pictures/Things/CardGold";
    if (airplane) view.Front = RewardViewConfig::AirplanePicture(airplane->airplaneId);
    view.SortOrder = 101;
    view.IsRare = true;
}, .isAvailable = [](const Reward& reward) {
    const auto airplane = AirplaneOf(reward.itemId);
    return airplane && !airplane->IsBought();
}}, true))

// "toolbox.25%.e:island_hopper"
ENGINE_AT_START((RewardKind::Of(RewardType::Toolbox) = {.describe = [](ResourceViewData& view) {
    const auto parts = Split(view.itemId, '.');
    const ToolboxModel toolbox(parts.size() > 1 ? parts[1] : "0", 0);
    const auto event = LiveOpsEventManager::Instance().GetEventWithCode(parts.back().substr(parts.back().find(':') + 1));
    const bool isShare = toolbox.Type == BonusType::Scaled;
    const std::string about = Localization::Get(isShare ? "eventcards_toolbox_description_scaled" : "eventcards_toolbox_description_fixed");
    view.Name = Localization::Get("eventcards_toolbox");
    view.Description = Format(about, toolbox.Value, event ? Localization::Get(event->Name) : "");
    view.Picture = "Pictures/Things/Toolbox";
    view.SortOrder = 10000;
}}, true))

// ---- A toolbox --------------------------------------------------------------------------------------------------------------------------

ToolboxModel::ToolboxModel(std::string id, int amount)
    : Id(std::move(id)), Type(Id.ends_with('%') ? BonusType::Scaled : BonusType::Fixed), Amount(amount) {
    const char* last = Id.data() + Id.size() - (Type == BonusType::Scaled);
    const auto [end, error] = std::from_chars(Id.data(), last, Value);
    if (error != std::errc() || end != last) LogError<EventCardsManager>("Toolbox value cannot be parsed to int " + Id);
}
int ToolboxModel::GetValue(int maxValue) const {
    return Type == BonusType::Scaled ? int(int64_t(Value) * maxValue / 100) : Value;
}
int ToolboxModel::GetRequiredAmount(const PlaneStateModel& plane, int taskCost) const {
    const int64_t missing = (FeatureManager::UseSingleToolbox ? taskCost : plane.MaxEventPoints) - plane.CurrentServicePoints;
    const int worth = GetValue(plane.MaxEventPoints);
    const int64_t needed = worth > 0 ? (missing + worth - 1) / worth : 1;
    return int(std::max<int64_t>(1, std::min<int64_t>(needed, Amount)));
}

// ---- What the player has ----------------------------------------------------------------------------------------------------------------

static EventCardsData CardsFor(const std::string& eventCode) {
    auto player = PlayerBelongings::Current();
    if (!player) return {};
    const auto all = player->Record<OrderedMap<std::string, EventCardsData>>(record);
    auto found = all.find("e:" + eventCode);
    return found == all.end() ? EventCardsData() : found->second;
}
std::optional<ToolboxModel> EventCardsManager::GetToolboxForEvent(const std::string& eventCode) {
    for (auto& [id, amount] : CardsFor(eventCode).toolbox) if (amount > 0) return ToolboxModel(id, amount);
    return {};
}
int EventCardsManager::GetCardCountForPlaneInEvent(const std::string& airplaneId, const std::string& eventCode) {
    const auto cards = CardsFor(eventCode).plane;
    auto found = cards.find(airplaneId);
    return found == cards.end() ? 0 : found->second;
}
std::vector<std::pair<std::string, int>> EventCardsManager::GetCardsForPlane(const std::string& airplaneId) {
    std::vector<std::pair<std::string, int>> cards;
    auto player = PlayerBelongings::Current();
    if (!player) return cards;
    for (auto& [key, event] : player->Record<OrderedMap<std::string, EventCardsData>>(record)) {
        auto held = event.plane.find(airplaneId);
        if (held != event.plane.end()) cards.emplace_back(key.substr(key.find(':') + 1), held->second);
    }
    return cards;
}
std::optional<int> EventCardsManager::GetCardCostForPlaneInEvent(const std::string& airplaneId, const std::string& eventCode) {
    const auto event = LiveOps().GetEventWithCode(eventCode);
    const auto plane = event ? event->FindPlane(airplaneId) : nullptr;
    if (plane) return plane->CardCost;
    const auto airplane = CharterFleetManager::Instance().GetCharterAirplane(airplaneId);            // it may come again
    if (airplane) for (auto& cards : airplane->eventCards) if (cards.eventCode == eventCode) return cards.cardCost;
    return {};
}
std::vector<AirplaneCardInfo> EventCardsManager::GetCardsInfoForPlaneFromEvents(const std::string& airplaneId) {
    std::vector<AirplaneCardInfo> cards;
    for (auto& event : LiveOps().Events()) {
        const auto plane = event->HasEntered() ? event->FindPlane(airplaneId) : nullptr;
        if (plane && plane->CardCost > 0)
            cards.push_back({.cardCount = plane->CardCount, .cardCost = plane->CardCost, .eventCode = event->Code});
    }
    return cards;
}
std::optional<AirplaneCardInfo> EventCardsManager::GetBestCardInfo(const std::string& airplaneId) {
    std::optional<AirplaneCardInfo> best;
    float most = -1;
    for (auto& [event, count] : GetCardsForPlane(airplaneId)) {
        const auto cost = GetCardCostForPlaneInEvent(airplaneId, event);
        const float part = cost ? float(count) / float(std::max(*cost, 1)) : -1;
        if (part > most) {
            most = part;
            best = AirplaneCardInfo{.cardCount = count, .cardCost = *cost, .eventCode = event};
        }
    }
    return best;
}
bool EventCardsManager::HasAirplaneCards(const std::string& airplaneId) {
    return GetBestCardInfo(airplaneId) || !GetCardsInfoForPlaneFromEvents(airplaneId).empty();
}
void EventCardsManager::UpdateCharterFleetAirplanesWithEvent(const EventModel& event) {
    for (auto& plane : event.Planes)
        if (plane->CardCost > 0)
            CharterFleetManager::Instance().UpdateCards(
                plane->Code, {.cardCount = plane->CardCount, .cardCost = plane->CardCost, .eventCode = event.Code});
}
std::string EventCardsManager::GetAirplaneIdFromRewardId(const std::string& rewardId) {
    const size_t point = rewardId.rfind('.');
    return point == rewardId.npos || !point ? "" : rewardId.substr(point + 1);
}
void EventCardsManager::UseToolbox(const std::string& toolboxId, const std::string& airplaneId, int amount,
                                   Callback<> done, Callback<> failed) {
    LiveOpsEventManager::Instance().UseToolboxes(airplaneId, {{toolboxId, amount}}, done, failed);
}

}  // namespace game
