#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/value_animator.h"

// Animators of what a graphic looks like.
namespace game {

// Fades a group. What has faded out lets touches through, unless told otherwise.
class CanvasGroupAnimator : public ValueAnimator<float> {
public:
    const Ref<CanvasGroup>& canvasGroup() const { return m_canvasGroup; }
    void SetCanvasGroup(Ref<CanvasGroup> group) { m_canvasGroup = std::move(group); }
protected:
    void OnAnimationStart() override { if (HasGroup("OnAnimationStart")) ValueAnimator::OnAnimationStart(); }
    void OnAnimationUpdate(float progress) override { if (HasGroup("OnAnimationUpdate")) ValueAnimator::OnAnimationUpdate(progress); }
    void OnAnimationStop(bool resetToBeginning) override;
    void Apply(const float& alpha) override { m_canvasGroup->SetAlpha(alpha); }
private:
    bool HasGroup(const char* hook) const;                               // or says who misses it
    Ref<CanvasGroup> m_canvasGroup;
    bool m_activateBlocksRaycastOnEndAnimation = true;
    FIELDS(m_canvasGroup, m_starting, m_target, m_activateBlocksRaycastOnEndAnimation)
};

class GraphicFadeAnimator : public CurvedAnimator<float> {
protected:
    void OnAnimationStart() override {}                                  // shows what it showed until the first step
    void Apply(const float& alpha) override { if (m_graphic) m_graphic->SetAlpha(alpha); }
private:
    Ref<Graphic> m_graphic;
    FIELDS(m_graphic, m_starting, m_target)
};

// Colours a graphic from a gradient; the value is the place in it, 0 to 1.
class GradientAnimator : public ValueAnimator<float> {
public:
    GradientAnimator() { m_target = 1; }
    using ValueAnimator::Set;
    void Set(Gradient gradient, float seconds) { m_gradient = std::move(gradient); m_animationDuration = seconds; }
protected:
    void Apply(const float& place) override { if (m_graphic) m_graphic->SetColor(m_gradient.Evaluate(place)); }
private:
    Gradient m_gradient;
    Ref<Graphic> m_graphic;
    FIELDS(m_gradient, m_graphic, m_starting, m_target)
};

// Fills an image. Beyond 1 it begins anew, as a level bar does that passes several levels: 1.25 shows a quarter, 2 a full bar.
class ImageFillAmountAnimator : public ValueAnimator<float> {
public:
    const Ref<Image>& image() const { return m_targetImage; }
    float currentAmount() const { return m_currentAmount; }
    void SetCurrentFillAmount(float value);
protected:
    void OnAnimationStart() override {}
    void Apply(const float& value) override { SetCurrentFillAmount(value); }
private:
    static constexpr float VALUE_TOLERANCE = 0.001f;
    Ref<Image> m_targetImage;
    float m_currentAmount = 0;
    FIELDS(m_targetImage, m_starting, m_target)
};

// Reveals a graphic cell by cell in random order, through its material: content/Shaders/UI/cells.glsl.
class RadialClusterizedFadeAnimator : public UISceneAnimator {
protected:
    void OnCreate() override;
    void OnAnimationStart() override;
    void OnAnimationUpdate(float progress) override;
    void OnAnimationStop(bool resetToBeginning) override;
    void OnAnimationInvert() override { std::swap(m_startingProgress, m_targetProgress); }
private:
    void Show(float progress, std::shared_ptr<Texture> cells);
    Ref<Graphic> m_graphicToAnimate;
    int m_clusterWidth = 10, m_clusterHeight = 10;                       // cells
    std::shared_ptr<Texture> m_progressTexture;
    std::vector<uint32_t> m_progressColors;
    int m_randomsPerFrame = 1;
    float m_startingProgress = 0, m_targetProgress = 1;
    FIELDS(m_graphicToAnimate, m_clusterWidth, m_clusterHeight, m_startingProgress, m_targetProgress)
};

// Fills an image diagonally with a glow at the edge, through its material: content/Shaders/UI/fill.glsl. Runs on game time.
class DiagonalFillAnimator : public Component {
public:
    float currentAmount() const { return m_currentFillAmount; }
    void SetCurrentFillAmount(float amount);
    void StartFillAnimation(float targetFillAmount);
protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { m_diagonalFillMaterial->SetFloat("_GlowAmount", 0); }
private:
    Ref<Image> m_targetImage;
    std::shared_ptr<Material> m_diagonalFillMaterial;
    Curve m_fillAnimationCurve = Curve::EaseInOut(0, 0, 1, 1), m_glowAnimationCurve{{{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}}};
    float m_animationDuration = 1;                                       // seconds
    float m_currentFillAmount = 0, m_startingFillAmount = 0, m_targetFillAmount = 0, m_currentAnimationTime = 0;
    FIELDS(m_targetImage, m_diagonalFillMaterial, m_fillAnimationCurve, m_glowAnimationCurve, m_animationDuration)
};

}  // namespace game
