/*
 * Measures the active keys, labels, icons and lists of the given parts in world pixels and
 * collects the objections as text, one indented line each. Keys come first, because each label is
 * then held against all keys found. Clip cuts an element down to what its lists and masks let
 * through; overlaps are judged by that visible area, leaving the screen by the whole one. An
 * element joins m_keys or m_texts only after its own check, so a pair is reported once and nothing
 * collides with itself.
 */
#pragma once
#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "ui/screen/rect_transform_extensions.h"

#include <regex>

namespace game {

// What a strict reader would object to in the parts that are shown together: words that are cut, leave their box or the screen, lie on
// others, are too small or bare keys; things to press that lie on each other, or beyond the screen; lists without room. Empty: nothing.
class Faults {
public:
    static std::string In(const std::vector<Ref<Node>>& shown) {
        Faults faults;
        // One loop over all parts for each kind: a label of the first part may lie on a key of the
        // last.
        for (auto& part : shown) for (auto& key : part->GetAllBelow<Selectable>(Node::ActiveOnly)) faults.Look(*key);
        for (auto& part : shown) for (auto& label : part->GetAllBelow<Label>(Node::ActiveOnly)) faults.Read(*label);
        for (auto& part : shown) for (auto& icon : part->GetAllBelow<Icon>(Node::ActiveOnly)) faults.Look(*icon);
        for (auto& part : shown) for (auto& list : part->GetAllBelow<ScrollRect>(Node::ActiveOnly)) faults.Look(*list);
        return faults.m_found;
    }

private:
    // In units of the canvas, after all scaling, not in screen pixels.
    static constexpr float Least = 28;                 // units: nothing is written smaller
    struct Seen { Rect area; const Node* node; std::string name; };
    std::vector<Seen> m_keys, m_texts;
    std::string m_found;

    void Object(const std::string& what, const char* fault) { m_found += "\n  " + what + ' ' + fault; }
    // True if inner sticks out by no more than give on each side.
    static bool Within(const Rect& inner, const Rect& outer, float give) {
        return inner.min.x >= outer.min.x - give && inner.min.y >= outer.min.y - give && inner.max.x <= outer.max.x + give &&
            inner.max.y <= outer.max.y + give;
    }
    // Takes 2 pixels off each side of b, so neighbours that merely touch are no fault: if a ends
    // at 100 and b starts at 99, b counts from 101.
    static bool Overlap(const Rect& a, const Rect& b) { return a.Overlaps({b.min + 2.f, b.max - 2.f}); }
    // Climbs until it meets whole or runs out of parents. A node is part of itself.
    static bool IsPartOf(const Node* node, const Node* whole) {
        while (node && node != whole) node = node->Parent();
        return node;
    }
    // Looks at each group on the way up by itself: one below 0.1 hides the node, two of 0.3 don't,
    // although together they come to 0.09.
    static bool Shows(const Node& node) {
        for (const Node* each = &node; each; each = each->Parent())
            if (auto group = each->Get<CanvasGroup>(); group && group->Alpha() < 0.1f) return false;
        return true;
    }
    // What can be seen of it: a list shows only a part of what is in it.
    static bool Clip(const Node& node, Rect& area, bool& scrolls) {
        // Starts at the parent, so a list or mask doesn't clip itself. Narrows area in place, and
        // says false if 4 pixels or less are left in either direction.
        scrolls = false;
        for (const Node* each = node.Parent(); each; each = each->Parent()) {
            if (each->Get<ScrollRect>()) scrolls = true;
            if (!each->Get<ScrollRect>() && !each->Get<RectMask>()) continue;
            const Rect window = GetWorldRect(*each->Rectangle());
            // Without a common part the maximum ends up below the minimum: 0 to 50 in a window
            // that starts at 80 gives a width of -30, which fails the test below.
            area = {glm::max(area.min, window.min), glm::min(area.max, window.max)};
        }
        return area.Width() > 4 && area.Height() > 4;
    }

    void Look(const Selectable& key) {
        auto box = key.node->Get<Graphic>();
        if (!box || box->Color().a < 0.05f || !Shows(*key.node)) return; // a layer that only catches touches
        Rect area = GetWorldRect(*key.node->Rectangle());
        // what lies behind a popup
        if (area.Width() >= float(Screen::width) * 0.9f && area.Height() >= float(Screen::height)) return;
        const std::string name = "the key " + key.node->Parent()->name + '/' + key.node->name;
        // Kept because Clip narrows area, and a clipped one could hide that the key leaves the
        // screen.
        const Rect whole = area;
        bool scrolls;
        if (!Clip(*key.node, area, scrolls)) return;
        // Inside a list a key may lie beyond the screen: it can be scrolled into view.
        if (!scrolls && !Within(whole, {{0, 0}, {Screen::width, Screen::height}}, 1)) Object(name, "leaves the screen");
        // A key inside another is no fault. Both directions are asked, since either of the two may
        // have come first.
        for (auto& other : m_keys)
            if (Overlap(area, other.area) && !IsPartOf(key.node, other.node) && !IsPartOf(other.node, key.node))
                Object(name, ("lies on " + other.name).c_str());
        m_keys.push_back({area, key.node, name});
    }

    void Look(const Icon& icon) {
        const std::string& name = icon.Name();
        // Lays the icon out as a sprite tag with plenty of width: a name the font knows gives
        // exactly one glyph.
        if (!name.empty() && LayOut("<sprite name=\"" + name + "\">", {.font = "Icons", .size = 44}, Vec2(1000))->glyphs.size() != 1)
            Object("the icon " + name, "does not exist");
    }

    // It looks like one that is scrolled away, but there is nothing to scroll.
    void Look(const ScrollRect& list) {
        if (!list.content || list.content->node->Children().empty() || !Shows(*list.node)) return;
        const Rect window = GetWorldRect(*list.node->Rectangle());
        // One side of 4 pixels or less is enough to make the rows unreadable.
        if (window.Width() > 4 && window.Height() > 4) return;
        Object("the list " + list.node->Parent()->name + '/' + list.node->name, "has no room for any of its rows: see UI/Blocks/FixedPanel");
    }

    void Read(const Label& label) {
        auto& layout = label.Layout();
        if (layout.glyphs.empty() || !Shows(*label.node)) return;
        const Vec2 corner = label.TextCorner();
        auto pixel = [&](Vec2 at) { return Vec2(label.node->ToWorld() * Vec4(at, 0, 1)); };
        // The corner is the upper left one and y grows upwards, so the lower edge is the corner
        // minus the height.
        const Rect whole{pixel(corner - Vec2(0, layout.size.y)), pixel(corner + Vec2(layout.size.x, 0))};
        const std::string text = '"' + label.Text() + '"';
        // Matches a whole text of two or more parts joined by underscores: home_title is taken for
        // a key, "Home title" isn't.
        static const std::regex bare("[A-Za-z0-9]+(_[A-Za-z0-9]+)+");
        if (std::regex_match(label.Text(), bare)) Object(text, "is a key without its text");
        // One unit of grace against rounding.
        const Vec2 room = label.Rectangle()->Size() + 1.f;
        if (layout.cut) Object(text, Format("is cut, or a word of it broken, in {0:0} x {1:0}", room.x, room.y).c_str());
        else if (layout.size.x > room.x || layout.size.y > room.y)
            Object(text, Format("does not fit: {0:0} x {1:0} in {2:0} x {3:0}", layout.size.x, layout.size.y, room.x, room.y).c_str());
        // Pixels per unit of layout, without the canvas's own scale. Text 40 high that is drawn 40
        // pixels high at a scale factor of 2 gives 0.5, so glyphs of size 40 count as 20 and are
        // too small.
        const float unit = whole.Height() / layout.size.y / label.node->GetAbove<Canvas>()->ScaleFactor();
        // Stops at the first small glyph, for one objection per text.
        for (auto& glyph : layout.glyphs) if (glyph.size * unit < Least - 0.1f) { Object(text, "is too small"); break; }

        Rect area = whole;
        bool scrolls;
        if (!Clip(*label.node, area, scrolls)) return;
        if (!scrolls && !Within(whole, {{0, 0}, {Screen::width, Screen::height}}, 1)) Object(text, "leaves the screen");
        auto list = label.node->GetAbove<ScrollRect>();
        auto box = label.node->GetAbove<Box>();
        const bool scrollsOut = list && box && IsPartOf(list->node, box->node);       // rows pass the edge of the panel around their list
        // Only the nearest box above counts. A box inside the list, such as a row's own, still has
        // to hold its text.
        if (box && !scrollsOut && !Within(whole, GetWorldRect(*box->Rectangle()), 1))
            Object(text, ("leaves its box " + box->node->name).c_str());
        for (auto& other : m_texts) if (Overlap(area, other.area)) Object(text, ("lies on " + other.name).c_str());
        // A label inside a key is its caption and may lie on it.
        for (auto& key : m_keys)
            if (Overlap(area, key.area) && !IsPartOf(label.node, key.node)) Object(text, ("lies on " + key.name).c_str());
        m_texts.push_back({area, label.node, text});
    }
};

}  // namespace game
