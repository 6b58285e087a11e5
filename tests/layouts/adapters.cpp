#include "list_test.h"
using namespace game;

namespace game {
int TestRow::made = 0;
COMPONENT(TestRow)
}

namespace {
using Order = ReorderList;

TEST(ReorderLists, SayWhereEachElementWas) {
    using L = ListReorderHelper;
    const std::vector<std::string> before{"a", "b", "c"};
    EXPECT_EQ(L::CreateReorderList(before, {"c", "x", "a", "y"}), (Order{2, 3, 0, 4}));
    EXPECT_EQ(L::ReverseReorderList({2, 0}), (Order{1, 2, 0}));
    EXPECT_EQ(L::ReverseReorderList({}), Order{});
    EXPECT_EQ(L::CombineReorderLists({1, 0}, {1, 0, 2}), (Order{0, 1, 2}));
}

struct Adapters : ListTest {
    std::vector<Order> heard;
    void Listen(Adapter& adapter) { adapter.reordered.Add(nullptr, [this](const Order& order) { heard.push_back(order); }); }
};
TEST_F(Adapters, TellHowTheirModelsChanged) {
    auto words = Adapt({});
    Listen(*words);
    words->AddElement("a");
    words->AddElement(0, "b");
    words->Reorder(Order{1, 0});
    words->Reorder(std::vector<std::string>{"b", "c"});
    words->RemoveElement(0);
    EXPECT_EQ(heard, (std::vector<Order>{{0}, {1, 0}, {1, 0}, {1, 2}, {1}}));
    EXPECT_EQ(words->Models(), std::vector<std::string>{"c"});
    EXPECT_EQ(words->GetPositionForModel("c"), 0);
    EXPECT_EQ(words->GetPositionForModel("b"), -1);
    EXPECT_THROW(words->AddElement(2, "d"), std::out_of_range);
    EXPECT_THROW(words->RemoveElement(-1), std::out_of_range);
    EXPECT_THROW(UniformListAdapter<int>(row, {1}), std::invalid_argument);      // the row shows texts only
}
TEST_F(Adapters, PutHeadersAndSeparatorsAround) {
    auto words = Adapt({"a", "b"});
    HeadersListAdapter headers(words, {&list});
    SeparatorListAdapter lines(words, &list);
    Listen(headers);
    Listen(lines);
    EXPECT_EQ(headers.Count(), 3);
    EXPECT_TRUE(headers.UseOriginalObject(0)); EXPECT_FALSE(headers.UseOriginalObject(1));
    EXPECT_EQ(headers.GetTemplateForType(headers.GetType(0)), &list);
    EXPECT_EQ(lines.Count(), 3);
    EXPECT_EQ(lines.GetTemplateForType(lines.GetType(1)), &list);
    EXPECT_EQ(lines.GetTemplateForType(lines.GetType(2)), row.Rectangle());
    words->RemoveElement(0);
    words->AddElement("c");
    EXPECT_EQ(heard, (std::vector<Order>{{0, 2}, {2}, {0, 1, 2}, {0, 1, 2}}));
    EXPECT_EQ(SeparatorListAdapter(Adapt({}), &list).Count(), 0);
}
TEST_F(Adapters, ChooseATemplateForEachModel) {
    DifferentTemplatesListAdapter<int, TestRow> numbers({{0, row.Get<TestRow>()}, {1, row.Get<TestRow>()}}, {4, 7},
        [](TestRow& view, const int& n) { view.shows = std::to_string(n); }, [](const int& n) { return n % 2; });
    EXPECT_EQ(numbers.GetType(1), 1);
    numbers.Setup(*row.Rectangle(), 1);
    EXPECT_EQ(row.Get<TestRow>()->shows, "7");
    auto words = Adapt({"a", "b", "c"});
    words->WithValueForEveryItem("wide", true);
    EXPECT_EQ(AdapterHelper::GetPositionWithItemValue(*words, "wide", 2), 2);
    EXPECT_EQ(AdapterHelper::GetPositionWithItemValue(*words, "wide", 3), -1);
}
}  // namespace
