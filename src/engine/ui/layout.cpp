#include "engine/ui/layout.h"

#include "engine/platform/app.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(LayoutElement)
COMPONENT(LayoutGroup)
COMPONENT(LinearLayout, LayoutGroup)
COMPONENT(HorizontalLayout, LinearLayout)
COMPONENT(VerticalLayout, LinearLayout)
COMPONENT(GridLayout, LayoutGroup)
COMPONENT(SizeFitter)
COMPONENT(SafeArea)

// ---- When -----------------------------------------------------------------------------------------------------------------
static std::vector<Ref<RectTransform>> marked;
static uint32_t pass = 1;                             // what is asked within one of them is found out once
static int asking = 0;                                // calls that are under way in this pass

template<class F> static void EachController(const Node& node, F f) {
    for (Component* c : node.Components()) if (c->Running()) if (auto* controller = As<ILayoutController>(c)) f(*controller);
}

void Layout::Mark(const RectTransform& rect) {
    RectTransform* top = nullptr;
    if (rect.Running()) EachController(*rect.node, [&](auto&) { top = rect.node->Rectangle(); });
    for (Node* n = rect.node->Parent(); n && n->Rectangle(); n = n->Parent()) {
        bool group = false;
        EachController(*n, [&](ILayoutController& c) { group |= c.PlacesChildren(); });
        if (!group) break;
        top = n->Rectangle();
    }
    if (!top || top->marked_ || !top->Running()) return;
    top->marked_ = true;
    marked.emplace_back(top);
}

bool Layout::RunMarked() {
    if (marked.empty()) return false;
    auto now = std::exchange(marked, {});
    std::erase_if(now, [](auto& rect) { return !rect; });
    // Those above settle the room of those below.
    auto depth = [](const Ref<RectTransform>& rect) { int d = 0; for (const Node* n = rect->node; n; n = n->Parent()) ++d; return d; };
    std::stable_sort(now.begin(), now.end(), [&](auto& a, auto& b) { return depth(a) < depth(b); });
    for (auto& rect : now) {
        rect->marked_ = false;
        if (!rect->Running()) continue;
        for (int axis : {0, 1}) { ++pass; Place(*rect, axis, false); }
    }
    return true;
}
void Layout::RebuildNow(RectTransform& rect) {
    for (int axis : {0, 1}) { ++pass; Place(rect, axis, true); }
}

void Layout::Place(RectTransform& rect, int axis, bool all) {
    ++UI::counts.laidOut;
    bool group = false;
    ++asking;
    EachController(*rect.node, [&](ILayoutController& c) { if (!c.PlacesChildren()) c.Place(axis); });
    EachController(*rect.node, [&](ILayoutController& c) { if (c.PlacesChildren()) { group = true; c.Place(axis); } });
    if (group || all) {
        for (Node* n : rect.node->Children()) if (n->Rectangle() && n->Rectangle()->Running()) Place(*n->Rectangle(), axis, all);
    }
    --asking;
    if (axis == 1) rect.laidOut_ = rect.Size();
}

LayoutSizes Layout::SizesOf(const RectTransform& rect, int axis) {
    if (!asking) ++pass;
    auto& known = const_cast<RectTransform&>(rect).asked_[axis];
    if (known.pass == pass) return known.sizes;
    ++asking;
    LayoutSizes best;
    int priority[3] = {INT32_MIN, INT32_MIN, INT32_MIN};
    for (Component* c : rect.node->Components()) {
        auto* element = c->Enabled() ? As<ILayoutElement>(c) : nullptr;
        if (!element) continue;
        const LayoutSizes sizes = element->Sizes(axis);
        int i = 0;
        for (auto part : {&LayoutSizes::min, &LayoutSizes::preferred, &LayoutSizes::flexible}) {
            int& highest = priority[i++];
            if (sizes.*part < 0 || element->Priority() < highest) continue;
            best.*part = element->Priority() > highest ? sizes.*part : std::max(best.*part, sizes.*part);
            highest = element->Priority();
        }
    }
    best.preferred = std::max(best.preferred, best.min);
    --asking;
    known = {pass, best};
    return best;
}

// ---- Elements -------------------------------------------------------------------------------------------------------------
void LayoutElement::Set(int axis, LayoutSizes s) {
    if (axis) {
        minHeight_ = s.min;
        preferredHeight_ = s.preferred;
        flexibleHeight_ = s.flexible;
    } else {
        minWidth_ = s.min;
        preferredWidth_ = s.preferred;
        flexibleWidth_ = s.flexible;
    }
    OnEnable();
}
LayoutSizes LayoutElement::Sizes(int axis) const {
    return axis ? LayoutSizes{minHeight_, preferredHeight_, flexibleHeight_} : LayoutSizes{minWidth_, preferredWidth_, flexibleWidth_};
}
void LayoutElement::OnEnable() { Layout::Mark(RectTransform::Of(*node)); }
void LayoutElement::OnDisable() { OnEnable(); }

// ---- Groups ---------------------------------------------------------------------------------------------------------------
void LayoutGroup::SetPadding(Vec4 p) { if (p != padding) padding = p, Changed(); }
void LayoutGroup::SetSpacing(Vec2 s) { if (s != spacing) spacing = s, Changed(); }
void LayoutGroup::Changed() { Layout::Mark(RectTransform::Of(*node)); }
void LayoutGroup::OnEnable() { Changed(); }
void LayoutGroup::OnDisable() { Changed(); }              // the children stay where they are

std::vector<RectTransform*> LayoutGroup::Items() const {
    std::vector<RectTransform*> items;
    items.reserve(node->Children().size());
    for (Node* n : node->Children()) {
        if (!n->ActiveSelf()) continue;
        bool ignored = false;
        for (Component* c : n->Components()) if (auto* e = As<LayoutElement>(c)) ignored |= e->Enabled() && e->IgnoresLayout();
        if (!ignored) items.push_back(&RectTransform::Of(*n));
    }
    return items;
}
void LayoutGroup::SetChild(RectTransform& child, int axis, float fromStart, float size) const {
    child.SetInset(axis, axis == 1, fromStart, size < 0 ? child.Size()[axis] : size);
}

// Sharing what is left makes a row want more; filling its height does not make it want to be higher.
LayoutSizes LinearLayout::ChildSizes(const RectTransform& child, int axis) const {
    LayoutSizes sizes;
    if (axis ? controlHeight : controlWidth) sizes = Layout::SizesOf(child, axis);
    else sizes.min = sizes.preferred = child.Size()[axis];
    return sizes;
}
LayoutSizes LinearLayout::Sizes(int axis) const {
    LayoutSizes all;
    auto items = Items();
    for (auto* child : items) {
        LayoutSizes one = ChildSizes(*child, axis);
        if (axis == Axis() && Expands(axis)) one.flexible = std::max(one.flexible, 1.0f);
        for (auto part : {&LayoutSizes::min, &LayoutSizes::preferred, &LayoutSizes::flexible}) {
            all.*part = axis == Axis() ? all.*part + one.*part : std::max(all.*part, one.*part);
        }
    }
    float rest = PaddingOf(axis);
    if (axis == Axis() && !items.empty()) rest += spacing[axis] * float(items.size() - 1);
    all.min += rest;
    all.preferred += rest;
    return all;
}
void LinearLayout::Place(int axis) {
    auto items = Items();
    const bool control = axis ? controlHeight : controlWidth;
    const Align align = axis ? alignY : alignX;
    const float room = RectTransform::Of(*node).Size()[axis] - PaddingOf(axis);

    // Who fits himself does so first: his neighbours stand beside what he then is.
    if (!control) for (auto* child : items) EachController(*child->node, [&](auto& c) { if (!c.PlacesChildren()) c.Place(axis); });
    if (axis != Axis()) {
        for (auto* child : items) {
            const LayoutSizes s = ChildSizes(*child, axis);
            const float size = control ? std::max(s.min, std::min(room, s.flexible > 0 || Expands(axis) ? room : s.preferred))
                                       : s.preferred;
            SetChild(*child, axis, PaddingAt(axis) + Surplus(align, room - size), control ? size : -1);
        }
        return;
    }
    std::vector<LayoutSizes> sizes;
    LayoutSizes all;
    for (auto* child : items) {
        LayoutSizes& s = sizes.emplace_back(ChildSizes(*child, axis));
        if (Expands(axis)) s.flexible = std::max(s.flexible, 1.0f);
        all = {all.min + s.min, all.preferred + s.preferred, all.flexible + s.flexible};
    }
    const float free = room - spacing[axis] * float(std::max<size_t>(items.size(), 1) - 1);
    const float towards = InverseLerp(all.min, all.preferred, free);     // too little room: everybody gives way in the same measure
    const float left = std::max(0.0f, free - all.preferred);
    float at = PaddingAt(axis) + (all.flexible > 0 ? 0 : Surplus(align, left));
    for (size_t k = 0; k < items.size(); ++k) {
        const size_t i = reverse ? items.size() - 1 - k : k;
        const LayoutSizes& s = sizes[i];
        const float share = all.flexible > 0 ? left * s.flexible / all.flexible : 0;
        const float size = (free < all.preferred ? Lerp(s.min, s.preferred, towards) : s.preferred) + (control ? share : 0);
        SetChild(*items[i], axis, control ? at : at + share / 2, control ? size : -1);
        at += size + (control ? 0 : share) + spacing[axis];
    }
}

int GridLayout::Across(int count, float width) const {
    if (columns_ > 0) return columns_;
    if (rows_ > 0) return std::max(1, (count + rows_ - 1) / rows_);
    return std::max(1, ToInt((width - PaddingOf(0) + spacing.x + 0.01f) / std::max(1.0f, cellSize_.x + spacing.x)));
}
LayoutSizes GridLayout::Sizes(int axis) const {
    const int count = int(Items().size());
    auto length = [&](int cells) {
        return PaddingOf(axis) + (cells > 0 ? cellSize_[axis] * float(cells) + spacing[axis] * float(cells - 1) : 0);
    };
    if (axis == 0) {
        const int wanted = columns_ || rows_ ? std::min(count, Across(count, 0)) : ToInt(std::ceil(std::sqrt(float(count))));
        return {length(columns_ || rows_ ? wanted : std::min(count, 1)), length(wanted), 0};
    }
    const int across = Across(count, RectTransform::Of(*node).Size().x), lines = (count + across - 1) / across;
    return {length(lines), length(lines), 0};
}
void GridLayout::Place(int axis) {
    auto items = Items();
    const int count = int(items.size());
    if (!count) return;
    const int across = Across(count, RectTransform::Of(*node).Size().x), lines = (count + across - 1) / across;
    const int cells = axis ? lines : std::min(across, count);
    const float used = cellSize_[axis] * float(cells) + spacing[axis] * float(cells - 1);
    const float start = PaddingAt(axis) + Surplus(axis ? alignY : alignX, RectTransform::Of(*node).Size()[axis] - PaddingOf(axis) - used);
    for (int i = 0; i < count; ++i)
        SetChild(*items[size_t(i)], axis, start + float(axis ? i / across : i % across) * (cellSize_[axis] + spacing[axis]),
            cellSize_[axis]);
}

// ---- Fitters --------------------------------------------------------------------------------------------------------------
void SizeFitter::SetFit(Fit w, Fit h) { width_ = w, height_ = h; OnEnable(); }
void SizeFitter::OnEnable() { Layout::Mark(RectTransform::Of(*node)); }
// A block that grows by itself obeys as soon as it stands in a group that gives sizes.
bool SizeFitter::GroupSizes(int axis) const {
    if (auto element = node->Get<LayoutElement>(); element && element->IgnoresLayout()) return false;
    auto group = node->Parent() ? node->Parent()->Get<LayoutGroup>() : nullptr;
    return group && group->Running() && group->GivesSize(axis);
}
void SizeFitter::Place(int axis) {
    const Fit fit = axis ? height_ : width_;
    if (fit == Fit::Free || GroupSizes(axis)) return;
    const LayoutSizes sizes = Layout::SizesOf(*node->Rectangle(), axis);
    const float most = axis ? maxHeight_ : maxWidth_, wanted = fit == Fit::Min ? sizes.min : sizes.preferred;
    node->Rectangle()->SetSize(axis, most > 0 ? std::min(most, wanted) : wanted);
}

void SafeArea::OnEnable() {
    Screen::changed.Add(this, &SafeArea::Changed);
    Place(1);                                         // at once: what comes below may measure it
    Changed();
}
void SafeArea::Changed() { Layout::Mark(RectTransform::Of(*node)); }
void SafeArea::Place(int axis) {
    auto canvas = node->GetAbove<Canvas>();
    if (!canvas || axis == 0) return;
    const float scale = canvas->ScaleFactor();
    const Rect safe = Screen::Usable();
    const Vec2 low = Vec2(left ? safe.min.x : 0, bottom ? safe.min.y : 0) / scale;
    const Vec2 high = Vec2(right ? float(Screen::width) - safe.max.x : 0, top ? float(Screen::height) - safe.max.y : 0) / scale;
    RectTransform& rect = RectTransform::Of(*node);
    rect.SetAnchors(Vec2(0), Vec2(1));
    rect.SetOffsets(low, -high);
}

}  // namespace engine
