/*
 * Keeps a player's cards and toolboxes per event, under a key made of "e:" and the code of the
 * event. The two givers take item ids apart and add to those counts, and enough cards are turned
 * into a charter airplane at once. UseToolboxes draws on the same counts and turns them into
 * service points for an airplane of a running event.
 */
#include "backend/host/function.h"
#include "backend/host/player_event.h"
#include "backend/requests/events.h"

// What is good for one event alone: cards of an airplane that can be won in it, "e:special_delivery.A321F", and toolboxes,
// "toolbox.25%.e:island_hopper".
namespace game {

// Whoever has enough of them has the airplane.
GIVE(RewardType::AirplaneCard)(HostPlayer& player, const Reward& reward) {
    const size_t point = reward.itemId.rfind('.');
    if (!reward.itemId.starts_with("e:") || point == reward.itemId.npos) player.Refuse("there is no card " + reward.itemId);
    const std::string event = reward.itemId.substr(0, point), airplane = reward.itemId.substr(point + 1);
    int& cards = PlayerEvent::Cards(player)[event].plane[airplane];
    cards += RoundToInt(reward.value);

    const auto& fleet = player.titles.charterFleet.airplanes;
    auto charter = fleet.find(airplane);
    if (charter == fleet.end() || player.Owns(airplane)) return;
    // The first option with a price in cards of this event that he can pay is taken, and the rest
    // stays with him: 12 cards at a price of 10 leave 2. Prices below 1 are passed over, or the
    // airplane would cost nothing.
    for (auto& option : charter->second.purchaseOptions) {
        for (auto& price : option.cards) {
            if ("e:" + price.eventCode != event || price.cardCost < 1 || cards < price.cardCost) continue;
            cards -= price.cardCost;
            return player.Give({RewardType::GetAirplaneCharterFleet, 1, option.optionId});
        }
    }
};

GIVE(RewardType::Toolbox)(HostPlayer& player, const Reward& reward) {
    const size_t first = reward.itemId.find('.'), last = reward.itemId.rfind(".e:");
    if (last == reward.itemId.npos || first >= last) player.Refuse("there is no toolbox " + reward.itemId);
    // In "toolbox.25%.e:island_hopper" the first point is at 7 and ".e:" at 11, so the kind is
    // "25%" and the event "e:island_hopper".
    const std::string kind = reward.itemId.substr(first + 1, last - first - 1), event = reward.itemId.substr(last + 1);
    PlayerEvent::Cards(player)[event].toolbox[kind] += RoundToInt(reward.value);
};

// "200" adds so many service points, "25%" a share of a full airplane.
static int64_t WorthOf(const std::string& toolbox, int64_t full) {
    // atoi stops at the percent sign. With a full service of 400, "25%" is worth 25 * 400 / 100 =
    // 100 points.
    const int64_t value = std::max(0, std::atoi(toolbox.c_str()));
    return toolbox.ends_with('%') ? value * full / 100 : value;
}
SERVE("Events.Assignment.UseToolboxes")(HostPlayer& player, const EventToolboxesRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    PlaneStateData& plane = event.UsablePlane(*event.Find(), in.AirplaneId);
    const int64_t full = event.FullService(event.Plane(in.AirplaneId));
    for (auto& [kind, count] : in.Toolboxes) {
        int& owned = PlayerEvent::Cards(player)["e:" + event.Event().Code].toolbox[kind];
        if (count < 1 || owned < count) player.Refuse("not so many toolboxes of " + kind);
        owned -= count;
        plane.CurrentServicePoints += count * WorthOf(kind, full);
    }
    // The cap comes after the last kind, so points beyond full service are lost although their
    // toolboxes are spent.
    plane.CurrentServicePoints = std::min(plane.CurrentServicePoints, full);
    return event.ServiceOf(plane);
};

}  // namespace game
