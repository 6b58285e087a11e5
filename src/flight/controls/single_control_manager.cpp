#include "flight/controls/single_control_manager.h"

#include "app/master.h"
#include "engine/ui_kit.h"
#include "ui/screen/safe_area_conf.h"

namespace game {

COMPONENT(SingleControlManager)

static constexpr float kSmallFinger = 128.f / 192;    // pressing, against raised

// ---- Its place --------------------------------------------------------------------------------------------------------------------------
Ref<RectTransform> SingleControlManager::getBoundWidget() {
    auto background = node->FindBelow("Background");
    return background && background->Rectangle() ? background->Rectangle() : &RectTransform::Of(*node);
}
float SingleControlManager::getScaleRatio() {
    SingleControlManager* like = this;
    while (like->m_ProportionalHeight) like = like->m_ProportionalHeight.Get();
    return WIDGET_CAMERA_HEIGHT * (Master::IsTablet ? like->m_tabletHeight : like->m_phoneHeight) / like->getBoundWidget()->Size().y;
}
Vec2 SingleControlManager::getTargetSize() { return getBoundWidget()->Size() * getScaleRatio(); }

SingleControlManager::Area SingleControlManager::AreaOf(SingleControlManager& control) {
    const Vec2 size = control.getTargetSize();
    const Vec3 pivot = control.getTargetPos();
    return {Vec2(pivot) + (Vec2(0.5f) - control.getBoundWidget()->Pivot()) * size, size / 2.f, pivot.z};
}
Vec3 SingleControlManager::getTargetPos() {
    static constexpr Vec2 corners[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {0, 0}};
    const bool between = m_side == Side::BetweenOrizontal || m_side == Side::BetweenVertical;
    Vec3 anchor(0);
    if (between != bool(m_relativeTo && m_relativeFrom)) {
        LogError(node->name +
            (between ? ": Between need RelativeFrom" : ": RelativeFrom can be used only for BetweenOrizontal/BetweenVertical"));
    } else if (between) {
        const Area to = AreaOf(*m_relativeTo), from = AreaOf(*m_relativeFrom);
        const int along = m_side == Side::BetweenVertical;
        const Vec2 way = along ? Vec2(0, -1) : Vec2(1, 0);               // from the one to the other
        Vec2 middle = (to.center + from.center) / 2.f;
        middle[along] = (to.center + to.half * way + from.center - from.half * way)[along] / 2;
        anchor = {middle, (to.depth + from.depth) / 2};
    } else {
        const Vec2 safe = StaticConf::SafeAreaConf::GetSafeSize();
        const Area area = m_relativeTo ? AreaOf(*m_relativeTo)
                                     : Area{Vec2(0), Vec2(WIDGET_CAMERA_HEIGHT / 2 * safe.x / safe.y, WIDGET_CAMERA_HEIGHT / 2), 0};
        anchor = {area.center + corners[int(m_side)] * area.half, area.depth};
    }
    return anchor + Vec3(getScaleRatio() * (Master::IsTablet ? m_tabletPosition : m_phonePosition), 0);
}
void SingleControlManager::SetupPositionAndScale() {
    Node* parent = node->Parent();
    if (!m_manageSizeAndPos || !parent || !parent->Rectangle()) return;
    const float unit = parent->Rectangle()->Size().y / WIDGET_CAMERA_HEIGHT, scale = getScaleRatio() * unit;
    RectTransform& rect = RectTransform::Of(*node);
    auto bound = getBoundWidget();
    const Vec2 inside = bound->node == node ? Vec2(0) : Vec2(bound->node->LocalPosition());
    rect.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    rect.SetAnchoredPosition(Vec2(getTargetPos()) * unit - inside * scale);
    node->SetLocalScale({scale, scale, 1});
}

// ---- How much of it shows ---------------------------------------------------------------------------------------------------------------
void SingleControlManager::OnCreate() {
    SetupPositionAndScale();
    SetupShowState();
    Inizialized = true;
}
void SingleControlManager::OnEnable() {
    Screen::changed.Add(this, &SingleControlManager::SetupPositionAndScale);
    OnPress(false);
}
void SingleControlManager::OnDisable() {
    Screen::changed.Remove(this, &SingleControlManager::SetupPositionAndScale);
    isCurrentlyPressed = false;
}
void SingleControlManager::SetupShowState() {
    showState = ForceShow ? ShowState::Solid : ShowState::Dynamics;
    m_currentAlpha = m_currentAlphaTarget = ForceShow ? 1 : m_alphaOffAmount;
    setAlpha(m_currentAlpha);
    if (m_startDisabled) SetControlsDisabled(true);
}
void SingleControlManager::setAlpha(float alpha) { if (auto group = node->Get<CanvasGroup>()) group->SetAlpha(alpha); }
void SingleControlManager::SetControlsDisabled(bool disabled) {
    m_controlsDisabled = disabled;
    setIsControlEnabled(!disabled);
}
void SingleControlManager::setIsControlEnabled(bool enabled) {
    for (auto& widget : node->GetAllBelow<Selectable>()) widget->SetInteractable(enabled);
}

void SingleControlManager::OnPress(bool pressed) {
    isCurrentlyPressed = pressed;
    if (showState != ShowState::Dynamics && showState != ShowState::Sustain) return;
    showState = pressed ? ShowState::Dynamics : ShowState::Sustain;
    if (pressed) m_currentAlphaTarget = 1; else m_sustainEndTime = Time::real + m_sustainTime;
}

void SingleControlManager::ManageShowState() {
    auto stepBack = [&] { showState = ShowState::Dynamics, m_currentAlphaTarget = m_alphaOffAmount; };
    if (showState == ShowState::Solid) {
        if (ForceShow) return;
        stepBack();
    } else if (showState == ShowState::Dynamics && ForceShow) {
        m_currentAlpha = m_currentAlphaTarget = 1;
        setAlpha(1);
        showState = ShowState::Solid;
    } else if (showState == ShowState::Sustain && Time::real > m_sustainEndTime) {
        stepBack();
    } else if (showState == ShowState::Evidence) {
        const double now = Time::real - m_timeOfLastEvidenceStart;
        const float part = float(std::fmod(now, double(m_timeForPulseOnEvidence)) / m_timeForPulseOnEvidence);
        setEvidence(Lerp(m_minPulseValueOnEvidence, 1.f, std::abs(std::sin(part * Pi / 2))), m_evidenceVerb);
        if (!evidenceNeverEnd && now > timeDurationOfEvidence) StopEvidence();
        return;
    }
    if (m_currentAlpha == m_currentAlphaTarget) return;
    const float left = m_currentAlphaTarget - m_currentAlpha;
    m_currentAlpha += left * Clamp01(Time::unscaledDt / (left > 0 ? m_timeForAlphaIn : m_timeForAlphaOut));
    if (std::abs(m_currentAlphaTarget - m_currentAlpha) < 0.01f) m_currentAlpha = m_currentAlphaTarget;
    setAlpha(m_currentAlpha);
}

// ---- Hints ------------------------------------------------------------------------------------------------------------------------------
void SingleControlManager::Evidence(const std::string& verb) {
    if (showState == ShowState::Evidence && verb == m_evidenceVerb) return;
    StopEvidence();
    m_evidenceVerb = verb;
    showState = ShowState::Evidence;
    m_timeOfLastEvidenceStart = Time::real;
    setAlpha(1);
    ShowCue(true);
    showEvidenceVerb(verb);
    setEvidence(0, verb);
}
void SingleControlManager::StopEvidence() {
    if (showState != ShowState::Evidence) return;
    hideEvidenceVerb(m_evidenceVerb);
    ShowCue(false);
    showState = ForceShow ? ShowState::Solid : ShowState::Dynamics;
    m_currentAlpha = ForceShow ? 1 : 0.99f;
    m_currentAlphaTarget = ForceShow || isCurrentlyPressed ? 1 : m_alphaOffAmount;
    setAlpha(m_currentAlpha);
}
// One cyan outline at a time, around the plate to use next.
void SingleControlManager::ShowCue(bool show) {
    if (show && LightsPlate())
        for (Node* n = node; n && !m_cue; n = n->Parent())
            if (auto box = n->Get<Box>(); box && box->Look().starts_with("plate")) m_cue = box;
    if (m_cue) m_cue->SetState(show ? "focus" : "", 0.16f);
}

void SingleControlManager::showEvidenceVerb(const std::string& verb) {
    m_isClickEvidence = verb.starts_with("click");
    evidenceWidgetTarget = node->FindBelow(verb);
    if (!evidenceWidgetTarget)
        return LogError(
            node->name + " ha un problema con l'evidenza '" + verb + "', non è stato trovato l'oggetto corrispondente al verbo");
    evidenceWidgetTarget->SetActive(true);
}
void SingleControlManager::setEvidence(float p, const std::string&) {
    if (!evidenceWidgetTarget) return;
    if (!m_isClickEvidence) return SetAlphaOf(evidenceWidgetTarget, p);
    evidenceWidgetTarget->SetActive(p > 0.3f);
    setSpriteForClickSimulation(evidenceWidgetTarget, p < 0.6f);
}
void SingleControlManager::hideEvidenceVerb(const std::string&) { if (evidenceWidgetTarget) evidenceWidgetTarget->SetActive(false); }
void SingleControlManager::setSpriteForClickSimulation(const Ref<Node>& finger, bool isUp) {
    const float scale = isUp ? 1 : kSmallFinger;
    if (finger->LocalScale().x != scale) finger->SetLocalScale({scale, scale, 1});
}
void SingleControlManager::SetAlphaOf(const Ref<Node>& node, float alpha) {
    if (!node) return;
    if (auto group = node->Get<CanvasGroup>()) group->SetAlpha(alpha);
    else if (auto graphic = node->Get<Graphic>()) graphic->SetAlpha(alpha);
}

}  // namespace game
