#include "flight/ground/road_signs.h"

#include "flight/cameras/looking.h"

namespace game {

COMPONENT(RoadSigns)

void RoadSigns::OnCreate() {
    instance = this;
    for (auto* sign : {&leftStopSignal, &rightStopSignal}) {
        if (!FindTemplate(m_stopSignal)) return;
        *sign = &Instantiate(m_stopSignal, node);
        for (auto& look : (*sign)->GetAllBelow<MeshRenderer>())
            for (auto& material : look->OwnMaterials())
                if (material) m_materials.push_back(material);
    }
    Show();
}
void RoadSigns::OnDestroy() { for (auto& sign : {leftStopSignal, rightStopSignal}) if (sign) sign->Destroy(); }

void RoadSigns::Place(Vec3 left, Vec3 right, Vec3 facing) {
    if (!leftStopSignal || !rightStopSignal) return;
    leftStopSignal->SetPosition(left), rightStopSignal->SetPosition(right);
    for (auto& sign : {leftStopSignal, rightStopSignal}) sign->SetRotation(LookRotation({facing.x, 0, facing.z}));
}
void RoadSigns::SignalFade(float target) { m_targetAlphaFactor = target; }
void RoadSigns::OnUpdate() {
    if (m_currentAlphaFactor == m_targetAlphaFactor) return;
    m_currentAlphaFactor = Clamp01(MoveTowards(m_currentAlphaFactor, m_targetAlphaFactor, 3 * Time::dt));
    Show();
}
void RoadSigns::Show() {
    for (auto& material : m_materials) material->SetFloat("_AlphaFactor", m_currentAlphaFactor);
    for (auto& sign : {leftStopSignal, rightStopSignal}) if (sign) sign->SetActive(m_currentAlphaFactor > 0);
}

}  // namespace game
