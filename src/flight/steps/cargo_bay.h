#pragma once
#include "engine/engine.h"

namespace game {

// content/ProdConfigs/Cargo/CargoAnimation.json: how a load falls, and how one looks at it.
class CargoAnimationConfig : public DataAsset {
public:
    std::string CargoTemplate;                                           // of one crate
    int AmountToDrop = 3;
    int AnimationTime = 6;                                               // seconds
    int CameraRotationAngle = 20;                                        // degrees a second, around the last crate
    int CameraDistanceFromCrates = 40;                                   // metres behind it
    int CameraBottomPoint = -5, CameraTopPoint = 20;                     // metres above it, at the start and at the end
    FIELDS(CargoTemplate, AmountToDrop, AnimationTime, CameraRotationAngle, CameraDistanceFromCrates, CameraBottomPoint, CameraTopPoint)
};

// Lets crates fall out of the airplane that it sits on. The camera stays with the last one.
class CargoBay : public Component {
public:
    static constexpr float CARGO_OFFSET = 10;                            // metres from one to the next, down and back
    void DropCargo(Node& aircraft, const Ref<Camera>& mainCamera, Callback<> onComplete);
    const std::vector<Ref<Node>>& Crates() const { return m_crates; }

protected:
    void OnFixedUpdate() override;

private:
    Routine Finish(Callback<> onComplete);
    std::shared_ptr<CargoAnimationConfig> m_cargoConfig;
    Ref<Node> m_targetTransform, m_camera, m_cameraParent;               // the last crate; the camera, and what it hangs on
    Vec3 m_cameraPosition{0};                                            // there, before
    Quat m_cameraRotation{1, 0, 0, 0};
    std::vector<Ref<Node>> m_crates;
    float m_currentAnimationTime = 0;
    FIELDS(m_cargoConfig)
};

// The marker of a place to drop at. It grows with the height from which one looks at it, so that it can be seen from far away.
class CargoTarget : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    Ref<Camera> m_mainCamera;
    float m_maxBoundingBoxHeight = 10, m_minBoundingBoxHeight = 1, m_boundingBoxHeight = 1;
    FIELDS(m_maxBoundingBoxHeight, m_minBoundingBoxHeight)
};

}  // namespace game
