#pragma once
#include "engine/ui_kit.h"

namespace game {

// Brings a point or an item of a scroll view into its middle, as far as the content reaches. Points are in the content's own
// units, from its lower left corner.
struct ScrollViewHelper {
    static Vec2 CalculateFocusedScrollPosition(const ScrollRect& scrollView, Vec2 focusPoint);       // normalised
    static Vec2 CalculateFocusedScrollPosition(const ScrollRect& scrollView, const RectTransform& item);

    static void FocusAtPoint(ScrollRect& scrollView, Vec2 focusPoint) {
        scrollView.SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, focusPoint));
    }
    static void FocusOnItem(ScrollRect& scrollView, const RectTransform& item) {
        scrollView.SetNormalizedPosition(CalculateFocusedScrollPosition(scrollView, item));
    }

    // The same as a movement that slows down; a speed of 1 takes a second of real time.
    static Routine FocusAtPointRoutine(ScrollRect& scrollView, Vec2 focusPoint, float speed) {
        return LerpToScrollPositionRoutine(&scrollView, CalculateFocusedScrollPosition(scrollView, focusPoint), speed);
    }
    static Routine FocusOnItemRoutine(ScrollRect& scrollView, const RectTransform& item, float speed) {
        return LerpToScrollPositionRoutine(&scrollView, CalculateFocusedScrollPosition(scrollView, item), speed);
    }
    static Routine LerpToScrollPositionRoutine(Ref<ScrollRect> scrollView, Vec2 targetNormalizedPos, float speed);
};

}  // namespace game
