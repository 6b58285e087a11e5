#pragma once
#include "engine/ui/widgets.h"

namespace engine {

// Pages side by side, the children of its content. One of them fills the view, and a swipe turns to the next. Lists in them that scroll up
// and down leave it what is swiped sideways. It needs a RectMask.
class Pager : public ScrollRect {
public:
    Pager() { horizontal = true, vertical = false; }
    int Page() const { return page_; }                                   // shown, or on its way
    int Count() const;
    void GoTo(int page, Animate animate = Animate::Yes);
    void Next() { GoTo(page_ + 1); }                                     // from the last one to the first where it wraps
    void Previous() { GoTo(page_ - 1); }
    Event<> started;                                                     // it begins to turn
    Event<int> turned, settled;                                          // another page is the nearest now; it has come to rest

    void ScrollTo(const RectTransform& item, float seconds = 0.2f) override;             // turns to the page that it is on
    bool Turn(Vec2) override { return false; }                           // the keys on its pages turn it
    void OnPotentialDrag(PointerEvent& e) override;
    void OnBeginDrag(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnEndDrag(PointerEvent& e) override;
    void OnScroll(PointerEvent& e) override;
protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;
private:
    std::vector<RectTransform*> Pages() const;
    float Width() const;                                                 // from one page to the next, units
    int Fit(int page) const;
    void Move(float to);
    void Place();
    bool wraps_ = false;
    float gap_ = 0;                                                      // between two pages, units
    int page_ = 0, nearest_ = 0;
    float at_ = 0, goal_ = 0;                                            // in pages; beyond the ends where it wraps
    float start_ = 0, grip_ = 0, speed_ = 0;                             // of a swipe: page and finger at its start; pages a second
    bool held_ = false, still_ = true;
    FIELDS(wraps_, gap_)
    METHODS(Next, Previous)
};

}  // namespace engine
