#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// Keeps reflections of the sky up to date, as often as the graphics quality allows.
class RW_SkyDome : public Component {
public:
    static inline Ref<RW_SkyDome> instance;
    void refreshSkyboxCube();                          // now, as after new land was loaded
protected:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnUpdate() override;
private:
    Ref<ReflectionProbe> m_probe;                      // none: surfaces ask the sky itself
    float m_updateInterval = 10;                       // seconds, times four on a usual device
    double m_lastUpdate = 0;                           // real time
    FIELDS(m_probe, m_updateInterval)
};

}  // namespace game
