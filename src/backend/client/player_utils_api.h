#pragma once
#include "backend/client/server_api.h"

namespace game {

// The account and what the player calls himself, achievements, other players' replays.
class PlayerUtilsAPI : public ServerAPI {
public:
    static inline Event<const std::string&> PlayerNameChanged;           // the server has it

    using ServerAPI::ServerAPI;
    // The player's record on the server, made or mended.
    void InitPilot(bool ignoreLicenses, Reply success = {}, Failure failure = {});
    void RecoverPilot(bool createEmptyPilot, Reply success = {}, Failure failure = {});
    void InitEmptyPilot(Reply success = {}, Failure failure = {}) { Tell("InitEmptyPilot", Empty(), success, failure); }
    void DeleteUser(Reply success = {}, Failure failure = {}) { Tell("DeleteUser", Empty(), success, failure); }
    // These don't wait for the calls before them.
    void ResetUser(Reply success = {}, Failure failure = {}) { TellAtOnce("ResetUser", Empty(), success, failure, true); }
    void GetNumericPlayerId(Reply success = {}, Failure failure = {}) {
        TellAtOnce("GetNumericPlayerId", Empty(), success, failure, false);
    }

    // Pays the level that was reached and goes on to the next. An AchievementInfo, which stands above the backend.
    template<class Achievement> void UnlockAchievement(Achievement& achievement, Reply success = {}) {
        player().AddCurrency(CurrencyType::HC, achievement.reward);
        achievement.UnlockNextLevel();
        ReportAchievement(achievement.id, success);
    }
    void UpdateUserAirline(const AirlineRecord& airline, Callback<> success = {}, Failure failure = {});
    void UpdatePlayerName(std::optional<std::string> name, Callback<> success, Failure failure);         // once for each account
    // Where a file that another player has uploaded can be fetched.
    void GetPlayerReplayUrl(
        const std::string& playerId, const std::string& fileName, Callback<const std::string&> success, Callback<> failure);

private:
    void ReportAchievement(const std::string& id, Reply success);
    static Json Empty() { return Json(NoParameters()); }
    void Tell(const char* function, const Json& parameters, Reply success, Failure failure) {
        Send(function, parameters, [success](auto& answer) { success(answer); }, failure);
    }
    void TellAtOnce(const char* function, const Json& parameters, Reply success, Failure failure, bool shouldDispose) {
        m_server.ExecuteImmediately(Request(function, parameters, [success](auto& answer) { success(answer); }, failure), shouldDispose);
    }
    Task<> Rename(std::string name, Callback<> success, Failure failure);
};

}  // namespace game
