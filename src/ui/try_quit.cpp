#include "ui/try_quit.h"

#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

// As RemoteConfigHelper has it, which stands above the pages.
static bool MayQuit() { return EqualAnyCase(Preferences::GetString("ApplicationQuitEnabled", "NO"), "YES"); }

void TryQuit() {
    auto context = ApplicationContext::current();
    if (!context || !context->ui()) return TryQuitWithoutAsking();
    if (!MayQuit()) return;
    context->ui()->ShowPopupContentKey({.title = "popup_exit_title",
        .message = "popup_exit_desc",
        .positive = "popup_exit_ok",
        .negative = "popup_exit_cancel",
        .positiveCallback = {nullptr, [] { App::Quit(); }},
        .invitesTo = PopupMessage::Answer::NEGATIVE});
}
void TryQuitWithoutAsking() {
    if (MayQuit()) App::Quit();
}

}  // namespace game
