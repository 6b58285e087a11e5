#pragma once
#include "engine/engine.h"

namespace game {

class LevelStep_Challenge;

// What is to be hit.
class ChallengerObjectTarget : public Component {
public:
    static inline Ref<ChallengerObjectTarget> instance;
protected:
    void OnCreate() override { instance = this; }
};

// The coloured stripe on the runway, and the arrow above it that fades as one comes near.
class HitPointPlaneScript : public Component {
public:
    void Init(float length, float width, std::shared_ptr<LevelStep_Challenge> step);             // metres
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    Ref<Node> m_arrowPlaneTransform, m_colorPlaneTransform;
    std::shared_ptr<Material> m_arrowMaterial;
    std::shared_ptr<LevelStep_Challenge> m_levelStep;
    FIELDS(m_arrowPlaneTransform, m_colorPlaneTransform)
};

// A place to stop in: green while the airplane is there.
class StopZoneDetector : public Component, public TouchListener {
public:
    static inline std::string currentZoneTag;
    static inline bool aircraftIsInside = false;
    static inline Ref<StopZoneDetector> zoneDetector;                    // the one entered last
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
protected:
    void OnDestroy() override;
private:
    void SetVisible(bool visible);
    void Paint(Color color);
    std::string m_zoneTag = "StopZone";
    std::vector<Ref<MeshRenderer>> m_renderes;
    FIELDS(m_zoneTag, m_renderes)
};

}  // namespace game
