#pragma once
#include "services/service.h"

namespace game {

// Short messages of the device itself. They appear at their time whether the game runs or not.
class LocalNotifications : public Service<LocalNotifications> {
public:
    struct Channel {                                  // what the player can switch off in the device's settings
        std::string id, name, description;
        int importance = 3;                           // 3 is the usual one
    };
    struct Notification {
        std::string title, text;
        DateTime time;
    };

    virtual void RegisterChannel(const Channel& channel) = 0;
    // Takes the place of the one with this id.
    virtual void Send(int id, const Notification& notification, const std::string& channelId) = 0;
    virtual void Cancel(int id) = 0;
    virtual void CancelAll() = 0;

    static std::unique_ptr<LocalNotifications> Make();                   // shows them on the desktop

    // How the desktop is told: a program and its arguments, started beside the game. Only when a player sits in front of it.
    static void (*run)(const std::vector<std::string>& command);
};

}  // namespace game
