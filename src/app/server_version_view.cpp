#include "app/server_version_view.h"

namespace game {

COMPONENT(ServerVersionView)

void ServerVersionView::OnServerVersionSuccess(const ServerVersionData& data) {
    m_serverLabel->SetText(Format("{0} rev. {1}", data.TitleID, data.ScriptRevision));
}

}  // namespace game
