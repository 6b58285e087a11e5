#include "app/loading/loading_windows.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(LoadingWindows)

void LoadingWindows::Show(float progress) {
    static constexpr float open = 0.04f;                                 // what a raised shade still covers
    for (size_t i = 0; i < shades.size(); ++i) {
        float raised = Clamp01(progress * shades.size() - i);
        shades[i]->SetAnchors({0, raised * (1 - open)}, {1, 1});
    }
}

}  // namespace game
