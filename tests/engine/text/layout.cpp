#include "engine/text/fonts.h"
#include "engine/text/format.h"

#include "../world_test.h"

#include <map>

namespace engine {
namespace {

constexpr float Endless = std::numeric_limits<float>::infinity();

struct TextLayouts : WorldTest {
    // The characters of each line, as a reader sees them.
    static std::vector<std::string> Lines(std::string_view text, float width, TextStyle style = {}) {
        auto layout = LayOut(text, style, {width, Endless});
        std::string plain = style.rich ? PlainText(text) : std::string(text);
        std::vector<std::string> lines;
        for (auto& line : layout->lines) {
            std::string part = Part(plain, line.firstCharacter, line.characters);
            while (!part.empty() && (part.back() == ' ' || part.back() == '\n')) part.pop_back();
            lines.push_back(part);
        }
        return lines;
    }
};

TEST_F(TextLayouts, WrapsWhereTheLanguageAllows) {
    using Parts = std::vector<std::string>;
    EXPECT_EQ(Lines("Flugzeugwartungsvertrag verlängern?", 450), (Parts{"Flugzeugwartungsvertrag", "verlängern?"}));
    EXPECT_EQ(Lines("one\ntwo<br>three", 1000), (Parts{"one", "two", "three"}));
    EXPECT_EQ(Lines("12\u00a0000 kg", 115), (Parts{"12\u00a0000", "kg"}));
    EXPECT_EQ(Lines("乘客已登机，天气晴朗，可以起飞。", 32 * 7.1f), (Parts{"乘客已登机，", "天气晴朗，可以", "起飞。"}));
    EXPECT_EQ(Lines("パイロットは直ちに搭乗。", 32 * 10.1f), (Parts{"パイロットは直ちに", "搭乗。"}));
    EXPECT_EQ(Lines("パイロット。", 32 * 5.1f), (Parts{"パイロッ", "ト。"}));       // no line starts with a full stop
    EXPECT_EQ(Lines("ゴールデンウィーク", 32 * 6.1f), (Parts{"ゴールデン", "ウィーク"}));       // nor with a small kana
    EXPECT_EQ(Lines("コンピューター", 32 * 4.1f), (Parts{"コン", "ピュー", "ター"}));            // nor with a long vowel's dash
    EXPECT_EQ(Lines("비행기가 이륙합니다", 32 * 7), (Parts{"비행기가", "이륙합니다"}));
}

TEST_F(TextLayouts, AWordOfOneLetterEndsNoLineAndADashBeginsNone) {
    using Parts = std::vector<std::string>;
    auto upTo = [](const char* words) { return PreferredWidth(words, {}) + 1; };
    EXPECT_EQ(Lines("Каждый начинает с лицензии", upTo("Каждый начинает с")), (Parts{"Каждый начинает", "с лицензии"}));
    EXPECT_EQ(Lines("Samolot jest już w locie", upTo("Samolot jest już w")), (Parts{"Samolot jest już", "w locie"}));
    EXPECT_EQ(Lines("Быстро! В другой раз", upTo("Быстро! В")), (Parts{"Быстро!", "В другой", "раз"}));
    EXPECT_EQ(Lines("Licence B is yours", upTo("Licence B")), (Parts{"Licence B", "is yours"}));
    EXPECT_EQ(Lines("Рядом это — мы", upTo("Рядом это")), (Parts{"Рядом", "это — мы"}));
    EXPECT_EQ(Lines("с лицензией", upTo("лицензией")), (Parts{"с", "лицензией"}));       // there is no other place
}

TEST_F(TextLayouts, BalancedLinesLeaveNoWordAlone) {
    TextStyle balanced;
    balanced.balance = true;
    const char* text = "The flight is not over yet. Do you want to go?";
    const float width = PreferredWidth("The flight is not over yet. Do you want to", {}) + 1;
    EXPECT_EQ(Lines(text, width).back(), "go?");
    EXPECT_EQ(Lines(text, width, balanced), (std::vector<std::string>{"The flight is not over", "yet. Do you want to go?"}));
    EXPECT_EQ(Lines("Boarding closes", width, balanced).size(), 1u);
}

TEST_F(TextLayouts, LongWordsBreakAtSoftHyphensOrAtLast) {
    auto soft = LayOut("Wartungs\u00advertrag", {}, {200, Endless});
    ASSERT_EQ(soft->lines.size(), 2u);
    EXPECT_EQ(soft->lines[0].glyphs, 9u);                                // with its hyphen
    EXPECT_FALSE(soft->cut);
    EXPECT_EQ(LayOut("Wartungs\u00advertrag", {}, {1000, Endless})->lines[0].glyphs, 15u);

    auto hard = LayOut("Wartungsvertrag", {}, {200, Endless});
    EXPECT_EQ(hard->lines.size(), 2u);
    EXPECT_TRUE(hard->cut);
    for (auto& line : hard->lines) EXPECT_LE(line.width, 200.1f);
}

TEST_F(TextLayouts, FitsTheRoomThatItAskedFor) {
    for (const char* text : {"Boarding closes", "84%", "Ускорить", "航班准备就绪", "Turn the knob to choose a heading."}) {
        float width = PreferredWidth(text, {});
        EXPECT_EQ(LayOut(text, {}, {width, Endless})->lines.size(), 1u) << text;
        EXPECT_GT(width, 20);
    }
}

TEST_F(TextLayouts, CutsWhatDoesNotFit) {
    const char* text = "The crew is ready and waits for your answer";
    TextStyle single{.wrap = false};
    auto cut = LayOut(text, single, {200, 100}, Overflow::Cut), dots = LayOut(text, single, {200, 100}, Overflow::Ellipsis),
         open = LayOut(text, single, {200, 100});
    EXPECT_TRUE(cut->cut && dots->cut && open->cut);
    EXPECT_LE(cut->size.x, 200.1f);
    EXPECT_LE(dots->size.x, 200.1f);
    EXPECT_GT(open->size.x, 400);
    EXPECT_EQ(dots->glyphs.back().index, LayOut("…", {}, {Endless, Endless})->glyphs[0].index);

    auto lines = LayOut(text, {}, {200, 90}, Overflow::Ellipsis);        // room for two lines
    EXPECT_EQ(lines->lines.size(), 2u);
    EXPECT_EQ(lines->glyphs.back().index, dots->glyphs.back().index);
}

TEST_F(TextLayouts, TagsChangeTheLookAndNothingElse) {
    auto plain = LayOut("Name 100", {}, {Endless, Endless}),
         rich = LayOut("<b>Name</b> <color=#FFBE45>100</color>", {}, {Endless, Endless});
    ASSERT_EQ(rich->glyphs.size(), plain->glyphs.size());
    EXPECT_NE(rich->glyphs[0].face, plain->glyphs[0].face);
    EXPECT_EQ(rich->glyphs[4].face, plain->glyphs[4].face);
    EXPECT_EQ(rich->glyphs[4].color, Color(1, 190 / 255.f, 69 / 255.f).Bytes());
    EXPECT_EQ(rich->glyphs[0].color, 0u);
    EXPECT_EQ(LayOut("<font-weight=\"900\">3</font-weight> / 4", {}, {Endless, Endless})->glyphs[0].face,
        LayOut("3", {.weight = 900}, {Endless, Endless})->glyphs[0].face);
    EXPECT_EQ(LayOut("<size=200%>A</size>", {}, {Endless, Endless})->glyphs[0].size, 64);
    EXPECT_EQ(PlainText("a<b>b</b> <i>c</i><br>1 < 2 <nobody> <color=blu>x</color>"), "ab c\n1 < 2 <nobody> <color=blu>x");
    EXPECT_EQ(LayOut("<b>x</b>", {.rich = false}, {Endless, Endless})->glyphs.size(), 8u);
}

TEST_F(TextLayouts, SymbolsByNameNumberAndCharacter) {
    auto byName = LayOut("5 <sprite name=\"coin\">", {}, {Endless, Endless}), byNumber = LayOut("5 <sprite=0>", {}, {Endless, Endless});
    auto character = LayOut("5 <color=#33ccff>Ʋ</color>", {}, {Endless, Endless});
    ASSERT_EQ(byName->glyphs.size(), 2u);
    EXPECT_EQ(byName->glyphs[1].index, byNumber->glyphs[1].index);
    EXPECT_EQ(byName->glyphs[1].index, character->glyphs[1].index);
    EXPECT_EQ(byName->glyphs[1].face, character->glyphs[1].face);
    EXPECT_EQ(byName->glyphs[1].color, Color("#FFBE45").Bytes());
    EXPECT_EQ(character->glyphs[1].color, Color("#FFBE45").Bytes()) << "as everywhere";
    EXPECT_EQ(LayOut("<sprite name=\"TOOLBOX\"><sprite name=\"weather-snowy\">", {}, {Endless, Endless})->glyphs.size(), 2u);
    EXPECT_EQ(PreferredWidth(IconText("airplane-takeoff"), {.font = "Icons", .size = 44}), 44);
    EXPECT_EQ(IconText("coin"), "Ʋ");
    EXPECT_EQ(IconText("no-such-icon"), "");
    EXPECT_TRUE(Logged("no-such-icon"));
}

// Chinese, Japanese and Korean write some characters in their own way.
TEST_F(TextLayouts, EachLanguageGetsItsForms) {
    auto glyph = [](const char* text) { return LayOut(text, {}, {Endless, Endless})->glyphs.back().index; };
    std::string before = Culture::Device().tag;
    uint32_t chinese = glyph("直");
    EXPECT_NE(glyph("の直"), chinese);
    Culture::SetDevice("ja-JP");
    EXPECT_EQ(glyph("直"), glyph("の直"));
    for (const char* inNames : {"髙", "﨑", "祎", "赟", "堃"}) EXPECT_NE(glyph(inNames), 0u) << inNames;
    Culture::SetDevice("tr-TR");
    EXPECT_EQ(LayOut("i", {.upper = true}, {Endless, Endless})->glyphs[0].index, glyph("İ"));
    Culture::SetDevice(before);
    EXPECT_EQ(LayOut("Straße", {.upper = true}, {Endless, Endless})->glyphs.size(), 7u);

    auto flags = LayOut("🇩🇪🇯🇵", {}, {Endless, Endless});
    ASSERT_EQ(flags->glyphs.size(), 2u);
    EXPECT_TRUE(flags->glyphs[0].colored);
}

TEST_F(TextLayouts, HebrewAndArabicRunToTheLeftAndTheirNumbersToTheRight) {
    auto layout = LayOut("שלום 12 gate", {}, {Endless, Endless});
    std::map<uint32_t, float> at;                      // by the number of the character
    for (auto& glyph : layout->glyphs) {
        EXPECT_NE(glyph.index, 0u) << "a font has it";
        at[glyph.character] = glyph.at.x;
    }
    EXPECT_GT(at[0], at[1]);
    EXPECT_GT(at[3], at[6]) << "the number follows at the left";
    EXPECT_LT(at[5], at[6]);
    EXPECT_GT(at[5], at[11]);
    EXPECT_LT(at[8], at[9]);
    EXPECT_LT(CaretAt(*layout, 2).x, CaretAt(*layout, 1).x);
    EXPECT_NEAR(layout->lines[0].width, layout->size.x, 0.01f);

    EXPECT_EQ(Lines("مرحبا بالجميع هنا", 130), (std::vector<std::string>{"مرحبا", "بالجميع", "هنا"}));
    const auto joined = LayOut("مر", {}, {Endless, Endless}), apart = LayOut("م ر", {}, {Endless, Endless});
    EXPECT_NE(joined->glyphs.back().index, apart->glyphs.back().index) << "letters change beside each other";
    EXPECT_NE(LayOut("สวัสดี", {}, {Endless, Endless})->glyphs[0].index, 0u);
}

TEST_F(TextLayouts, AlignsAndFindsTheCaret) {
    TextStyle right{.align = TextAlign::Right};
    auto layout = LayOut("ab\ncde ", right, {300, Endless});
    for (auto& line : layout->lines) EXPECT_NEAR(line.left + line.width, 300, 0.01f);
    EXPECT_EQ(CaretAt(*layout, 0).x, layout->lines[0].left);
    EXPECT_NEAR(CaretAt(*layout, 2).x, 300, 0.5f);                       // before the line's end
    EXPECT_EQ(CaretAt(*layout, 3), Vec2(layout->lines[1].left, layout->lines[1].baseline));
    EXPECT_GT(CaretAt(*layout, 7).x, 300);                               // behind the blank
    for (uint32_t c : {0u, 1u, 2u, 3u, 5u, 7u}) EXPECT_EQ(CharacterAt(*layout, CaretAt(*layout, c) + Vec2(0.1f, 5)), c);
    EXPECT_EQ(CharacterAt(*layout, {0, -1000}), 3u);

    auto empty = LayOut("", {}, {300, Endless});
    EXPECT_EQ(empty->size, Vec2(0));
    EXPECT_LT(CaretAt(*empty, 0).y, 0);
}

TEST_F(TextLayouts, AskingAgainGivesTheSameOne) {
    auto first = LayOut("42", {}, {Endless, Endless});
    EXPECT_EQ(LayOut("42", {}, {Endless, Endless}), first);
    EXPECT_NE(LayOut("42", {.weight = 700}, {Endless, Endless}), first);
    for (int i = 0; i < 10'000; ++i) LayOut(std::to_string(i), {}, {Endless, Endless}), LayOut("42", {}, {Endless, Endless});
    EXPECT_EQ(LayOut("42", {}, {Endless, Endless}), first);
}

TEST_F(TextLayouts, GlyphsHavePictures) {
    auto layout = LayOut("H🇩🇪", {}, {Endless, Endless});
    GlyphBitmap letter = Rasterize(layout->glyphs[0].face, layout->glyphs[0].index, 100),
                flag = Rasterize(layout->glyphs[1].face, layout->glyphs[1].index, 40);
    EXPECT_NEAR(letter.height, 73, 1.5);                                 // capitals of Inter
    EXPECT_NEAR(letter.top, 73, 1.5);
    EXPECT_EQ(*std::max_element(letter.pixels.begin(), letter.pixels.end()), 255);
    ASSERT_TRUE(flag.colored);
    EXPECT_EQ(flag.pixels.size(), size_t(flag.width * flag.height * 4));
    EXPECT_NEAR(flag.width, 50, 4);
    const uint8_t* middle = &flag.pixels[size_t((flag.height / 2 * flag.width + flag.width / 2) * 4)];
    EXPECT_GT(middle[0], 180);                                           // red
    EXPECT_LT(middle[2], 90);
}

TEST_F(TextLayouts, DamagedFontsGiveWayToTheNextWeight) {
    std::string whole = *Files::Read(Resources::File("Fonts/Inter-Medium", "otf"));
    Files::Write("more/Fonts/Noise.otf", "this is no font");
    Files::Write("more/Fonts/Half.otf", whole.substr(0, whole.size() / 2));
    Resources::AddFolder(Files::Path("more"));
    detail::Face face({"Noise", "Half", "Nowhere", "Inter-Medium"}, false);
    uint32_t glyph = face.Glyph('A');
    EXPECT_NE(glyph, 0u);
    EXPECT_GT(face.Draw(glyph, 32, 0).width, 10);
    EXPECT_TRUE(Logged("Fonts/Noise is damaged") && Logged("Fonts/Half is damaged") && Logged("Fonts/Nowhere is missing"));

    detail::Face nothing({}, false);
    EXPECT_EQ(nothing.Glyph('A'), 0u);
    EXPECT_EQ(nothing.Draw(1, 32, 0).width, 0);
}

TEST_F(TextLayouts, UnknownFamiliesAreReportedOnce) {
    EXPECT_GT(PreferredWidth("text", {.font = "Wrods"}), 10);
    EXPECT_TRUE(Logged("Wrods"));
    EXPECT_GT(PreferredWidth("other", {.font = "Wrods"}), 10);
}

}  // namespace
}  // namespace engine
