#include "career/consumables_manager.h"

#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests.h"
#include "backend/titledata/datasets.h"
#include "career/player_data.h"
#include "foundation/feature_manager.h"

namespace game {

bool ConsumablesManager::IsActive() {
    auto player = PlayerData::Current();
    return FeatureManager::IsConsumablesEnabled && player && player->IsTutorialCompleted();
}
const ConsumableModelData* ConsumablesManager::GetModelData(const std::string& code) {
    if (auto tables = Datasets::current()) for (auto& known : tables->ConsumableConfigs) if (known->code == code) return &*known;
    return nullptr;
}

static void Send(const char* function, const ConsumableRequest& what, Callback<> success, Callback<> failure) {
    auto server = ServerPlayFab::current();
    if (!server) return failure();
    ServerRequestReadOnlyData<Success>(*server).Request(function, Json(what), {{"Consumables"}},
        {nullptr, [=](const BaseResponse<Success>& answer) { if (answer.Result.Success) success(); else failure(); }},
        {nullptr, [=](const BackendError&) { failure(); }});
}
void ConsumablesManager::UseConsumable(const std::string& code, Callback<> success, Callback<> failure) {
    Send("Consumables.Use", {code, 1}, std::move(success), std::move(failure));
}
void ConsumablesManager::BuyConsumable(const std::string& code, Callback<> success, Callback<> failure) {
    Send("Consumables.Buy", {code, 1, true}, std::move(success), std::move(failure));
}

}  // namespace game
