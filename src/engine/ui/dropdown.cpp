#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Dropdown, Selectable)

void Dropdown::OnEnable() {
    if (list) list->SetActive(false);
    ShowValue();
    Selectable::OnEnable();
}
void Dropdown::OnDisable() {
    Close();
    Selectable::OnDisable();
}
void Dropdown::SetOptions(std::vector<Option> all) {
    Close();
    options = std::move(all);
    SetValueSilently(value);
    ShowValue();
}
void Dropdown::SetValueSilently(int v) {
    value = std::clamp(v, 0, std::max(0, int(options.size()) - 1));
    ShowValue();
}
void Dropdown::SetValue(int v) {
    const int before = value;
    SetValueSilently(v);
    if (value != before) changed(value);
}
void Dropdown::ShowValue() { if (caption) caption->SetText(size_t(value) < options.size() ? options[size_t(value)].text : std::string()); }

void Dropdown::OnPointerClick(PointerEvent&) { if (IsInteractable()) { if (blocker_) Close(); else Open(); } }
void Dropdown::OnSubmit() { if (IsInteractable()) Open(); }

// The list lies on a canvas of its own, above the page; a transparent sheet below it takes the touches beside it.
void Dropdown::Open() {
    auto canvas = node->GetAbove<Canvas>();
    if (blocker_ || !canvas || !list || !item || options.empty()) return;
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
    raise(*list, order + 1001);
    list->SetActive(true);

    item->SetActive(true);
    Ref<Node> chosen;
    for (size_t i = 0; i < options.size(); ++i) {
        Node& row = Instantiate(*item, item->Parent());
        row.name = "Option";
        if (auto label = row.GetBelow<Label>()) label->SetText(options[i].text);
        if (auto image = row.FindBelow("Image")) { if (auto shown = image->Get<Image>()) shown->SetSprite(options[i].image); }
        row.GetBelow<Button>()->clicked.Add(this, [this, i] { Close(); SetValue(int(i)); });
        if (int(i) == value) chosen = &row;
    }
    item->SetActive(false);
    if (chosen) EventSystem::Select(chosen->GetBelow<Button>()->node);
}
void Dropdown::Close() {
    if (!blocker_) return;
    blocker_->Destroy();
    blocker_ = nullptr;
    if (item) for (Node* row : std::vector(item->Parent()->Children())) if (row->name == "Option") row->Destroy();
    if (list) list->SetActive(false);
    if (Running()) EventSystem::Select(node);
}

}  // namespace engine
