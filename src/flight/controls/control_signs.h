#pragma once
#include "flight/controls/single_control_manager.h"

namespace game {

// Instruments at which a script can point, though nobody can set anything there. Each has a part for a verb.

class SingleControlManager_Label : public SingleControlManager {         // any verb: itself
protected:
    void showEvidenceVerb(const std::string&) override { evidenceWidgetTarget = Part(); }
    void hideEvidenceVerb(const std::string&) override { SetAlphaOf(evidenceWidgetTarget, 1); }
    virtual Ref<Node> Part() { return node; }
};
class SingleControlManager_DeltaLabel : public SingleControlManager_Label {          // its value
protected:
    Ref<Node> Part() override { return node->FindBelow("Value"); }
};
class SingleControlManager_DeltaLabelSpeed : public SingleControlManager_DeltaLabel {            // "CSpeedValue": the speed to watch
public:
    static constexpr const char* VR_VALUE_NAME = "CSpeedValue";
protected:
    void showEvidenceVerb(const std::string& verb) override;
private:
    Ref<Node> m_vrValue;
    FIELDS(m_vrValue)
};

// Draws an outline around itself, or around the part of a screen that the verb names.
class SingleControlManager_Sign : public SingleControlManager {
protected:
    bool LightsPlate() const override { return false; }
    void showEvidenceVerb(const std::string& verb) override;
    void setEvidence(float evidence, const std::string& verb) override;
    void hideEvidenceVerb(const std::string& verb) override;
private:
    void Outline(Node& part);
    Ref<Node> m_screen;                                                  // whose parts have names
    Ref<Node> m_twin;                                                    // what one sees in its place from the cockpit
    std::vector<Ref<Node>> m_outlines;
    FIELDS(m_screen, m_twin)
};

// "Radar": all of it; "PointTo", "TargetOrientation": its arrows.
class SingleControlManager_Radar : public SingleControlManager {
protected:
    void showEvidenceVerb(const std::string& verb) override;
    void hideEvidenceVerb(const std::string&) override { SetAlphaOf(evidenceWidgetTarget, 1); }
};

// Shows how to move the device, or which keys to press: "rotate_help", "pitch_help".
class SingleControlManager_TutorialIndicators : public SingleControlManager {
protected:
    void OnCreate() override;
    void showEvidenceVerb(const std::string& verb) override;
    void setEvidence(float evidence, const std::string& verb) override;
    void hideEvidenceVerb(const std::string& verb) override;
private:
    Ref<Node> m_rotate, m_pitch;
};

// As wide as the screen.
class SingleControlManager_FillHorizontal : public SingleControlManager {
public:
    Vec2 getTargetSize() override { return {float(Screen::width), SingleControlManager::getTargetSize().y}; }
};

// Shows nothing of its children beyond its rectangle; its size follows the others'.
class SingleControlManager_ClippedPanel : public SingleControlManager {
public:
    void SetupPositionAndScale() override;
private:
    Vec2 m_panelClipSize{100};
    FIELDS(m_panelClipSize)
};

}  // namespace game
