#pragma once
#include "backend/titledata/shares.h"
#include "model/activity.h"

namespace game {

// What comes with each hub. Title data "Hub".
struct HubData {
    int HubCount = 0;
    std::string Hub;                                  // an airport; the last one ends the career
    int Route = 0;                                    // with how many air routes it comes
    int Contracts = 0, Grind = 0;                     // offers and flights for other airlines, at most
    int GrindLicense = 0;                             // of these, paid in soft currency, while the player waits for an exam
    float ContrVCPConv = 0;                           // what skipping a contract costs, as a share of its reward
    FIELDS(HubCount, Hub, Route, Contracts, Grind, GrindLicense, ContrVCPConv)
};

// How many offers the airplanes get: A1 for the newest that may fly contracts, A2 for the one before. Title data "ContractHub".
struct ContractHubData {
    int HubCount = 0;
    int A1 = 0, A2 = 0, A3 = 0, A4 = 0, A5 = 0, A6 = 0, A7 = 0, A8 = 0, A9 = 0;
    std::array<int, 9> AirplaneIndexDistribution() const { return {A1, A2, A3, A4, A5, A6, A7, A8, A9}; }
    FIELDS(HubCount, A1, A2, A3, A4, A5, A6, A7, A8, A9)
};

// A kind of contract. Title data "ContractDetails".
class ContractDetailData {
public:
    std::string ContractID;
    float Frequency = 0;                              // how often it comes, beside the others
    int MaxContracts = 0;                             // at once; below 1: any number
    std::string Planes, Colour, Label;                // the colour as "RRGGBB"
    int Timer = 0;                                    // seconds to fulfil it
    float PPMult = 0, RewardMult = 0, RewVCPMult = 0, RouteMult = 0;     // of its price in pilot points and its rewards
    int Activities = 0;                               // flights
    float Action_TO = 0, Action_TOC = 0, Action_LD = 0, Action_LDC = 0, Action_FC = 0, Action_CLN = 0;       // weights of their kinds
    int ActionSimpleTMax = 0, ActionCompleteTMax = 0;                    // seconds of delay, at most
    FIELDS(ContractID, Frequency, MaxContracts, Planes, Colour, Label, Timer, PPMult, RewardMult, RewVCPMult, RouteMult, Activities,
           Action_TO, Action_TOC, Action_LD, Action_LDC, Action_FC, Action_CLN, ActionSimpleTMax, ActionCompleteTMax)

    Color GetColor() const;
    RW_FlightActivityType GetRandomType(bool isHub) const;               // what the player has not learned yet becomes simpler
    int GetActivityTypesCount() const;                                   // kinds that can come
    int GetActionTMax(RW_FlightActivityType type) const;
};

// The kinds of contracts of a hub. Title data "ContractSlots".
class ContractSlotData {
public:
    int HubCount = 0;
    std::string ContractID;                           // with commas: "Short,Long"
    FIELDS(HubCount, ContractID)

    using Details = std::vector<std::shared_ptr<ContractDetailData>>;
    Details ContractsData;                            // those named above, in the order of their own table
    void Init(const Details& contractDetails);

    Details GetContractDetails(int totCount) const;                      // so many, by their frequencies, in any order
    // One more beside those that exist, given by the ids of their kinds. None when all are at their limit.
    std::shared_ptr<ContractDetailData> GetRandomContractDetail(const std::vector<std::string>& actualTemplates) const;
};

// Flights for other airlines at a number of hubs. Title data "Slots".
class SlotData {
public:
    int HubCount = 0;
    float PPRewMult = 0, VCSRewMult = 0, VCSFrequency = 0;               // the last: share of flights that pay soft currency
    int MaxActivityTimeNow = 0;                       // seconds before its time during which a flight can be played
    int RechTimeMin = 0, RechTimeMax = 0;
    int Action_TO = 0, Action_TOC = 0, Action_LD = 0, Action_LDC = 0, Action_FC = 0;
    int ActionSimpleTMax = 0, ActionCompleteTMax = 0;
    FIELDS(HubCount, PPRewMult, VCSRewMult, VCSFrequency, MaxActivityTimeNow, RechTimeMin, RechTimeMax, Action_TO, Action_TOC, Action_LD,
           Action_LDC, Action_FC, ActionSimpleTMax, ActionCompleteTMax)

    int GetActionTMax(RW_FlightActivityType type) const;
    std::vector<RW_FlightActivityType> GetTypeDistributionList(int totCount) const;      // so many, by their weights, in any order
    RW_FlightActivityType GetRandomType() const;

private:
    Shares<RW_FlightActivityType> TypeDistribution() const;
};

// Flights to and from the gate need their training missions first; until then they are a plain take-off or landing.
// The world, which knows the missions, fills this in; without it everything is known.
enum class ActivityTutorial { TAKEOFF_COMPLETE = 1, LANDING_COMPLETE = 7 };
struct ActivityTutorials { static inline std::function<bool(ActivityTutorial)> CheckTutorial; };

}  // namespace game
