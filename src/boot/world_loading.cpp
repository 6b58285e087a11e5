#include "app/loading/i_update_progress.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/terrain/rw_world_manager.h"
#include "world/terrain/world_view.h"

namespace game {

// A flight's scene may be opened without the boot page: it gets what that would have made. One that only shows a place needs none of it.
static void MakeSureOfContext() { if (!Node::FindFirst<WorldView>(true)) ApplicationContext::MakeSureOfCurrent(); }

static Ref<IUpdateProgress> ShowLoadingPage() {
    auto context = ApplicationContext::current();
    auto page = context && context->ui() ? context->ui()->ShowLoading() : Ref<UIContent>();
    return page ? page->node->Get<IUpdateProgress>() : Ref<IUpdateProgress>();
}

static const bool registered = [] {
    RW_WorldManager::Starting.Add(nullptr, MakeSureOfContext);
    RW_WorldManager::ShowLoading = ShowLoadingPage;
    return true;
}();

}  // namespace game
