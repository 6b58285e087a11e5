#include "features/events/event_cards_manager.h"

#include "app/texts/localization.h"
#include "backend/requests/events.h"
#include "career/player_data.h"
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
ENGINE_AT_START((PlayerData::RecordUpdated.Add(nullptr, [](const std::string& key, const std::string&) {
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
    view.SortOrder = 99;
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
    view.SortOrder = 101;
}}, true))

// ---- A toolbox --------------------------------------------------------------------------------------------------------------------------

ToolboxModel::ToolboxModel(std::string id, int amount)
    : Id(std::move(id)), Type(Id.ends_with('%') ? BonusType::Scaled : BonusType::Fixed), Amount(amount) {
    const char* last = Id.data() + Id.size() - (Type == BonusType::Scaled);
    const auto [end, error] = std::from_chars(Id.data(), last, Value);
    if (error != std::errc() || end != last) LogError<EventCardsManager>("the toolbox \"" + Id + "\" holds no number of service points");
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
    auto player = PlayerData::Current();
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
std::string EventCardsManager::GetAirplaneIdFromRewardId(const std::string& rewardId) {
    const size_t point = rewardId.rfind('.');
    return point == rewardId.npos || !point ? "" : rewardId.substr(point + 1);
}
void EventCardsManager::UseToolbox(const std::string& toolboxId, const std::string& airplaneId, int amount,
                                   Callback<> done, Callback<> failed) {
    LiveOpsEventManager::Instance().UseToolboxes(airplaneId, {{toolboxId, amount}}, done, failed);
}

}  // namespace game
