#include "flight/replay/replay_cameras.h"

#include "engine/ui_kit.h"
#include "flight/base_level.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/cameras/level_views.h"
#include "flight/cameras/looking.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/overlay/flight_pages.h"
#include "world/airfields/airfield.h"
#include "world/ground.h"

namespace game {

COMPONENT(ReplayCamera)
COMPONENT(ReplayCameraDynamic, ReplayCamera)
COMPONENT(ReplayCameraLookAt, ReplayCamera)
COMPONENT(ReplayCameraTower, ReplayCameraLookAt)
COMPONENT(ReplayCameraSide, ReplayCamera)
COMPONENT(ReplayCameraZoom, ReplayCamera)
COMPONENT(CameraGroupReplayController, ReplayObject)
COMPONENT(LookatCamera)
COMPONENT(ReplayBar)
RECORD_AS(ObjectFrameCameraGroup, "ObjectFrameCameraGroup, Velmora")

static constexpr float kFar = 1000;                    // metres: beyond, nothing looks any closer

static Aircraft* Plane() { return FlownAircraft().Get(); }
static Camera* MainCamera() { return FlownLevel() ? FlownLevel()->views.MainCameraComponent.Get() : nullptr; }
// 1 at the airplane
static float Near(const Node& from) { return 1 - std::min(glm::distance(from.Position(), Plane()->node->Position()), kFar) / kFar; }

// ---- One that stands still --------------------------------------------------------------------------------------------------------------
void ReplayCamera::TakeCamera(const Ref<Node>& holder) {
    auto camera = MainCamera();
    if (!camera) return;
    camera->fieldOfView = InitialFieldOfView;
    camera->nearClip = 0.7f;
    camera->node->SetParent(holder.Get());
    camera->node->SetLocalPosition(Vec3(0));
    camera->node->SetLocalRotation({1, 0, 0, 0});
    if (auto page = IReplayContent::Current()) page->SetCameraTitleText(Upper(ReplayCameraName));
}
void ReplayCamera::OnEnable() { TakeCamera(node); }
void ReplayCamera::SetFieldOfView(float degrees) {
    if (auto camera = MainCamera(); camera && camera->node->Active()) camera->fieldOfView = degrees;
}
void ReplayCamera::SetZoom(float Zoom) { SetFieldOfView(InitialFieldOfView + std::min(InitialFieldOfView * Zoom / 3, 0.f)); }

// ---- Around a point ahead ---------------------------------------------------------------------------------------------------------------
void ReplayCameraDynamic::OnEnable() {
    TakeCamera(m_CameraHolder);
    m_lastUpdateTime = Time::sinceLoad;
    Reset();

    // A picture may be drawn before the first step is played: from its old place, which can lie below the land.
    UpdateCamera();
}
void ReplayCameraDynamic::Reset() {
    auto plane = Plane();
    if (!Enabled() || !plane) return;
    static constexpr CircleShot::Kind kind{{5, 15}, {5, 20}, {200, 400}, {2, 12}};
    const auto& target = plane->replayCameraDynamicTarget;
    const Node& followed = target.target ? *target.target : *node;
    const float seconds = m_shot.Begin(
        kind, followed.Position(), target.target ? followed.Forward() * glm::length(target.velocity) : Vec3(0));
    CancelCall(&ReplayCameraDynamic::Reset);
    After(seconds, &ReplayCameraDynamic::Reset);
    m_lastTarget = target.target;
    if (FlownLevel()) FlownLevel()->ClearReplayParticles();
}
void ReplayCameraDynamic::AnimationStep() {
    m_shot.Advance(float(Time::sinceLoad - m_lastUpdateTime));
    m_lastUpdateTime = Time::sinceLoad;
    UpdateCamera();
}
void ReplayCameraDynamic::UpdateCamera() {
    auto plane = Plane();
    auto camera = MainCamera();
    if (!plane || !camera || !m_CameraHolder) return;
    const auto& target = plane->replayCameraDynamicTarget.target;
    camera->node->SetLocalPosition(Vec3(0));
    camera->node->SetLocalRotation({1, 0, 0, 0});
    m_CameraHolder->SetPosition(OutsideAirplanes(m_shot.Position()));
    if (target) LookAt(*m_CameraHolder, target->Position());
    if (m_Zoom) {
        const float d = glm::distance(m_CameraHolder->Position(), plane->node->Position()),
                    zoom = InputManager::ActiveInputManager ? InputManager::ActiveInputManager->zoom : 0;
        camera->fieldOfView = glm::clamp(Closer(m_shot.FieldOfView(d, 5), *plane, d, 5) * (1 + 0.7f * zoom), 2.f, 120.f);
        camera->nearClip = d < 100 ? 2 : std::min((d - 100) / 900, 1.f) * 30 + 2;
    }
    if (m_lastTarget && !(m_lastTarget == target)) Reset();
}

// ---- Turning after it -------------------------------------------------------------------------------------------------------------------
// What is far needs no near things, but for the ground at the lower edge of the picture: without it one would look below the land.
static void ClipNear(const Node& from) {
    Camera& camera = *MainCamera();
    const float wanted = std::max(std::min(glm::distance(from.Position(), Plane()->node->Position()), kFar) - 600, 2.f);
    const Vec3 edge = glm::normalize(from.Forward() - std::tan(Radians(camera.fieldOfView) / 2) * from.Up());
    const auto ground = Physics::Raycast(from.Position(), edge, 1.2f * wanted, kGroundLayers | OnLayers(Layer::Asphalt));
    camera.nearClip = ground ? std::clamp(0.8f * ground->distance, 0.5f, wanted) : wanted;
}

void ReplayCameraLookAt::OnEnable() {
    TakeCamera(node);
    m_currentFieldOfView = InitialFieldOfView;
}
void ReplayCameraLookAt::OnLateUpdate() {
    if (!Plane() || !MainCamera()) return;
    LookAt(*node, Plane()->node->Position());
    if (!m_Zoom) return;
    const float whole = WholeAirplane(*Plane(), glm::distance(node->Position(), Plane()->node->Position()));
    MainCamera()->fieldOfView = std::max(
        1 + m_currentFieldOfView * Square(Square(Near(*node))), std::min(whole, 60.f) * m_currentFieldOfView / InitialFieldOfView);
    ClipNear(*node);
}
void ReplayCameraLookAt::SetZoom(float Zoom) {
    if (auto camera = MainCamera(); camera && camera->node->Active()) m_currentFieldOfView = InitialFieldOfView * (1 + Zoom);
}

void ReplayCameraTower::OnLateUpdate() {
    if (auto tower = Plane() ? ControlTower::Nearest(node->Position(), 100) : nullptr)
        node->SetPosition(tower->Gallery(Plane()->node->Position()));
    ReplayCameraLookAt::OnLateUpdate();
}

void ReplayCameraSide::OnLateUpdate() {
    if (!Plane()) return;
    const float large = std::max(Plane()->CameraDistance / 45, 1.f);     // else its wing tips would be cut
    node->SetPosition(AboveGround(Plane()->node->Position() + Vec3(-50, 10, 30) * large, 3));
    LookAt(*node, Plane()->node->Position());
}
void ReplayCameraSide::SetZoom(float Zoom) { SetFieldOfView(InitialFieldOfView + InitialFieldOfView * Zoom / 1.5f); }

// ---- Through a long lens ----------------------------------------------------------------------------------------------------------------
float ReplayCameraZoom::Lens(Vec3 place) const {
    const float near = 1 - std::min(glm::distance(node->Position(), place), kFar) / kFar;
    return 11 + 30 * Square(Square(near));
}
float ReplayCameraZoom::FromMiddle(Vec3 place) const {
    const Vec3 way = place - node->Position();
    const float ahead = glm::dot(way, node->Forward());
    if (ahead <= 0) return std::numeric_limits<float>::infinity();
    return glm::length(way - ahead * node->Forward()) / (ahead * std::tan(Radians(Lens(place)) / 2));
}
bool ReplayCameraZoom::CanShow(Vec3 place) const {
    const float far = 50 * Plane()->CameraDistance;    // beyond it is a dot
    return glm::distance(node->Position(), place) < far && FromMiddle(place) < 0.65f;
}

void ReplayCameraZoom::OnEnable() {
    ReplayCamera::OnEnable();
    m_GUICameraGuide = Node::FindActive("GUICameraGuide");
    ShowGuide(true);
}
void ReplayCameraZoom::OnLateUpdate() {
    if (!Plane() || !MainCamera()) return;
    const Vec3 plane = Plane()->node->Position();
    MainCamera()->fieldOfView = Lens(plane);
    ClipNear(*node);

    constexpr float gone = 2.2f;                       // a picture is twice as wide as it is high, at most
    if (FlownLevel() && FromMiddle(plane) > gone) FlownLevel()->NextReplayCamera();
}
void ReplayCameraZoom::ShowGuide(bool on) {
    if (m_GUICameraGuide) for (auto& graphic : m_GUICameraGuide->GetAllBelow<Graphic>()) graphic->SetEnabled(on);
}

// ---- The cameras' node ------------------------------------------------------------------------------------------------------------------
std::shared_ptr<ObjectFrame> CameraGroupReplayController::RecordReplayFrame() {
    auto frame = std::make_shared<ObjectFrameCameraGroup>();
    frame->Position = node->Position();
    frame->EulerAngles = ToEuler(node->Rotation());
    if (auto plane = Plane()) frame->RotationCenter = plane->node->Position() + plane->Velocity * Time::step;
    frame->Events = std::exchange(PendingReplayEvents, {});
    return frame;
}
void CameraGroupReplayController::InitReplay(const ObjectFrame& Frame) {
    InitTimeTravel(Frame);
    if (auto smooth = node->Get<CameraSmooth>()) smooth->SetEnabled(false);
}
void CameraGroupReplayController::InitTimeTravel(const ObjectFrame& frame) {
    ReplayObject::InitReplay(frame);
    m_cameraObject = FlownLevel()->views.MainCamera;
    m_lastUpdateTime = Time::sinceLoad;
}
void CameraGroupReplayController::SetReplayFrame(const ObjectFrame& Frame) {
    auto* frame = dynamic_cast<const ObjectFrameCameraGroup*>(&Frame);
    if (!frame) return;
    ReplayObject::SetReplayFrame(Frame);
    m_rotationCenter = frame->RotationCenter;
}
void CameraGroupReplayController::ShowBetween(const ObjectFrame& from, const ObjectFrame& to, float t) {
    auto *a = dynamic_cast<const ObjectFrameCameraGroup*>(&from), *b = dynamic_cast<const ObjectFrameCameraGroup*>(&to);
    if (!a || !b) return;
    Glide(from, to, t);
    m_rotationCenter = Lerp(a->RotationCenter, b->RotationCenter, t);
    FixedUpdate1(float(Time::sinceLoad - std::exchange(m_lastUpdateTime, Time::sinceLoad)));
}
void CameraGroupReplayController::FixedUpdate1(float localDeltaTime) {
    if (!m_cameraObject || m_cameraObject->Parent() != node) return;     // another camera has borrowed it
    const float t = Clamp01(3 * localDeltaTime);
    auto straight = [&] { m_cameraObject->SetLocalPosition(Vec3(0)), m_cameraObject->SetLocalRotation({1, 0, 0, 0}); };
    if (m_angleX != 0 || m_angleY != 0) {
        m_timeBack = m_TimeBack;
        m_currentX = Lerp(m_currentX, m_angleX * 180, t);
        m_currentY = Lerp(m_currentY, m_angleY * 20, t);
        straight();
        Swing(*m_cameraObject, m_rotationCenter, m_currentY, Plane()->node->Right(), -m_currentX, node->Up());
    } else if (m_timeBack < 0) {
        m_timeBack = 0;
        straight();
    } else if (m_timeBack > 0) {
        m_timeBack -= localDeltaTime;
        m_currentX = 0;
        m_cameraObject->SetLocalPosition(Lerp(m_cameraObject->LocalPosition(), Vec3(0), t));
        m_cameraObject->SetLocalRotation(glm::slerp(m_cameraObject->LocalRotation(), Quat(1, 0, 0, 0), t));
    }
    m_cameraObject->SetPosition(AboveGround(m_cameraObject->Position(), 0.2f));
}

// ---- Markers ----------------------------------------------------------------------------------------------------------------------------
void LookatCamera::OnLateUpdate() {
    auto camera = FlownLevel() ? FlownLevel()->views.currentMainCamera : Ref<Camera>();
    if (!camera) return;
    const float depth = glm::dot(node->Position() - camera->node->Position(), camera->node->Forward());
    const float size = depth * 2 * std::tan(Radians(camera->fieldOfView) / 2) * m_objectScale;
    node->SetLocalScale({size, size, 1});
    node->SetRotation(camera->node->Rotation());
    if (!node->Children().empty()) node->Children().front()->SetLocalEuler({0, 0, -ToEuler(camera->node->Rotation()).z});
}

void ReplayBar::OnStart() { node->SetLocalScale(Vec3(0)); }
void ReplayBar::OnUpdate() {
    if (!FlownLevel()) return;
    const float part = FlownLevel()->ReplayedPart();
    node->SetLocalScale({1, part, 1});
    node->SetLocalPosition({(1 - part) * -0.5f, 0, 0});
}

}  // namespace game
