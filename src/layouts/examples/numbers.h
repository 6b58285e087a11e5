#pragma once
#include "layouts/dynamic_layout_anchor.h"
#include "layouts/adapters/list_adapters.h"

// Lists of numbers for the boards of the workshop: they show how a page uses a list.
namespace game::examples {

struct NumberModel {
    int value = 0;
    friend bool operator==(const NumberModel&, const NumberModel&) = default;
    FIELDS(value)
};
class NumberElement : public Component, public ISetupable<NumberModel> {
public:
    void Setup(const NumberModel& model) override { m_text->SetText(std::to_string(model.value)); }
    void SetSize(Vec2 size);
private:
    Ref<Label> m_text;
    FIELDS(m_text)
};

// Who has the adapter of each list.
struct AdapterSource {
    virtual ~AdapterSource() = default;
    virtual AdapterRef GetAdapter(const DynamicLayout& layout) const = 0;
    virtual AdapterRef GetInnerAdapter(const DynamicLayout& layout) const = 0;           // of what can be changed: without title and lines
};

// One button for each set of numbers; it goes to all lists below this node. With sizes, each number keeps its own. A title that stands in
// the list stays above them, and a line comes between each two.
class NumberSource : public Component, public AdapterSource {
public:
    struct ModelDefinition {
        std::string name;
        int count = 0;                                                   // the numbers from 1
        std::vector<Vec2> sizes;                                         // in turn
        FIELDS(name, count, sizes)
    };
    void Choose(int index);
    AdapterRef GetAdapter(const DynamicLayout& layout) const override { return Of(layout).all; }
    AdapterRef GetInnerAdapter(const DynamicLayout& layout) const override { return Of(layout).numbers; }

protected:
    void OnStart() override;

private:
    struct Adapters { AdapterRef numbers, all; };
    Adapters Of(const DynamicLayout& layout) const;
    AdapterRef CreateAdapter(const ModelDefinition& definition) const;
    AdapterRef WithTitleAndLines(AdapterRef numbers) const;
    std::vector<ModelDefinition> m_models;
    Ref<NumberElement> m_elementTemplate;
    Ref<Node> m_buttonTemplate, m_buttonParent;
    Ref<RectTransform> m_title, m_line;
    FIELDS(m_models, m_elementTemplate, m_buttonTemplate, m_buttonParent, m_title, m_line)
    METHODS(Choose)
    std::map<Ref<const DynamicLayout>, Adapters> m_adapters;
};

// A uniform list whose elements have sizes of their own, which go with them.
class ResizableNumbers : public UniformListAdapter<NumberModel> {
public:
    ResizableNumbers(const Component& row, std::vector<NumberModel> models, std::vector<Vec2> sizes);
    int GetType(int position) const override { return position; }
    void Setup(RectTransform& element, int position) override;
private:
    void Follow(const ReorderList& order);
    std::vector<Vec2> m_turn, m_sizes;                                   // of new ones, in turn; of those that are there
};

// Buttons that change the lists below this node through their adapters.
class Reorder : public Component {
public:
    void Reverse();
    void MoveFirstElementOnEnd();
    void AddLastElement();
    void AddOneBeforeLastElement();
    void RemoveLastElement();
    void RemoveOneBeforeLast();
    void AddAndRemove();
private:
    template<class Ability, class F> void Each(F f);
    NumberModel New() { return {500 + m_additionalCreatedCount++}; }
    int m_additionalCreatedCount = 0;
    METHODS(Reverse, MoveFirstElementOnEnd, AddLastElement, AddOneBeforeLastElement, RemoveLastElement, RemoveOneBeforeLast, AddAndRemove)
};

// Scrolls the lists below this node to the number that was typed.
class Anchor : public Component {
public:
    void Move() { Go(&DynamicLayoutAnchor::MoveToElement); }
    void MoveImmediately() { Go(&DynamicLayoutAnchor::MoveToElementImmediately); }
private:
    void Go(void (DynamicLayoutAnchor::*how)(int));
    Ref<InputField> m_positionInput;
    FIELDS(m_positionInput)
    METHODS(Move, MoveImmediately)
};

}  // namespace game::examples
