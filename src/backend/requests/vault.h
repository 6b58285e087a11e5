#pragma once
#include "engine/engine.h"

// The pilot vault: flights fill it, and when it is full it opens once.
namespace game {

struct VaultCapacities {
    int Rank = 0;                                     // the player's, when the vault began
    int FreeCapacity = 0, PremiumCapacity = 0;        // what is free, and what its key adds; soft currency
    int Limit() const { return FreeCapacity + PremiumCapacity; }
    FIELDS(Rank, FreeCapacity, PremiumCapacity)
};
struct VaultModelData {
    std::string Code;
    int64_t From = 0, To = 0;
    std::string ProductId;                            // of the shop: its key, which opens all of it
    float ContractMultiplayer = 1, MissionMultiplayer = 1, CharterFlightMultiplayer = 1;                 // points for what is earned so
    int EventPoints = 0;
    std::vector<VaultCapacities> Capacities;
    FIELDS(Code, From, To, ProductId, ContractMultiplayer, MissionMultiplayer, CharterFlightMultiplayer, EventPoints, Capacities)
};
struct VaultStateData {
    std::string Code;
    int Points = 0;
    bool Claimed = false;
    int InitialRank = 0;
    bool HasPremium = false;                          // its key was bought
    FIELDS(Code, Points, Claimed, InitialRank, HasPremium)
};

struct ActiveVaultsResponse { std::vector<VaultModelData> vaults; FIELDS(vaults) };
struct VaultStatesRequest { std::vector<std::string> Codes; FIELDS(Codes) };
struct VaultStatesResponse { std::vector<VaultStateData> states; FIELDS(states) };
struct VaultClaimRequest { std::string Code; FIELDS(Code) };
struct VaultRewards { std::string SC = "0", HC = "0"; FIELDS(SC, HC) };  // amounts
struct VaultClaimResponse { VaultRewards Rewards; FIELDS(Rewards) };

}  // namespace game
