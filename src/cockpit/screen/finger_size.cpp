#include "cockpit/screen/finger_size.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(FingerSize)
COMPONENT(OnPhone)

static constexpr Vec2 kDrawn{1920, 1080};
static constexpr float kFinger = 9 / 25.4f, kSmallest = 122;             // inches; units between the middles of two controls, at least

static float Plain() { return std::min(float(Screen::width) / kDrawn.x, float(Screen::height) / kDrawn.y); }
float FingerSize::Fingertip() { return Plain() > 0 ? Screen::dpi * kFinger / Plain() : 0; }
float FingerSize::Grows() {
    return OnPhone() ? glm::clamp(Fingertip() / kSmallest, 1.f, std::max(Screen::Usable().Width() / Plain() / kDrawn.x, 1.f)) : 1;
}

void FingerSize::OnEnable() {
    Screen::changed.Add(this, &FingerSize::Fit);
    Fit();
}
void FingerSize::Fit() {
    if (auto canvas = node->Get<Canvas>()) canvas->reference = kDrawn / Grows(), canvas->Fit();
}

void OnPhone::OnEnable() {
    Screen::changed.Add(this, &OnPhone::Fit);
    Fit();
}
void OnPhone::Fit() {
    auto* rect = node->Rectangle();
    if (!rect) return LogError("OnPhone needs a RectTransform beside it: " + node->name);
    if (!m_elsewherePosition) {
        m_elsewherePosition = rect->AnchoredPosition();
        m_elsewhereSize = rect->SizeDelta();
    }
    const bool phone = FingerSize::OnPhone();
    rect->SetAnchoredPosition(phone && m_position ? *m_position : *m_elsewherePosition);
    rect->SetSizeDelta(phone && m_size ? *m_size : *m_elsewhereSize);
    auto row = m_spacing ? node->Get<LayoutGroup>() : Ref<LayoutGroup>();
    if (!row) return;
    if (!m_elsewhereSpacing) m_elsewhereSpacing = row->Spacing().x;
    row->SetSpacing({phone ? *m_spacing : *m_elsewhereSpacing, row->Spacing().y});
}

}  // namespace game
