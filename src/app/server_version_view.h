#pragma once
#include "engine/ui_kit.h"
#include "model/server.h"

namespace game {

// A label for developers: which server answers. Players never see it.
class ServerVersionView : public Component {
public:
    void OnServerVersionSuccess(const ServerVersionData& serverData);
    void OnServerVersionError(const std::string& error) { node->Destroy(); }
protected:
    void OnStart() override { node->Destroy(); }
private:
    Ref<Label> m_serverLabel;
    FIELDS(m_serverLabel)
};

}  // namespace game
