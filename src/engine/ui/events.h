#pragma once
#include "engine/draw/camera.h"
#include "engine/ui/rect.h"

namespace engine {

struct PointerEvent {
    int finger = 0;                                                      // the mouse is 0
    Vec2 position{0}, press{0}, delta{0};                                // pixels from the lower left corner
    Vec2 scroll{0};                                                      // lines of the wheel
    bool dragging = false;
    float time = 0;                                                      // real time of the press, seconds
    int clicks = 1;                                                      // 2 for a double one
    Ref<Node> hit, pressed, dragged;                                     // topmost under it now; who got the press; who gets the drag
    Ref<Node> clicked;                                                   // who gets the click, when it is let go there
};

// A component takes part by deriving from these. An event goes to the nearest node at or above the one that was hit which has a
// handler for it, and there to every such component.
struct IPointerEnter { virtual ~IPointerEnter() = default; virtual void OnPointerEnter(PointerEvent& e) = 0; };
struct IPointerExit { virtual ~IPointerExit() = default; virtual void OnPointerExit(PointerEvent& e) = 0; };
struct IPointerDown { virtual ~IPointerDown() = default; virtual void OnPointerDown(PointerEvent& e) = 0; };
struct IPointerUp { virtual ~IPointerUp() = default; virtual void OnPointerUp(PointerEvent& e) = 0; };
struct IPointerClick { virtual ~IPointerClick() = default; virtual void OnPointerClick(PointerEvent& e) = 0; };
// pressed: a list stops
struct IPotentialDrag { virtual ~IPotentialDrag() = default; virtual void OnPotentialDrag(PointerEvent& e) = 0; };
struct IBeginDrag { virtual ~IBeginDrag() = default; virtual void OnBeginDrag(PointerEvent& e) = 0; };     // may hand it on: e.dragged
struct IDrag { virtual ~IDrag() = default; virtual void OnDrag(PointerEvent& e) = 0; };
struct IEndDrag { virtual ~IEndDrag() = default; virtual void OnEndDrag(PointerEvent& e) = 0; };
struct IScroll { virtual ~IScroll() = default; virtual void OnScroll(PointerEvent& e) = 0; };
struct ISelect { virtual ~ISelect() = default; virtual void OnSelect() = 0; };
struct IDeselect { virtual ~IDeselect() = default; virtual void OnDeselect() = 0; };
struct ISubmit { virtual ~ISubmit() = default; virtual void OnSubmit() = 0; };
struct ICancel { virtual ~ICancel() = default; virtual bool OnCancel() = 0; };                            // true: handled
struct IMove { virtual ~IMove() = default; virtual bool OnMove(Vec2 direction) = 0; };                 // true: handled, the focus stays

class EventSystem {
public:
    static inline bool enabled = true;                                   // off: the page gets no input
    static inline bool navigates = true;                                 // off: keys and controllers fly, they move no focus
    static inline float dragThreshold = 12;                              // units of a 1080 high screen

    static Ref<Node> Selected();
    static void Select(Ref<Node> node);                                  // deselects, then selects, inside this call
    static void Submit(Node& node);                                      // as if it had been chosen with the keyboard
    // What a finger means that comes down there: that, or else, where nothing small lies, the nearest small thing within half a fingertip.
    static Ref<Node> Touched(Vec2 pixels);
    static std::vector<Ref<Node>> Raycast(Vec2 pixels);                  // topmost first
    static bool PointerOverUI(int finger = 0);
    static bool ShowsFocus();                                            // keyboard or controller was used last
    static bool ChosenByKey();                                           // what was chosen last: without a finger
    // the back key went down, and no widget closed with it: the page may
    static bool BackPressed();
    static void GiveKeysTo(Ref<Component> typing);                       // all of them, while it runs; null: to everybody again

    static void Process();                                               // the world calls this once a frame, before the hooks
};

}  // namespace engine
