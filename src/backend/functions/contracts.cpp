#include "backend/host/function.h"
#include "backend/requests/contracts.h"
#include "backend/rules.h"
#include "foundation/string_ext.h"

// Contracts open air routes, and routes are the career: levels, hubs and hired pilots come with them.
namespace game {

SERVE("General.Contracts.Refresh")(HostPlayer& player, const NoParameters&) {
    player.DealContracts();
    return CareerResult{.Workers = {}, .ContractSituation = *player.ContractSituation, .Slots = {}};
};

static bool AllExamsPassed(const HostPlayer& player, const std::string& airplaneID) {
    return std::ranges::all_of(player.titles.GetLicensesOfAirplane(airplaneID), [&](auto& license) {
        return Rules::StatusOf(*license, player) == LicenseStatus::COMPLETED;
    });
}

// The game made the offer itself, so all of it is looked at: rewards are cut to what the tables can give.
static void Accept(HostPlayer& player, const AcceptContractRequest& in, bool skip) {
    const Titles& titles = player.titles;
    if (FindIn(*player.Contracts, &ContractRecord::ContractID, in.ContractID)) return;               // it is his already
    if (in.ContractID.empty() || in.ContractID.size() > 100 || in.AirportOtherID.size() > 60 || in.AirportHubID.size() > 8)
        player.Refuse("this is no contract");
    const auto kind = titles.GetContractDetail(in.TemplateID);
    const auto kinds = titles.GetContractDetailDistributionByHubCount(player.Hub().HubCount);
    if (!kind || std::ranges::find(kinds->ContractsData, kind) == kinds->ContractsData.end())
        player.Refuse("no contracts of this kind yet");
    const int hubs = player.Hub().HubCount;
    if (std::ranges::none_of(titles.hubData, [&](auto& hub) { return hub->HubCount <= hubs && hub->Hub == in.AirportHubID; }))
        player.Refuse(in.AirportHubID + " is no hub of the player's");
    auto sameRoute = [&](auto& other) {
        return other.AirplaneID == in.AirplaneID && other.AirportHubID == in.AirportHubID && other.AirportOtherID == in.AirportOtherID;
    };
    if (std::ranges::any_of(*player.AirRoutes, sameRoute) || std::ranges::any_of(*player.Contracts, sameRoute))
        player.Refuse("this air route is the player's already");
    const LicenseData& license = player.LastLicense(in.AirplaneID);
    auto* left = FindIn(*player.ContractSituation, &ContractSituationRecord::AirplaneID, in.AirplaneID);
    if (!left || std::ranges::count(*player.Contracts, in.AirplaneID, &ContractRecord::AirplaneID) >= left->AvailableCount)
        player.Refuse("there are no more contracts for this airplane");
    if (int(player.AirRoutes->size() + player.Contracts->size()) >= Rules::RoutesAllowed(titles, *player.Patents))
        player.Refuse("the licences allow no more air routes");

    // What was sent holds the player's bonuses, which the game adds again whenever it shows the contract.
    const float bonus = player.PremiumFactor(in.AirplaneID) * (skip ? 1 : player.ContractFactor());
    float luck = 0;
    for (auto& row : titles.flightsMultiplierData) luck = std::max(luck, row->VCSMultiplier);
    const float flights = (1 + luck) * float(license.MaxReward() * kind->Activities);
    const int most = Rules::Ceil((1 + license.ContRewVariation) * float(Rules::Ceil(kind->RewardMult * flights))) + kind->Activities;
    ContractRecord contract{
        .ContractID = in.ContractID, .TemplateID = in.TemplateID, .AirplaneID = in.AirplaneID,
        .AirportHubID = in.AirportHubID, .AirportOtherID = in.AirportOtherID,
        .Duration = kind->Timer, .StartTS = player.now};
    contract.Reward = std::clamp(Rules::Ceil(float(in.Reward) / bonus), 0, most);
    contract.RewardVCP = std::clamp(in.RewardVCP, 0, Rules::Ceil(kind->RewVCPMult * float(kind->Activities * license.ContRewVCP)));
    const int shown = contract.RewardVCP ? contract.RewardVCP : Rules::RewardOf(contract, player);
    contract.RewardAD = std::clamp(in.RewardAD, 0, Rules::AdBonusOfContract(titles.configData, shown));

    if (skip) {
        if (!AllExamsPassed(player, in.AirplaneID)) player.Refuse("only an airplane with all its exams can skip a contract");
        const int price = Rules::PriceOfSkippingContract(titles.configData, player.Hub(), contract.Reward, contract.RewardVCP);
        player.Charge(CurrencyType::HC, price);
    } else {
        contract.Cost = std::max(in.Cost, Rules::WithContractBonus(Rules::CostOfContract(*kind, license), player));
        player.ChargeRestHard(CurrencyType::PP, contract.Cost);
    }

    if (in.AssignActivities.size() > 100'000) player.Refuse("too many flights");
    auto activities = ParseJson<std::vector<SlotActivity>>(in.AssignActivities.empty() ? "[]" : in.AssignActivities);
    if (int(activities.size()) != kind->Activities)
        player.Refuse("a contract of this kind has " + std::to_string(kind->Activities) + " flights");
    for (auto& activity : activities) {
        if (activity.SlotID >= 0 || FindIn(*player.Slots, &SlotRecord::SlotID, activity.SlotID))
            player.Refuse("these flights belong to something else");
        SlotRecord& slot = player.Slots->emplace_back();
        static_cast<SlotActivity&>(slot) = activity;
        slot.AirplaneID = in.AirplaneID;
        slot.ContractID = in.ContractID;
        slot.ExpireDate = player.now + kind->Timer;
        slot.Completed = skip;
    }
    player.Contracts->push_back(contract);
}
SERVE("AcceptContract")(HostPlayer& player, const AcceptContractRequest& in) { Accept(player, in, false); };
SERVE("SkipContract")(HostPlayer& player, const AcceptContractRequest& in) { Accept(player, in, true); };

static void Remove(HostPlayer& player, const std::string& contractID) {
    std::erase_if(*player.Contracts, [&](auto& contract) { return contract.ContractID == contractID; });
    std::erase_if(*player.Slots, [&](auto& slot) { return slot.ContractID == contractID && !contractID.empty(); });
}
SERVE("RemoveContract")(HostPlayer& player, const ContractRequest& in) {
    // The tutorial's has run out while he was away. He pays for the next one, so he gets back what this one has cost.
    const auto* contract = FindIn(*player.Contracts, &ContractRecord::ContractID, in.ContractID);
    if (contract && player.IsInTutorial()) player.Give(CurrencyType::PP, contract->Cost);
    Remove(player, in.ContractID);
};

SERVE("CollectContract", ElseReload)(HostPlayer& player, const CollectContractRequest& in) {
    const auto* found = FindIn(*player.Contracts, &ContractRecord::ContractID, in.ContractID);
    CareerResult changed;
    if (!found) return changed;                       // it was collected before
    ContractRecord contract = *found;
    for (auto& slot : *player.Slots)
        if (slot.ContractID == in.ContractID && !slot.Completed) player.Refuse("the contract is not fulfilled yet");

    int soft = Rules::RewardOf(contract, player), hard = contract.RewardVCP;
    contract.IsADView = in.IsADView && player.SeeAd("ContractBonus");
    // Of what he gets now: premium, or a cabin, may have come or gone since he accepted it.
    if (contract.IsADView) (soft ? soft : hard) += Rules::AdBonusOfContract(player.titles.configData, soft ? soft : hard);
    player.Give(CurrencyType::SC, soft);
    player.Give(CurrencyType::HC, hard);

    const int hubs = player.Hub().HubCount;
    const size_t pilots = player.Workers->size();
    player.AirRoutes->push_back({contract.AirplaneID + contract.AirportHubID + contract.AirportOtherID,
                                 contract.AirplaneID, contract.AirportHubID, contract.AirportOtherID, player.now});
    const int routes = ++(*player.Statistics)["Route"];
    const int level = player.Level();
    (*player.Statistics)["Level"] = Rules::LevelAfterRoute(player.titles, level, routes);
    if (player.Level() > level) HostHooks::levelReached(player, level);
    Remove(player, in.ContractID);
    player.SettleWorkers();
    if (player.Workers->size() > pilots) changed.Workers = *player.Workers;
    HostHooks::contractCollected(player, contract);

    auto* left = FindIn(*player.ContractSituation, &ContractSituationRecord::AirplaneID, contract.AirplaneID);
    if (left && hubs < int(player.titles.hubData.size())) --left->AvailableCount;    // at the last hub offers never end
    if (player.Hub().HubCount > hubs) {
        player.SettleSlots();
        changed.Slots = *player.Slots;
        std::erase_if(*changed.Slots, [](auto& slot) { return slot.SlotID <= 0; });
    }
    const bool none = std::ranges::none_of(*player.ContractSituation, [](auto& situation) { return situation.AvailableCount > 0; });
    if (none || player.Hub().HubCount > hubs) {
        player.DealContracts();
        changed.ContractSituation = *player.ContractSituation;
    }
    return changed;
};

// ---- Hired pilots: they fly opened routes, in airplanes whose exams are all passed -----------------------------------------------------
SERVE("OpenWorkers")(HostPlayer& player, const NoParameters&) {
    player.SettleWorkers();
    return CareerResult{.Workers = *player.Workers, .ContractSituation = {}, .Slots = {}};
};

static WorkerRecord& Worker(HostPlayer& player, int id) {
    auto* worker = FindIn(*player.Workers, &WorkerRecord::WorkerID, id);
    if (!worker) player.Refuse("there is no hired pilot " + std::to_string(id));
    return *worker;
}
static void Idle(WorkerRecord& worker) { worker = {.WorkerID = worker.WorkerID}; }

SERVE("AssignWorkerActivity")(HostPlayer& player, const AssignWorkerRequest& in) {
    const bool anyone = in.WorkerID == -1;             // who has nothing to do
    WorkerRecord* worker = anyone ? FindIn(*player.Workers, &WorkerRecord::AirportOtherID, std::string()) : &Worker(player, in.WorkerID);
    if (!worker || !worker->AirportOtherID.empty()) player.Refuse("this pilot is flying already");
    if (std::ranges::find(*player.Workers, in.AirplaneID, &WorkerRecord::AirplaneID) != player.Workers->end())
        player.Refuse("somebody else flies this airplane");
    const bool opened = std::ranges::any_of(*player.AirRoutes, [&](auto& route) {
        if (route.AirplaneID != in.AirplaneID || route.AirportHubID != in.AirportHubID) return false;
        const auto others = Split(route.AirportOtherID);
        return std::ranges::find(others, in.AirportOtherID) != others.end();
    });
    if (!opened || in.AirportOtherID.empty()) player.Refuse("this air route is not open");
    const LicenseData& license = player.LastLicense(in.AirplaneID);
    if (!AllExamsPassed(player, in.AirplaneID)) player.Refuse("hired pilots fly airplanes with all their exams");

    *worker = {
        .WorkerID = worker->WorkerID, .AirplaneID = in.AirplaneID,
        .AirportHubID = in.AirportHubID, .AirportOtherID = in.AirportOtherID,
        .FlightID = in.AirplaneID + in.AirportHubID + in.AirportOtherID,
        .AirportTZOffset = in.AirportTZOffset, .OtherAirportTZOffset = in.OtherAirportTZOffset, .StartTS = player.now};
    // Time and reward come with the player's bonuses; both are stored without.
    const float faster = player.GetBonusForSkill(SkillType::WorkerReduceActivityTime, BonusType::Scaled);
    const float richer = player.GetBonusForSkill(SkillType::WorkerRewardBonus, BonusType::Scaled) * player.PremiumFactor(in.AirplaneID);
    worker->FlightDuration = std::clamp(Rules::Floor(float(in.FlightDuration) / std::max(0.01f, faster)), 60, 86400);
    const Titles& titles = player.titles;
    const int most = Rules::HiredPilotReward(*titles.GetWorkersData(player.Routes()), *titles.GetAirplane(in.AirplaneID), license,
                                             worker->FlightDuration);
    worker->RewardVCS = std::clamp(Rules::Ceil(float(in.RewardVCS) / std::max(0.01f, richer)), 0, most);
    const int forAFilm = Rules::AdBonusOfContract(titles.configData, Rules::RewardOf(*worker, player));
    worker->RewardVCSAD = std::clamp(in.RewardVCSAD, 0, forAFilm);
};
SERVE("SkipWorkerActivity", ElseReload)(HostPlayer& player, const SkipWorkerRequest& in) {
    WorkerRecord& worker = Worker(player, in.WorkerID);
    if (worker.AirportOtherID.empty()) player.Refuse("this pilot is not flying");
    if (!Rules::FlightTimeLeft(worker, player)) return;
    player.Charge(CurrencyType::HC, Rules::PriceOfSkippingPilot(player.titles, worker, player));
    worker.StartTS = player.now - Rules::FlightTimeOf(worker, player) - 100;
};
SERVE("CollectWorkerActivity", ElseReload)(HostPlayer& player, const CollectWorkerRequest& in) {
    WorkerRecord& worker = Worker(player, in.WorkerID);
    if (worker.AirportOtherID.empty()) return;        // collected before
    if (Rules::FlightTimeLeft(worker, player) > Rules::ClockTolerance) player.Refuse("this pilot is still flying");
    int reward = Rules::RewardOf(worker, player);
    if (in.IsADView && player.SeeAd("PilotsBonus")) reward += Rules::AdBonusOfContract(player.titles.configData, reward);
    player.Give(CurrencyType::SC, reward);
    ++(*player.Statistics)["WorkersActivityComplete"];
    Idle(worker);
};
SERVE("RemoveWorkerActivity")(HostPlayer& player, const WorkerRequest& in) { Idle(Worker(player, in.WorkerID)); };

// An income of players from before there were hired pilots. It ends with its last payment.
SERVE("CollectRewardDaily", ElseReload)(HostPlayer& player, const DailyRewardRequest&) {
    int costs = 0;
    for (auto& record : *player.Patents)
        if (auto license = player.titles.GetLicenseData(record.LicenseID); license && record.Passed()) costs += license->PlaneCost;
    const int daily = (*player.Statistics)["RewardDaily"] - costs;
    player.Give(CurrencyType::SC, Rules::DailyIncome(player.titles.configData, daily, ToInt(player.now - *player.LastDailyCollect)));
    player.LastDailyCollect = player.now;
    (*player.Statistics)["RewardDaily"] = 0;
};

}  // namespace game
