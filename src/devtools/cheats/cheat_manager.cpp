/*
 * Puts the cheat panel on a page of its own, or over the whole game when --cheats is given. The
 * option hooks the entering of a context, which instantiates the manager; key and swipe then both
 * go through ShowCheatPanel and CloseCheatPanel, which keep the open flag in step with the panel.
 * Other cheats report their results through ShowError and ShowInfo.
 */
#include "devtools/cheats/cheat_manager.h"

#include "engine/platform/options.h"
#include "ui/application_context.h"
#include "ui/scene_object_extension.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(CheatPanelContent, UIContent)
COMPONENT(CheatManager)

static void AskForIt(ApplicationContext&) { if (!Node::FindFirst<CheatManager>(Node::InactiveToo)) Instantiate("UI/CheatManager"); }
ENGINE_AT_START(
    Options::Add({"--cheats", "", "left control opens the cheat panel, over any page and in flight", [](const std::vector<std::string>&) {
                      CheatManager::wanted = true;
                      // AskForIt looks for inactive managers too, so entering further contexts
                      // makes no second one.
                      ApplicationContext::OnEnteringContext.Add(nullptr, AskForIt);
                      return false;
                  }}))

void CheatPanelContent::ContentDidLoad() {
    m_panel->Init(&m_cheats, {this, [this] { Hide(); }});
    CheatPanelService::InitAttributedCheats({{"Game"}}, &m_cheats);
}

// ---- The panel over everything ----------------------------------------------------------------------------------------------------------
void CheatManager::OnCreate() {
    if (!wanted) return node->Destroy();
    node->KeepAcrossLoads();
    CheatPanelService::InitAttributedCheats(m_assemblyNames, &m_context);
    // Subscribed here and not when the panel opens, so that hotkeys work before it was ever shown.
    // The context must have its cheats by then.
    m_hotkeys = CheatPanelService::SubscribeHotkeys({}, &m_context);
}

CheatPanelCanvas& CheatManager::CheatPanel() {
    if (!m_cheatPanel) m_cheatPanel = &Instantiate(*m_cheatPanelTemplate, node);
    return *m_cheatPanel;
}
void CheatManager::EnsureCheatPanelInitialized() {
    // The exchange sets the flag and returns the old one, so Init runs once however often the
    // panel is shown.
    if (std::exchange(m_cheatPanelInitialized, true)) return;
    CheatPanel().Init(&m_context, {this, &CheatManager::CloseCheatPanel});
}
void CheatManager::ShowCheatPanel() {
    EnsureCheatPanelInitialized();
    m_isCheatPanelActive = true;
    Activate(m_cheatPanel);
}
// The panel's own close callback comes here as well, so the flag is right however it was closed.
void CheatManager::CloseCheatPanel() {
    m_isCheatPanelActive = false;
    Deactivate(m_cheatPanel);
}

void CheatManager::OnUpdate() {
    ManageKeys();
    ManageTouches();
}
void CheatManager::ManageKeys() {
    if (!Input::KeyDown("LeftControl")) return;
    if (m_isCheatPanelActive) CloseCheatPanel(); else ShowCheatPanel();
}
void CheatManager::ManageTouches() {
    const auto& touches = Input::Touches();
    if (touches.size() < 3 || touches[0].phase == Input::Phase::Ended || touches[0].phase == Input::Phase::Canceled) {
        m_swipeLength = 0;
        return;
    }
    if (touches[0].phase != Input::Phase::Moved) return;

    // Only the first finger is measured. With a limit of 150, moves of 60, 60 and 40 add up to 160
    // and open the panel. The sum is kept until the gesture ends, so closing in the same gesture
    // takes more than 310 back to the left.
    m_swipeLength += touches[0].delta.x;
    if (m_swipeLength > m_minCheatDrag && !m_isCheatPanelActive) ShowCheatPanel();
    else if (m_swipeLength < -m_minCheatDrag && m_isCheatPanelActive) CloseCheatPanel();
}

// ---- How a cheat went -------------------------------------------------------------------------------------------------------------------
static void Say(const std::string& text, OverlayMessage::Layout layout) {
    ApplicationContext::current()->ui()->ShowOverlayMessage({.message = text, .layout = layout, .autoCloseTime = 4});
}
void CheatManager::ShowError(const std::string& method, const std::string& error) {
    Say("[Cheat]" + method + ": failed with error: " + error, OverlayMessage::Layout::ERROR);
}
void CheatManager::ShowInfo(const std::string& method, const std::string& info) {
    Say("[Cheat]" + method + ": " + info, OverlayMessage::Layout::INFO);
}

}  // namespace game
