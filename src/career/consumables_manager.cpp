#include "career/consumables_manager.h"

#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests/economy.h"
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

// They are told apart by their colour and sign.
std::string ConsumablesManager::GetPicture(const std::string& code) {
    static constexpr std::pair<const char*, const char*> tickets[] = {
        {"skip_simple_activity", "Flight"}, {"skip_full_activity", "LongFlight"}, {"skip_taxi", "Taxi"}, {"reduce_license_time", "Time"},
        {"buy_airplane", "Airplane"}, {"skill_token", "Skill"}, {"rewind_time", "Rewind"}};
    for (auto& [ticket, name] : tickets) if (code.substr(0, code.find('.')) == ticket) return std::string("Pictures/Things/Ticket") + name;
    return {};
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
