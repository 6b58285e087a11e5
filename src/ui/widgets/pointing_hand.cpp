#include "ui/widgets/pointing_hand.h"

#include "ui/screen/page_parts.h"
#include "ui/screen/rect_transform_extensions.h"

namespace game {

COMPONENT(PointingHand)

void PointingHand::OnEnable() {
    m_way = nullptr;
    Every(0, 0.5, &PointingHand::Choose, Clock::Real); // pages move, and somebody may speak beside it
}

void PointingHand::Choose() {
    static constexpr Way ways[] = {{52, {1, 1}}, {-52, {1, -1}}, {128, {-1, 1}}, {-128, {-1, -1}}, {0, {1, 0}}, {180, {-1, 0}}};
    const auto words = WordsOnScreen();
    const Way* best = m_way ? m_way : &ways[0];
    float least = Hidden(*best, words) * 0.7f;         // it stays unless another way is much better
    for (auto& way : ways)
        if (const float hidden = Hidden(way, words); hidden < least) best = &way, least = hidden;
    if (best != std::exchange(m_way, best)) Lie(*best);
}

Vec2 PointingHand::Tip(const Way& way) const {
    constexpr float inset = 26;
    const Vec2 half = node->Parent()->Rectangle()->Size() / 2.f;
    return way.corner * glm::max(half - inset, half / 2.f);
}
void PointingHand::Lie(const Way& way) {
    const bool turned = std::abs(way.degrees) > 90;    // its thumb stays above
    const float drawn = turned ? 128 : 52;             // degrees: as it is in the template
    node->Rectangle()->SetAnchoredPosition(Tip(way));
    node->SetLocalScale({turned ? -1 : 1, 1, 1});
    node->SetLocalEuler({0, 0, way.degrees - drawn});
}

// Square pixels of words under it, and of itself beyond the screen.
float PointingHand::Hidden(const Way& way, const std::vector<Rect>& words) const {
    struct Piece { float along, half; };               // units from the finger's tip
    constexpr Piece pieces[] = {{20, 16}, {60, 24}, {110, 60}, {170, 66}, {230, 60}};
    const Rect key = GetWorldRect(*node->Parent()->Rectangle()), screen{{0, 0}, {Screen::width, Screen::height}};
    const float unit = node->GetAbove<Canvas>()->ScaleFactor(), angle = glm::radians(way.degrees);
    auto shared = [](const Rect& a, const Rect& b) {
        const Vec2 size = glm::min(a.max, b.max) - glm::max(a.min, b.min);
        return std::max(size.x, 0.f) * std::max(size.y, 0.f);
    };
    float hidden = 0;
    for (auto& piece : pieces) {
        const Vec2 middle = key.Center() + (Tip(way) + Vec2(std::cos(angle), std::sin(angle)) * piece.along) * unit;
        const Rect area{middle - piece.half * unit, middle + piece.half * unit};
        hidden += area.Width() * area.Height() - shared(area, screen);
        for (auto& word : words) hidden += shared(area, word);
    }
    return hidden;
}

}  // namespace game
