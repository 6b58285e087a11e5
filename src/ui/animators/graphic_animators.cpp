/*
 * Registers the animators that change how graphics look, and holds their longer steps. Most get
 * their progress from the base class; the diagonal fill keeps its own time and is enabled only
 * while it fills. The two that work through a material copy it first, so that other graphics with
 * the same material don't change along.
 */
#include "ui/animators/graphic_animators.h"

#include "foundation/logger.h"

namespace game {

COMPONENT(CanvasGroupAnimator, UISceneAnimator)
COMPONENT(GraphicFadeAnimator, UISceneAnimator)
COMPONENT(GradientAnimator, UISceneAnimator)
COMPONENT(ImageFillAmountAnimator, UISceneAnimator)
COMPONENT(RadialClusterizedFadeAnimator, UISceneAnimator)
COMPONENT(DiagonalFillAnimator)

bool CanvasGroupAnimator::HasGroup(const char* hook) const {
    // The animation hooks ask this first, because Apply uses the group without a check.
    if (m_canvasGroup) return true;
    LogError(this, Format("CanvasGroupAnimator.{0}: the canvas group must not be missing on {1}", hook, node->name));
    return false;
}
void CanvasGroupAnimator::OnAnimationStop(bool resetToBeginning) {
    if (!HasGroup("OnAnimationStop")) return;
    // The base class goes first, so that the alpha read below is the one the stop leaves behind.
    ValueAnimator::OnAnimationStop(resetToBeginning);
    if (m_activateBlocksRaycastOnEndAnimation) m_canvasGroup->SetBlocksRaycasts(m_canvasGroup->Alpha() > 0);
}

void ImageFillAmountAnimator::SetCurrentFillAmount(float value) {
    m_currentAmount = value;
    float part = std::fmod(value, 1.0f);
    // A whole number leaves no remainder and would look empty, so it shows a full bar, unless the
    // value itself is about 0. The tolerance catches rounding: 2.0005 is full, 0 stays empty.
    if (m_targetImage) m_targetImage->SetFillAmount(std::abs(part) < VALUE_TOLERANCE && value > VALUE_TOLERANCE ? 1 : part);
}

// ---- Cells --------------------------------------------------------------------------------------------------------------
void RadialClusterizedFadeAnimator::OnCreate() {
    if (auto& material = m_graphicToAnimate->Material()) m_graphicToAnimate->SetMaterial(material->Copy());
    m_progressTexture = Texture::Make(m_clusterWidth, m_clusterHeight, Texture::NoMipmaps, Texture::Filter::Point);
    float frame = Time::unscaledDt > 0 ? Time::unscaledDt : 1 / 60.0f;
    // Spreads the cells over the expected frames: 100 cells in half a second at 60 frames a second
    // give 3 a frame. The lower bounds keep a zero duration from dividing by zero, and at least
    // one cell for each frame.
    m_randomsPerFrame = std::max(1, ToInt(float(m_clusterWidth * m_clusterHeight) / std::max(m_animationDuration / frame, 1.0f)));
}
void RadialClusterizedFadeAnimator::OnAnimationStart() { m_progressColors.assign(size_t(m_clusterWidth * m_clusterHeight), 0); }
void RadialClusterizedFadeAnimator::OnAnimationUpdate(float progress) {
    const int cells = int(m_progressColors.size());
    // The same cell can be drawn twice, so some may still be missing at the end; the white texture
    // in OnAnimationStop covers for them.
    for (int i = 0; i < m_randomsPerFrame; ++i) m_progressColors[Random::Shared().Range(0, cells)] = Color(0, 1, 0).Bytes();
    m_progressTexture->SetPixels(m_progressColors);
    m_progressTexture->Upload();
    Show(progress, m_progressTexture);
}
void RadialClusterizedFadeAnimator::OnAnimationStop(bool resetToBeginning) {
    Show(resetToBeginning ? m_startingProgress : m_targetProgress, Texture::White());
}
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
    // Starts from the amount shown now, so a new target in mid-fill causes no jump.
    m_startingFillAmount = m_currentFillAmount;
    m_targetFillAmount = targetFillAmount;
    SetEnabled(true);
}
void DiagonalFillAnimator::OnUpdate() {
    // Without a duration the fill is at its end with the first update.
    float part = m_animationDuration > 0 ? m_currentAnimationTime / m_animationDuration : 1;
    m_diagonalFillMaterial->SetFloat("_GlowAmount", m_glowAnimationCurve.Evaluate(part));
    SetCurrentFillAmount(Lerp(m_startingFillAmount, m_targetFillAmount, Clamp01(m_fillAnimationCurve.Evaluate(part))));
    m_currentAnimationTime += Time::smoothDt;
    // Disabling also puts out the glow, through OnDisable.
    if (part >= 1) SetEnabled(false);                                    // the last step is the one at the end
}

}  // namespace game
