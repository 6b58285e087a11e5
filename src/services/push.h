#pragma once
#include "services/service.h"

namespace game {

// News that our server sends to a device while the game is closed.
class Push : public Service<Push> {
public:
    virtual void Initialize(const std::string& appId) = 0;
    virtual void LogIn(const std::string& playerId) = 0;                 // whose device this is

    static std::unique_ptr<Push> Make();                                 // a desktop gets none: it only notes who plays
};

}  // namespace game
