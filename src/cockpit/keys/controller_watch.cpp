#include "cockpit/keys/controller_watch.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "flight/levels/level.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(ControllerWatch)

static constexpr double kInUse = 60;                   // seconds since somebody touched it

static void Tell(const char* icon, const char* key, const std::string& name) {
    auto context = ApplicationContext::current();
    if (context && context->ui()) context->ui()->ShowToastMessage(icon, Format(Localization::Get(key), name));
}

void ControllerWatch::OnEnable() {
    for (auto& controller : Input::Controllers()) m_known[controller.id] = controller.name;
    Actions::connected.Add(this, &ControllerWatch::Came);
    Actions::disconnected.Add(this, &ControllerWatch::Went);
}
void ControllerWatch::OnDisable() {
    Actions::connected.Remove(this, &ControllerWatch::Came);
    Actions::disconnected.Remove(this, &ControllerWatch::Went);
}

void ControllerWatch::Came(int id) {
    for (auto& controller : Input::Controllers())
        if (controller.id == id) m_known[id] = controller.name, Tell("gamepad-variant", "controller_came", controller.name);
}
void ControllerWatch::Went(int id) {
    const auto known = m_known.extract(id);
    if (known.empty()) return;
    auto level = Level::ActiveLevel;
    if (level && level->loadingCompleted && Time::real - Actions::LastTouched(id) < kInUse) level->Pause();
    Tell("gamepad-variant", "controller_went", known.mapped());          // over the page that has just come up
}

}  // namespace game
