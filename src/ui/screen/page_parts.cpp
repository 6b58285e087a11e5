#include "ui/screen/page_parts.h"

#include "ui/application_context.h"
#include "ui/screen/rect_transform_extensions.h"
#include "ui/ui_manager.h"

namespace game {

static Rect AreaOf(const Label& label) {               // what is written, not the room for it
    const auto& text = label.Layout();
    float left = text.lines.empty() ? 0 : FLT_MAX, right = 0;            // lines in the middle begin further to the right
    for (auto& line : text.lines) {
        left = std::min(left, line.left);
        right = std::max(right, line.left + line.width);
    }
    const Vec2 corner = label.TextCorner();
    auto pixel = [&](Vec2 at) { return Vec2(label.node->ToWorld() * Vec4(at, 0, 1)); };
    return {pixel(corner + Vec2(left, -text.size.y)), pixel(corner + Vec2(right, 0))};
}
std::vector<Rect> WordsOnScreen(int lowestLayer) {
    std::vector<Rect> words;
    for (auto& page : ApplicationContext::current()->ui()->GetVisibleContents()) {
        if (!page || page->orderInLayer() < lowestLayer) continue;
        for (auto& label : page->node->GetAllBelow<Label>(Node::ActiveOnly)) words.push_back(AreaOf(*label));
    }
    return words;
}

// A part is the outermost thing with a face of its own that doesn't fill the page.
static void Collect(const Node& node, const Rect& place, std::vector<Ref<Node>>& parts) {
    const float page = float(Screen::width) * float(Screen::height) / 3;
    for (Node* child : node.Children()) {
        if (!child->Active() || !child->Rectangle()) continue;
        auto label = child->Get<Label>();
        const Rect area = label ? AreaOf(*label) : GetWorldRect(*child->Rectangle());
        auto face = child->Get<Graphic>();
        const bool stands = face && face->Enabled() && face->Color().a > 0 && area.Width() * area.Height() < page;
        if (!stands) Collect(*child, place, parts);
        else if (area.Overlaps(place)) parts.push_back(child);
    }
}
std::vector<Ref<Node>> PartsIn(const Rect& place, const UIContent& under) {
    std::vector<Ref<Node>> parts;
    for (auto& page : under.uiManager()->GetVisibleContents()) {
        const bool stays = page && page->currentTargetState() == UIContent::TargetState::VISIBLE;
        if (stays && page->SortKey() < under.SortKey()) Collect(*page->node, place, parts);
    }
    return parts;
}

}  // namespace game
