/*
 * Fills lists with numbers and changes them through their adapters. NumberSource builds a numbers
 * adapter for each list, wraps it in lines and a title, and remembers both the inner and the outer
 * one. The list shows the outer one, while Reorder looks up the inner one and changes that. Anchor
 * goes past the adapters and talks to the anchors of the lists.
 */
#include "layouts/examples/numbers.h"

#include "layouts/dynamic_layout.h"

#include <charconv>

namespace game::examples {

COMPONENT(NumberElement)
COMPONENT(NumberSource)
COMPONENT(Reorder)
COMPONENT(Anchor)

void NumberElement::SetSize(Vec2 size) { for (int axis : {0, 1}) node->Rectangle()->SetSize(axis, size[axis]); }

// ---- Where the numbers come from ----------------------------------------------------------------------------------------
void NumberSource::OnStart() {
    for (int i = 0; i < int(m_models.size()); ++i) {
        Node& button = Instantiate(*m_buttonTemplate, m_buttonParent.Get());
        button.GetBelow<Label>()->SetText(m_models[size_t(i)].name);
        button.Get<Button>()->clicked.Add(this, [this, i] { Choose(i); });
    }
    if (!m_models.empty()) Choose(0);
}
void NumberSource::Choose(int index) {
    for (auto& layout : node->GetAllBelow<DynamicLayout>(Node::ActiveOnly)) {
        const AdapterRef numbers = CreateAdapter(m_models.at(size_t(index))), all = WithTitleAndLines(numbers);
        // Stored before Setup, so that whoever asks for the adapter during it gets the new one.
        m_adapters[layout] = {numbers, all};
        layout->Setup(all);
    }
}
AdapterRef NumberSource::CreateAdapter(const ModelDefinition& definition) const {
    std::vector<NumberModel> numbers;
    for (int i = 1; i <= definition.count; ++i) numbers.push_back({i});
    if (definition.sizes.empty()) return std::make_shared<UniformListAdapter<NumberModel>>(*m_elementTemplate, std::move(numbers));
    return std::make_shared<ResizableNumbers>(*m_elementTemplate, std::move(numbers), definition.sizes);
}
AdapterRef NumberSource::WithTitleAndLines(AdapterRef numbers) const {
    // Lines go on first and the title around them, so no line comes between the title and the
    // first number.
    if (m_line) numbers = std::make_shared<SeparatorListAdapter>(numbers, m_line);
    if (m_title) numbers = std::make_shared<HeadersListAdapter>(numbers, std::vector{m_title});
    return numbers;
}
auto NumberSource::Of(const DynamicLayout& layout) const -> Adapters {
    const auto found = m_adapters.find(&layout);
    return found == m_adapters.end() ? Adapters() : found->second;
}

ResizableNumbers::ResizableNumbers(const Component& row, std::vector<NumberModel> models, std::vector<Vec2> sizes)
    : UniformListAdapter(row, std::move(models)), m_turn(std::move(sizes)) {
    // Sizes repeat: with two of them, element 3 gets m_turn[3 % 2], the second. The list of sizes
    // must not be empty; CreateAdapter sees to that.
    ListReorderHelper::ResizeList(m_sizes, size_t(Count()), [this](int i) { return m_turn[size_t(i) % m_turn.size()]; });
    reordered.Add(this, &ResizableNumbers::Follow);
}
void ResizableNumbers::Follow(const ReorderList& order) {
    const auto before = std::exchange(m_sizes, {});
    // `place` is where the element stood before: {1, 2, 0} turns sizes A, B, C into B, C, A. A
    // place past the old end means a new element, which takes its size from the turn.
    for (int place : order) m_sizes.push_back(place < int(before.size()) ? before[size_t(place)] : m_turn[size_t(place) % m_turn.size()]);
}
void ResizableNumbers::Setup(RectTransform& element, int position) {
    UniformListAdapter::Setup(element, position);
    element.node->Get<NumberElement>()->SetSize(m_sizes[size_t(position)]);
}

// ---- What is done with them ---------------------------------------------------------------------------------------------
template<class Ability, class F> void Reorder::Each(F f) {
    const auto source = node->GetAbove<AdapterSource>();
    if (!source) return;
    for (auto& layout : node->GetAllBelow<DynamicLayout>(Node::ActiveOnly)) {
        const AdapterRef adapter = source->GetInnerAdapter(*layout);
        // The cast gives null both for a list without an adapter and for an adapter that lacks the
        // ability; such lists are passed over.
        if (auto* able = dynamic_cast<Ability*>(adapter.get())) f(*able, adapter->Count());
    }
}
void Reorder::Reverse() {
    Each<ReorderableAdapter>([](auto& a, int count) {
        // Old places in their new order: 3 elements give 2, 1, 0.
        ReorderList order;
        while (count) order.push_back(--count);
        a.Reorder(order);
    });
}
void Reorder::MoveFirstElementOnEnd() {
    Each<ReorderableAdapter>([](auto& a, int count) {
        ReorderList order;
        // With 3 elements this gives 1, 2, 0; the remainder brings the first one to the end.
        for (int i = 0; i < count; ++i) order.push_back((i + 1) % count);
        a.Reorder(order);
    });
}
// New() runs once for each list, so two lists get different numbers, such as 500 and 501.
void Reorder::AddLastElement() { Each<ExpandableAdapter<NumberModel>>([this](auto& a, int) { a.AddElement(New()); }); }
void Reorder::AddOneBeforeLastElement() {
    Each<ExpandableAdapter<NumberModel>>([this](auto& a, int count) { a.AddElement(count - 1, New()); });
}
void Reorder::RemoveLastElement() { Each<ShrinkableAdapter>([](auto& a, int count) { a.RemoveElement(count - 1); }); }
void Reorder::RemoveOneBeforeLast() { Each<ShrinkableAdapter>([](auto& a, int count) { a.RemoveElement(count - 2); }); }
void Reorder::AddAndRemove() {
    Each<UniformListAdapter<NumberModel>>([this](auto& a, int count) {
        auto models = a.Models();
        // Erased before the insertion, while index 1 is still the old second one: 1, 2, 3 becomes
        // 500, 1, 3. The adapter gets the finished list in one call.
        if (count > 1) models.erase(models.begin() + 1);
        models.insert(models.begin(), New());
        a.Reorder(std::move(models));
    });
}

void Anchor::Go(void (DynamicLayoutAnchor::*how)(int)) {
    const std::string& text = m_positionInput->Text();
    int position = 0;
    // The whole text has to be a number: "12a" stops early and "+5" is not read at all. Empty text
    // needs its own test, since there the start is also the end.
    if (std::from_chars(text.data(), text.data() + text.size(), position).ptr != text.data() + text.size() || text.empty()) return;
    for (auto& anchor : node->GetAllBelow<DynamicLayoutAnchor>(Node::ActiveOnly)) (*anchor.*how)(position);
}

}  // namespace game::examples
