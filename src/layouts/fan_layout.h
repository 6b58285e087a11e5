#pragma once
#include "layouts/dynamic_layout.h"

namespace game {

// Where the cards of a fan lie: 0 is the front one, 1 the one behind it.
class FanLayoutParameters : public Component {
public:
    virtual Vec2 GetAnchoredPosition(int innerPosition) const = 0;
    virtual Vec3 GetLocalEulerAngles(int innerPosition) const = 0;       // degrees
    virtual Vec3 GetLocalScale(int innerPosition) const = 0;
};
class DefaultFanLayoutParameters : public FanLayoutParameters {          // each a step further than the one before it
public:
    Vec2 GetAnchoredPosition(int i) const override { return m_elementShift * float(i); }
    Vec3 GetLocalEulerAngles(int i) const override { return {0, 0, m_elementRotation * float(i)}; }
    Vec3 GetLocalScale(int i) const override { return Vec3(std::pow(m_elementScale, float(i))); }
private:
    Vec2 m_elementShift{0};
    float m_elementRotation = 0, m_elementScale = 1;
    FIELDS(m_elementShift, m_elementRotation, m_elementScale)
};

// A card on its way to another place in the fan.
struct FanLayoutAnimationElementData {
    Ref<RectTransform> uiRect;
    Vec2 targetPosition{0};
    Vec3 targetRotation{0}, targetScale{1};
};
struct FanLayoutAnimationData {
    std::vector<FanLayoutAnimationElementData> toMove;
    std::optional<FanLayoutAnimationElementData> toHide, toShow;         // from the front to the back; the other way
};

// How the cards move when the next one comes to the front.
class FanLayoutAnimation : public Component {
public:
    struct HideOrShowAnimationOptions {                                  // out of the fan, then in again elsewhere
        Vec2 moveOutShift{0};
        float moveOutRotation = 0, moveOutScale = 1, moveOutDelay = 0, moveOutTime = 0.2f;
        Curve moveOutDynamic = LayoutMotion::Straight();
        float moveInDelay = 0, moveInTime = 0.4f;
        Curve moveInDynamic = LayoutMotion::Straight();
        FIELDS(moveOutShift, moveOutRotation, moveOutScale, moveOutDelay, moveOutTime, moveOutDynamic, moveInDelay, moveInTime,
               moveInDynamic)
    };
    struct MoveAnimationOptions {
        float delay = 0, time = 0.2f;
        Curve dynamic = LayoutMotion::Straight();
        FIELDS(delay, time, dynamic)
    };
    Task<> Animate(FanLayoutAnimationData data, Token token);

private:
    enum class Way { ToBack, ToFront };
    using Element = FanLayoutAnimationElementData;
    Task<> AnimateHideOrShow(Element element, HideOrShowAnimationOptions options, Way way, Token token);
    Task<> AnimateMove(Element element, Token token);
    HideOrShowAnimationOptions m_hideAnimation, m_showAnimation;
    MoveAnimationOptions m_moveAnimation;
    FIELDS(m_hideAnimation, m_showAnimation, m_moveAnimation)
};

// All elements at once, as a hand of cards. One is in front; the player turns them over.
class FanLayout : public DynamicLayout {
public:
    Event<int> selectedChanged;                                          // which one is in front now
    int SelectedNumber() const { return m_selectedNumber; }
    enum class Tell { Yes, No };
    void MoveToNextImmediately(Tell tell = Tell::Yes);
    void MoveToPreviousImmediately();
    void MoveToNext();                                                   // with the FanLayoutAnimation of this node, if it has one
    void MoveToPrevious();

    int ElementsCount() const override { return m_adapter ? m_adapter->Count() : 0; }
    ElementRect GetRectForElement(int position) const override;          // the same for all
    std::vector<DynamicLayoutCreatedElement> CreatedElements() const override { return m_created; }

protected:
    void BeforeAdapterChanged() override;
    void OnAdapterChanged() override;

private:
    enum class Step { Next, Previous };
    int Wrap(int position) const { const int n = std::max(1, ElementsCount()); return ((position % n) + n) % n; }
    bool CanMove() const { return ElementsCount() > 1 && !m_moving; }
    FanLayoutAnimationElementData Target(int position) const;
    void UpdateElementsPositionsImmediately();
    Task<> Animate(Step step);

    int m_selectedNumber = 0;
    std::vector<DynamicLayoutCreatedElement> m_created;
    std::optional<Token> m_moving;
    METHODS(MoveToNext, MoveToPrevious)
};

}  // namespace game
