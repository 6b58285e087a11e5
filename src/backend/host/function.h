#pragma once
#include "backend/host/player.h"

#include <functional>
#include <map>

namespace game {

// A function that the embedded host runs for the game. It is known by its name as soon as it is written down:
//
//     // An ad was watched: the slot is ready sooner.
//     SERVE("ReduceRefreshTimeSlot")(HostPlayer& player, const SlotRequest& in) {
//         player.Slot(in.SlotID).RefreshFinishDate -= player.titles.configData.AdsToTime;
//     };
//
// It runs in one transaction. To refuse, it throws: player.Refuse("too poor"). What the game sends is a wish: prices, rewards and rights
// come from the tables. Asked twice, it pays once, since it looks at the player and not at the call.
class ServerFunction {
public:
    using Run = std::function<Json(HostPlayer&, const Json& parameters)>;
    explicit ServerFunction(const char* name) : m_name(name) {}
    template<class F> bool operator=(F run) { return Add(+run); }
    static std::map<std::string, Run, std::less<>>& All();

private:
    template<class Result, class Request> bool Add(Result (*run)(HostPlayer&, const Request&)) {
        return All().emplace(m_name, [run](HostPlayer& player, const Json& parameters) {
            const Request in = parameters.As<Request>();
            if constexpr (std::is_void_v<Result>) return run(player, in), Json::Of("{}");
            else return Json(run(player, in));
        }).second;
    }
    const char* m_name;
};
#define SERVE(name) [[maybe_unused]] static const bool ENGINE_JOIN(served, __COUNTER__) = game::ServerFunction(name) = []

}  // namespace game
