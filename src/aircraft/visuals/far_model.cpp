#include "aircraft/visuals/far_model.h"
#include "engine/draw/camera.h"

namespace game {

COMPONENT(FarModel, UpdateEveryBase)

void FarModel::UpdateEvery() {
    auto camera = Camera::Main();
    const bool isNear = camera && glm::distance(camera->node->Position(), node->Position()) < distance;
    if (near) near->SetActive(isNear);
    if (far) far->SetActive(!isNear);
}

}  // namespace game
