#include "app/loading/loading_windows.h"

#include "engine/draw/seldom_seen.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(LoadingWindows)

// The view is as large as the screen, and a flight doesn't need it. It is back before the first shade rises. Loading pages follow each other:
// it stays for the next one.
static int showing = 0;

static Task<> LeaveUnlessShown(std::shared_ptr<Texture> view) {
    for (int frame = 0; frame < 60 && !showing; ++frame) co_await NextFrame();
    if (view && !showing) LeaveCard(*view);
}
void LoadingWindows::OnEnable() {
    ++showing;
    ShowView();
}
void LoadingWindows::OnDisable() {
    if (!--showing) LeaveUnlessShown(View());
}
std::shared_ptr<Texture> LoadingWindows::View() const {
    for (auto& image : node->GetAllBelow<Image>()) if (image->Sprite()) return image->Sprite()->texture;
    return nullptr;
}
Task<> LoadingWindows::ShowView() {
    const auto windows = node->GetAllBelow<Image>();
    for (auto& window : windows) window->SetEnabled(false);
    co_await ReturnToCard(View());
    for (auto& window : windows) if (window) window->SetEnabled(true);
}

void LoadingWindows::Show(float progress) {
    static constexpr float open = 0.04f;                                 // what a raised shade still covers
    for (size_t i = 0; i < m_shades.size(); ++i) {
        float raised = Clamp01(progress * m_shades.size() - i);
        m_shades[i]->SetAnchors({0, raised * (1 - open)}, {1, 1});
    }
}

}  // namespace game
