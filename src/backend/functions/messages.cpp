#include "backend/requests/messages.h"

#include "backend/host/function.h"

// The inbox. A message comes from a level or a day on, and stays until it was read; one with a gift until that is taken.
namespace game {

struct MessageRow : MessageData {
    int FromLevel = 0, FromDay = 0;                   // days after the player's first one
    FIELDS(BASE(MessageData), FromLevel, FromDay)
};
struct InboxRecord {
    int Since = 0;                                    // when the player first came, seconds since 1970
    std::vector<std::string> Done;
    FIELDS(Since, Done)
};

static const std::vector<MessageRow>& Rows(const HostPlayer& player) { return player.titles.Table<std::vector<MessageRow>>("Messages"); }
static InboxRecord& Inbox(HostPlayer& player) {
    auto& inbox = *player.Record<InboxRecord>("Inbox", HostPlayer::Own);
    if (!inbox.Since) inbox.Since = player.now;
    return inbox;
}
// Who plays in the evening and comes back the next one, a little earlier, comes on another day.
static int DaysHere(HostPlayer& player) {
    constexpr int earlier = 8 * 3600, day = 86400;
    return (player.now - Inbox(player).Since + earlier) / day;
}
static bool IsThere(HostPlayer& player, const MessageRow& message) {
    return player.Level() >= message.FromLevel && DaysHere(player) >= message.FromDay && std::ranges::find(Inbox(player).Done, message.Id) == Inbox(player).Done.end();
}

SERVE("Messages.Placement.GetMessages")(HostPlayer& player, const MessagesForPlacementRequest& in) {
    MessagesForPlacementData answer;
    for (auto& message : Rows(player)) {
        if (std::ranges::find(message.Placements, in.PlacementId) == message.Placements.end() || !IsThere(player, message)) continue;
        answer.MessageIds.push_back(message.Id);
        if (std::ranges::find(in.KnownMessages, message.Id) == in.KnownMessages.end()) answer.Messages.push_back(message);
    }
    return answer;
};
SERVE("Messages.GetAllData")(HostPlayer& player, const AllMessagesRequest&) {
    std::vector<MessageData> all;
    for (auto& message : Rows(player)) if (IsThere(player, message)) all.push_back(message);
    return all;
};
SERVE("Messages.MarkAsSeen")(HostPlayer& player, const MessagesAsSeenRequest& in) {
    for (auto& seen : in.Messages) {
        auto* message = FindIn(Rows(player), &MessageData::Id, seen.id);
        if (message && message->Rewards.empty() && IsThere(player, *message)) Inbox(player).Done.push_back(seen.id);
    }
};
SERVE("Messages.ClaimRewards")(HostPlayer& player, const MessageClaimRequest& in) {
    auto* message = FindIn(Rows(player), &MessageData::Id, in.MessageId);
    if (!message || !IsThere(player, *message)) player.Refuse("there is nothing to claim from " + in.MessageId);
    MessageClaimRewardsResponse answer;
    for (auto& reward : message->Rewards) {
        player.Give(reward);
        answer.rewardTotals.push_back(reward);
    }
    Inbox(player).Done.push_back(in.MessageId);
    return answer;
};

}  // namespace game
