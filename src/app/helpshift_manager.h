#pragma once
#include "foundation/singleton.h"
#include "services/support_desk.h"

namespace game {

// The way to the support desk. Whoever writes to it needs not explain who they are, on which device and in which version.
class HelpshiftManager : public SceneSingleton<HelpshiftManager> {
public:
    void ShowChat();
    void ShowFAQs();

    static SupportDesk::Options GetConfig();
    static OrderedMap<std::string, Json> GetCustomFields();              // of the player who is logged in

    void Initialize() override;
};

}  // namespace game
