/*
 * Deals out kinds of contracts and kinds of flights by weight, either one at random or a whole
 * batch. A batch is split in proportion: whole parts first, then the places left over, rounded up
 * but held to the room that remains, and at the end shuffled. ContractSlotData draws from
 * ContractsData, so Init has to run before either of its dealing methods. Types of flights also
 * pass through Knows, which turns those the player has not been trained for into plain ones.
 */
#include "backend/titledata/contract_data.h"

#include "foundation/collections/list_extensions.h"
#include "foundation/maths/color_extension.h"
#include "foundation/string_ext.h"

namespace game {

using enum RW_FlightActivityType;

// What the player has not learned yet becomes the simpler kind.
static bool Knows(ActivityTutorial tutorial) { return !ActivityTutorials::CheckTutorial || ActivityTutorials::CheckTutorial(tutorial); }
// A whole flight counts as complete here, like the two kinds with a gate.
static int TMax(RW_FlightActivityType type, int simple, int complete) { return type == TAKEOFF || type == LANDING ? simple : complete; }

// ---- Kinds of contracts ----------------------------------------------------------------------------------------------------------------
Color ContractDetailData::GetColor() const { return Colour.empty() ? Color() : ToColor(Colour); }
int ContractDetailData::GetActionTMax(RW_FlightActivityType type) const { return TMax(type, ActionSimpleTMax, ActionCompleteTMax); }
// Each comparison adds 0 or 1, so weights of 3, 0, 1, 0 and 0 give 2, however large they are.
int ContractDetailData::GetActivityTypesCount() const {
    return (Action_TO > 0) + (Action_TOC > 0) + (Action_LD > 0) + (Action_LDC > 0) + (Action_FC > 0);
}
RW_FlightActivityType ContractDetailData::GetRandomType(bool isHub) const {
    // The weight of Action_CLN has no type of its own here and makes whole flights more likely.
    const Shares<RW_FlightActivityType> kinds{{TAKEOFF, Action_TO}, {TAKEOFF_COMPLETE, Action_TOC}, {LANDING, Action_LD},
                                              {LANDING_COMPLETE, Action_LDC}, {FLIGHT_COMPLETE, Action_FC + Action_CLN}};
    const auto type = kinds.Pick(Random::Shared().Value()).value_or(TAKEOFF);
    const bool takeOff = Knows(ActivityTutorial::TAKEOFF_COMPLETE), landing = Knows(ActivityTutorial::LANDING_COMPLETE);
    // The simplification comes after the draw, so the weight of a kind that is not allowed goes to
    // its simpler one and the others keep their chances. A whole flight needs both lessons but no
    // hub; lacking either, it becomes a take-off.
    switch (type) {
    case TAKEOFF_COMPLETE: return isHub && takeOff ? type : TAKEOFF;     // other airports have no gates
    case FLIGHT_COMPLETE: return takeOff && landing ? type : TAKEOFF;
    case LANDING_COMPLETE: return isHub && landing ? type : LANDING;
    default: return type;
    }
}

// ---- Dealing contracts -----------------------------------------------------------------------------------------------------------------
using Detail = std::shared_ptr<ContractDetailData>;
using DetailShares = Shares<Detail>;
static DetailShares ByFrequency(const ContractSlotData::Details& details) {
    std::vector<DetailShares::Share> weights;
    for (auto& detail : details) weights.push_back({detail, detail->Frequency});
    return DetailShares(std::move(weights));
}

// The list is cleared first, so Init can run again with new tables. An id without a row in
// contractDetails is dropped silently.
void ContractSlotData::Init(const Details& contractDetails) {
    const auto names = Split(ContractID);
    ContractsData.clear();
    for (auto& detail : contractDetails) if (Contains(names, detail->ContractID)) ContractsData.push_back(detail);
}

// Each kind gets the whole part of its share; what is left goes to those without a limit, first by what they lost, then by share.
ContractSlotData::Details ContractSlotData::GetContractDetails(int totCount) const {
    Details dealt;
    // Capping at the room left lets the rounds below round up without ever dealing more than
    // totCount.
    auto deal = [&](const Detail& detail, float count) { AddMultiple(dealt, std::min(int(count), totCount - int(dealt.size())), detail); };
    Details unlimited;
    std::vector<DetailShares::Share> lost;
    for (auto& [detail, share] : ByFrequency(ContractsData).LargestFirst()) {
        const float fair = share * float(totCount);
        const float whole = std::floor(fair);
        // A kind with a limit gets its places only here: it enters neither list below, so the
        // later rounds cannot push it over MaxContracts.
        deal(detail, detail->MaxContracts > 0 ? std::min(whole, float(detail->MaxContracts)) : whole);
        if (detail->MaxContracts > 0) continue;
        unlimited.push_back(detail);
        lost.push_back({detail, fair - whole});
    }
    float rest = float(totCount - int(dealt.size()));
    // With totCount 10 and shares of 0.55 and 0.45, the whole parts are 5 and 4 and one place is
    // left. Both lost 0.5, so the first in line rounds up to 1 and takes it, and the second finds
    // no room.
    for (auto& [detail, part] : DetailShares::LargestFirst(std::move(lost))) deal(detail, std::ceil(part * rest));
    rest = float(totCount - int(dealt.size()));
    // Places can remain when a limit cut a share and rounding lost nothing. Two equal frequencies
    // and totCount 10 give 5 each; if one is limited to 2, the other takes the remaining 3 here.
    // With limited kinds alone, the list may stay shorter than totCount.
    for (auto& [detail, share] : ByFrequency(unlimited).LargestFirst()) deal(detail, std::ceil(share * rest));
    Shuffle(dealt);
    return dealt;
}

// The ids should hold one entry for each existing contract, repeats included, since they are
// counted against MaxContracts. The draw is then by frequency among the kinds still below their
// limit.
Detail ContractSlotData::GetRandomContractDetail(const std::vector<std::string>& actualTemplates) const {
    Details free;
    for (auto& detail : ContractsData)
        if (detail->MaxContracts < 1 || std::ranges::count(actualTemplates, detail->ContractID) < detail->MaxContracts)
            free.push_back(detail);
    return ByFrequency(free).Pick(Random::Shared().Value()).value_or(nullptr);
}

// ---- Flights for other airlines ---------------------------------------------------------------------------------------------------------
static RW_FlightActivityType ClampType(RW_FlightActivityType type) {
    if ((type == TAKEOFF_COMPLETE || type == FLIGHT_COMPLETE) && !Knows(ActivityTutorial::TAKEOFF_COMPLETE)) return TAKEOFF;
    return type == LANDING_COMPLETE && !Knows(ActivityTutorial::LANDING_COMPLETE) ? LANDING : type;
}
Shares<RW_FlightActivityType> SlotData::TypeDistribution() const {
    return {{TAKEOFF, float(Action_TO)}, {TAKEOFF_COMPLETE, float(Action_TOC)}, {LANDING, float(Action_LD)},
            {LANDING_COMPLETE, float(Action_LDC)}, {FLIGHT_COMPLETE, float(Action_FC)}};
}
int SlotData::GetActionTMax(RW_FlightActivityType type) const { return TMax(type, ActionSimpleTMax, ActionCompleteTMax); }
RW_FlightActivityType SlotData::GetRandomType() const {
    return ClampType(TypeDistribution().Pick(Random::Shared().Value()).value_or(TAKEOFF));
}
std::vector<RW_FlightActivityType> SlotData::GetTypeDistributionList(int totCount) const {
    std::vector<RW_FlightActivityType> list;
    const auto kinds = TypeDistribution().LargestFirst();
    auto add = [&](RW_FlightActivityType type, float count) {
        // The type is simplified only as it is added, after the shares are worked out, so
        // untrained kinds swell the number of plain flights and the total stays the same.
        AddMultiple(list, std::min(int(count), totCount - int(list.size())), ClampType(type));
    };
    for (auto& [type, share] : kinds) add(type, std::floor(share * float(totCount)));
    const float rest = float(totCount - int(list.size()));
    // For 5 flights with weights 2 and 1, the floors are 3 and 1; the place left goes to the
    // larger share, which makes 4 and 1.
    for (auto& [type, share] : kinds) add(type, std::ceil(share * rest));
    Shuffle(list);
    return list;
}

}  // namespace game
