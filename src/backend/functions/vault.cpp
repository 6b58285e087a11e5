#include "backend/host/function.h"
#include "backend/requests/vault.h"
#include "backend/rules.h"

// The pilot vault. One follows the other; every flight of its days adds what it is worth, until it is full.
namespace game {

struct VaultRhythm : VaultModelData {                 // title/VaultConfig.json
    int64_t from = 0;                                 // when the first one began
    int every = 0, days = 0;                          // then one every so many days, open for some of them
    FIELDS(BASE(VaultModelData), from, every, days)
};
static constexpr std::string_view prefix = "vault.";  // of their codes, before the number

static VaultModelData VaultOf(const VaultRhythm& rhythm, int number) {
    VaultModelData vault = rhythm;
    vault.Code = std::string(prefix) + std::to_string(number);
    vault.From = rhythm.from + int64_t(number) * rhythm.every * day;
    vault.To = vault.From + rhythm.days * day;
    return vault;
}

static bool IsOwed(const VaultStateData& state) { return state.HasPremium && !state.Claimed; }
static auto& States(HostPlayer& player) { return player.Record<std::vector<VaultStateData>>("Vaults", DocumentBase::Own); }

// The one that runs; before it, those whose key was bought but that were not emptied yet, however long ago.
static std::vector<VaultModelData> Vaults(HostPlayer& player) {
    std::vector<VaultModelData> vaults;
    for (auto& rhythm : player.titles.Table<std::vector<VaultRhythm>>("title/VaultConfig")) {
        if (rhythm.every < 1 || player.now < rhythm.from) continue;
        const int number = int((player.now - rhythm.from) / (rhythm.every * day));
        auto running = VaultOf(rhythm, number);
        for (auto& state : *States(player))
            if (IsOwed(state) && state.Code != running.Code)
                vaults.push_back(VaultOf(rhythm, std::atoi(state.Code.c_str() + prefix.size())));
        auto* state = FindIn(*States(player), &VaultStateData::Code, running.Code);
        if (running.To > player.now || (state && IsOwed(*state))) vaults.push_back(std::move(running));
    }
    return vaults;
}
static const VaultCapacities& Room(const VaultModelData& vault, const VaultStateData& state) {
    static const VaultCapacities none;
    auto* room = FindIn(vault.Capacities, &VaultCapacities::Rank, state.InitialRank);
    return room ? *room : none;
}

// Made when somebody first looks at it.
static VaultStateData& StateOf(HostPlayer& player, const VaultModelData& vault) {
    auto& states = *States(player);
    if (auto* known = FindIn(states, &VaultStateData::Code, vault.Code)) return *known;
    constexpr size_t remembered = 4;
    auto oldest = std::ranges::find_if_not(states, IsOwed);
    if (states.size() >= remembered && oldest != states.end()) states.erase(oldest);
    return states.emplace_back(VaultStateData{.Code = vault.Code, .InitialRank = player.titles.GetRankByLevel(player.Level())});
}
// So many points for each vault that runs.
static void Fill(HostPlayer& player, const std::function<float(const VaultModelData&)>& points) {
    for (auto& vault : Vaults(player)) {
        VaultStateData& state = StateOf(player, vault);
        if (vault.To <= player.now || state.Claimed) continue;
        state.Points = std::min(Room(vault, state).Limit(), state.Points + std::max(0, RoundToInt(points(vault))));
    }
}

// A flight of a contract is worth its share of that; one for another airline what it pays, or would pay in soft currency.
static float WorthOf(HostPlayer& player, const FlownFlight& flight) {
    auto* slot = FindIn(*player.Slots, &SlotRecord::SlotID, player.Flight->SlotID);
    if (flight.Crashed || !slot || slot->Completed) return 0;
    if (auto* contract = FindIn(*player.Contracts, &ContractRecord::ContractID, slot->ContractID)) {
        int flights = 0, flown = 0;                   // the second: before this one
        for (auto& other : *player.Slots) {
            if (other.ContractID != contract->ContractID) continue;
            ++flights;
            flown += other.Completed;
        }
        // Whole coins, which add up to what it pays.
        const int64_t pay = Rules::RewardOf(*contract, player);
        return float(pay * (flown + 1) / flights - pay * flown / flights);
    }
    if (flight.Soft > 0) return float(flight.Soft);
    auto slots = player.titles.GetSlotDistributionByHubCount(player.Hub().HubCount);
    return slots ? float(Rules::GrindReward(*slots, player.LastLicense(flight.AirplaneID), flight.Type)) : 0;
}
ENGINE_AT_START((HostHooks::flown.Add(nullptr, [](HostPlayer& player, const FlownFlight& flight) {
    Fill(player, [worth = WorthOf(player, flight)](auto& vault) { return worth * vault.ContractMultiplayer; });
}), true))

ENGINE_AT_START((HostHooks::earned.Add(nullptr, [](HostPlayer& player, HostHooks::Earned how, int soft) {
    Fill(player, [=](auto& vault) {
        return how == HostHooks::Earned::EventTask ? float(vault.EventPoints)
             : how == HostHooks::Earned::Mission   ? float(soft) * vault.MissionMultiplayer : float(soft) * vault.CharterFlightMultiplayer;
    });
}), true))

SERVE("Vault.GetActiveVaults")(HostPlayer& player, const NoParameters&) { return ActiveVaultsResponse{Vaults(player)}; };
SERVE("Vault.GetStates")(HostPlayer& player, const VaultStatesRequest& in) {
    VaultStatesResponse answer;
    for (auto& vault : Vaults(player))
        if (std::ranges::find(in.Codes, vault.Code) != in.Codes.end()) answer.states.push_back(StateOf(player, vault));
    return answer;
};

SERVE("Vault.Claim")(HostPlayer& player, const VaultClaimRequest& in) {
    const auto vaults = Vaults(player);
    auto* vault = FindIn(vaults, &VaultModelData::Code, in.Code);
    if (!vault) player.Refuse("this vault is closed");
    VaultStateData& state = StateOf(player, *vault);
    const auto& room = Room(*vault, state);
    if (state.Claimed) player.Refuse("this vault was emptied before");
    if (state.Points < room.Limit() || !room.Limit()) player.Refuse("this vault is not full yet");
    state.Claimed = true;
    const int soft = state.HasPremium ? room.Limit() : room.FreeCapacity;
    player.Give(CurrencyType::SC, soft);
    return VaultClaimResponse{{.SC = std::to_string(soft)}};
};

// Its key opens all of it. It is of no use for a vault that isn't full, or that is empty already.
GIVE(RewardType::Vault)(HostPlayer& player, const Reward&) {
    for (auto& vault : Vaults(player)) {
        VaultStateData& state = StateOf(player, vault);
        if (vault.To <= player.now || state.Claimed || state.HasPremium || state.Points < Room(vault, state).Limit()) continue;
        state.HasPremium = true;
        return;
    }
    player.Refuse("there is no full vault that it would open");
};

}  // namespace game
