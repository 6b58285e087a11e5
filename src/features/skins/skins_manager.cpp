#include "features/skins/skins_manager.h"

#include "aircraft/aircraft.h"
#include "app/texts/localization.h"
#include "assets/app_asset_bundles_manager.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/client/server_wait.h"
#include "backend/requests/skins.h"
#include "career/player_data.h"
#include "flight/replay/replay_serialization.h"
#include "model/localized.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(SkinSwitcher)

// What his airplanes wear is here before he sees them.
static Task<> DownloadWornSkins() {
    auto player = PlayerData::Current();
    std::vector<std::string> worn;
    for (auto& airplane : player ? player->GetUnlockedAirplanes() : std::vector<PlayerData::Airplane>())
        if (auto skin = player->GetCurrentSkinForAirplane(airplane->AirplaneID); !skin.empty()) worn.push_back(skin);
    for (auto& skin : worn) co_await SkinsManager::Instance().FetchSkin(skin);
}
ENGINE_AT_START((AppAssetBundlesManger::Required.push_back(DownloadWornSkins), true))

static std::string AirplaneOf(const std::string& skinId) { return skinId.substr(0, skinId.find('.')); }

std::vector<std::string> SkinsManager::GetSkinsList(const std::string& airplaneId) {
    auto ids = AppAssetBundlesManger::Instance().GetIds(BundleType::Skins);
    std::erase_if(ids, [&](auto& id) { return AirplaneOf(id) != airplaneId; });
    return ids;
}
bool SkinsManager::HasSkin(const std::string& skinId) {
    auto player = PlayerData::Current();
    auto* airplane = player ? player->GetAircraftStatisticFromID(AirplaneOf(skinId)) : nullptr;
    return skinId.empty() || (airplane && std::ranges::find(airplane->AvailableSkins, skinId) != airplane->AvailableSkins.end());
}
std::string SkinsManager::GetSkinName(const std::string& skinId) {
    if (skinId.empty()) return Localization::Get("skin_default");
    const std::string paint = skinId.substr(skinId.find('.') + 1);
    const auto skin = Instance().GetSkinData(skinId);
    const LocalizationData name = skin ? skin->SkinName() : LocalizationData{"skin_" + Lower(paint), paint};
    return Localized(name.Key, name.Fallback);         // a new paint may be here before its name in this language
}

std::shared_ptr<SkinDataSO> SkinsManager::GetSkinData(const std::string& skinId) const {
    auto known = m_skins.find(skinId);
    return known == m_skins.end() ? nullptr : known->second;
}
Task<std::shared_ptr<SkinDataSO>> SkinsManager::FetchSkin(std::string skinId) {
    if (auto known = GetSkinData(skinId)) co_return known;
    auto data = co_await AppAssetBundlesManger::Instance().RequestBundle(BundleType::Skins, skinId);
    auto skin = data ? data->First<SkinDataSO>() : nullptr;
    if (!skin) LogWarning("Could not load AB for skin id " + skinId);
    else m_skins.emplace(skinId, skin);
    co_return skin;
}

Task<> SkinsManager::FetchSkinsOf(std::vector<Reward> rewards) {
    for (auto& reward : rewards) if (reward.clientRewardType == RewardType::AirplaneSkin) co_await FetchSkin(reward.itemId);
}

void SkinsManager::TrySelectSkin(const std::string& airplaneId, const std::string& skinId, Callback<> onSelectSuccess, Callback<> onError) {
    auto server = ServerPlayFab::current();
    if (!server) return onError();
    const ServerWait wait(onError);
    const Callback<const BaseResponse<NoResult>&> worn{this, [=, this](auto&) {
        onSelectSuccess();
        SkinChanged(airplaneId, skinId);
    }};
    const Callback<const BackendError&> refused{this, [=](auto&) { onError(); }};
    ServerRequestReadOnlyData<>(*server).Request(
        "AirplanesToggleSkin", Json(ToggleSkinRequest{airplaneId, skinId}), {{"StatAircrafts"}}, wait.Then(worn), wait.Then(refused));
}

// ---- On a model -------------------------------------------------------------------------------------------------------------------------

static Task<> Wear(Ref<Node> model, std::string skinId) {
    auto skin = co_await SkinsManager::Instance().FetchSkin(skinId);
    if (model && skin && skin->SkinMaterial()) Aircraft::WearLivery(*model, *skin->SkinMaterial());
}

// The player flies for his own airline, or for others in theirs. A recorded flight of somebody shows what he wore.
ENGINE_AT_START((Aircraft::Painted.Add(nullptr, [](Aircraft& aircraft) {
    auto player = PlayerData::Current();
    Node& model = aircraft.goModel ? *aircraft.goModel : *aircraft.node;
    auto recorded = RW_Main::Activity || !RW_Main::ReplaySer ? nullptr : RW_Main::ReplaySer->playerAirlineData;
    if (recorded && !recorded->Skin.empty()) Wear(&model, recorded->Skin);
    const auto flight = RW_Main::Activity ? RW_Main::Activity->Flight : nullptr;
    if (player && flight && flight->carrierFsCode == player->AirlineID() && !model.Get<SkinSwitcher>())
        model.Add<SkinSwitcher>().Initialize(aircraft.ID);
}), true))

void SkinSwitcher::OnCreate() {
    SkinsManager::Instance().SkinChanged.Add(this, [this](const std::string& airplaneId, const std::string& skinId) {
        if (airplaneId == m_airplaneId) SetSkinByName(skinId);
    });
}
void SkinSwitcher::Initialize(const std::string& airplaneId) {
    m_airplaneId = airplaneId;
    auto player = PlayerData::Current();
    const std::string skin = player ? player->GetCurrentSkinForAirplane(airplaneId) : "";
    if (!skin.empty()) SetSkinByName(skin);
}
Task<> SkinSwitcher::SetSkinByName(std::string skinId) {
    m_skinId = skinId;
    if (skinId.empty()) co_return SetDefaultSkin();
    const Ref<SkinSwitcher> self = this;
    auto skin = co_await SkinsManager::Instance().FetchSkin(skinId);
    if (!self || m_skinId != skinId) co_return;        // it has gone, or wears something else by now
    if (skin && skin->SkinMaterial()) Aircraft::WearLivery(*node, *skin->SkinMaterial());
    else SetDefaultSkin();
}
void SkinSwitcher::SetDefaultSkin() {
    auto player = PlayerData::Current();
    if (!player || !player->userAirlineData) return;
    const auto& airline = *player->userAirlineData;
    for (auto& part : node->GetAllBelow<MeshRenderer>())
        Aircraft::ChangeMaterialColors(*part, airline.Color1(), airline.Color2(), airline.Color3());
}

}  // namespace game
