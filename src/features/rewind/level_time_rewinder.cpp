#include "features/rewind/level_time_rewinder.h"

#include "aircraft/systems/wheel.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests/economy.h"
#include "backend/titledata/shop_data.h"
#include "career/player_wallet.h"
#include "flight/levels/level_live_base.h"

namespace game {

LevelTimeRewinder::RewindSettings LevelTimeRewinder::Settings() {
    RewindSettings settings;
    if (auto* ticket = ConsumablesManager::GetModelData(Ticket)) FromJson(ticket->settings, settings);
    return settings;
}
int LevelTimeRewinder::Owned() { return ConsumablesManager::Amount(Ticket); }
int LevelTimeRewinder::Price() { auto* ticket = ConsumablesManager::GetModelData(Ticket); return ticket ? ticket->priceHC : 0; }
bool LevelTimeRewinder::IsAffordable() {
    auto player = PlayerWallet::Current();
    return Owned() > 0 || (player && Price() > 0 && player->userCurrency->Get(CurrencyType::HC) >= Price());
}
static float BackTo(const Level_Replay& level) {       // 0 to 1 of what is recorded
    return LevelTimeRewinder::GetNormalizedTime(level.RecordedSeconds(), float(LevelTimeRewinder::Settings().RewindValue));
}
bool LevelTimeRewinder::IsUseful() {
    const auto* level = Live();
    if (!level || !level->IsFlown() || level->marks.SkippedTaxi) return false;
    if (level->AircraftStatus() == Level_LiveBase::Status::PARKED) return false;

    constexpr float enough = 3;                        // seconds
    return level->RecordedSeconds() > enough && level->MetresSince(BackTo(*level)) > 1;
}
bool LevelTimeRewinder::HelpsUnharmed() { return IsUseful() && Live()->CanDoBetterFrom(BackTo(*Live())); }

float LevelTimeRewinder::GetNormalizedTime(float recorded, float back) {
    return recorded > 0 ? glm::clamp((recorded - back) / recorded, 0.01f, 1.f) : 1;
}

static Task<> GoBack(Ref<Level_Replay> level) {
    Wheel::IsRewinding = true;                         // until its wheels know where they are
    level->RewindTime(BackTo(*level));
    do co_await NextFrame(); while (Master::Paused());                   // he may have paused before the answer came
    Wheel::IsRewinding = false;
}

// Without it the ticket would come back with the next login.
static void TellServer(bool hasWorked) {
    if (auto server = ServerPlayFab::current())
        ServerRequestReadOnlyData<>(*server).Request("Consumables.EndRewind", Json(EndRewindRequest{hasWorked}), {{"Consumables"}}, {});
}
bool LevelTimeRewinder::Rewind() {
    const bool goesBack = IsUseful();
    if (goesBack) GoBack(Live());
    TellServer(goesBack);
    return goesBack;
}
void LevelTimeRewinder::GiveBack() { TellServer(false); }

}  // namespace game
