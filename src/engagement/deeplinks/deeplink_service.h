#pragma once
#include "foundation/singleton.h"

namespace game {

// A link that installed or opened the game may bring something along: a gift's code. It waits until the player is in the menu.
// All of it comes from outside: it is looked at as text, and what the game doesn't know is told in the log and left alone.
class DeeplinkService : public Singleton<DeeplinkService> {
public:
    DeeplinkService();
    void OpenQueue();                                  // he is there; later links are delivered at once

private:
    using Data = OrderedMap<std::string, Json>;
    void OnConversionData(const Data& data);           // comes with each start, but counts only with the first
    void OnData(const Data& data);
    static void Deliver(const OrderedMap<std::string, std::string>& link);
    std::vector<OrderedMap<std::string, std::string>> m_waiting;
    bool m_isQueueOpen = false;
};

}  // namespace game
