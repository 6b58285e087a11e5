#include "features/inbox/inbox_manager.h"

#include "app/texts/localization.h"
#include "backend/client/server_request.h"
#include "backend/client/utils_api.h"
#include "career/player_data.h"
#include "features/inbox/teaser_message_popup.h"
#include "foundation/feature_manager.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

ENGINE_AT_START(InitialData::Join("Messages.Placement.GetMessages", [] { return &InboxManager::Instance(); }))

struct InboxAnnoyingPopupProvider : AnnoyingPopupProviderBase {
    bool CanShowPopup() override { return !isShown && InboxManager::Instance().HasMessageForPlacement(OfferPlacementType::Startup); }
    void TryShowPopup(Callback<> moveToNextProvider) override {
        if (InitialData::hasEnded) AnnoyingPopupProviderBase::TryShowPopup(moveToNextProvider);
        else InboxManager::Instance().GreetOnceItIsHere();
    }
    void ShowPopup() override {
        isShown = true;
        InboxManager::Instance().TryShowMessageForPlacement(OfferPlacementType::Startup);
    }
    bool isShown = false;
};
[[maybe_unused]] static const auto before = AnnoyingPopupsManager::Join<InboxAnnoyingPopupProvider>(AnnoyingPopupsManager::Turn::Inbox);

InboxManager::InboxManager() { Initialize(nullptr, UI()); }
bool InboxManager::IsEnabled() const { return FeatureManager::IsInboxEnabled; }

// ---- What there is ------------------------------------------------------------------------------------------------------

bool InboxManager::TryProcessResponse(const std::string& response) {
    m_cachedMessages.clear();                          // somebody else may have logged in
    m_cachedPlacements.clear();
    if (IsEnabled()) Keep(OfferPlacementType::Startup, ParseJson<MessagesForPlacementData>(response));
    return true;
}
void InboxManager::Keep(OfferPlacementType placement, const MessagesForPlacementData& data) {
    m_cachedPlacements[placement] = data.MessageIds;
    for (auto& message : data.Messages) m_cachedMessages[message.Id] = message;
}
void InboxManager::GetMessagesForPlacement(OfferPlacementType placement, Callback<> done) {
    auto server = ServerPlayFab::current();
    if (!IsEnabled() || !server) return done();
    ServerRequest<MessagesForPlacementData>(*server).Request("Messages.Placement.GetMessages",
        Json(MessagesForPlacementRequest{int(placement), m_cachedPlacements[placement]}),
        {this, [=, this](const MessagesForPlacementData& data) { Keep(placement, data); }}, {}, done);
}
void InboxManager::GetAllMessages(Callback<> done) {
    auto server = ServerPlayFab::current();
    if (!IsEnabled() || !server) return done();
    ServerRequest<std::vector<MessageData>>(*server).Request("Messages.GetAllData", Json(AllMessagesRequest()),
        {this,
            [this](const std::vector<MessageData>& all) {
                for (auto& message : all) m_cachedMessages[message.Id] = message;
                m_cachedPlacements.clear();
                for (auto& [id, message] : m_cachedMessages)
                    for (int placement : message.Placements) m_cachedPlacements[OfferPlacementType(placement)].push_back(id);
            }},
        {}, done);
}

// ---- On screen ----------------------------------------------------------------------------------------------------------

// The home page may be quicker than its mail, and the other greetings come after that. Who uses the page by then is left in peace, and
// greeted when he comes home again: a letter would lie under his finger.
void InboxManager::GreetOnceItIsHere() {
    m_isHomeUsed = false;
    if (!std::exchange(m_isAwaited, true)) AwaitMail();
}
Task<> InboxManager::AwaitMail() {
    while (!InitialData::hasEnded) {
        m_isHomeUsed |= !Input::Touches().empty();
        co_await NextFrame();
    }
    m_isAwaited = false;
    if (!m_isHomeUsed) AnnoyingPopupsManager::DequeuePopup();
}

bool InboxManager::HasMessageForPlacement(OfferPlacementType placement) const {
    auto known = m_cachedPlacements.find(placement);
    return known != m_cachedPlacements.end() && !known->second.empty();
}
void InboxManager::TryShowMessageForPlacement(OfferPlacementType placement) {
    const MessageData* best = nullptr;
    for (auto& id : m_cachedPlacements[placement]) {
        auto message = m_cachedMessages.find(id);
        if (message == m_cachedMessages.end())
            LogInfo("Tries to show message which is not in cache. Needs to download this message before showing it | " + id);
        else if (!best || message->second.Priority > best->Priority) best = &message->second;
    }
    auto popup = best ? m_uiManager->GetOrLoadContentForCurrentPageFromTemplate<TeaserMessagePopup>() : nullptr;
    if (!popup) return AnnoyingPopupsManager::DequeuePopup();
    popup->Initialize(*best);
    popup->Show();
}

void InboxManager::MarkAsSeen(const std::string& messageId, std::optional<std::string> button) {
    auto server = ServerPlayFab::current();
    if (IsEnabled() && server)
        ServerRequestReadOnlyData<>(*server).Request(
            "Messages.MarkAsSeen", Json(MessagesAsSeenRequest{{{messageId, std::move(button)}}}), {});
}

// He may have taken the gift on another device: then it is his already, but this one hasn't heard of it.
static void LookForGift() {
    ServerPlayFab::current()->utilsAPI->GetReadonlyData(PlayerBelongings::RefreshablePlayerDataKeys,
        {nullptr, [](const UtilsAPI::Records& records) {
            if (auto player = PlayerData::Current()) player->UpdateReadOnlyData(records, false);
            if (auto ui = UI()) ui->ShowToastMessage("check-circle", Localization::Get("collected_before"));
        }}, {nullptr, [](const BackendError&) {}});
}
void InboxManager::TryClaimRewards(const std::string& messageId, Callback<const std::vector<Reward>&> done) {
    auto fail = [=] {
        LogInfo("Message reward cannot be claimed for message " + messageId);
        done({});
    };
    auto server = ServerPlayFab::current();
    if (!IsEnabled() || !server) return fail();
    ServerRequestReadOnlyData<MessageClaimRewardsResponse>(*server).Request("Messages.ClaimRewards", Json(MessageClaimRequest{messageId}),
        PlayerBelongings::RefreshablePlayerDataKeys,
        {this, [=](const BaseResponse<MessageClaimRewardsResponse>& answer) { done(answer.Result.rewardTotals); }},
        {this, [=](const BackendError&) { fail(), LookForGift(); }});
}

}  // namespace game
