#include "ui/animators/graphic_animators.h"

#include "ui/animators/canvas_group_animator.h"

namespace game {

COMPONENT(CanvasGroupAnimator, UISceneAnimator)
COMPONENT(GraphicFadeAnimator, UISceneAnimator)
COMPONENT(GradientAnimator, UISceneAnimator)
COMPONENT(ImageFillAmountAnimator, UISceneAnimator)
COMPONENT(HighlightAnimator, UISceneAnimator)
COMPONENT(RadialClusterizedFadeAnimator, UISceneAnimator)
COMPONENT(DiagonalFillAnimator)

void CanvasGroupAnimator::Apply(const float& alpha) {
    if (m_canvasGroup) m_canvasGroup->SetAlpha(alpha);
    else LogError("CanvasGroupAnimator: the canvas group must not be missing on " + node->name);
}
void CanvasGroupAnimator::OnAnimationStop(bool resetToBeginning) {
    ValueAnimator::OnAnimationStop(resetToBeginning);
    if (m_canvasGroup && m_activateBlocksRaycastOnEndAnimation) m_canvasGroup->SetBlocksRaycasts(m_canvasGroup->Alpha() > 0);
}

void ImageFillAmountAnimator::SetCurrentFillAmount(float value) {
    m_currentAmount = value;
    float part = std::fmod(value, 1.0f);
    if (m_targetImage) m_targetImage->SetFillAmount(std::abs(part) < VALUE_TOLERANCE && value > VALUE_TOLERANCE ? 1 : part);
}

void HighlightAnimator::OnCreate() {
    if (auto& material = m_graphicToHighlight->Material()) m_graphicToHighlight->SetMaterial(material->Copy());
    m_graphicToHighlight->SetEnabled(false);
}

// ---- Cells --------------------------------------------------------------------------------------------------------------
static constexpr uint32_t green = 0xff00ff00;                            // RGBA, red in the lowest byte

void RadialClusterizedFadeAnimator::OnCreate() {
    int cells = m_clusterWidth * m_clusterHeight;
    m_progressTexture = Texture::Make(m_clusterWidth, m_clusterHeight, false, Texture::Filter::Point);
    float frames = Time::unscaledDt > 0 ? m_animationDuration / Time::unscaledDt : m_animationDuration * 60;
    m_randomsPerFrame = int(std::max(cells / std::max(frames, 1.0f), 1.0f));
    if (auto& material = m_graphicToAnimate->Material()) m_graphicToAnimate->SetMaterial(material->Copy());
}
void RadialClusterizedFadeAnimator::OnAnimationStart() {
    m_progressColors.assign(size_t(m_clusterWidth * m_clusterHeight), 0);
    m_progressTexture->SetPixels(m_progressColors);
    m_progressTexture->Upload();
}
void RadialClusterizedFadeAnimator::OnAnimationUpdate(float progress) {
    for (int i = 0; i < m_randomsPerFrame; ++i) m_progressColors[Random::Shared().Range(0, int(m_progressColors.size()))] = green;
    m_progressTexture->SetPixels(m_progressColors);
    m_progressTexture->Upload();
    Show(progress, m_progressTexture);
}
void RadialClusterizedFadeAnimator::OnAnimationStop(bool resetToBeginning) { Show(resetToBeginning ? m_startingProgress : m_targetProgress, Texture::White()); }
void RadialClusterizedFadeAnimator::Show(float progress, std::shared_ptr<Texture> cells) {
    auto& material = m_graphicToAnimate->Material();
    if (!material) return;
    material->SetFloat("_AnimationProgress", progress);
    material->SetTexture("_ProgressTexture", std::move(cells));
}

// ---- Diagonal fill ------------------------------------------------------------------------------------------------------
void DiagonalFillAnimator::OnCreate() {
    SetEnabled(false);
    m_diagonalFillMaterial = m_diagonalFillMaterial ? m_diagonalFillMaterial->Copy() : std::make_shared<Material>();
    m_targetImage->SetMaterial(m_diagonalFillMaterial);
}
void DiagonalFillAnimator::SetCurrentFillAmount(float amount) {
    m_currentFillAmount = amount;
    m_diagonalFillMaterial->SetFloat("_FillAmount", amount);
}
void DiagonalFillAnimator::StartFillAnimation(float targetFillAmount) {
    m_currentAnimationTime = 0;
    m_startingFillAmount = m_currentFillAmount;
    m_targetFillAmount = targetFillAmount;
    SetEnabled(true);
}
void DiagonalFillAnimator::OnUpdate() {
    float part = m_animationDuration > 0 ? m_currentAnimationTime / m_animationDuration : 1;
    m_diagonalFillMaterial->SetFloat("_GlowAmount", m_glowAnimationCurve.Evaluate(part));
    SetCurrentFillAmount(Lerp(m_startingFillAmount, m_targetFillAmount, Clamp01(m_fillAnimationCurve.Evaluate(part))));
    m_currentAnimationTime += Time::smoothDt;
    SetEnabled(part < 1);                                                // the last step is the one at the end
}
void DiagonalFillAnimator::OnDisable() { m_diagonalFillMaterial->SetFloat("_GlowAmount", 0); }

}  // namespace game
