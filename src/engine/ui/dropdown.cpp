#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Dropdown, Selectable)

void Dropdown::OnEnable() {
    if (list_) list_->SetActive(false);
    ShowValue();
    Selectable::OnEnable();
}
void Dropdown::OnDisable() {
    Close();
    Selectable::OnDisable();
}
void Dropdown::SetOptions(std::vector<Option> all) {
    Close();
    options_ = std::move(all);
    SetValueSilently(value_);
    ShowValue();
}
void Dropdown::SetValueSilently(int v) {
    value_ = std::clamp(v, 0, std::max(0, int(options_.size()) - 1));
    ShowValue();
}
void Dropdown::SetValue(int v) {
    const int before = value_;
    SetValueSilently(v);
    if (value_ != before) changed(value_);
}
void Dropdown::ShowValue() {
    if (caption_) caption_->SetText(size_t(value_) < options_.size() ? options_[size_t(value_)].text : "");
}

void Dropdown::OnPointerClick(PointerEvent&) { OnSubmit(); }
void Dropdown::OnSubmit() {
    if (!IsInteractable()) return;
    chosen();
    if (blocker_) Close(); else Open();
}

// The list lies on a canvas of its own, above the page; a transparent sheet below it takes the touches beside it.
void Dropdown::Open() {
    auto canvas = node->GetAbove<Canvas>();
    if (blocker_ || !canvas || !list_ || !item_ || options_.empty()) return;
    const int order = canvas->Root().sortingOrder;
    auto raise = [](Node& n, int order) {
        Canvas& c = n.GetOrAdd<Canvas>();
        c.overrideSorting = true;
        c.sortingOrder = order;
        n.GetOrAdd<Raycaster>();
    };
    blocker_ = &Node::Make("Blocker", canvas->Root().node);
    RectTransform& all = blocker_->Add<RectTransform>();
    all.SetAnchors(Vec2(0), Vec2(1));
    all.SetSizeDelta(Vec2(0));
    blocker_->Add<Image>().SetAlpha(0);
    blocker_->Add<Button>().clicked.Add(this, &Dropdown::Close);
    raise(*blocker_, order + 1000);
    raise(*list_, order + 1001);
    list_->SetActive(true);

    item_->SetActive(true);
    Ref<Selectable> chosen;
    for (size_t i = 0; i < options_.size(); ++i) {
        Node& row = Instantiate(*item_, item_->Parent());
        row.name = "Option";
        if (auto label = row.GetBelow<Label>()) label->SetText(options_[i].text);
        if (auto image = row.FindBelow("Image")) { if (auto shown = image->Get<Image>()) shown->SetSprite(options_[i].image); }
        row.GetBelow<Button>()->clicked.Add(this, [this, i] { Close(); SetValue(int(i)); });
        if (int(i) == value_) chosen = row.GetBelow<Button>();
    }
    item_->SetActive(false);
    PlaceList();
    if (!chosen) return;
    if (auto box = chosen->node->Get<Box>()) box->SetLook("key.chosen");
    EventSystem::Select(chosen->node);
    if (auto scroll = list_->Get<ScrollRect>()) scroll->ScrollTo(*chosen->node->Rectangle(), 0);
}
// Below the choice, or above it where there is more room. What is longer than that scrolls.
void Dropdown::PlaceList() {
    Canvas::UpdateAll();
    constexpr float gap = 16;
    Vec3 corners[4];
    node->Rectangle()->WorldCorners(corners);
    const Rect screen = node->GetAbove<Canvas>()->Pixels();
    const float unit = glm::length(Vec2(node->ToWorld()[1])), wanted = item_->Parent()->Rectangle()->Size().y;
    const float below = (corners[0].y - screen.min.y) / unit - 2 * gap, above = (screen.max.y - corners[1].y) / unit - 2 * gap;
    const bool up = wanted > below && above > below;
    RectTransform& rect = *list_->Rectangle();
    rect.SetAnchors({0, up}, {1, up});
    rect.SetPivot({0.5f, !up});
    rect.SetAnchoredPosition({0, up ? gap : -gap});
    rect.SetSize(1, std::min(wanted, up ? above : below));
}
void Dropdown::Close() {
    if (!blocker_) return;
    blocker_->Destroy();
    blocker_ = nullptr;
    if (item_) for (Node* row : std::vector(item_->Parent()->Children())) if (row->name == "Option") row->Destroy();
    if (list_) list_->SetActive(false);
    if (Running()) EventSystem::Select(node);
}

}  // namespace engine
