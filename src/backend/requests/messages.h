#pragma once
#include "model/reward.h"
#include "ui/localization_tuple.h"

// The inbox: what its messages say, show and bring.
namespace game {

ENUM(MessageType, General = 1, FlightPass)
ENUM(MessageStringPlacement, Title = 1, Subtitle, Message, CornerBadgeTopLeft, CornerBadgeTopRight, CornerBadgeBottomLeft,
    CornerBadgeBottomRight, FooterBadgeArrowLeft, FooterBadgeArrowRight, RewardContainerTitle)
ENUM(MessageImagePlacement, HeaderIcon = 1, FooterBadgeArrowLeft, FooterBadgeArrowRight)
ENUM(MessageImageSource, Sprite = 1, SceneObject, AssetBundle, Url)
ENUM(MessageButtonType, Blue = 1, Green, Yellow, Gold)
ENUM(MessageButtonActionType, GoToView = 1, Claim = 3)

struct MessageStringData : LocalizationTuple { MessageStringPlacement Type{}; FIELDS(BASE(LocalizationTuple), Type) };
struct MessageImageData {
    MessageImagePlacement Type{};
    MessageImageSource AssetType{};
    std::string ItemId;                               // one of those that the game knows
    FIELDS(Type, AssetType, ItemId)
};
struct MessageButtonActionData {
    MessageButtonActionType Type{};
    std::string ItemId;                               // a link, which opens once the rewards are claimed
    Json Data;
    FIELDS(Type, ItemId, Data)
};
struct MessageButtonData {
    std::string Code;
    MessageButtonType Type{};                         // its colour
    LocalizationTuple Text;
    MessageButtonActionData Action;
    FIELDS(Code, Type, Text, Action)
};
struct MessageRewardData : Reward { int Priority = 0; FIELDS(BASE(Reward), Priority) };              // from 1 on it is shown large

struct MessageData {
    std::string Id;
    MessageType Type = MessageType::General;
    int Priority = 0;                                 // the highest is shown
    std::vector<MessageStringData> Strings;
    std::optional<std::vector<MessageImageData>> Images;
    std::vector<MessageButtonData> Buttons;
    std::vector<MessageRewardData> Rewards;
    std::vector<int> Placements;                      // where it may appear: OfferPlacementType
    bool CanClaim = false;
    Json Data;                                        // of its type
    FIELDS(Id, Type, Priority, Strings, Images, Buttons, Rewards, Placements, CanClaim, Data)
};
struct FlightPassPayloadData {                        // the data of a message about the flight pass
    int seasonNumber = 0;
    std::string seasonName;
    int64_t seasonEnd = 0;                            // seconds since 1970
    float discount = 0;
    FIELDS(seasonNumber, seasonName, seasonEnd, discount)
};

struct AllMessagesRequest { bool ShouldTidyUp = false; FIELDS(ShouldTidyUp) };
struct MessagesForPlacementRequest { int PlacementId = 0; std::vector<std::string> KnownMessages; FIELDS(PlacementId, KnownMessages) };
struct MessagesForPlacementData {
    std::vector<std::string> MessageIds;              // all of the place, in order
    std::vector<MessageData> Messages;                // those that the game does not know yet
    FIELDS(MessageIds, Messages)
};
struct MessagesAsSeenRequestItem { std::string id; std::optional<std::string> button; FIELDS(id, button) };
struct MessagesAsSeenRequest { std::vector<MessagesAsSeenRequestItem> Messages; FIELDS(Messages) };
struct MessageClaimRequest { std::string MessageId; FIELDS(MessageId) };
struct MessageClaimRewardsResponse { std::vector<Reward> rewardTotals; FIELDS(rewardTotals) };

}  // namespace game
