#include "pages/hub/airport_view.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "flight/levels/level_airport.h"
#include "pages/hangar_stand.h"

namespace game {

static constexpr const char* kScene = "airport";

bool AirportView::IsLoaded() { return bool(Node::FindFirst<Level_Airport>(Node::InactiveToo)); }
Task<> AirportView::Open() {
    co_await Scenes::LoadAsync(kScene, Scenes::Beside)->done;
    HangarStand::SetVisible(false);
}
Task<> AirportView::Close() {
    Scenes::Unload(kScene);
    co_await NextFrame();
    Master::ReleaseInGameResources();
    co_await Resources::ReleaseUnused();
}

}  // namespace game
