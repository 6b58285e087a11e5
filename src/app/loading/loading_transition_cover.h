#pragma once
#include "app/loading/loading_content_simple.h"

namespace game {

// Keeps the screen covered from the end of the boot scene until the boot page is there.
class LoadingTransitionCover {
public:
    static void Show(float progress);
    static void LoadSceneWithProgress(std::string sceneName);
    static void Hide();

private:
    static constexpr float BootBandEnd = 0.01f, SceneLoadBandEnd = 0.01f;                    // where the bar stands before and after
    static Task<> Follow(std::shared_ptr<Scenes::Loading> loading);
    static inline Ref<Node> s_instance;
    static inline Ref<LoadingContentSimple> s_bar;
};

}  // namespace game
