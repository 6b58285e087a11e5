#pragma once
#include "backend/client/server_request.h"
#include "devtools/cheats/cheat_requests.h"

namespace game {

// What only a developer's backend does: server_functions.cpp.
class CheatAPI : public BasePlayFabAPI {
public:
    using Failure = Callback<const BackendError&>;
    struct CheatAPIData { static constexpr const char* RECREATE_USER = "PlayerRecreateProgress"; };
    using BasePlayFabAPI::BasePlayFabAPI;

    // A new career that is so far already. Whoever reads the answer begins again with it.
    void RecreatePlayerProgress(int level, int routes, int hardCurrency, int softCurrency, int pilotPoints, Callback<> onSuccess);
    void GrantConsumables(const std::string& code, int amount, Callback<> onSuccess, Failure onError);
    void GrantReward(const Reward& reward, Callback<> onSuccess, Failure onError);
};

}  // namespace game
