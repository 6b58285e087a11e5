#pragma once
#include "backend/client/game_initializer.h"
#include "backend/requests/messages.h"
#include "career/common_player_model.h"
#include "foundation/manager_base.h"

namespace game {

// Messages that the airline sends the player. The first of them greets him on the home page, once a run.
class InboxManager : public ManagerBase<InboxManager>, public IInitialDataRequester {
public:
    InboxManager();
    bool IsEnabled() const override;
    bool HasMessageForPlacement(OfferPlacementType placement) const;
    void TryShowMessageForPlacement(OfferPlacementType placement);       // the most important one; without any the next greeting comes
    void GreetOnceItIsHere();                         // the mail of the start is still on its way
    void GetMessagesForPlacement(OfferPlacementType placement, Callback<> done);
    void GetAllMessages(Callback<> done);

    void MarkAsSeen(const std::string& messageId, std::optional<std::string> button = {});       // by which it was closed
    // Calls back whether it was paid or not.
    void TryClaimRewards(const std::string& messageId, Callback<const std::vector<Reward>&> done);

    Json Parameters() const override { return Json(MessagesForPlacementRequest{int(OfferPlacementType::Startup)}); }
    bool TryProcessResponse(const std::string& response) override;

private:
    void Keep(OfferPlacementType placement, const MessagesForPlacementData& data);
    Task<> AwaitMail();
    bool m_isAwaited = false, m_isHomeUsed = false;
    std::map<std::string, MessageData> m_cachedMessages;
    std::map<OfferPlacementType, std::vector<std::string>> m_cachedPlacements;       // ids, in the server's order
};

}  // namespace game
