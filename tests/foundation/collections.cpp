/*
 * Pins down how the containers and their free helper functions answer at the edges: missing keys,
 * repeated keys, empty lists, indexes out of range. The answers differ from type to type, so a
 * caller can't simply swap one for another: SerializableDictionary gives a default for a missing
 * key where UDictionary throws. Many checks work on what the lines before them left, so their
 * order counts.
 */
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
using Ints = std::vector<int>;

// ---- The ordered map under them all -------------------------------------------------------------------------------------
struct Row { OrderedMap<std::string, int> seats; FIELDS(seats) };
TEST(OrderedMaps, KeepTheOrderOfTheirFile) {
    Row row;
    ASSERT_TRUE(FromJson(R"({"seats":{"z":1,"a":2,"m":3}})", row));
    EXPECT_EQ(ToJson(row), R"({"seats":{"z":1,"a":2,"m":3}})");
}
TEST(OrderedMaps, KeepTheOrderOfAddingAndTheirValuesInPlace) {
    OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}, {"m", 3}};
    // The reference must outlive the erasing and adding of another key. An erased key comes back
    // at the end, while writing to one that is there, like z, keeps its place.
    int& kept = map["m"];
    map.erase("a");
    map["a"] = 9;
    map["z"] = 7;
    EXPECT_EQ(ContentToString(map), "z:7\nm:3\na:9\n");
    EXPECT_EQ(&kept, &map.at("m"));
    EXPECT_THROW(map.at("none"), std::out_of_range);
}

// ---- Dictionaries -------------------------------------------------------------------------------------------------------
TEST(Dictionaries, AnswerForMissingKeys) {
    std::map<std::string, int> seats{{"a", 1}};
    EXPECT_EQ(GetValue(seats, "a", 5), 1);
    EXPECT_EQ(GetValue(seats, "b", 5), 5);
}
TEST(Dictionaries, AddReplaceOrAddUp) {
    std::map<std::string, int> seats{{"a", 1}};
    AddEntryIfNotExists(seats, "a", 7);
    EXPECT_EQ(seats["a"], 1);
    AddEntryOrReplace(seats, "a", 7);
    EXPECT_EQ(seats["a"], 7);
    AddToValueOrCreateEntry(seats, "n", 2);
    AddToValueOrCreateEntry(seats, "n", 3);
    EXPECT_EQ(seats["n"], 5);
    std::map<int, Ints> lists;
    AddToValueOrCreateEntry(lists, 1, 4);
    AddToValueOrCreateEntry(lists, 1, 5);
    EXPECT_EQ(lists[1], (Ints{4, 5}));
}
TEST(Dictionaries, MakeWhatIsNotThereOnce) {
    std::unordered_map<int, std::shared_ptr<int>> objects{{1, nullptr}, {2, std::make_shared<int>(9)}};
    EXPECT_FALSE(TryGetValueNonNull(objects, 1));
    EXPECT_FALSE(TryGetValueNonNull(objects, 3));
    EXPECT_EQ(*TryGetValueNonNull(objects, 2), 9);
    int made = 0;
    auto make = [&] { return std::make_shared<int>(++made); };
    // Whichever call runs first makes the object and stores it, so the other finds the same one
    // and made stays 1.
    EXPECT_EQ(GetValueOrCreate(objects, 4, make), GetValueOrCreate(objects, 4, make));
    EXPECT_EQ(made, 1);
    // What counts here is that the key is there, so it keeps its null. TryGetValueNonNull above
    // treats the same entry as missing.
    EXPECT_FALSE(GetValueOrCreate(objects, 1, make)) << "there, though null";
}
TEST(Dictionaries, RefuseATakenKeyInStrictAdds) {
    OrderedMap<std::string, int> seats;
    // The pairs go in one by one: p and q are in when the second p throws, r is not reached, and
    // nothing is rolled back.
    EXPECT_THROW(AddRange(seats, {{"p", 1}, {"q", 2}, {"p", 3}, {"r", 4}}), std::invalid_argument);
    EXPECT_EQ(ContentToString(seats), "p:1\nq:2\n");
    std::vector<std::pair<std::string, Ints>> groups{{"x", {1, 2}}, {"y", {}}};
    EXPECT_EQ(ToDictionary(groups)["x"], (Ints{1, 2}));
    groups.push_back(groups[0]);
    EXPECT_THROW(ToDictionary(groups), std::invalid_argument);
}

// ---- Registries ---------------------------------------------------------------------------------------------------------
struct Registries : testing::Test {
    Registry<std::string, int> a{std::map<std::string, int>{{"x", 1}, {"y", 2}}}, b{std::map<std::string, int>{{"y", 3}, {"z", 4}}};
};
TEST_F(Registries, AddAndTakeAwayEachOther) {
    // The right side wins for a shared key: y is 2 in a and 3 in b. Taking away goes by key alone,
    // so y goes although the values differ.
    EXPECT_EQ(ToStringDebug(a + b), "x -> 1\ny -> 3\nz -> 4\n");
    EXPECT_EQ(ToStringDebug(a - b), "x -> 1\n");
    EXPECT_EQ((Registry<std::string, int>({&a, nullptr, &b}).GetValues()), (Ints{1, 3, 4}));
}
TEST_F(Registries, AnswerForMissingKeys) {
    EXPECT_EQ(a["q"], 0);
    EXPECT_EQ(a.Get("q", 8), 8);
    EXPECT_TRUE(a.ContainsValue(2));
    EXPECT_FALSE(a.ContainsValue(3));
}
TEST_F(Registries, ShowTheirKeysAsTheyWereOrAsTheyAre) {
    // GetKeys copies the keys, while Keys gives a view that reads the registry when it is walked.
    // So before keeps x, and live shows n.
    const auto before = a.GetKeys();
    auto live = a.Keys();
    a.Set("n", 5);
    a.Unset("x");
    a.Unset("x");
    EXPECT_EQ(before, (std::vector<std::string>{"x", "y"}));
    EXPECT_EQ(std::vector(live.begin(), live.end()), (std::vector<std::string>{"y", "n"}));
    // The registry is both what is changed and the list of what to remove, so Unset must cope with
    // its own argument shrinking.
    a.Unset(a);
    EXPECT_EQ(a.Count(), 0);
}
TEST_F(Registries, FindTextKeysInAnyCase) {
    using enum StringRegistryOptions;
    Registry<std::string, int> names;
    names.Set("Alpha", 1);
    names.Set("beta", 2);
    EXPECT_TRUE(ContainsKey(names, "ALPHA", CaseInsesitiveEqual));
    EXPECT_FALSE(Contains(names, "ALPHA", CaseSensitiveEqual));
    // ET is found inside beta in any case and gives that key's value; 9 is the answer when no key
    // matches.
    EXPECT_EQ(Get(names, "ET", CaseInsesitiveContains, 9), 2);
    EXPECT_EQ(Get(names, "x", CaseInsesitiveContains, 9), 9);
    EXPECT_EQ(Get(names, "", CaseInsesitiveContains, 9), 1);
}

// The two values of a are set with b between them. Walking gives 1, 2, 3, grouped by key; the
// order of adding would be 1, 3, 2.
struct DupeRegistries : testing::Test {
    DupeRegistries() {
        all.Set("a", 1);
        all.Set("b", 3);
        all.Set("a", 2);
    }
    DupeRegistry<std::string, int> all;
};
TEST_F(DupeRegistries, HoldSeveralValuesForAKey) {
    EXPECT_EQ(all.Count(), 3);
    EXPECT_EQ(all.Get("a"), (Ints{1, 2}));
    EXPECT_EQ(Ints(all.begin(), all.end()), (Ints{1, 2, 3}));
}
TEST_F(DupeRegistries, GiveThemUpOneByOneOrTogether) {
    all.Unset("a", 5);                                // there is no such one
    all.Unset("a", -1);
    // Without a number the first value goes, so 2 stays. The next call takes the last value, and
    // the key goes with it.
    all.Unset("a");
    EXPECT_EQ(all.Get("a"), Ints{2});
    all.Unset("a");
    EXPECT_FALSE(all.Contains("a"));
    EXPECT_EQ(all.GetKeys(), std::vector<std::string>{"b"});
    all.UnsetAll("b");
    all.UnsetAll("b");
    EXPECT_EQ(all.Count(), 0);
    EXPECT_TRUE(all.begin() == all.end());
}
TEST_F(DupeRegistries, AnswerForMissingKeys) {
    // A missing key answers with a list of one default value, so the size of that list doesn't
    // tell how many are stored; GetCount does.
    EXPECT_EQ(all.Get("q"), Ints{0});
    EXPECT_TRUE(all.Get("q", {}).empty());
    EXPECT_EQ(all.GetCount("q"), 0);
}

// ---- Authored tables ----------------------------------------------------------------------------------------------------
TEST(AuthoredTables, AnswerWithTheFirstEntryOfAKey) {
    SerializableDictionary<std::string, int> table;
    ASSERT_TRUE(FromJson(R"({"data":[{"key":"a","value":1},{"key":"b","value":2},{"key":"a","value":3}]})", table));
    // The second a is kept and walked over, as the distance of 3 shows, but a lookup stops at the
    // first.
    EXPECT_EQ(table["a"], 1);
    EXPECT_EQ(table["A"], 0);
    EXPECT_EQ(table.GetValueForKey("c", 7), 7);
    EXPECT_TRUE(table.ContainsKey("b"));
    EXPECT_EQ(std::distance(table.begin(), table.end()), 3);
}
struct TwoLists : testing::Test {
    TwoLists() { EXPECT_TRUE(FromJson(R"({"keys":["A","B","A"],"values":[1,2,3]})", table)); }
    UDictionary<std::string, int> table;
};
TEST_F(TwoLists, AnswerWithTheFirstEntryOfAKey) {
    EXPECT_EQ(table["A"], 1);
    // Count includes the repeated A, while Dictionary holds one entry per key with its first
    // value.
    EXPECT_EQ(table.Count(), 3);
    EXPECT_EQ(ContentToString(table.Dictionary()), "A:1\nB:2\n");
    int value = 0;
    EXPECT_TRUE(table.TryGetValue("B", value));
    EXPECT_EQ(value, 2);
    EXPECT_THROW(table["C"], std::out_of_range);
}
TEST_F(TwoLists, RefuseATakenKeyOnceTheyWereLookedUp) {
    // Nothing was looked up yet, so this Add passes although B is there. The lookup after it still
    // finds the first value, 2, and from then on Add refuses a taken key.
    table.Add("B", 9);
    EXPECT_EQ(table["B"], 2);
    EXPECT_THROW(table.Add("B", 9), std::invalid_argument);
}
TEST_F(TwoLists, Change) {
    // Takes the first A with its value 1; the second A stays, and its 3 shows in the JSON below.
    EXPECT_TRUE(table.Remove("A"));
    EXPECT_FALSE(table.Remove("C"));
    EXPECT_EQ(table.Values(), (Ints{2, 3}));
    table.Set("B", 5);
    table.Set("C", 6);
    EXPECT_EQ(ToJson(table), R"({"keys":["B","A","C"],"values":[5,3,6]})");
}
TEST_F(TwoLists, TakePairs) {
    EXPECT_TRUE(table.Contains({"B", 99}));            // whatever its value
    std::vector<std::pair<std::string, int>> pairs(3);
    // Copies the two distinct entries, A and B, to places 1 and 2 of three. From place 2 there is
    // room for just one, so the later call throws.
    table.CopyTo(pairs, 1);
    EXPECT_EQ(pairs[2], std::pair(std::string("B"), 2));
    EXPECT_THROW(table.CopyTo(pairs, 2), std::out_of_range);
    EXPECT_TRUE(table.Remove(std::pair(std::string("B"), 0)));
}
TEST_F(TwoLists, BearAMissingValue) {
    FromJson(R"({"keys":["A","B"],"values":[1]})", table = {});
    EXPECT_FALSE(table.ContainsKey("B"));
    // B has a key without a value and counts as missing until Set supplies one.
    table.Set("B", 2);
    EXPECT_EQ(table.Values(), (Ints{1, 2}));
}

// ---- Tuples -------------------------------------------------------------------------------------------------------------
struct Shares : testing::Test {
    using Share = ComparableTuple<std::string, float>;
    // Sorts the fixture's own shares, so a second call starts from the order the first one left.
    template<class C> std::string Sorted(C comparer) {
        std::ranges::stable_sort(shares, comparer);
        std::string names;
        for (auto& share : shares) names += share.value1;
        return names;
    }
    std::vector<Share> shares{{{"a", 0.1f}}, {{"c", 0.5f}}, {{"b", 0.4f}}};
};
TEST_F(Shares, SortByOneOfTheirValues) {
    using enum SortOrder;
    // The arguments are the orders for value1 and value2, in that sequence whichever is the main
    // key. By value2 descending, 0.5, 0.4, 0.1 reads cba.
    EXPECT_EQ(Sorted(Share::Comparer_Value2_PKey(DEFAULT, DESC)), "cba");
    EXPECT_EQ(Sorted(Share::Comparer_Value2_PKey(DESC, ASC)), "abc");
    // The shares stand as abc by now, so cba means that DEFAULT sorts value1 downwards here.
    EXPECT_EQ(Sorted(Share::Comparer_Value1_PKey(DEFAULT, ASC)), "cba");
}
TEST_F(Shares, WhatIsMissingComesFirst) {
    Share::Comparer_Value1_PKey any(SortOrder::ASC, SortOrder::ASC);
    EXPECT_EQ(any.Compare(nullptr, &shares[0]), -1);
    EXPECT_EQ(any.Compare(&shares[0], nullptr), 1);
    EXPECT_EQ(any.Compare(nullptr, nullptr), 0);
}
TEST(Tuples, SortBySeveralValues) {
    using enum SortOrder;
    using Row = NTuple<int>;
    std::vector<Row> rows{Row({2, 0, 5}), Row({1, 0, 5}), Row({3, 0, 9})};
    // Column 2 is compared first, descending, so the row with 9 leads. The rows with 5 tie and
    // column 0 decides; DEFAULT goes upwards here, 1 before 2, against the order they were listed
    // in.
    std::ranges::stable_sort(rows, Row::Comparer_PKey({2, 0}, {DESC, DEFAULT}));
    EXPECT_EQ(rows[0][0], 3);
    EXPECT_EQ(rows[1][0], 1);
    EXPECT_EQ(rows[2][0], 2);
    EXPECT_THROW(rows[0][3], std::out_of_range);
}

// ---- Lists --------------------------------------------------------------------------------------------------------------
TEST(Lists, AnEmptyOneAnswersWithTheDefault) {
    Ints none;
    EXPECT_EQ(First(none), 0);
    EXPECT_EQ(Last(none), 0);
    EXPECT_EQ(Pop(none), 0);
    EXPECT_EQ(Dequeue(none), 0);
    EXPECT_EQ(GetNextCycling(none, 3), 0);
    EXPECT_EQ(IndexOfMin(none), -1);
    EXPECT_THROW(Max(none), std::out_of_range);
}
TEST(Lists, AnswerOutsideTheirEnds) {
    Ints list{1, 2, 3};
    EXPECT_EQ(GetAt(list, -1), 0);
    EXPECT_EQ(GetAt(list, 3), 0);
    // Indexes past the end wrap round: 4 in a list of three is place 1. Negative ones don't wrap
    // and give the default.
    EXPECT_EQ(GetNextCycling(list, 4), 2);
    EXPECT_EQ(GetNextCycling(list, 3), 1);
    EXPECT_EQ(GetNextCycling(list, -1), 0);
}
TEST(Lists, GiveUpTheirEnds) {
    Ints list{1, 2, 3};
    EXPECT_EQ(Pop(list), 3);
    EXPECT_EQ(Dequeue(list), 1);
    EXPECT_EQ(list, Ints{2});
}
TEST(Lists, TakeOnlyWhatIsNew) {
    Ints list{1};
    EXPECT_EQ(AddRangeIfNew(list, {1, 2, 2}), 1);
    EXPECT_FALSE(AddIfNew(list, 2));
    AddOrReplace(list, 3);
    AddOrReplace(list, 2);
    EXPECT_EQ(list, (Ints{1, 2, 3}));
    std::map<int, int> dictionary;
    EXPECT_FALSE(AddOrReplace(dictionary, 1, 2));
    EXPECT_TRUE(AddOrReplace(dictionary, 1, 3));
    EXPECT_EQ(dictionary[1], 3);
}
TEST(Lists, AddSeveralAndRemoveOne) {
    Ints list{1};
    AddMultiple(list, 2, 7);
    AddMultiple(list, -1, 7);
    EXPECT_EQ(list, (Ints{1, 7, 7}));
    // The search ends at the first match, so one 7 is left.
    EXPECT_TRUE(Remove(list, [](int i) { return i == 7; }));
    EXPECT_FALSE(Remove(list, [](int i) { return i == 8; }));
    EXPECT_EQ(Append(list, std::set{9}), (Ints{1, 7, 9}));
}
TEST(Lists, TellWhetherTheyHoldOthers) {
    Ints list{1, 7};
    EXPECT_TRUE(ContainsAll(list, {}));
    EXPECT_FALSE(ContainsAny(list, {}));
    EXPECT_TRUE(ContainsAny(list, {8, 7}));
    EXPECT_FALSE(ContainsAll(list, {8, 7}));
}
TEST(Lists, FindAPlaceInTheirOrder) {
    Ints up{1, 3, 5}, down{5, 3, 1};
    EXPECT_EQ(IndexOfMax(Ints{3, 7, 7, 1}), 1);
    // GE and GR get a rising list, LE and LS a falling one, and the answer is the first place that
    // fits: for LE 4 in 5, 3, 1 that is place 1.
    EXPECT_EQ(IndexOfGE(up, 3), 1);
    EXPECT_EQ(IndexOfGE(up, 6), -1);
    EXPECT_EQ(IndexOfGR(up, 3), 2);
    EXPECT_EQ(IndexOfLE(down, 4), 1);
    EXPECT_EQ(IndexOfLS(down, 3), 2);
    // The comparer answers with a signed number, not true or false: b - a is negative when a is
    // larger, which puts a first.
    Sort(up, [](int a, int b) { return b - a; });
    EXPECT_EQ(up, down);
}
struct Gate { std::string id; int size; };
TEST(Lists, GiveAPartOfThemselves) {
    Ints six{0, 1, 2, 3, 4, 5};
    // From place 1 up to but without place 5, leaving out one between picks: places 1 and 3.
    EXPECT_EQ(GetRangeSkipping(six, 1, 5, 1), (Ints{1, 3}));
    EXPECT_EQ(GetAllSkipping(six, 1, 1), (Ints{1, 3, 5}));
    // With a member as the key, the first gate A wins and nothing is thrown, unlike with the list
    // of pairs above.
    EXPECT_EQ(ToDictionary(std::vector<Gate>{{"A", 1}, {"B", 2}, {"A", 3}}, &Gate::id)["A"].size, 1);
}
TEST(Lists, ShuffleTheSameWayForTheSameSeed) {
    Ints a{0, 1, 2, 3, 4, 5, 6, 7}, b = a, sorted = a;
    Random one(7), two(7);
    Shuffle(a, one);
    Shuffle(b, two);
    EXPECT_EQ(a, b);
    EXPECT_NE(a, sorted);
    std::ranges::sort(a);
    EXPECT_EQ(a, sorted);
}
TEST(Lists, DrawNoMoreNumbersThanAShuffleNeeds) {
    Ints list{0, 1, 2, 3, 4, 5, 6, 7};
    Random shuffling(7), byHand(7);
    Shuffle(list, shuffling);
    // Draws by hand what a shuffle of eight needs: seven numbers, with upper ends from 8 down to
    // 2. If Shuffle, or GetRandom on an empty list, drew one more, the two generators would be out
    // of step below.
    for (int n = 8; n > 1; --n) byHand.Range(0, n);
    EXPECT_EQ(GetRandom(Ints{}, shuffling), 0);
    EXPECT_EQ(shuffling.Range(0, 1000), byHand.Range(0, 1000));
}

// ---- Waiting lines ------------------------------------------------------------------------------------------------------
struct Waiting { char name; int m_queueBufferId = 0, m_replaceID = 0; };
struct Lines : testing::Test {
    using Line = std::deque<std::shared_ptr<Waiting>>;
    static Line Of(std::string_view names) {          // capitals wait in buffer 1 and share a replace id
        Line line;
        for (char c : names) line.push_back(std::make_shared<Waiting>(Waiting{c, c < 'a', c < 'a'}));
        return line;
    }
    static std::string Names(const Line& line) { std::string names; for (auto& entry : line) names += entry->name; return names; }
    std::string left;
    std::function<void(const std::shared_ptr<Waiting>&)> leaves = [this](auto& entry) { left += entry->name; };
    Line line = Of("aBcD"), x = Of("X");
};
TEST_F(Lines, LetSomebodyIn) {
    InsertAt(line, 1, x[0]);
    EXPECT_EQ(Names(line), "aXBcD");
    EXPECT_THROW(InsertAt(line, 6, x[0]), std::out_of_range);
}
TEST_F(Lines, ReplaceThoseOfTheSameId) {
    // Both B and D give way to the same X object, and each is handed to leaves.
    Replace(line, x[0], leaves);
    EXPECT_EQ(Names(line), "aXcX");
    EXPECT_EQ(left, "BD");
}
TEST_F(Lines, SendSomebodyAway) {
    // The argument lies in the line itself, so leaves must still get a after its place is erased.
    Remove(line, line[0], leaves);
    EXPECT_EQ(Names(line), "BcD");
    RemoveAllWithID(line, 1, leaves);
    EXPECT_EQ(Names(line), "c");
    EXPECT_EQ(left, "aBD");
}
TEST_F(Lines, MoveABufferOrAllToAnother) {
    auto other = Of("e");
    // Buffer 1 holds B and D, which move out of line and keep their order. Without a buffer
    // number, the rest follows to the back.
    Transfer(other, line, 1, true);
    EXPECT_EQ(Names(other), "BDe") << "in front";
    Transfer(other, line);
    EXPECT_EQ(Names(other), "BDeac");
    EXPECT_TRUE(line.empty());
    Transfer(line, other, 1, false);
    EXPECT_EQ(Names(line), "BD");
}

}  // namespace
