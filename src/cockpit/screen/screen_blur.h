#pragma once
#include "engine/engine.h"
#include "engine/ui/events.h"

namespace engine {
class CanvasGroup;
class RawImage;
class ScrollRect;
}

namespace game {

// The flight's picture, small and blurred, behind a page that lies over it. Taken once, when it appears.
class ScreenBlurBase : public Component {
protected:
    void OnEnable() override;
    virtual Ref<Camera> InitCamera() = 0;                                // whose picture; prepares it
    virtual void UnsetCamera(Camera& camera) {}
    virtual void DoAtEnd();
    Ref<engine::RawImage> uiTexture;
private:
    Routine Blur();
    Ref<Node> m_AtEndTargetObject;                                       // hears this when the picture is ready:
    std::string m_AtEndTargetMessage;
    bool m_disableDinamicBlur = false;                                   // takes none
    FIELDS(uiTexture, m_AtEndTargetObject, m_AtEndTargetMessage, m_disableDinamicBlur)
};

// Kept for other pages, too: Master::blurTexture.
class ScreenBlur : public ScreenBlurBase {
    Ref<Camera> InitCamera() override;
    void DoAtEnd() override;
};

// Without what is close to the eye: the cockpit's frame would be nothing but a dark smear.
class ScreenBlurInGame : public ScreenBlurBase {
    Ref<Camera> InitCamera() override;
    void UnsetCamera(Camera& camera) override;
    float m_originalNearClipPlane = 1;
};

// Shows the picture that a ScreenBlur has taken; nothing before there is one.
class UseBlurerTexture : public Component {
    void OnCreate() override;
};

// Fades its CanvasGroup out, or in, on real time.
class PanelSimpleFade : public Component {
public:
    void StartFade();
protected:
    void OnCreate() override;
    void OnEnable() override { if (m_autoStart) StartFade(); }
    void OnUpdate() override;
private:
    float m_timeToFade = 1;                                              // seconds
    bool m_inverse = false, m_autoStart = true, m_started = false;       // inverse: in
    Ref<engine::CanvasGroup> m_panel;
    Ref<Node> m_AtEndTargetObject;
    std::string m_AtEndTargetMessage;
    double m_startTime = 0;
    FIELDS(m_timeToFade, m_inverse, m_autoStart, m_AtEndTargetObject, m_AtEndTargetMessage)
    METHODS(StartFade)
};

// Keeps the selected entry of a list in its middle. On the list's content.
class UICenterOnSelected : public Component, public ISelect, public IEndDrag {
public:
    Ref<Node> centeredObject;
    void Recenter();
    void OnSelect() override { Recenter(); }
    void OnEndDrag(PointerEvent&) override { Recenter(); }
protected:
    void OnEnable() override { Recenter(); }
};

}  // namespace game
