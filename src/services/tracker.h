#pragma once
#include "services/service.h"

namespace game {

// Whether advertisers may follow the player from one program to the next. Some devices ask him.
class Tracker : public Service<Tracker> {
public:
    INNER_ENUM(Status, Unknown, Authorized, Denied)
    Event<Status> AuthorizationReceived;              // his answer

    virtual bool IsAuthorizationRequired() const = 0;
    virtual Status GetStatus() const = 0;
    virtual void RequestAuthorization() = 0;

    static std::unique_ptr<Tracker> Make();           // nobody is asked here
};

}  // namespace game
