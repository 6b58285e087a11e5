/*
 * Lays the hand against its parent in whichever of eleven ways covers the least text. While it is
 * enabled, Choose runs again and again, weighs the ways by Cost over the squares from Surface, and
 * calls Lie when the choice changes. Surface and Lie both start from Tip, so the place that was
 * weighed is the place where it lies.
 */
#include "ui/widgets/pointing_hand.h"

#include "ui/screen/page_parts.h"
#include "ui/screen/rect_transform_extensions.h"
#include "ui/ui_content.h"

namespace game {

COMPONENT(PointingHand)

void PointingHand::OnEnable() {
    // With no way remembered, the next Choose is sure to call Lie, even if the same way wins
    // again.
    m_way = nullptr;
    Every(0, 0.2, &PointingHand::Choose, Clock::Real); // pages move, and somebody may speak beside it
}

void PointingHand::Choose() {
    static constexpr Way ways[] = {{52, {1, 1}}, {-52, {1, -1}}, {128, {-1, 1}}, {-128, {-1, -1}}, {0, {1, 0}}, {180, {-1, 0}},
                                   {90, {0, 1}}, {52, {0, 1}}, {128, {0, 1}}, {52, {-1, 1}}, {128, {1, 1}}};
    auto page = node->GetAbove<UIContent>();
    const auto all = WordsOnScreen(), said = WordsOnScreen(page ? page->orderInLayer() : 0);
    const Way* best = m_way ? m_way : &ways[0];
    // If the present way costs 1000, another must cost less than 700. This keeps the hand from
    // flickering between two that are nearly equal.
    float least = Cost(*best, all, said) * 0.7f;       // it stays unless another way is much better
    for (auto& way : ways)
        if (const float cost = Cost(way, all, said); cost < least) {
            best = &way;
            least = cost;
        }
    if (best != std::exchange(m_way, best)) Lie(*best);
}

Vec2 PointingHand::Tip(const Way& way) const {
    constexpr float inset = 26;
    const Vec2 half = node->Parent()->Rectangle()->Size() / 2.f;
    // The tip lies 26 units inside the edge, but at least half way out on a small key: a half
    // width of 100 gives 74, one of 40 gives 20 and not 14.
    return way.corner * glm::max(half - inset, half / 2.f);
}
void PointingHand::Lie(const Way& way) {
    const bool turned = std::abs(way.degrees) > 90;    // its thumb stays above
    const float drawn = turned ? 128 : 52;             // degrees: as it is in the template
    node->Rectangle()->SetAnchoredPosition(Tip(way));
    node->SetLocalScale({turned ? -1 : 1, 1, 1});
    // Only the difference to the drawn angle is turned: 180 degrees is mirrored and turned by 52,
    // -52 is not mirrored and turned by -104.
    node->SetLocalEuler({0, 0, way.degrees - drawn});
}

// The squares that it covers, in pixels.
std::vector<Rect> PointingHand::Surface(const Way& way) const {
    struct Piece { float along, half; };               // units from the finger's tip
    constexpr Piece pieces[] = {{20, 16}, {60, 24}, {110, 60}, {170, 66}, {230, 60}};
    const Vec2 key = GetWorldRect(*node->Parent()->Rectangle()).Center();
    const float unit = node->GetAbove<Canvas>()->ScaleFactor(), angle = glm::radians(way.degrees);

    std::vector<Rect> surface;
    for (auto& piece : pieces) {
        const Vec2 middle = key + (Tip(way) + Vec2(std::cos(angle), std::sin(angle)) * piece.along) * unit;
        surface.push_back({middle - piece.half * unit, middle + piece.half * unit});
    }
    return surface;
}

static float Shared(const std::vector<Rect>& surface, const std::vector<Rect>& others) {         // square pixels
    float shared = 0;
    for (auto& a : surface)
        for (auto& b : others) {
            // Each side is held at 0 on its own, or two rectangles apart in both directions would
            // multiply two negatives into a shared area.
            const Vec2 size = glm::min(a.max, b.max) - glm::max(a.min, b.min);
            shared += std::max(size.x, 0.f) * std::max(size.y, 0.f);
        }
    return shared;
}
float PointingHand::Cost(const Way& way, const std::vector<Rect>& all, const std::vector<Rect>& said) const {
    constexpr float first = 4;                         // what somebody says beside it is read before the rest
    const Rect screen{{0, 0}, {Screen::width, Screen::height}};
    const auto surface = Surface(way);
    // The whole area less the part on the screen is what sticks out: 100 square pixels with 80 on
    // the screen cost 20.
    float beyondScreen = -Shared(surface, {screen});
    for (auto& piece : surface) beyondScreen += piece.Width() * piece.Height();
    // A word that is in both lists weighs 1 + 4 = 5 times its covered area.
    return beyondScreen + Shared(surface, all) + first * Shared(surface, said);
}

}  // namespace game
