#pragma once
#include "engine/engine.h"

namespace game {

// The two stop signs of the scene. Whoever shows them puts them beside the way.
class RoadSigns : public Component {
public:
    static inline Ref<RoadSigns> instance;
    Ref<Node> leftStopSignal, rightStopSignal;

    void Place(Vec3 left, Vec3 right, Vec3 facing);                      // their feet; the way of who reads them
    void SignalFade(float targetAlphaFactor);                            // 0 to 1, within a third of a second

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Show();
    std::string m_stopSignal = "rworld/templates/StopSign";
    std::vector<std::shared_ptr<Material>> m_materials;                  // their own
    float m_currentAlphaFactor = 0, m_targetAlphaFactor = 0;
    FIELDS(m_stopSignal)
};

}  // namespace game
