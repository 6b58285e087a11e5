#include "flight/levels/flight_pages.h"

#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

IReplayContent* IReplayContent::Current() {
    auto context = ApplicationContext::current();
    auto page = context && context->ui() ? context->ui()->GetContentByName("ReplayContent") : Ref<UIContent>();
    return dynamic_cast<IReplayContent*>(page.Get());
}

}  // namespace game
