/*
 * Presses arrow keys through a callback the caller supplies and returns what went wrong as text,
 * one indented line per fault, or an empty string. Faults first measures how much of each list
 * lies out of view, then From follows the focus from key to key. LookFor then names the keys that
 * were not reached, and ReadOn scrolls on through lists still unread. Go lowers the figures in
 * m_unread on the way, so the lists have to be measured before the walk starts.
 */
#pragma once
#include "engine/ui_kit.h"
#include "ui/screen/rect_transform_extensions.h"

#include <functional>
#include <set>

namespace game {

// Where somebody gets with nothing but the arrow keys: a frame always shows him where he is, he reaches each key that a finger does, and
// reads each list to its end.
class ArrowWalk {
public:
    using Press = std::function<void(const char* key)>;                  // null: time passes
    static std::string Faults(const std::vector<Ref<Node>>& shown, const Press& press) {
        ArrowWalk walk{press};
        for (auto& part : shown) for (auto& list : part->GetAllBelow<ScrollRect>(Node::ActiveOnly)) walk.m_unread.push_back({list, Left(*list)});
        EventSystem::Select({});                       // a field would keep the keys
        // Gives up after 20 presses. With nothing selected From reaches no key, and LookFor then
        // reports the ones it doesn't excuse.
        for (int i = 0; i < 20 && !EventSystem::Selected(); ++i) press("UpArrow");                   // until nothing covers the page any more
        walk.From(EventSystem::Selected());
        for (auto& part : shown) for (auto& key : part->GetAllBelow<Selectable>(Node::ActiveOnly)) walk.LookFor(*key);
        for (auto& [list, left] : walk.m_unread) if (list) walk.ReadOn(*list);
        return walk.m_found;
    }

private:
    explicit ArrowWalk(const Press& press) : m_press(press) {}
    // Only a reference: the walk lives no longer than the call of Faults that was given the
    // function.
    const Press& m_press;
    std::set<const Node*> m_reached;
    std::vector<std::pair<Ref<ScrollRect>, float>> m_unread;             // pixels of each list that nobody has seen yet
    std::string m_found;

    static std::string NameOf(const Node& node) { return node.Parent()->name + '/' + node.name; }
    // The focus frame is a box inside the key whose outline or edge is thicker now than in its
    // look at rest, say 4 instead of 2.
    static bool HasFrame(const Selectable& key) {
        if (GetWorldRect(*key.node->Rectangle()).Width() >= float(Screen::width)) return true;       // a tap anywhere: there is nothing else
        return std::ranges::any_of(key.node->GetAllBelow<Box>(Node::ActiveOnly), [](auto& box) {
            const BoxLook &now = box->Shape(), &rest = Look::Box(box->Look());
            return now.outline > rest.outline || now.edge > rest.edge;
        });
    }
    // Pixels of content beyond the right or lower edge, whichever is more, and never below 0.
    // World y grows upwards: a window ending at 200 over content ending at -300 leaves 500.
    static float Left(const ScrollRect& list) {
        if (!list.content) return 0;
        const Rect seen = GetWorldRect(list.viewport ? *list.viewport : *list.node->Rectangle()), all = GetWorldRect(*list.content);
        return std::max({0.f, list.horizontal ? all.max.x - seen.max.x : 0, list.vertical ? seen.min.y - all.min.y : 0});
    }

    void Go(const char* arrow) {
        m_press(arrow);
        m_press(nullptr);
        // Keeps the smallest remainder, so scrolling back up doesn't make a list unread again.
        for (auto& [list, left] : m_unread) if (list) left = std::min(left, Left(*list));
    }
    void From(const Ref<Node>& first) {
        std::vector<Ref<Node>> next{first};
        while (!next.empty()) {
            const Ref<Node> from = next.back();
            next.pop_back();
            auto key = from ? from->Get<Selectable>() : nullptr;
            // The stack may hold nothing, or the same node several times. A node is walked only
            // when the insert is its first, which also ends the loop.
            if (!key || !m_reached.insert(from.Get()).second) continue;
            for (auto* arrow : {"UpArrow", "DownArrow", "LeftArrow", "RightArrow"}) {
                if (!key) break;
                // The arrow before has moved the focus, so each arrow starts again from the same
                // key.
                EventSystem::Select(from);
                key->BringIntoSight();
                m_press(nullptr);
                // Checked with the first arrow only, so a key is reported once and not four times.
                if (key && arrow == std::string("UpArrow") && !HasFrame(*key)) m_found += "\n  " + NameOf(*from) + " has the focus unseen";
                Go(arrow);
                next.push_back(EventSystem::Selected());
            }
        }
    }
    void LookFor(const Selectable& key) {
        if (!key.IsInteractable() || !key.InReach() || m_reached.contains(key.node)) return;
        // A key may opt out of navigation. This searches the JSON for that exact text, so other
        // spacing in ToJson would turn such keys into faults.
        if (ToJson(key).find("\"navigate\":false") == std::string::npos) m_found += "\n  no arrow leads to " + NameOf(*key.node);
    }
    void ReadOn(const ScrollRect& list) {
        constexpr float margin = 60;                   // pixels
        // Asks m_unread because Go updates it: 59 pixels left count as read, 60 don't.
        auto isRead = [&] { return std::ranges::any_of(m_unread, [&](auto& one) { return one.first == &list && one.second < margin; }); };
        for (int i = 0; i < 100 && !isRead(); ++i) Go(list.vertical ? "DownArrow" : "RightArrow");
        if (!isRead()) m_found += "\n  nobody sees the end of " + NameOf(*list.node);
    }
};

}  // namespace game
