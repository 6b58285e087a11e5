#pragma once
#include "backend/envelope.h"
#include "backend/host/player.h"

#include <functional>
#include <map>

namespace game {

// A function that the embedded host runs for the game. It is known by its name as soon as it is written down, in backend/functions/:
//
//     // An advertisement was watched: the slot is ready sooner.
//     SERVE("ReduceRefreshTimeSlot")(HostPlayer& player, const SlotRequest& in) {
//         player.GrindSlot(in.SlotID).RefreshFinishDate -= player.titles.configData.AdsToTime;
//     };
//
// It runs in one transaction, and player.Refuse("why") undoes all of it. What the game sends is a wish: prices, rewards and rights come
// from the tables. Look at the player, not at the call: then a call that comes twice pays once.
class ServerFunction {
public:
    using Run = std::function<Json(HostPlayer&, const Json& parameters)>;
    // The game has shown some results before it asks, and can't take them back: where these refuse, it has to load everything anew.
    enum WhenRefused { TellTheGame, Reload };
    explicit ServerFunction(const char* name, WhenRefused refused = TellTheGame) : m_name(name), m_refused(refused) {}
    template<class F> bool operator=(F run) { return Add(+run); }
    static std::map<std::string, Run, std::less<>>& All() { static auto* all = new std::map<std::string, Run, std::less<>>; return *all; }

private:
    template<class Result, class Request> bool Add(Result (*run)(HostPlayer&, const Request&)) {
        return All().emplace(m_name, [run, refused = m_refused](HostPlayer& player, const Json& parameters) {
            const Request in = ParseJson<Request>(parameters.Text());
            try {
                if constexpr (std::is_void_v<Result>) return run(player, in), Json::Of("{}");
                else return Json(run(player, in));
            } catch (const Refusal& why) {
                if (refused == Reload) throw OutOfStep(std::string("[INVALID_DATA] ") + why.what());
                throw;
            }
        }).second;
    }
    const char* m_name;
    WhenRefused m_refused;
};
#define SERVE(...) [[maybe_unused]] static const bool ENGINE_JOIN(served, __COUNTER__) = game::ServerFunction(__VA_ARGS__) = []
inline constexpr auto ElseReload = ServerFunction::Reload;               // SERVE("CollectContract", ElseReload)

// What the host's functions tell each other, so that a feature which counts flights or gives a reward of its own stays in its own file:
//     ENGINE_AT_START((HostHooks::flown.Add(nullptr, [](HostPlayer& player, const FlownFlight& flight) { ... }), true))
// All of it belongs to the call that raises it: a refusal undoes that, too.
struct HostHooks {
    static inline Event<HostPlayer&> loggedIn;                                       // he is back: the game hasn't read anything of his yet
    static inline Event<HostPlayer&, const FlownFlight&> flown;                      // a flight has ended and was paid
    static void Fly(HostPlayer& player, const FlownFlight& flight);                  // it just did: counts it, and raises that
    static inline Event<HostPlayer&, const ContractRecord&> contractCollected;       // and its route is open
    static inline Event<HostPlayer&, int> levelReached;                              // by that route; the second is the level before
    static inline Event<HostPlayer&> tutorialEnded;                                  // or skipped; he may have begun it anew
    static inline Event<HostPlayer&, const LicenseRecord&> licenseBegun;             // paid, and the wait for its exam begins
    static inline Event<HostPlayer&, const LicenseRecord&> licensePassed;            // by an exam, or bought
    static inline Event<HostPlayer&, CurrencyType, int> spent;
    // Something of the shop, and what it brings: a feature that sells more than one thing at once adds the others.
    static inline Event<HostPlayer&, const ShopItemData&, std::vector<Reward>&> sold;
    enum class Earned { Mission, CharterFlight, EventTask };
    static inline Event<HostPlayer&, Earned, int> earned;                            // soft currency, other than by flights and contracts
    // what the game hears with every answer: a feature settles what has ended, and adds its own
    static inline Event<HostPlayer&, CommonPlayerData&> answers;

    static inline Event<bool> ended;                  // a call is over, and stored or not: what others have to hear of it may go out

    using Giver = std::function<void(HostPlayer&, const Reward&)>;
    static std::map<RewardType, Giver>& Givers() { static auto* all = new std::map<RewardType, Giver>; return *all; }
};
// GIVE(RewardType::Vault)(HostPlayer& player, const Reward& reward) { ... };        Refuses what the player can't use.
#define GIVE(type) [[maybe_unused]] static const auto& ENGINE_JOIN(given, __COUNTER__) = game::HostHooks::Givers()[type] = []

}  // namespace game
