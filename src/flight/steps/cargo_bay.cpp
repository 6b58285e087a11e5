#include "flight/steps/cargo_bay.h"

namespace game {

DATA_ASSET(CargoAnimationConfig)
COMPONENT(CargoBay)
COMPONENT(CargoTarget)

void CargoBay::DropCargo(Node& aircraft, const Ref<Camera>& mainCamera, Callback<> onComplete) {
    if (!m_cargoConfig) m_cargoConfig = Resources::Load<CargoAnimationConfig>("ProdConfigs/Cargo/CargoAnimation");
    const CargoAnimationConfig& c = *m_cargoConfig;
    m_currentAnimationTime = 0;
    const Vec3 back = -aircraft.Forward();
    for (int i = 0; i < c.AmountToDrop; ++i) {
        Node& crate = Instantiate(c.CargoTemplate);
        crate.SetPosition(aircraft.Position() + float(i) * CARGO_OFFSET * (back + Vec3(0, -1, 0)));
        m_crates.push_back(&crate);
    }
    m_targetTransform = m_crates.empty() ? Ref<Node>() : m_crates.back();
    m_camera = mainCamera ? mainCamera->node : nullptr;
    m_cameraParent = m_camera ? m_camera->Parent() : nullptr;
    if (m_cameraParent) {
        m_cameraPosition = m_camera->LocalPosition();
        m_cameraRotation = m_camera->LocalRotation();
        m_cameraParent->SetPosition(m_cameraParent->Position() + back * float(c.CameraDistanceFromCrates));
    }
    StartRoutine(Finish(std::move(onComplete)));
}

Routine CargoBay::Finish(Callback<> onComplete) {
    co_await Seconds(float(m_cargoConfig->AnimationTime));
    for (auto& crate : m_crates) if (crate) crate->Destroy();
    m_crates.clear();
    if (m_camera) m_camera->SetLocalPosition(m_cameraPosition), m_camera->SetLocalRotation(m_cameraRotation);
    onComplete();
}

void CargoBay::OnFixedUpdate() {
    if (!m_camera || !m_cameraParent || !m_targetTransform) return;
    const CargoAnimationConfig& c = *m_cargoConfig;
    const Vec3 crate = m_targetTransform->Position();
    m_currentAnimationTime += Time::dt;
    const Quat turn = FromEuler({0, Time::dt * float(c.CameraRotationAngle), 0});
    m_camera->SetPosition(crate + turn * (m_camera->Position() - crate));
    Vec3 rig = m_cameraParent->Position();
    rig.y = crate.y +
        Lerp(float(c.CameraBottomPoint), float(c.CameraTopPoint), Clamp01(m_currentAnimationTime / float(std::max(c.AnimationTime, 1))));
    m_cameraParent->SetPosition(rig);
    const Vec3 to = crate - m_camera->Position();
    m_camera->SetRotation(FromEuler({Degrees(std::atan2(-to.y, std::hypot(to.x, to.z))), Degrees(std::atan2(to.x, to.z)), 0}));
}

void CargoTarget::OnCreate() { m_mainCamera = Camera::Main(); }
void CargoTarget::OnUpdate() {
    if (!m_mainCamera) return;
    const float apart = std::abs(node->Position().y - m_mainCamera->node->Position().y);
    m_boundingBoxHeight = Lerp(m_minBoundingBoxHeight, m_maxBoundingBoxHeight, Clamp01(apart / m_maxBoundingBoxHeight));
    Vec3 scale = node->LocalScale();
    scale.y = m_boundingBoxHeight;
    node->SetLocalScale(scale);
}

}  // namespace game
