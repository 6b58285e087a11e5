#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

// For what lies over all pages without being one of them: the back key belongs to it while it is shown.
class BackKey : public Component {
protected:
    void OnEnable() override { if (auto ui = Pages()) m_before = std::exchange(ui->BackButtonEnabled, false); }
    void OnDisable() override { if (auto ui = Pages()) ui->BackButtonEnabled = m_before; }
    void OnUpdate() override { if (EventSystem::BackPressed()) for (auto& action : std::vector(m_pressed)) action(); }
private:
    static Ref<UIManager> Pages() { auto context = ApplicationContext::current(); return context ? context->ui() : nullptr; }
    std::vector<Action> m_pressed;
    FIELDS(m_pressed)
    bool m_before = true;
};
COMPONENT(BackKey)

}  // namespace game
