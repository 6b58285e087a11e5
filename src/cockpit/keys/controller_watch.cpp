#include "cockpit/keys/controller_watch.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "flight/levels/level.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(ControllerWatch)

static constexpr double kInUse = 60;                   // seconds since somebody touched it
static constexpr float kTouched = 0.1f;                // of an axis: sticks tremble

static void Tell(const char* icon, const char* key, const std::string& name) {
    auto context = ApplicationContext::current();
    if (context && context->ui()) context->ui()->ShowToastMessage(icon, Format(Localization::Get(key), name));
}

void ControllerWatch::OnEnable() {
    for (auto& controller : Input::Controllers()) m_known[controller.id].name = controller.name;
    Actions::connected.Add(this, &ControllerWatch::Came);
    Actions::disconnected.Add(this, &ControllerWatch::Went);
}
void ControllerWatch::OnDisable() {
    Actions::connected.Remove(this, &ControllerWatch::Came);
    Actions::disconnected.Remove(this, &ControllerWatch::Went);
}
void ControllerWatch::OnUpdate() {
    for (auto& controller : Input::Controllers()) {
        Known& known = m_known[controller.id];
        known.axes.resize(controller.axes.size());
        bool touched = std::ranges::any_of(controller.buttons, std::identity());
        for (size_t i = 0; i < known.axes.size(); ++i)
            if (std::abs(controller.axes[i] - known.axes[i]) > kTouched) {
                known.axes[i] = controller.axes[i];
                touched = true;
            }
        if (touched) known.used = Time::real;
    }
}

void ControllerWatch::Came(int id) {
    for (auto& controller : Input::Controllers())
        if (controller.id == id) m_known[id].name = controller.name, Tell("gamepad-variant", "controller_came", controller.name);
}
void ControllerWatch::Went(int id) {
    const auto known = m_known.extract(id);
    if (known.empty()) return;
    auto level = Level::ActiveLevel;
    if (level && level->loadingCompleted && Time::real - known.mapped().used < kInUse) level->Pause();
    Tell("gamepad-variant", "controller_went", known.mapped().name);     // over the page that has just come up
}

}  // namespace game
