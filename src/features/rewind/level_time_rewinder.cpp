#include "features/rewind/level_time_rewinder.h"

#include "aircraft/systems/wheel.h"
#include "backend/titledata/shop_data.h"
#include "career/player_wallet.h"
#include "flight/levels/level_replay.h"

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
bool LevelTimeRewinder::IsUseful() {
    constexpr float enough = 3;                        // seconds
    auto* level = dynamic_cast<Level_Replay*>(Level::ActiveLevel.Get());
    const float recorded = level ? level->RecordedSeconds() : 0;
    return recorded > enough && level->MetresSince(GetNormalizedTime(recorded, float(Settings().RewindValue))) > 1;
}

float LevelTimeRewinder::GetNormalizedTime(float recorded, float back) {
    return recorded > 0 ? glm::clamp((recorded - back) / recorded, 0.01f, 1.f) : 1;
}

static Task<> GoBack(Ref<Level_Replay> level, float seconds) {
    Wheel::IsRewinding = true;                         // until its wheels know where they are
    level->RewindTime(LevelTimeRewinder::GetNormalizedTime(level->RecordedSeconds(), seconds));
    co_await NextFrame();
    Wheel::IsRewinding = false;
}
void LevelTimeRewinder::Rewind() {
    if (Ref<Level_Replay> level = dynamic_cast<Level_Replay*>(Level::ActiveLevel.Get())) GoBack(level, float(Settings().RewindValue));
}

}  // namespace game
