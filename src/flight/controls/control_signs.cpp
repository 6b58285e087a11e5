#include "flight/controls/control_signs.h"

#include "app/master.h"
#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"

namespace game {

COMPONENT(SingleControlManager_Label, SingleControlManager)
COMPONENT(SingleControlManager_DeltaLabel, SingleControlManager_Label)
COMPONENT(SingleControlManager_DeltaLabelSpeed, SingleControlManager_DeltaLabel)
COMPONENT(SingleControlManager_Radar, SingleControlManager)
COMPONENT(SingleControlManager_Sign, SingleControlManager)
COMPONENT(SingleControlManager_TutorialIndicators, SingleControlManager)
COMPONENT(SingleControlManager_FillHorizontal, SingleControlManager)
COMPONENT(SingleControlManager_ClippedPanel, SingleControlManager)

void SingleControlManager_DeltaLabelSpeed::showEvidenceVerb(const std::string& verb) {
    if (verb == VR_VALUE_NAME && m_vrValue) evidenceWidgetTarget = m_vrValue; else SingleControlManager_DeltaLabel::showEvidenceVerb(verb);
}
void SingleControlManager_Radar::showEvidenceVerb(const std::string& verb) {
    evidenceWidgetTarget = node->FindBelow(verb == "Radar" ? "Background" : verb);
}

// ---- Outlines ---------------------------------------------------------------------------------------------------------------------------
void SingleControlManager_Sign::Outline(Node& part) { m_outlines.emplace_back(&Instantiate("UI/Cockpit/Outline", &part)); }
void SingleControlManager_Sign::showEvidenceVerb(const std::string& verb) {
    const auto part = m_screen ? m_screen->FindBelow(verb) : Ref<Node>();
    Outline(part ? *part : *node);
    if (m_twin) Outline(*m_twin);
}
void SingleControlManager_Sign::setEvidence(float p, const std::string&) {
    for (auto& outline : m_outlines) SetAlphaOf(outline, 0.4f + 0.6f * p);
}
void SingleControlManager_Sign::hideEvidenceVerb(const std::string&) {
    for (auto& outline : std::exchange(m_outlines, {})) if (outline) outline->Destroy();
}

// ---- How to steer -----------------------------------------------------------------------------------------------------------------------
using Indicators = SingleControlManager_TutorialIndicators;
static void Show(const Ref<Node>& node, bool show) { if (node) node->SetActive(show); }

void Indicators::OnCreate() {
    m_rotate = node->FindBelow("rotate_help");
    m_pitch = node->FindBelow("pitch_help");
    hideEvidenceVerb("");
    SingleControlManager::OnCreate();
}
void Indicators::showEvidenceVerb(const std::string& verb) {
    // The pictures know the arrows, and nothing of the stick or of other keys.
    const bool isPictured = !Master::InputKeyboard || InputManager::HasArrows();
    Show(m_rotate, isPictured && verb == "rotate_help");
    Show(m_pitch, isPictured && verb == "pitch_help");
}
// Two pictures of each take turns: "key_rotate_1a", "ipad_rotate_2b".
void Indicators::setEvidence(float, const std::string&) {
    const bool even = int(Time::now * 1.5) % 2 == 0;
    for (auto& [shown, number] : {std::pair(m_rotate, "1"), std::pair(m_pitch, "2")}) {
        if (!shown || !shown->ActiveSelf()) continue;
        const std::string name = std::string(Master::InputKeyboard ? "key" : "ipad") + "_rotate_" + number + (even ? "a" : "b");
        for (Node* picture : shown->Children()) picture->SetActive(picture->name == name);
    }
}
void Indicators::hideEvidenceVerb(const std::string&) {
    Show(m_rotate, false);
    Show(m_pitch, false);
}

void SingleControlManager_ClippedPanel::SetupPositionAndScale() {
    Node* parent = node->Parent();
    if (!parent || !parent->Rectangle()) return;
    const float unit = parent->Rectangle()->Size().y / WIDGET_CAMERA_HEIGHT;
    RectTransform& rect = RectTransform::Of(*node);
    rect.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    rect.SetSizeDelta(m_panelClipSize * getScaleRatio() * unit);
    rect.SetAnchoredPosition(Vec2(getTargetPos()) * unit);
}

}  // namespace game
