#include "flight/steps/cargo_bay.h"

namespace game {

DATA_ASSET(CargoAnimationConfig)
COMPONENT(CargoBay)
COMPONENT(CargoTarget)

void CargoBay::DropCargo(Node& aircraft, const Ref<Camera>& mainCamera, Callback<> onComplete) {
    if (!_cargoConfig) _cargoConfig = Resources::Load<CargoAnimationConfig>("ProdConfigs/Cargo/CargoAnimation");
    const CargoAnimationConfig& c = *_cargoConfig;
    _currentAnimationTime = 0;
    const Vec3 back = -aircraft.Forward();
    for (int i = 0; i < c.AmountToDrop; ++i) {
        Node& crate = Instantiate(c.CargoTemplate);
        crate.SetPosition(aircraft.Position() + float(i) * CARGO_OFFSET * (back + Vec3(0, -1, 0)));
        _crates.push_back(&crate);
    }
    _targetTransform = _crates.empty() ? Ref<Node>() : _crates.back();
    _camera = mainCamera ? mainCamera->node : nullptr;
    _cameraParent = _camera ? _camera->Parent() : nullptr;
    if (_cameraParent) {
        m_cameraPosition = _camera->LocalPosition(), m_cameraRotation = _camera->LocalRotation();
        _cameraParent->SetPosition(_cameraParent->Position() + back * float(c.CameraDistanceFromCrates));
    }
    StartRoutine(Finish(std::move(onComplete)));
}

Routine CargoBay::Finish(Callback<> onComplete) {
    co_await Seconds(float(_cargoConfig->AnimationTime));
    for (auto& crate : _crates) if (crate) crate->Destroy();
    _crates.clear();
    if (_camera) _camera->SetLocalPosition(m_cameraPosition), _camera->SetLocalRotation(m_cameraRotation);
    onComplete();
}

void CargoBay::OnFixedUpdate() {
    if (!_camera || !_cameraParent || !_targetTransform) return;
    const CargoAnimationConfig& c = *_cargoConfig;
    const Vec3 crate = _targetTransform->Position();
    _currentAnimationTime += Time::dt;
    const Quat turn = FromEuler({0, Time::dt * float(c.CameraRotationAngle), 0});
    _camera->SetPosition(crate + turn * (_camera->Position() - crate));
    Vec3 rig = _cameraParent->Position();
    rig.y = crate.y +
        Lerp(float(c.CameraBottomPoint), float(c.CameraTopPoint), Clamp01(_currentAnimationTime / float(std::max(c.AnimationTime, 1))));
    _cameraParent->SetPosition(rig);
    const Vec3 to = crate - _camera->Position();
    _camera->SetRotation(FromEuler({Degrees(std::atan2(-to.y, std::hypot(to.x, to.z))), Degrees(std::atan2(to.x, to.z)), 0}));
}

void CargoTarget::OnCreate() { _mainCamera = Camera::Main(); }
void CargoTarget::OnUpdate() {
    if (!_mainCamera) return;
    const float apart = std::abs(node->Position().y - _mainCamera->node->Position().y);
    _boundingBoxHeight = Lerp(_minBoundingBoxHeight, _maxBoundingBoxHeight, Clamp01(apart / _maxBoundingBoxHeight));
    Vec3 scale = node->LocalScale();
    scale.y = _boundingBoxHeight;
    node->SetLocalScale(scale);
}

}  // namespace game
