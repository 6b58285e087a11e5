/*
 * Tells a list how many elements it has, which template shows each of them and how a view is
 * filled from its model. The uniform adapter changes its models itself and then announces the
 * change through NotifyReordered as an order of old places. The adapters that wrap another one
 * split their positions into inner and own ones: Is and Inner lead from an outer position to the
 * inner adapter, and Outer turns the inner one's announced order into outer places. So a change
 * deep inside reaches whoever listens to the outermost adapter.
 */
#pragma once
#include "layouts/adapters/adapter.h"

#include <stdexcept>

namespace game {

// One template for all models; its ISetupable<T> takes them.
template<class T>
class UniformListAdapter : public Adapter, public ReorderableAdapter, public ExpandableAdapter<T>, public ShrinkableAdapter {
public:
    UniformListAdapter(Node& row, std::vector<T> models, SizeCacheType sizes = SizeCacheType::PerType)
        : m_sizeCacheType(sizes), m_models(std::move(models)) {
        // Setup dereferences this component without a test, so a row that lacks it is refused
        // here.
        if (!row.Get<ISetupable<T>>()) throw std::invalid_argument(row.name + " can't show " + NameOf(typeid(T)));
        if (!row.Rectangle()) row.Add<RectTransform>().SetSizeDelta({0, 0});              // then it is as high as what is in it
        m_template = row.Rectangle();
    }
    UniformListAdapter(const Component& row, std::vector<T> models, SizeCacheType sizes = SizeCacheType::PerType)
        : UniformListAdapter(*row.node, std::move(models), sizes) {}

    const std::vector<T>& Models() const { return m_models; }
    int GetPositionForModel(const T& model) const { return GetPositionForModel([&](const T& other) { return other == model; }); }
    template<std::predicate<const T&> F> int GetPositionForModel(F fits) const {                          // -1: none
        const auto found = std::ranges::find_if(m_models, fits);
        return found == m_models.end() ? -1 : int(found - m_models.begin());
    }
    UniformListAdapter& WithValueForEveryItem(const std::string& id, std::any value) {
        m_valuesForEveryItem[id] = std::move(value);
        return *this;
    }

    // Of A, B, C the order {2, 0, 1} makes C, A, B. The new list is built aside, and a place out
    // of range throws before m_models has changed.
    void Reorder(const ReorderList& newOrder) override {                 // an old place for each model
        std::vector<T> models;
        for (size_t i = 0; i < m_models.size(); ++i) models.push_back(m_models.at(size_t(newOrder.at(i))));
        m_models = std::move(models);
        NotifyReordered(newOrder);
    }
    // For T = int this would have the same signature as the overload above, since a ReorderList is
    // a vector of int; hence the constraint.
    void Reorder(std::vector<T> newModels) requires(!std::same_as<T, int>) {              // equal ones are moved, others come and go
        // The order compares the old models with the new ones, so it has to be made before they
        // are replaced.
        const ReorderList order = ListReorderHelper::CreateReorderList(m_models, newModels);
        m_models = std::move(newModels);
        NotifyReordered(order);
    }
    // The new model gets the old length as its number, which marks it as new. Index 1 in a list of
    // three gives {0, 3, 1, 2}.
    void AddElement(int index, T model) override {
        // One more than the size is allowed, because an index equal to the size appends.
        Check(index, m_models.size() + 1);
        ReorderList order = Places(m_models.size());
        order.insert(order.begin() + index, int(m_models.size()));
        m_models.insert(m_models.begin() + index, std::move(model));
        NotifyReordered(order);
    }
    void AddElement(T model) override { AddElement(int(m_models.size()), std::move(model)); }
    // Index 1 in a list of three gives {0, 2}: the place that is missing from the order is the one
    // taken out.
    void RemoveElement(int index) override {
        Check(index, m_models.size());
        ReorderList order = Places(m_models.size());
        order.erase(order.begin() + index);
        m_models.erase(m_models.begin() + index);
        // Listeners may read the adapter while they are told, so the models are changed before
        // this call.
        NotifyReordered(order);
    }

    int Count() const override { return int(m_models.size()); }
    Ref<RectTransform> GetTemplateForType(int) const override { return m_template; }
    // The position has to lie between 0 and Count() - 1; it isn't checked here.
    void Setup(RectTransform& element, int position) override { element.node->Get<ISetupable<T>>()->Setup(m_models[size_t(position)]); }
    SizeCacheType GetSizeCache(int) const override { return m_sizeCacheType; }
    bool HasElementValue(int, const std::string& key) const override { return m_valuesForEveryItem.contains(key); }
    // The position doesn't matter, as all elements share these values. An unknown key gives an
    // empty any.
    std::any GetElementValue(int, const std::string& key) const override {
        const auto found = m_valuesForEveryItem.find(key);
        return found == m_valuesForEveryItem.end() ? std::any() : found->second;
    }

private:
    // The end is exclusive: with three models, removing takes 0 to 2 and adding, which passes 4,
    // takes 0 to 3.
    static void Check(int index, size_t end) {
        if (index < 0 || size_t(index) >= end) throw std::out_of_range("Index " + std::to_string(index) + " is out of score");
    }
    // The order in which nothing has moved, {0, 1, 2} for three. Adding and removing edit it.
    static ReorderList Places(size_t count) {
        ReorderList order;
        for (size_t i = 0; i < count; ++i) order.push_back(int(i));
        return order;
    }
    Ref<RectTransform> m_template;
    SizeCacheType m_sizeCacheType;
    std::vector<T> m_models;
    std::map<std::string, std::any> m_valuesForEveryItem;
};

// A template for each type of model. The view that `setup` gets is a component of it, or its node.
template<class T, class View = Node> class DifferentTemplatesListAdapter : public Adapter {
public:
    using Templates = std::map<int, Ref<View>>;
    DifferentTemplatesListAdapter(Templates templates, std::vector<T> models, std::function<void(View&, const T&)> setup,
                                  std::function<int(const T&)> getType, SizeCacheType sizes = SizeCacheType::PerType)
        : m_models(std::move(models)), m_templates(std::move(templates)), m_setup(std::move(setup)), m_getType(std::move(getType)),
          m_sizeCacheType(sizes) {
        if (m_templates.empty()) throw std::invalid_argument("Template cannot be null");
        if (!m_setup) throw std::invalid_argument("Setup cannot be null");
    }
    const std::vector<T>& Models() const { return m_models; }
    int Count() const override { return int(m_models.size()); }
    // What m_getType returns has to be a key of m_templates, because GetTemplateForType throws for
    // other types.
    int GetType(int position) const override { return m_getType(m_models[size_t(position)]); }
    Ref<RectTransform> GetTemplateForType(int type) const override {
        const Ref<View>& view = m_templates.at(type);
        // A Node has its rectangle itself, while a component reaches it through its node. The
        // branch is chosen at compile time, so only the one that fits View has to compile.
        if constexpr (std::same_as<View, Node>) return view->Rectangle(); else return view->node->Rectangle();
    }
    // A component View is looked up on the element's own node, so a template needs it there and
    // not on a child.
    void Setup(RectTransform& element, int position) override {
        const T& model = m_models[size_t(position)];
        if constexpr (std::same_as<View, Node>) m_setup(*element.node, model); else m_setup(*element.node->Get<View>(), model);
    }
    SizeCacheType GetSizeCache(int) const override { return m_sizeCacheType; }

protected:
    std::vector<T> m_models;                          // who changes them calls NotifyReordered
private:
    Templates m_templates;
    std::function<void(View&, const T&)> m_setup;
    std::function<int(const T&)> m_getType;
    SizeCacheType m_sizeCacheType;
};

// Needs no setup function: every template's node has an ISetupable<T> that takes the model, and
// getType decides which template a model gets.
template<class T> class DifferentTemplatesSetupableListAdapter : public DifferentTemplatesListAdapter<T> {
public:
    DifferentTemplatesSetupableListAdapter(typename DifferentTemplatesListAdapter<T>::Templates templates, std::vector<T> models,
                                           std::function<int(const T&)> getType, SizeCacheType sizes = SizeCacheType::PerType)
        : DifferentTemplatesListAdapter<T>(std::move(templates), std::move(models), Fill, std::move(getType), sizes) {}
private:
    // Static, because it is handed to the base constructor before this part of the object exists.
    static void Fill(Node& view, const T& model) { view.Get<ISetupable<T>>()->Setup(model); }
};

// Views as they are, one after the other.
class TemplateListAdapter : public Adapter {
public:
    explicit TemplateListAdapter(std::vector<Ref<RectTransform>> templates);
    int Count() const override { return int(m_templates.size()); }
    // Each position is a type of its own, so that the type serves as the index into m_templates.
    int GetType(int position) const override { return position; }
    Ref<RectTransform> GetTemplateForType(int type) const override { return m_templates.at(size_t(type)); }
private:
    std::vector<Ref<RectTransform>> m_templates;
};

// Another adapter with something around its elements: these pass on what belongs to one of them.
class AdapterAround : public Adapter {
public:
    // The inner adapter must not be null: its types are read and its reordered event is subscribed
    // to at once.
    explicit AdapterAround(AdapterRef inner);
    // Inner is asked only where Is holds; the methods below keep to the same rule, so a subclass
    // needn't give Inner a meaning for its own positions.
    int GetType(int position) const override { return Is(position) ? m_inner->GetType(Inner(position)) : OwnType(position); }
    // Own elements aren't filled, they show their template's content.
    void Setup(RectTransform& element, int position) override { if (Is(position)) m_inner->Setup(element, Inner(position)); }
    SizeCacheType GetSizeCache(int position) const override {
        return Is(position) ? m_inner->GetSizeCache(Inner(position)) : Adapter::GetSizeCache(position);
    }
    Vec2 GetCustomElementSize(int position) const override {
        // Own elements have no custom size to report, so they give zero here and leave their size
        // cache type to the base class.
        return Is(position) ? m_inner->GetCustomElementSize(Inner(position)) : Vec2(0);
    }
    float GetElementScale(int position) const override { return Is(position) ? m_inner->GetElementScale(Inner(position)) : 1; }
    bool HasElementValue(int position, const std::string& key) const override {
        return Is(position) && m_inner->HasElementValue(Inner(position), key);
    }
    std::any GetElementValue(int position, const std::string& key) const override {
        return Is(position) ? m_inner->GetElementValue(Inner(position), key) : std::any();
    }
    bool UseOriginalObject(int position) const override { return Is(position) && m_inner->UseOriginalObject(Inner(position)); }

protected:
    virtual bool Is(int position) const = 0;                             // is it one of the inner elements?
    virtual int Inner(int position) const = 0;                           // which one
    // One type for all own elements, unless a subclass tells them apart.
    virtual int OwnType(int position) const { return m_firstOwnType; }
    // Turns an order of inner places into one of outer places. It has to name the own elements
    // too, since a place that is left out counts as removed.
    virtual ReorderList Outer(const ReorderList& inner) const = 0;
    AdapterRef m_inner;
    // Types are told apart by comparing with this number, so the inner adapter's types have to
    // stay below it later on as well.
    int m_firstOwnType = 1;                                              // above all types that the inner one has at first
private:
    // The inner adapter has already changed when this runs, so Count() gives the new length, not
    // the old one.
    void InnerReordered(const ReorderList& order) { NotifyReordered(Outer(order)); }
};

// Headers above the elements, such as a title and a row of tabs. They are shown themselves, never copied or filled.
class HeadersListAdapter : public AdapterAround {
public:
    HeadersListAdapter(AdapterRef inner, std::vector<Ref<RectTransform>> headers)
        : AdapterAround(std::move(inner)), m_headers(std::move(headers)) {}
    int Count() const override { return Headers() + m_inner->Count(); }
    Ref<RectTransform> GetTemplateForType(int type) const override;
    // Headers come first in the test, so the inner adapter is asked only about its own elements.
    bool UseOriginalObject(int position) const override { return position < Headers() || AdapterAround::UseOriginalObject(position); }
protected:
    bool Is(int position) const override { return position >= Headers(); }
    int Inner(int position) const override { return position - Headers(); }
    // Every header has its own type, and GetTemplateForType subtracts m_firstOwnType again to find
    // it. With inner types 0 to 2 and two headers, these are 3 and 4.
    int OwnType(int position) const override { return m_firstOwnType + position; }
    ReorderList Outer(const ReorderList& inner) const override;
private:
    int Headers() const { return int(m_headers.size()); }
    std::vector<Ref<RectTransform>> m_headers;
};

// A line between each two elements.
class SeparatorListAdapter : public AdapterAround {
public:
    SeparatorListAdapter(AdapterRef inner, Ref<RectTransform> separator)
        : AdapterAround(std::move(inner)), m_separatorTemplate(std::move(separator)) {}
    // Three elements have two lines between them, so five places. For an empty inner list the
    // formula gives -1, which max turns into 0.
    int Count() const override { return std::max(0, 2 * m_inner->Count() - 1); }
    Ref<RectTransform> GetTemplateForType(int type) const override {
        // All separators share this one type, as OwnType isn't overridden here; other types go to
        // the inner adapter.
        return type == m_firstOwnType ? m_separatorTemplate : m_inner->GetTemplateForType(type);
    }
protected:
    // Elements and separators alternate, beginning and ending with an element: place 4 is inner
    // element 2, place 3 the line before it.
    bool Is(int position) const override { return position % 2 == 0; }
    int Inner(int position) const override { return position / 2; }
    ReorderList Outer(const ReorderList& inner) const override;
private:
    Ref<RectTransform> m_separatorTemplate;
};

}  // namespace game
