/*
 * Runs scripted camera shots one at a time and steps the active one from the manager's fixed
 * update. A shot becomes EXECUTING when started, goes back to READY_TO_START when stopped, and is
 * ENDED once it calls End. Events are raised last, so their listeners find the new state.
 */
#include "flight/cameras/camera_manager.h"

namespace game {

COMPONENT(CameraManager)

void CameraBehaviour::Start() {
    StartShot();
    m_state = States::EXECUTING;
    OnStart(m_id);
}
void CameraBehaviour::Update() {
    if (m_state != States::EXECUTING) return;
    UpdateShot();
    OnUpdate(m_id);
}
void CameraBehaviour::Stop() {
    StopShot();
    m_state = States::READY_TO_START;
    OnStop(m_id);
}
void CameraBehaviour::End() {
    m_state = States::ENDED;
    OnEnd(m_id);
}

void CameraManager::AddCameraBehaviour(std::shared_ptr<CameraBehaviour> behaviour) {
    RemoveCameraBehaviour(behaviour->id());
    m_cameraBehaviours[behaviour->id()] = std::move(behaviour);
}
void CameraManager::RemoveCameraBehaviour(int id) {
    if (activeCameraBehaviour && activeCameraBehaviour->id() == id) activeCameraBehaviour->Stop();
    m_cameraBehaviours.erase(id);
}
void CameraManager::RemoveAllCameraBehaviours() {
    if (activeCameraBehaviour) activeCameraBehaviour->Stop();
    m_cameraBehaviours.clear();
}
void CameraManager::StartCameraBehaviour(int id) {
    StopCameraBehaviour();
    activeCameraBehaviour = m_cameraBehaviours.at(id);
    activeCameraBehaviour->Start();
}
// The pointer is emptied before Stop, so a listener of OnStop finds no active shot.
void CameraManager::StopCameraBehaviour() { if (auto shot = std::exchange(activeCameraBehaviour, nullptr)) shot->Stop(); }

}  // namespace game
