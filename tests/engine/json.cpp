/*
 * Reads JSON into structs and writes it back, mostly comparing the written text, since that shows
 * names, order and number forms at once. The reader is lenient about what other programs send,
 * such as numbers in quotes or other letter cases, but refuses broken syntax and wrong shapes and
 * logs the line. Further tests cover Unicode, raw values that keep their spelling, short forms of
 * vectors and colours, and class families chosen by "$type".
 */
#include "engine/core/json.h"
#include "engine/core/math.h"
#include "world_test.h"
using namespace engine;

namespace {
ENUM(Skill, Control, Failure = 5, Weather)
struct Pilot { std::string name; Skill skill{}; FIELDS(name, skill) };
struct Club {
    std::string id = "none";
    int64_t big = 0;
    float share = 0.5f;
    bool open = true;
    std::vector<Pilot> members;
    std::optional<std::vector<int>> levels;               // absent is not the same as empty
    std::shared_ptr<Pilot> head;
    // Read and written as "class": the trailing underscore allows a field named like a C++
    // keyword.
    std::string class_;
    FIELDS(id, big, share, open, members, levels, head, class_)
};
struct BigClub : Club { uint8_t seats = 3; FIELDS(BASE(Club), seats) };
struct JsonTest : WorldTest {};

TEST_F(JsonTest, ReadsAndWritesRecords) {
    BigClub c;
    // The number in big is 2^53 + 1, which a double cannot hold, so it must be read as a whole
    // number. The unknown field "extra" is skipped.
    EXPECT_TRUE(
        FromJson("\xEF\xBB\xBF"
                 R"({"extra":[1],"seats":500,"big":9007199254740993,"members":[{"name":"Al","skill":5},{"skill":"weather"}],
        "open":false,"class":"x","id":null,"levels":[]} // the end)",
            c));
    // Seats 500 is limited to 255, the most a uint8_t holds. The null turned id from its default
    // into an empty text, and share was not given and keeps 0.5. Weather is 6, as it follows
    // Failure = 5.
    EXPECT_EQ(ToJson(c),
        R"({"id":"","big":9007199254740993,"share":0.5,"open":false,"members":[{"name":"Al","skill":5},{"name":"","skill":6}],)"
        R"("levels":[],"head":null,"class":"x","seats":255})");
    Club d{.id = "\"\\\n\x01", .share = 0.1f};
    d.head = std::make_shared<Pilot>("Bo");
    EXPECT_EQ(ToJson(d),
        R"({"id":"\"\\\u000a\u0001","big":0,"share":0.1,"open":true,"members":[],"levels":null,"head":{"name":"Bo","skill":0},"class":""})");
    Club e;
    EXPECT_TRUE(FromJson(ToJson(d), e));
    EXPECT_EQ(ToJson(e), ToJson(d));
}
TEST_F(JsonTest, TakesWhatOtherProgramsSend) {
    BigClub c;                                            // numbers in quotes, other letter cases, numbers where a text is wanted
    // Null empties levels, so it stays absent and does not become an empty list.
    EXPECT_TRUE(FromJson(R"({"ID":7,"Big":"12","share":"0.25","open":1,"seats":4.0,"members":null,"levels":null})", c));
    EXPECT_EQ(c.id, "7");
    EXPECT_EQ(c.big, 12);
    EXPECT_EQ(c.share, 0.25f);
    EXPECT_TRUE(c.open);
    EXPECT_EQ(c.seats, 4);
    EXPECT_FALSE(c.levels);
}
TEST_F(JsonTest, RefusesDamageAndWrongShapesWithTheLine) {
    struct Case { const char* text; const char* error; };
    // The second text is a part of the logged message. Where it begins with "2:", the fault lies
    // behind a line break and the line count is checked too.
    for (auto [text, error] :
        {Case{"{", "name in quotes"}, {"", "value is missing"}, {"{\"id\":\"x", "quote is missing"}, {"{\"id\":\n tru}", "2: unknown word"},
            {"{} {}", "after the end"}, {R"({"id":"\u12"})", "four digits"}, {"{\"members\":\n[3]}", "2: expected an object"},
            {"[]", "expected an object"}, {R"({"big":"many"})", "expected a number"}, {R"({"levels":[[]]})", "expected a number"}}) {
        Club c;
        EXPECT_FALSE(FromJson(text, c)) << text;
        EXPECT_TRUE(Logged(error)) << text;
    }
    // Nesting this deep would exhaust the stack of a reader that calls itself for each level, so a
    // limit must stop it first.
    std::string deep(100000, '[');
    std::vector<int> list;
    EXPECT_FALSE(FromJson(deep, list));
    EXPECT_TRUE(Logged("too deeply"));
}
TEST_F(JsonTest, ReadsEveryKindOfText) {
    std::vector<std::string> texts;
    EXPECT_TRUE(FromJson(R"(["\u00e9\ud83d\ude80\/\t", "\ud83d!", "Grüße"])", texts));
    EXPECT_EQ(texts, (std::vector<std::string>{"é🚀/\t", "\xEF\xBF\xBD!", "Grüße"}));
}
TEST_F(JsonTest, KeepsTheOrderOfObjectsAndRawValues) {
    OrderedMap<std::string, Json> map;
    EXPECT_TRUE(FromJson(R"({"z": {"name": "Al", /* why */ "skill": 5,}, "a": [1.50, true], "m": null})", map));
    // The order is that of the text, not of the alphabet, and 1.50 keeps its last zero because the
    // value is held as it was written.
    EXPECT_EQ(ToJson(map), R"({"z":{"name":"Al","skill":5},"a":[1.50,true],"m":null})");
    EXPECT_EQ(map["z"].As<Pilot>().skill, Skill::Failure);
    EXPECT_TRUE(map["m"].IsNull());
    map.erase("z");
    // After the erase z is a new key and goes to the end.
    map["z"] = Json("new");
    map["keys"] = Json(std::vector<std::string>{});
    EXPECT_EQ(ToJson(map), R"({"a":[1.50,true],"m":null,"z":"new","keys":[]})");

    std::map<Skill, int> bySkill;
    // Keys may be names or numbers: "5" is written back as Failure, while 9 has no name and stays
    // a number. The std::map sorts by value, so Failure comes before Weather.
    EXPECT_TRUE(FromJson(R"({"Weather": 1, "5": 2, "9": 3})", bySkill));
    EXPECT_EQ(ToJson(bySkill), R"({"Failure":2,"Weather":1,"9":3})");
}
TEST_F(JsonTest, ReadsVectorsAndColours) {
    struct { Vec3 v{1, 2, 3}; Color c; } a;
    // A short array or an object sets only the parts it has, here leaving z at 3; a single number
    // fills all three.
    EXPECT_TRUE(FromJson(R"([0.5, 1])", a.v));   EXPECT_EQ(a.v, Vec3(0.5f, 1, 3));
    EXPECT_TRUE(FromJson(R"({"z": 9})", a.v));   EXPECT_EQ(a.v, Vec3(0.5f, 1, 9));
    EXPECT_TRUE(FromJson("2", a.v));             EXPECT_EQ(a.v, Vec3(2));
    // The last two digits are alpha: hex 80 is 128 of 255.
    EXPECT_TRUE(FromJson(R"("#FF000080")", a.c)); EXPECT_EQ(a.c, Color(1, 0, 0, 128 / 255.0f));
    EXPECT_TRUE(FromJson(ToJson(a.c), a.c));     EXPECT_EQ(a.c.a, 128 / 255.0f);
    EXPECT_FALSE(FromJson(R"("#FF00")", a.c));   EXPECT_TRUE(Logged("unknown colour"));
}

// ---- "$type" families -------------------------------------------------------------------------------------------------
struct Frame : Record { float time = 0; FIELDS(time) };
struct AircraftFrame : Frame { int flaps = 0; FIELDS(BASE(Frame), flaps) };
RECORD(AircraftFrame)
RECORD(Frame)
TEST_F(JsonTest, KeepsTheClassOfAFamilyMember) {
    std::vector<std::shared_ptr<Frame>> frames;
    // What follows the comma in "$type" is ignored. The second entry has no type and gets the
    // class of the list, Frame.
    EXPECT_TRUE(FromJson(R"([{"$type":"AircraftFrame, Game","time":1.5,"flaps":2},{"time":3}])", frames));
    EXPECT_EQ(ToJson(frames), R"([{"$type":"AircraftFrame","time":1.5,"flaps":2},{"$type":"Frame","time":3}])");
    EXPECT_FALSE(FromJson(R"([{"$type":"std::string"}])", frames));
    EXPECT_TRUE(Logged("unknown $type std::string"));
}
}  // namespace
