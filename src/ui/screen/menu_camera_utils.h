#pragma once
#include "engine/engine.h"

namespace game {

// The menu's camera and ears, for those who are not in the menu's scene.
class MenuCameraUtils : public Component {
public:
    static inline Ref<MenuCameraUtils> Instance;                         // none outside the menu
    const Ref<Camera>& uiCamera() const { return m_uiCamera; }
    const Ref<AudioListener>& audioListener() const { return m_audioListener; }
    Vec3 GetUIViewPortPosition(Vec3 point) const;                        // x, y 0 to 1 across the view; z in parts of the far distance
protected:
    void OnCreate() override { Instance = this; }
private:
    Ref<Camera> m_uiCamera;
    Ref<AudioListener> m_audioListener;
    FIELDS(m_uiCamera, m_audioListener)
};

// Gives a canvas another reference resolution on physically larger screens, so that things do not grow with the glass.
class CanvasRescaleWithInches : public Component {
public:
    struct ResTresholds {
        float m_displayDiagInchTresh = 0, m_minRatio = 0;                // larger than both: inches, width by height
        Vec2 m_referenceResolution{1920, 1080};
        FIELDS(m_displayDiagInchTresh, m_minRatio, m_referenceResolution)
    };
    void CheckResChanged();                                              // also when the window has another shape
    void InitForCurrentDevice();
    int GetMinHeightResolution() const;
    int GetMaxHeightResolution() const;
    int GetCurrentHeightResolution() const;
protected:
    void OnCreate() override;
private:
    std::vector<ResTresholds> m_thresholds;                              // the last that fits decides
    Vec2 m_resolution{0};
    FIELDS(m_thresholds)
};

}  // namespace game
