#pragma once
#include "career/player_belongings.h"
#include "career/player_wallet.h"
#include "foundation/feature_manager.h"
#include "world/flights/player_career.h"

namespace game {

// What a premium account multiplies rewards by, as things are now. Raw: whether the player has one or not.
struct PremiumAccountManager {
    static bool HasPacc() { return FeatureManager::HasPacc && PlayerWallet::Current() && PlayerWallet::Current()->HasPacc(); }

    static float RawContractMultiplier() { return FullPremiumAccount().ContractMultiplier; }
    static float RawWorkerMultiplier() { return FullPremiumAccount().WorkerMultiplier; }
    static float RawMissionMultiplier() { return FullPremiumAccount().MissionMultiplier; }
    static float RawEventPointsMultiplier() { return FullPremiumAccount().EventPointsMultiplier; }
    static float ContractMultiplier() { return HasPacc() ? RawContractMultiplier() : 1; }
    static float WorkerMultiplier() { return HasPacc() ? RawWorkerMultiplier() : 1; }
    static float MissionMultiplier() { return HasPacc() ? RawMissionMultiplier() : 1; }
    static float EventPointsMultiplier() { return HasPacc() ? RawEventPointsMultiplier() : 1; }
};

// The boosters of live events that the player has.
struct BoostersManager {
    static const BoosterData* FindBooster(BoosterType type, const std::string& refId) {                  // null: none; one may be over
        auto player = PlayerBelongings::Current();
        if (!player) return nullptr;
        auto found = std::ranges::find_if(player->Boosters, [&](auto& one) { return one.type == type && one.ref == refId; });
        return found == player->Boosters.end() ? nullptr : &*found;
    }
};

}  // namespace game
