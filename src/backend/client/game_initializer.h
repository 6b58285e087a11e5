#pragma once
#include "backend/client/server_playfab_game.h"

namespace game {

// A feature that needs something from the server before the menu opens, or right after. All of them are asked for in one call.
//     ENGINE_AT_START(InitialData::Join("SkillTree.GetSkills", [] { return &SkillTreeManager::Instance(); }))
class IInitialDataRequester {
public:
    virtual ~IInitialDataRequester() = default;
    virtual Json Parameters() const { return {}; }
    virtual bool IsRequiredForStartup() const { return true; }
    virtual bool TryProcessResponse(const std::string& response) = 0;    // JSON; false: it makes no sense
    virtual void OnError() {}
};

struct InitialData {
    // Under the name of the server's function, which also says when it is asked for. Others are refused.
    static bool Join(const std::string& function, std::function<IInitialDataRequester*()> requester);
    static inline bool hasEnded = false;              // all has come that will: who was refused hears nothing
};

class RequestManyGameInitializer : public BaseGameInitializer {
public:
    static constexpr const char* RequestMany = "Server.RunManyHandlers";
    static constexpr int maxRetryNumber = 2;          // silently; then the player is asked
    Task<> InitGame() override;
    void InitLazyData() override;

private:
    Task<> InitLater();
    int m_retryCounter = 0;
};

// One call for each feature, and the log tells how long it took: for who wonders what makes the start slow. ./play --one-by-one
class SequentialGameInitializer : public BaseGameInitializer {
public:
    Task<> InitGame() override;
    void InitLazyData() override {}                   // it was among them
};

}  // namespace game
