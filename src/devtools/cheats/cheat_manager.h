#pragma once
#include "devtools/cheatpanel/cheat_panel_canvas.h"
#include "devtools/cheatpanel/cheat_panel_service.h"
#include "ui/ui_content.h"

namespace game {

// The game's own cheats on a page of their own, as the player of this home folder:
//     ./play --page CheatPanelContent
class CheatPanelContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return Hide(), true; }
private:
    Ref<CheatPanelCanvas> m_panel;
    FIELDS(m_panel)
    CheatPanelContext m_cheats;
};

// Brings the same panel up over whatever is on screen, also in flight: the left control key, or three fingers to the right; the same again,
// or to the left, closes it. The hotkeys of its buttons work while it is closed, too. Only for who asks for it, ./play --cheats: else it
// removes itself as soon as it is there.
class CheatManager : public Component {
public:
    static inline bool wanted = false;

    CheatPanelCanvas& CheatPanel();                                      // made on first use
    void ShowCheatPanel();
    void CloseCheatPanel();
    bool IsOpen() const { return m_isCheatPanelActive; }

    static void ShowError(const std::string& method, const std::string& error);
    static void ShowInfo(const std::string& method, const std::string& info);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void EnsureCheatPanelInitialized();
    void ManageKeys();
    void ManageTouches();
    Ref<CheatPanelCanvas> m_cheatPanelTemplate;
    std::vector<std::string> m_assemblyNames;                            // modules whose cheats it has
    float m_minCheatDrag = 150;                                          // pixels
    FIELDS(m_cheatPanelTemplate, m_assemblyNames, m_minCheatDrag)

    Ref<CheatPanelCanvas> m_cheatPanel;
    float m_swipeLength = 0;                                             // of the gesture that goes on, pixels to the right
    bool m_isCheatPanelActive = false, m_cheatPanelInitialized = false;
    CheatPanelContext m_context;
    std::unique_ptr<CheatPanelHotkeyService> m_hotkeys;
};

}  // namespace game
