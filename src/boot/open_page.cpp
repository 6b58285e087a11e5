#include "app/texts/localization.h"
#include "app/quality.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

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
    for (int frames = 0; frames < 100 && !Localization::Instance().IsInitialized(); ++frames) World::Get().Step(0);
    auto context = ApplicationContext::current();
    context->SetContextReferences(Instantiate("UI/AppContextReferences"));
    context->ui()->BackButtonEnabled = true;
    context->ui()->PushNewPageFromTemplate(name);
    return true;
}

}  // namespace game
