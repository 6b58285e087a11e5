#include "app/loading/loading_transition_cover.h"

#include "ui/screen/persistent_canvas_registry.h"

namespace game {

void LoadingTransitionCover::Show(float progress) {
    auto canvas = PersistentCanvasRegistry::Scaled;
    auto original = FindTemplate("UI/LoadingContentSimple");
    if (s_instance || !canvas || !original) return;
    s_instance = &Instantiate(*original, canvas->node);
    if (auto* rect = s_instance->Rectangle()) {
        rect->SetAnchors({0, 0}, {1, 1});
        rect->SetOffsets({0, 0}, {0, 0});
    }
    s_instance->SetLocalScale(Vec3(1));
    s_bar = s_instance->GetBelow<LoadingContentSimple>();
    if (s_bar) s_bar->UpdateProgress(progress);
}

void LoadingTransitionCover::LoadSceneWithProgress(std::string sceneName) {
    if (s_bar) Follow(Scenes::LoadAsync(std::move(sceneName))); else Scenes::Load(std::move(sceneName));
}
Task<> LoadingTransitionCover::Follow(std::shared_ptr<Scenes::Loading> loading) {
    while (s_bar && loading->progress < 0.9f) {
        s_bar->UpdateProgress(BootBandEnd + Clamp01(loading->progress / 0.9f) * (SceneLoadBandEnd - BootBandEnd));
        co_await NextFrame();
    }
    if (s_bar) s_bar->UpdateProgress(SceneLoadBandEnd);
}

void LoadingTransitionCover::Hide() {
    if (s_instance) s_instance->Destroy();
    s_instance = {};
    s_bar = {};
}

}  // namespace game
