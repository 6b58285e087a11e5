#include "../engine/world_test.h"
#include "foundation/collections/dictionary_extensions.h"
#include "foundation/collections/dupe_registry.h"
#include "foundation/collections/list_extensions.h"
#include "foundation/collections/queue_extension.h"
#include "foundation/collections/registry.h"
#include "foundation/collections/serializable_dictionary.h"
#include "foundation/collections/tuples.h"
#include "foundation/collections/u_dictionary.h"

#include <deque>
#include <set>
using namespace game;

namespace {

// ---- the ordered map under them all ----------------------------------------------------------------------------------
struct Row { OrderedMap<std::string, int> seats; FIELDS(seats) };
TEST(OrderedMaps, KeepTheOrderOfAddingInMemoryAndInFiles) {
    Row row;
    ASSERT_TRUE(FromJson(R"({"seats":{"z":1,"a":2,"m":3}})", row));
    EXPECT_EQ(ToJson(row), R"({"seats":{"z":1,"a":2,"m":3}})");
    auto copy = row.seats;
    int& kept = copy["m"];
    copy.erase("a"); copy["a"] = 9; copy["z"] = 7;
    EXPECT_EQ(ContentToString(copy), "z:7\nm:3\na:9\n");
    EXPECT_EQ(&kept, &copy.at("m"));
    auto moved = std::move(copy);
    moved["last"] = 0;
    EXPECT_EQ(ToStringArray(moved), "z 7m 3a 9last 0");
    EXPECT_EQ(row.seats.size(), 3u);
    EXPECT_THROW(moved.at("none"), std::out_of_range);
}

// ---- dictionaries -------------------------------------------------------------------------------------------------
TEST(Dictionaries, AnswerForMissingKeys) {
    std::map<std::string, int> d{{"a", 1}};
    EXPECT_EQ(GetValue(d, "a", 5), 1);
    EXPECT_EQ(GetValue(d, "b", 5), 5);
    AddEntryIfNotExists(d, "a", 7); EXPECT_EQ(d["a"], 1);
    AddEntryOrReplace(d, "a", 7); EXPECT_EQ(d["a"], 7);
    AddToValueOrCreateEntry(d, "n", 2); AddToValueOrCreateEntry(d, "n", 3); EXPECT_EQ(d["n"], 5);
    std::map<int, std::vector<int>> lists;
    AddToValueOrCreateEntry(lists, 1, 4); AddToValueOrCreateEntry(lists, 1, 5);
    EXPECT_EQ(lists[1], (std::vector{4, 5}));

    std::unordered_map<int, std::shared_ptr<int>> objects{{1, nullptr}, {2, std::make_shared<int>(9)}};
    EXPECT_FALSE(TryGetValueNonNull(objects, 1)); EXPECT_FALSE(TryGetValueNonNull(objects, 3));
    EXPECT_EQ(*TryGetValueNonNull(objects, 2), 9);
    int made = 0;
    auto make = [&] { ++made; return std::make_shared<int>(made); };
    EXPECT_EQ(GetValueOrCreate(objects, 4, make), GetValueOrCreate(objects, 4, make)); EXPECT_EQ(made, 1);
    EXPECT_FALSE(GetValueOrCreate(objects, 1, make));                    // there, though null
}
TEST(Dictionaries, RefuseATakenKeyInStrictAdds) {
    OrderedMap<std::string, int> d;
    EXPECT_THROW(AddRange(d, {{"p", 1}, {"q", 2}, {"p", 3}, {"r", 4}}), std::invalid_argument);
    EXPECT_EQ(ContentToString(d), "p:1\nq:2\n");
    std::vector<std::pair<std::string, std::vector<int>>> groups{{"x", {1, 2}}, {"y", {}}};
    EXPECT_EQ(ToDictionary(groups)["x"], (std::vector{1, 2}));
    groups.push_back(groups[0]);
    EXPECT_THROW(ToDictionary(groups), std::invalid_argument);
}

// ---- registries ---------------------------------------------------------------------------------------------------
TEST(Registries, AddTakeAwayAndAnswer) {
    Registry<std::string, int> a(std::map<std::string, int>{{"x", 1}, {"y", 2}}), b(std::map<std::string, int>{{"y", 3}, {"z", 4}});
    EXPECT_EQ(ToStringDebug(a + b), "x -> 1\ny -> 3\nz -> 4\n");
    EXPECT_EQ(ToStringDebug(a - b), "x -> 1\n");
    EXPECT_EQ((Registry<std::string, int>({&a, nullptr, &b}).GetValues()), (std::vector{1, 3, 4}));
    EXPECT_EQ(a["q"], 0); EXPECT_EQ(a.Get("q", 8), 8); EXPECT_TRUE(a.ContainsValue(2)); EXPECT_FALSE(a.ContainsValue(3));
    auto before = a.GetKeys(); auto live = a.Keys();
    a.Set("n", 5); a.Unset("x"); a.Unset("x");
    EXPECT_EQ(before.size(), 2u); EXPECT_EQ((std::vector(live.begin(), live.end())), (std::vector<std::string>{"y", "n"}));
    a.Unset(a); EXPECT_EQ(a.Count(), 0);
}
TEST(Registries, FindTextKeysInAnyCase) {
    using enum StringRegistryOptions;
    Registry<std::string, int> r; r.Set("Alpha", 1); r.Set("beta", 2);
    EXPECT_TRUE(ContainsKey(r, "ALPHA", CaseInsesitiveEqual)); EXPECT_FALSE(Contains(r, "ALPHA", CaseSensitiveEqual));
    EXPECT_EQ(Get(r, "ET", CaseInsesitiveContains, 9), 2); EXPECT_EQ(Get(r, "x", CaseInsesitiveContains, 9), 9);
    EXPECT_EQ(Get(r, "", CaseInsesitiveContains, 9), 1);
}

TEST(DupeRegistries, HoldSeveralValuesForAKey) {
    DupeRegistry<std::string, int> r;
    r.Set("a", 1); r.Set("b", 3); r.Set("a", 2);
    EXPECT_EQ(r.Count(), 3); EXPECT_EQ(r.Get("a"), (std::vector{1, 2}));
    EXPECT_EQ((std::vector(r.begin(), r.end())), (std::vector{1, 2, 3}));
    r.Unset("a", 5); r.Unset("a", -1); r.Unset("a"); EXPECT_EQ(r.Get("a"), std::vector{2}); EXPECT_EQ(r.Count(), 2);
    r.Unset("a"); EXPECT_FALSE(r.Contains("a")); EXPECT_EQ(r.GetKeys(), std::vector<std::string>{"b"});
    EXPECT_EQ(r.Get("a"), std::vector{0}); EXPECT_EQ(r.GetCount("a"), 0); EXPECT_TRUE(r.Get("a", {}).empty());
    r.UnsetAll("b"); r.UnsetAll("b"); EXPECT_EQ(r.Count(), 0); EXPECT_TRUE(r.begin() == r.end());
}

// ---- authored tables ----------------------------------------------------------------------------------------------
TEST(AuthoredTables, AnswerWithTheFirstEntryOfAKey) {
    SerializableDictionary<std::string, int> table;
    ASSERT_TRUE(FromJson(R"({"data":[{"key":"a","value":1},{"key":"b","value":2},{"key":"a","value":3}]})", table));
    EXPECT_EQ(table["a"], 1); EXPECT_EQ(table["A"], 0); EXPECT_EQ(table.GetValueForKey("c", 7), 7); EXPECT_TRUE(table.ContainsKey("b"));
    int sum = 0; for (auto& entry : table) sum += entry.Value(); EXPECT_EQ(sum, 6);
}
TEST(AuthoredTables, CanBeChangedInTwoLists) {
    UDictionary<std::string, int> table;
    ASSERT_TRUE(FromJson(R"({"keys":["A","B","A"],"values":[1,2,3]})", table));
    EXPECT_EQ(table["A"], 1); EXPECT_EQ(table.Count(), 3); EXPECT_EQ(ContentToString(table.Dictionary()), "A:1\nB:2\n");
    EXPECT_TRUE(table.Remove("A")); EXPECT_EQ(table.Values(), (std::vector{2, 3})); EXPECT_FALSE(table.ContainsKey("A"));
    EXPECT_FALSE(table.Remove("C"));
    EXPECT_THROW(table.Add("B", 9), std::invalid_argument); EXPECT_EQ(table.Count(), 2);
    table.Set("B", 5); table.Set("C", 6);
    EXPECT_EQ(ToJson(table), R"({"keys":["B","A","C"],"values":[5,3,6]})");
    int value = 0; EXPECT_TRUE(table.TryGetValue("C", value)); EXPECT_EQ(value, 6); EXPECT_THROW(table["A"], std::out_of_range);
    FromJson(R"({"keys":["A","B"],"values":[1]})", table = {});
    EXPECT_FALSE(table.ContainsKey("B")); table.Set("B", 2); EXPECT_EQ(table.Values(), (std::vector{1, 2}));
}

// ---- tuples -------------------------------------------------------------------------------------------------------
TEST(Tuples, SortByOneOrSeveralOfTheirValues) {
    using Share = ComparableTuple<std::string, float>;
    std::vector<Share> shares{{{"a", 0.1f}}, {{"c", 0.5f}}, {{"b", 0.4f}}};
    auto names = [&] { std::string s; for (auto& share : shares) s += share.value1; return s; };
    using enum SortOrder;
    std::ranges::stable_sort(shares, Share::Comparer_Value2_PKey(DEFAULT, DESC)); EXPECT_EQ(names(), "cba");
    std::ranges::stable_sort(shares, Share::Comparer_Value2_PKey(DESC, ASC)); EXPECT_EQ(names(), "abc");
    std::ranges::stable_sort(shares, Share::Comparer_Value1_PKey(DEFAULT, ASC)); EXPECT_EQ(names(), "cba");
    Share::Comparer_Value1_PKey any(ASC, ASC);
    EXPECT_EQ(any.Compare(nullptr, &shares[0]), -1); EXPECT_EQ(any.Compare(&shares[0], nullptr), 1);
    EXPECT_EQ(any.Compare(nullptr, nullptr), 0);

    using Row = NTuple<int>;
    std::vector<Row> rows{Row({2, 0, 5}), Row({1, 0, 5}), Row({3, 0, 9})};
    std::ranges::stable_sort(rows, Row::Comparer_PKey({2, 0}, {DESC, DEFAULT}));
    EXPECT_EQ(rows[0][0], 3); EXPECT_EQ(rows[1][0], 1); EXPECT_EQ(rows[2][0], 2);
    EXPECT_THROW(rows[0][3], std::out_of_range);
}

// ---- lists --------------------------------------------------------------------------------------------------------
using Ints = std::vector<int>;
TEST(Lists, AnswerOutsideTheirEnds) {
    Ints none, abc{1, 2, 3};
    EXPECT_EQ(First(none) + Last(none) + Pop(none) + Dequeue(none) + GetNextCycling(none, 3) + GetAt(abc, -1) + GetAt(abc, 3), 0);
    EXPECT_EQ(GetNextCycling(abc, 4), 2); EXPECT_EQ(GetNextCycling(abc, 3), 1); EXPECT_EQ(GetNextCycling(abc, -1), 0);
    EXPECT_EQ(Pop(abc), 3); EXPECT_EQ(Dequeue(abc), 1); EXPECT_EQ(abc, Ints{2});
    EXPECT_EQ(IndexOfMin(none), -1); EXPECT_THROW(Max(none), std::out_of_range);
}
TEST(Lists, AddRemoveAndReplace) {
    Ints list{1};
    EXPECT_EQ(AddRangeIfNew(list, {1, 2, 2}), 1); EXPECT_FALSE(AddIfNew(list, 2));
    AddOrReplace(list, 3); AddOrReplace(list, 2); AddMultiple(list, 2, 7); AddMultiple(list, -1, 7);
    EXPECT_EQ(list, (Ints{1, 2, 3, 7, 7}));
    EXPECT_TRUE(Remove(list, [](int i) { return i == 7; })); EXPECT_FALSE(Remove(list, [](int i) { return i == 8; }));
    EXPECT_EQ(Append(list, std::set{9}), (Ints{1, 2, 3, 7, 9}));
    EXPECT_TRUE(ContainsAll(list, {})); EXPECT_FALSE(ContainsAny(list, {})); EXPECT_TRUE(ContainsAny(list, {8, 7}));
    EXPECT_FALSE(ContainsAll(list, {8, 7}));
    std::map<int, int> d;
    EXPECT_FALSE(AddOrReplace(d, 1, 2)); EXPECT_TRUE(AddOrReplace(d, 1, 3)); EXPECT_EQ(d[1], 3);
}
struct Gate { std::string id; int size; };
TEST(Lists, OrderAndSlice) {
    EXPECT_EQ(IndexOfMax(Ints{3, 7, 7, 1}), 1);
    Ints up{1, 3, 5}, down{5, 3, 1}, six{0, 1, 2, 3, 4, 5};
    EXPECT_EQ(IndexOfGE(up, 3), 1); EXPECT_EQ(IndexOfGE(up, 6), -1); EXPECT_EQ(IndexOfGR(up, 3), 2);
    EXPECT_EQ(IndexOfLE(down, 4), 1); EXPECT_EQ(IndexOfLS(down, 3), 2);
    Sort(up, [](int a, int b) { return b - a; });
    EXPECT_EQ(up, down);
    EXPECT_EQ(GetRangeSkipping(six, 1, 5, 1), (Ints{1, 3})); EXPECT_EQ(GetAllSkipping(six, 1, 1), (Ints{1, 3, 5}));
    EXPECT_EQ(ToDictionary(std::vector<Gate>{{"A", 1}, {"B", 2}, {"A", 3}}, &Gate::id)["A"].size, 1);
}
TEST(Lists, ShuffleTheSameWayForTheSameSeed) {
    Ints a{0, 1, 2, 3, 4, 5, 6, 7}, b = a, sorted = a;
    Random one(7), two(7);
    Shuffle(a, one); Shuffle(b, two);
    EXPECT_EQ(a, b); EXPECT_NE(a, sorted);
    Random byHand(7);
    for (int n = 8; n > 1; --n) byHand.Range(0, n);
    EXPECT_EQ(one.Range(0, 1000), byHand.Range(0, 1000));                // so many draws, no more
    EXPECT_EQ(GetRandom(Ints{}, one), 0);
    std::ranges::sort(a); EXPECT_EQ(a, sorted);
}

// ---- waiting lines ------------------------------------------------------------------------------------------------
struct Waiting { char name; int m_queueBufferId = 0, m_replaceID = 0; };
struct Lines : testing::Test {
    using Line = std::deque<std::shared_ptr<Waiting>>;
    std::string left;
    std::function<void(const std::shared_ptr<Waiting>&)> leaves = [this](auto& entry) { left += entry->name; };
    static Line Of(std::string_view names) {          // capitals wait in buffer 1 and share a replace id
        Line line;
        for (char c : names) line.push_back(std::make_shared<Waiting>(Waiting{c, c < 'a', c < 'a'}));
        return line;
    }
    static std::string Names(const Line& line) { std::string names; for (auto& entry : line) names += entry->name; return names; }
};
TEST_F(Lines, InsertReplaceAndRemove) {
    auto line = Of("aBcD"), x = Of("X");
    InsertAt(line, 1, x[0]); EXPECT_EQ(Names(line), "aXBcD");
    EXPECT_THROW(InsertAt(line, 6, x[0]), std::out_of_range);
    Replace(line, Of("Y")[0], leaves); EXPECT_EQ(Names(line), "aYYcY"); EXPECT_EQ(left, "XBD");
    Remove(line, line[1], leaves); EXPECT_EQ(Names(line), "ac");
    RemoveAllWithID(line, 1, leaves); EXPECT_EQ(left, "XBDYYY");
}
TEST_F(Lines, MoveToAnother) {
    auto src = Of("AbC"), line = Of("d");
    Transfer(line, src, 1, true); EXPECT_EQ(Names(line), "ACd"); EXPECT_EQ(Names(src), "b");
    Transfer(line, src); EXPECT_EQ(Names(line), "ACdb"); EXPECT_TRUE(src.empty());
    Transfer(src, line, 1, false); EXPECT_EQ(Names(src), "AC");
}

}  // namespace
