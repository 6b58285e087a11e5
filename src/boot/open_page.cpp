#include "app/texts/localization.h"
#include "app/quality.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

#include <thread>

namespace game {

// ./play --page NAME: any content by itself, on the canvases of the menu, with the texts and settings of a started game. Other
// templates show as they are.
static bool OpenPage(const std::string& name);
static const auto showTemplate = std::exchange(App::openPage, OpenPage);
static bool OpenPage(const std::string& name) {
    auto page = FindTemplate("UI/" + name);
    if (!page || !page->GetBelow<UIContent>()) return showTemplate(name);
    QualityController::Init();
    ApplicationContext::MakeSureOfCurrent();
    for (int i = 0; i < 2000 && !Localization::Instance().IsInitialized(); ++i) {           // the texts are read beside the game
        World::Get().Step(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    auto context = ApplicationContext::current();
    context->SetContextReferences(Instantiate("UI/AppContextReferences"));
    context->ui()->BackButtonEnabled = true;
    context->ui()->PushNewPageFromTemplate(name);
    return true;
}

}  // namespace game
