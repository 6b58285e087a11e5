#pragma once
#include "engine/engine.h"

namespace game {

// The menu's scene, after the start and after each flight: brings the world up to the present, hands its canvases to the UI manager, puts
// the hangar behind them and opens the first page.
class MenuSceneLoader : public Component {
protected:
    void OnStart() override;

private:
    void OpenSettingsWithGiftCode();
    void ShowGiftCode();
    std::string m_page, m_background;                                    // a template, a scene
    FIELDS(m_page, m_background)
};

}  // namespace game
