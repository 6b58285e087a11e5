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
    Ref<Node> AtEndTargetObject;                                         // hears this when the picture is ready:
    std::string AtEndTargetMessage;
    bool disableDinamicBlur = false;                                     // takes none
    FIELDS(uiTexture, AtEndTargetObject, AtEndTargetMessage, disableDinamicBlur)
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
    float originalNearClipPlane = 1;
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
    void OnEnable() override { if (autoStart) StartFade(); }
    void OnUpdate() override;
private:
    float timeToFade = 1;                                                // seconds
    bool inverse = false, autoStart = true, started = false;             // inverse: in
    Ref<engine::CanvasGroup> panel;
    Ref<Node> AtEndTargetObject;
    std::string AtEndTargetMessage;
    double startTime = 0;
    FIELDS(timeToFade, inverse, autoStart, AtEndTargetObject, AtEndTargetMessage)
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
