#include "features/lootboxes/lootboxes_manager.h"

#include "app/texts/localization.h"
#include "backend/client/server_request.h"
#include "backend/client/server_wait.h"
#include "backend/client/utils_api.h"
#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "features/lootboxes/lootbox_collect_content.h"
#include "features/lootboxes/lootbox_preview_tooltip.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

ENGINE_AT_START(InitialData::Join("LootBoxes.GetAllDetails", [] { return &LootboxesManager::Instance(); }))

// ---- How they look ----------------------------------------------------------------------------------------------------------------------

const LootboxConfig& LootboxConfig::Of(const std::string& icon) {
    static const auto all = [] {
        std::vector<LootboxConfig> rows;
        Resources::Read("Lootboxes", rows);
        return rows;
    }();
    auto row = std::ranges::find_if(all, [&](auto& row) { return icon.find(row.id) != icon.npos; });
    return row == all.end() ? all.at(0) : *row;
}
std::string LootboxConfig::Name() const { return Localization::Get(key + "_name"); }
std::string LootboxConfig::Subheading() const { return Localization::Get(key + "_subheading"); }
std::string LootboxConfig::Description() const { return Localization::Get(key + "_description"); }

static void Describe(ResourceViewData& view) {
    auto* details = LootboxesManager::Instance().GetLootboxDetails(view.itemId);
    const auto& look = LootboxConfig::Of(details ? details->icon : view.itemId);
    view.Name = look.Name();
    view.Subheading = look.Subheading();
    view.Description = look.Description();
    view.Picture = look.picture;
    view.SortOrder = 100;
}
ENGINE_AT_START(
    (RewardKind::Of(RewardType::LootBox) = {.describe = Describe,
         .isAvailable = [](const Reward& reward) { return LootboxesManager::Instance().GetLootboxDetails(reward.itemId) != nullptr; },
         .receive = [] { LootboxesManager::Instance().CheckUnopenedLootboxes(); },
         .showDetails = [](const Reward& reward, const RectTransform& slot) { LootboxPreviewTooltip::ShowDetailsUI(reward.itemId, slot); }},
        true))

// ---- What may be in them ----------------------------------------------------------------------------------------------------------------

const LootboxPreviewData* LootboxesManager::GetLootboxDetails(const std::string& id) const {
    auto known = m_details.find(id);
    return known == m_details.end() ? nullptr : &known->second;
}
bool LootboxesManager::TryProcessResponse(const std::string& response) {
    for (auto& box : ParseJson<std::vector<LootboxPreviewData>>(response)) m_details.emplace(box.id, box);
    return true;
}
void LootboxesManager::FetchLootboxDetails(const std::string& id, Callback<const LootboxPreviewData&> success) {
    if (auto* known = GetLootboxDetails(id)) return success(*known);
    auto server = ServerPlayFab::current();
    if (!server) return;
    ServerRequest<std::vector<LootboxPreviewData>>(*server).Request("LootBoxes.GetDetails", Json(LootboxesRequest{{id}}),
        {this, [=, this](const std::vector<LootboxPreviewData>& boxes) {
            for (auto& box : boxes) m_details[box.id] = box;
            if (!boxes.empty()) success(boxes[0]);
        }});
}

// ---- Opened, one after the other --------------------------------------------------------------------------------------------------------

static const LootboxStateData* FirstClosed() {
    auto player = PlayerData::Current();
    if (player) for (auto& box : player->Lootboxes) if (IsClosed(box)) return &box;
    return nullptr;
}
std::optional<Reward> LootboxesManager::NextBox() {
    auto* box = FirstClosed();
    return box ? std::optional(Reward{RewardType::LootBox, 1, box->id}) : std::nullopt;
}

void LootboxesManager::CheckUnopenedLootboxes(Callback<> nothingToClaim) {
    if (IsCollecting()) return;                       // its turn comes
    if (HasUnopenedLootboxes()) OpenNext(); else nothingToClaim();
}
void LootboxesManager::OpenNext() {
    auto server = ServerPlayFab::current();
    if (!server) return;
    m_collecting = FirstClosed()->id;
    const ServerWait wait({this, &LootboxesManager::Failed});
    ServerRequestReadOnlyData<LootboxRewardsData>(*server).Request("LootBoxes.ClaimRewards", Json(LootboxesRequest{{m_collecting}}),
        PlayerData::RefreshablePlayerDataKeys,
        wait.Then(Callback<const BaseResponse<LootboxRewardsData>&>(
            this, [this, id = m_collecting](auto& answer) { Opened(id, answer.Result); })),
        wait.Then(Callback<const BackendError&>(this, [this, server](auto&) {
            Failed();
            server->utilsAPI->GetReadonlyData(
                {"LootBoxes"}, {this, &LootboxesManager::Explain}, {this, [this](const BackendError&) { Explain({}); }});
        })));
}
void LootboxesManager::Opened(const std::string& id, const LootboxRewardsData& rewards) {
    auto page = rewards.rewardTotals.empty() ? Ref<LootboxCollectContent>()
        : ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<LootboxCollectContent>("LootboxCollectContent");
    if (!page) return OnCollectionContentClosed();
    page->InitializeView(GetLootboxDetails(id), rewards);
    page->Show();
}
// Another device may have opened it.
void LootboxesManager::Explain(const OrderedMap<std::string, Json>& records) {
    auto player = PlayerData::Current();
    auto ui = ApplicationContext::current()->ui();
    if (!player) return;
    const auto closed = [&] { return std::ranges::count_if(player->Lootboxes, IsClosed); };
    const auto before = closed();
    player->UpdateReadOnlyData(records, false);
    if (closed() == before) {
        ui->ShowOverlayMessageKey({.message = "popup_apierror_title", .layout = OverlayMessage::Layout::ERROR});
        return;
    }
    ui->ShowToastMessage("check-circle", Localization::Get("collected_before"));
    CheckUnopenedLootboxes();                          // the others are still his
}
void LootboxesManager::Failed() {
    m_collecting.clear();
    OnLastLootboxCollected();
}
void LootboxesManager::OnCollectionContentClosed() {
    m_collecting.clear();
    if (HasUnopenedLootboxes()) return OpenNext();
    OnLastLootboxCollected();
    AnnoyingPopupsManager::DequeuePopup();
}

// Boxes that nobody has opened yet greet the player at home: the game may have been closed before their turn.
class LootboxesAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
public:
    bool CanShowPopup() override { return LootboxesManager::HasUnopenedLootboxes(); }
protected:
    void ShowPopup() override { LootboxesManager::Instance().CheckUnopenedLootboxes(); }
};
static const auto before = AnnoyingPopupsManager::Join<LootboxesAnnoyingPopupProvider>(AnnoyingPopupsManager::Turn::Lootboxes);

// An event that is over pays when its turn comes. Behind a box, who leaves the game there would never read what he has won.
ENGINE_AT_START((AnnoyingPopupsManager::IsOpeningBox = [] { return LootboxesManager::Instance().IsCollecting(); }, true))

}  // namespace game
