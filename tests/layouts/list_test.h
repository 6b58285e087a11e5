#pragma once
#include "../engine/world_test.h"
#include "engine/ui_kit.h"
#include "layouts/dynamic_layout.h"
#include "layouts/adapters/list_adapters.h"

namespace game {

// A row of 100 x 50 that shows a number.
struct TestRow : Component, ISetupable<std::string> {
    std::string shows;
    void Setup(const std::string& value) override { shows = value, ++filled; }
    static inline int filled = 0;
    static int made;
    void OnCreate() override { ++made; }
};

// A list of such rows, 200 x 220 of which can be seen. Frames last 0.1 s.
struct ListTest : WorldTest {
    std::vector<std::string> Words(int count) {
        std::vector<std::string> words;
        for (int i = 0; i < count; ++i) words.push_back(std::to_string(i));
        return words;
    }
    auto Adapt(std::vector<std::string> words) { return std::make_shared<UniformListAdapter<std::string>>(row, std::move(words)); }

    template<class T> static T& Make(const char* name, Node* parent, Vec2 size) {
        Node& n = Node::Make(name, parent);
        n.Add<RectTransform>().SetSizeDelta(size);
        return n.GetOrAdd<T>();
    }
    ListTest() {
        TestRow::made = 0;
        row.SetActive(false);
        viewport.SetEnabled(false);
        viewport.content = &list;
        viewport.SetEnabled(true);
        list.SetAnchors({0, 1}, {1, 1});
        list.SetPivot({0.5f, 1});
        list.SetSizeDelta({0, 0});
        list.node->Add<SizeFitter>().SetFit(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
    }
    // "3 4 5": what the views show, from the first position on.
    static std::string Shown(const DynamicLayout& layout) {
        std::string all;
        for (auto& e : layout.CreatedElements()) all += (all.empty() ? "" : " ") + e.uiRect->node->Get<TestRow>()->shows;
        return all;
    }
    void Run(float seconds) { Frames(int(std::round(seconds * 10)), 0.1f); }

    Canvas& canvas = Make<Canvas>("Canvas", nullptr, {1920, 1080});
    Node& row = *Make<TestRow>("Row", canvas.node, {100, 50}).node;
    ScrollRect& viewport = Make<ScrollRect>("Viewport", canvas.node, {200, 220});
    RectTransform& list = Make<RectTransform>("List", viewport.node, {0, 0});
};

}  // namespace game
