#include "engine/ui/ui.h"

#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/ui/look.h"
#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

FRAME_STAGE(Layout, UI::LayOut)

// ---- Sizes ------------------------------------------------------------------------------------------------------------------
static std::vector<Ref<RectTransform>> resized;       // perhaps
static std::vector<Ref<RectTransform>> news;          // somebody wants to hear of their sizes

void UI::Resized(RectTransform& rect) {
    if (rect.listed_ || !rect.Running()) return;
    rect.listed_ = true;
    resized.emplace_back(&rect);
}
void UI::NoteSize(RectTransform& rect) {
    const Vec2 now = rect.Size();
    if (now == rect.known_) return;
    rect.known_ = now;
    RectTransform::ForgetReach(rect.node);
    for (Component* c : rect.node->Components()) if (auto* graphic = As<Graphic>(c)) graphic->Changed();
    if (!rect.sizeChanged.Empty()) news.emplace_back(&rect);
    if (now != rect.laidOut_) Layout::Mark(rect);
    for (Node* n : rect.node->Children()) {
        RectTransform* child = n->Rectangle();
        if (child && child->Running() && child->anchorMin_ != child->anchorMax_) NoteSize(*child);
    }
}

void UI::LayOut() {
    counts.laidOut = 0;
    Settle();
}
void UI::Settle() {
    for (Canvas* canvas : Canvas::All()) canvas->Fit();
    for (int round = 0; round < 20; ++round) {
        for (size_t i = 0; i < resized.size(); ++i) {
            RectTransform* rect = resized[i].Get();
            if (!rect) continue;
            rect->listed_ = false;
            if (rect->Running()) NoteSize(*rect);
        }
        resized.clear();
        if (Layout::RunMarked()) continue;
        if (news.empty()) return;
        for (auto& rect : std::exchange(news, {})) if (rect) Guard("sizeChanged", [&] { rect->sizeChanged(); });
    }
    static bool said = false;
    if (!std::exchange(said, true)) LogWarning("a layout does not come to rest: two components want different sizes for one rectangle");
}

// ---- What can be seen ---------------------------------------------------------------------------------------------------------
static Rect Bounds(const RectTransform& rect, const Rect& local) {       // pixels
    const Mat4& m = rect.node->ToWorld();
    const Vec2 center = Vec2(m * Vec4(local.Center(), 0, 1)), half = local.Size() * 0.5f;
    const Vec2 reach = glm::abs(Vec2(m[0]) * half.x) + glm::abs(Vec2(m[1]) * half.y);
    return {center - reach, center + reach};
}

struct UI::Gatherer {
    struct State {
        Rect clip;                                    // pixels
        float clipRadius = 0;
        Vec4 clipFade{0};
        float alpha = 1, each = 1;                    // of all groups above; of those whose parts fade by themselves
        bool blocks = true, reached = false;          // by touches: the groups catch them, and the canvas has a Raycaster
        bool cut = false;                             // some of it may be out of sight
        Color ink = Look::TextColor({});
        Vec2 sunk{0};                                 // with the keys below, pixels
    };
    std::vector<Sheet> sheets, before;                // those of the last time lend their lists, which have room already

    Sheet& NewSheet(Canvas& canvas) {
        if (before.empty()) return sheets.emplace_back(Sheet{.canvas = &canvas});
        Sheet& sheet = sheets.emplace_back(std::move(before.back()));
        before.pop_back();
        sheet.canvas = &canvas;
        sheet.items.clear();
        sheet.fades.clear();
        sheet.batches.clear();
        sheet.groups.clear();
        return sheet;
    }
    static bool TakesTouches(const Canvas& canvas) {
        auto raycaster = canvas.node->Get<Raycaster>();
        const Canvas& root = canvas.Root();
        // a texture may show anywhere
        return raycaster && raycaster->Running() && !(root.mode == Canvas::Mode::Camera && root.camera && root.camera->target);
    }
    void Open(Canvas& canvas, State state) {
        state.reached = TakesTouches(canvas);
        state.clip = canvas.Pixels();
        state.cut = false;
        state.clipRadius = 0;
        state.clipFade = Vec4(0);
        NewSheet(canvas);
        const size_t sheet = sheets.size() - 1;
        state.each = 1;
        Faded(state.alpha, sheet, [&] { Walk(*canvas.node, state, sheet); });
    }
    template<class F> void Faded(float alpha, size_t sheet, F&& walk) {
        if (alpha == 1) return walk();
        const size_t fade = sheets[sheet].fades.size();
        sheets[sheet].fades.push_back({sheets[sheet].items.size(), 0, alpha});
        walk();
        sheets[sheet].fades[fade].end = sheets[sheet].items.size();
    }
    void Walk(const Node& node, State state, size_t sheet) {
        if (!node.Active() || node.LocalScale().x == 0 || node.LocalScale().y == 0) return;
        if (state.cut && node.Rectangle()) {          // of a long list only the rows in sight are looked through
            const Rect reach = Bounds(*node.Rectangle(), node.Rectangle()->Reach());
            if (!reach.Overlaps(state.clip)) return;
            state.cut = !state.clip.Contains(reach.min) || !state.clip.Contains(reach.max);
        }
        for (Component* c : node.Components()) {
            auto* canvas = c->Running() ? As<Canvas>(c) : nullptr;
            if (!canvas || canvas == sheets[sheet].canvas) continue;
            if (canvas->overrideSorting) return Open(*canvas, state);
            state.reached = TakesTouches(*canvas);
        }
        float own = 1;
        for (Component* c : node.Components()) {
            auto* group = c->Running() ? As<CanvasGroup>(c) : nullptr;
            if (!group) continue;
            const float alpha = group->Alpha() < 1 / 512.f ? 0 : Clamp01(group->Alpha());              // what fades slowly never quite ends
            (group->FadesAsOne() ? own : state.each) *= alpha;
            state.alpha *= alpha;
            state.blocks = (state.blocks || group->IgnoresParents()) && group->BlocksRaycasts();
        }
        if (state.alpha > 0 || state.blocks) Faded(own, sheet, [&] { Below(node, state, sheet); });
    }
    void Below(const Node& node, const State& state, size_t sheet) {
        State below = state;
        for (Component* c : node.Components()) {
            if (!c->Running()) continue;
            if (auto* graphic = As<Graphic>(c)) {
                Add(*graphic, state, sheets[sheet]);
                if (auto* box = As<Box>(c)) {
                    below.ink = box->TextColor();
                    below.sunk -= Vec2(node.ToWorld()[1]) * box->Shape().sink;
                }
            } else if (auto* mask = As<RectMask>(c)) {
                Rect room = node.Rectangle()->LocalRect();
                room.min += Vec2(mask->padding.x, mask->padding.y);
                room.max -= Vec2(mask->padding.z, mask->padding.w);
                room = Bounds(*node.Rectangle(), room);
                const Rect both{glm::max(room.min, state.clip.min), glm::min(room.max, state.clip.max)};
                const float most = std::min(room.Width(), room.Height()) / 2, unit = glm::length(Vec2(node.ToWorld()[0]));
                if (both != state.clip) below.clipRadius = both == room ? std::min(most, mask->radius * unit) : 0;
                if (both != state.clip) below.clipFade = both == room ? mask->Fades() * unit : Vec4(0);
                below.clip = both;
                below.cut = true;
            } else if (As<ScrollRect>(c)) {
                below.cut = true;
            }
        }
        if (below.clip.Width() <= 0 || below.clip.Height() <= 0) return;
        for (const Node* child : node.Children()) Walk(*child, below, sheet);
    }
    void Add(Graphic& graphic, const State& state, Sheet& sheet) {
        if (graphic.BuildsInk()) {
            const Color ink = (graphic.color_ ? *graphic.color_ : state.ink).WithAlpha(1);
            if (std::exchange(graphic.ink_, ink) != ink) graphic.stale_ = true;
        }
        const bool masked = graphic.maskable;
        sheet.items.push_back(
            {&graphic, masked ? state.clip : sheet.canvas->Pixels(), masked ? state.clipRadius : 0, masked ? state.clipFade : Vec4(0),
                state.each, state.sunk, state.alpha > 0, graphic.raycastTarget && state.blocks && state.reached});
    }
};

static std::vector<int> PathOf(const Node& node) {
    std::vector<int> path;
    for (const Node* n = &node; n; n = n->Parent()) path.insert(path.begin(), n->SiblingIndex());
    return path;
}

const std::vector<UI::Sheet>& UI::Sheets() {
    static std::vector<Sheet> sheets;
    if (!std::exchange(changed_, false)) return sheets;
    std::vector<std::pair<std::vector<int>, Canvas*>> roots;
    for (Canvas* canvas : Canvas::All()) if (&canvas->Root() == canvas) roots.emplace_back(PathOf(*canvas->node), canvas);
    std::sort(roots.begin(), roots.end());
    Gatherer gatherer{.before = std::move(sheets)};
    for (auto& [path, canvas] : roots) gatherer.Open(*canvas, {});
    sheets = std::move(gatherer.sheets);
    auto place = [](const Sheet& s) { return std::pair(s.canvas->Root().mode == Canvas::Mode::Overlay, s.canvas->sortingOrder); };
    std::stable_sort(sheets.begin(), sheets.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
    for (Sheet& sheet : sheets) MakeBatches(sheet);
    return sheets;
}

void UI::MakeBatches(Sheet& sheet) {
    std::vector<uint32_t> batchOf;                    // of each item: the first that is not before it
    struct Seen { Rect pixels; bool flat; };          // flat: has no parts that lie on each other
    std::vector<Seen> seen;                           // of each batch
    for (const Item& item : sheet.items) {
        batchOf.push_back(uint32_t(sheet.batches.size()));
        Graphic& graphic = *item.graphic;
        Color tint = graphic.BuildsInk() ? Color(1, 1, 1, graphic.Color().a) : graphic.Color();
        tint.a *= item.alpha;
        if (tint.a <= 0 || !item.shows) continue;
        const RectTransform& rect = *graphic.node->Rectangle();
        const Rect& local = rect.LocalRect();
        const Rect bounds = Bounds(rect, {local.min - RectTransform::shadow, local.max + RectTransform::shadow});
        if (!bounds.Overlaps(item.clip)) continue;
        if (std::exchange(graphic.stale_, false)) {
            ++counts.rebuilt;
            graphic.paint_.Clear();
            graphic.Build(graphic.paint_);
            for (Component* c : graphic.node->Components())
                if (auto* effect = c->Running() ? As<PaintEffect>(c) : nullptr) effect->Apply(graphic.paint_, graphic);
        }
        if (graphic.paint_.vertices.empty()) continue;
        Mat4 transform = graphic.node->ToWorld();
        transform[3] += Vec4(item.sunk, 0, 0);
        sheet.batches.push_back({&graphic.paint_, transform, tint, item.clip, item.clipRadius, graphic.material_.get(), item.clipFade});
        seen.push_back({{glm::max(bounds.min, item.clip.min), glm::min(bounds.max, item.clip.max)},
            graphic.BuildsInk() || graphic.paint_.vertices.size() == 4});
    }
    batchOf.push_back(uint32_t(sheet.batches.size()));
    for (const Fade& fade : sheet.fades) {
        const uint32_t first = batchOf[fade.first], end = batchOf[fade.end];
        if (first == end) continue;
        if (end - first == 1 && seen[first].flat) {   // nothing could shine through
            sheet.batches[first].tint.a *= fade.alpha;
            continue;
        }
        Rect all = seen[first].pixels;
        for (uint32_t i = first + 1; i < end; ++i) all = {glm::min(all.min, seen[i].pixels.min), glm::max(all.max, seen[i].pixels.max)};
        sheet.groups.push_back({first, end, fade.alpha, all});
    }
}

void UI::Draw() {
    counts.rebuilt = counts.drawn = 0;
    Settle();                                         // what the last event before drawing has changed
    Renderer* renderer = Renderer::Get();
    for (const Sheet& sheet : Sheets()) {
        counts.drawn += int(sheet.batches.size());
        const Canvas& root = sheet.canvas->Root();
        auto target = root.mode == Canvas::Mode::Camera && root.camera ? root.camera->target : nullptr;
        const Vec2 size = target ? Vec2(target->Width(), target->Height()) : Vec2(Screen::width, Screen::height);
        if (renderer) renderer->Draw2D(sheet.batches, size, {{0, 0}, size}, target, sheet.groups);
    }
}

}  // namespace engine
