#include "engine/engine.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct FormatCase { const char* pattern; std::vector<Arg> args; const char* shown; };

void Check(const Culture& culture, std::initializer_list<FormatCase> cases) {
    for (auto& c : cases) EXPECT_EQ(Format(culture, c.pattern, c.args), c.shown) << c.pattern;
}

TEST(Format, NumbersFollowTheirPattern) {
    Check(Culture::Neutral(), {
        {"{0} of {1}", {3, "five"}, "3 of five"},
        {"{1}{0}", {1, 2, 3}, "21"},
        {"{0:N0}", {1234567}, "1,234,567"},
        {"{0:N0}", {-999.5f}, "-1,000"},
        {"{0:N1}", {1234.56f}, "1,234.6"},
        {"{0:N2}K", {999.99f}, "999.99K"},
        {"{0:F2}", {1.5f}, "1.50"},
        {"{0:F0}", {1234567.0f}, "1234567"},
        {"{0:D5}", {42}, "00042"},
        {"{0:P1}", {0.1f}, "10.0 %"},
        {"+{0:P1}", {0.099999994f}, "+10.0 %"},
        {"{0:00}:{1:00}", {4, 7}, "04:07"},
        {"{0:00}:{1:00}.{2:000}", {1, 59, 8}, "01:59.008"},
        {"{0:0:00}", {1234}, "12:34"},
        {"{0:0:00}", {5}, "0:05"},
        {"{0:000000}", {123}, "000123"},
        {"{0:0,000} ft", {700}, "0,700 ft"},
        {"{0:#,##0} kn", {1234.5f}, "1,235 kn"},
        {"{0:#,##0}", {0}, "0"},
        {"{0:0.##}", {2.5f}, "2.5"},
        {"{0:0.##}", {2.0f}, "2"},
        {"{0:0.0}N", {38.77f}, "38.8N"},
        {"{0:#}", {0}, ""},
        {"{0:0.0%}", {0.256f}, "25.6%"},
        {"{0:0,}K", {1234567}, "1235K"},
        {"{0:0 'm'}", {12}, "12 m"},
        {"{0:+#;-#;0}", {7}, "+7"}, {"{0:+#;-#;0}", {-7}, "-7"}, {"{0:+#;-#;0}", {0}, "0"}, {"{0:+#;-#;0}", {0.2f}, "0"},
        {"{0:0;(0)}", {-3}, "(3)"},
        {"[{0,5:0.0}] [{1,6}] [{2,-4}]", {33.333f, 12, "ab"}, "[ 33.3] [    12] [ab  ]"},
        {"[{0,4}]", {"日本"}, "[  日本]"},
        {"+{0:N0}", {"1.23K"}, "+1.23K"},                               // a text has no number format
        {"{0} {1}", {true, Arg()}, "True "},
        {"{{{0}}}", {1}, "{1}"},
    });
}

// Halves go away from zero in the decimal digits that a reader sees, not in the binary value behind them.
TEST(Format, HalvesAndZero) {
    Check(Culture::Neutral(), {
        {"{0:0} {1:0} {2:0} {3:0}", {0.5f, 1.5f, 2.5f, -2.5f}, "1 2 3 -3"},
        {"{0:F2}", {0.125f}, "0.13"}, {"{0:F1}", {0.35f}, "0.4"}, {"{0:F2}", {2.675}, "2.68"},
        {"{0:F0} {1:0.0} {2:N0}", {-0.4f, -0.04, -0.0f}, "0 0.0 0"},
        {"{0:N0}", {16777216.0f}, "16,777,216"},                         // money keeps every digit before the point
    });
}

TEST(Format, PlainValues) {
    EXPECT_EQ(ToText(0.3f * 100), "30");                                 // 30.0000019 in single precision
    EXPECT_EQ(ToText(2.5f), "2.5");
    EXPECT_EQ(ToText(1.0f / 3), "0.3333333");
    EXPECT_EQ(ToText(1.0 / 3), "0.333333333333333");
    EXPECT_EQ(ToText(12345678.0f), "1.234568E+07");
    EXPECT_EQ(ToText(1e-5f), "1E-05");
    EXPECT_EQ(ToText(0.0001f), "0.0001");
    EXPECT_EQ(ToText(-0.0f), "0");
    EXPECT_EQ(ToText(std::numeric_limits<float>::infinity(), "0.0"), "Infinity");
    EXPECT_EQ(ToText(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
    EXPECT_EQ(ToText(std::numeric_limits<uint64_t>::max(), "N0"), "18,446,744,073,709,551,615");
    EXPECT_EQ(ToText(false), "False");
    EXPECT_EQ(ToText(5, "Q"), "5");
}

// Patterns come from translators and servers.
TEST(Format, BrokenPatternsStandAsTheyAre) {
    for (const char* pattern :
        {"{", "}", "{0", "{}", "{a}", "{0} {1}", "{0:", "{-1}", "{0,}", "{0,x}", "{99999999999}", "{0:Q}", "100 % } {0}"})
        EXPECT_EQ(Format(pattern, 5), pattern);
    EXPECT_EQ(Format("no place", 1, 2), "no place");
}

TEST(Format, CulturesBringTheirOwnSigns) {
    EXPECT_EQ(Format(Culture("de-DE"), "{0:N1} {1:P0}", 1234.5f, 0.5f), "1.234,5 50\u00a0%");
    EXPECT_EQ(Format(Culture("fr-FR"), "{0:N0}", 1234), "1\u202f234");
    EXPECT_EQ(Format(Culture("en-US"), "{0:N0} {1:P0}", 1234, 0.5f), "1,234 50%");
    EXPECT_EQ(Format(Culture("tr-TR"), "{0:P0}", 0.5f), "%50");
    EXPECT_EQ(Format(Culture("no such place"), "{0:N1}", 1234.5f), "1,234.5");
    DateTime noon = DateTime::Of(2024, 3, 5, 12, 0);
    EXPECT_EQ(Format(Culture("it-IT"), "{0:HH:mm MMM dd, yyyy}", noon), "12:00 mar 05, 2024");
    EXPECT_EQ(Format(Culture("ja"), "{0:hh:mm tt}", noon), "12:00 午後");
    EXPECT_EQ(ToText(noon, {}, Culture("de-DE")), "05.03.24 12:00:00");
}

TEST(Format, DatesAndTimes) {
    DateTime late = DateTime::Of(2024, 2, 29, 23, 5, 9);
    Check(Culture::Neutral(), {
        {"{0:hh:mm tt}", {late}, "11:05 PM"}, {"{0:hh:mm tt}", {DateTime::Of(2024, 1, 1)}, "12:00 AM"},
        {"{0:HH:mm}", {late}, "23:05"}, {"{0:H:m:s}", {late}, "23:5:9"},
        {"{0:HH:mm MMM dd, yyyy}", {late}, "23:05 Feb 29, 2024"},
        {"{0:dddd d MMMM yy}", {late}, "Thursday 29 February 24"},
        {"{0:yyyyMMddHHmm}", {late}, "202402292305"},
        {"{0:yyyy-MM-ddTHH:mm:ss.fffZ}", {late}, "2024-02-29T23:05:09.000Z"},
        {"{0}", {late}, "02/29/2024 23:05:09"},
    });
}

TEST(DateTime, CountsDaysAndZones) {
    EXPECT_EQ(DateTime::Of(1970, 1, 1).ticks, DateTime::Epoch);
    EXPECT_EQ(DateTime::Of(1, 1, 1).ticks, 0);
    EXPECT_EQ(DateTime::Of(2024, 14, 31, 25).Split().month, 3);          // runs over: 4 March 2025, 01:00
    EXPECT_EQ(DateTime::FromUnix(1.7e9).Unix(), 1.7e9);
    DateTime::Parts before = DateTime::FromUnix(-0.5).Split();
    EXPECT_EQ(before.year, 1969);
    EXPECT_EQ(before.second, 59);
    EXPECT_EQ(before.millisecond, 500);

    std::string zone = std::getenv("TZ") ? std::getenv("TZ") : "";
    DateTime::Now();                                   // the zone changes while the game runs
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    DateTime summer = DateTime::Of(2024, 7, 1, 12, 0, 0, DateTime::Utc), winter = DateTime::Of(2024, 1, 1, 12, 0, 0, DateTime::Utc);
    EXPECT_EQ(summer.ToLocal().Split().hour, 14);
    EXPECT_EQ(winter.ToLocal().Split().hour, 13);
    EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
    EXPECT_EQ(winter.ToLocal().ToLocal().ToUtc(), winter);
    zone.empty() ? unsetenv("TZ") : setenv("TZ", zone.c_str(), 1);
    tzset();
}

TEST(Characters, CountAndCutWhole) {
    std::string text = "Ünal 東京 ✈";
    EXPECT_EQ(Length(text), 9u);
    EXPECT_EQ(Part(text, 5, 2), "東京");
    EXPECT_EQ(Part(text, 8), "✈");
    EXPECT_EQ(Part(text, 20, 3), "");
    EXPECT_EQ(Encode(Decode(text)), text);
    EXPECT_EQ(Encode(Decode("a\xff\xe6\x9d""b")), "a\uFFFD\uFFFDb");
    EXPECT_EQ(Length("a\xff\xe6\x9d""b"), 4u);
}

TEST(Characters, CaseAndOrderByCulture) {
    Culture turkish("tr-TR"), german("de-DE");
    EXPECT_EQ(Upper("istanbul", turkish), "İSTANBUL");
    EXPECT_EQ(Upper("istanbul"), "ISTANBUL");
    EXPECT_EQ(Lower("ISPARTA", turkish), "ısparta");
    EXPECT_EQ(Upper("рейс"), "РЕЙС");
    EXPECT_TRUE(EqualAnyCase("Ünal", "üNAL"));
    EXPECT_FALSE(EqualAnyCase("Ünal", "Unal"));
    EXPECT_TRUE(EqualAnyCase("TITLE_1", "title_1"));
    EXPECT_LT(Compare("Österreich", "Polen", german), 0);
    EXPECT_GT(Compare("Österreich", "Polen", Culture("sv-SE")), 0);
    EXPECT_EQ(Compare("same", "same", german), 0);
}

}  // namespace
}  // namespace engine
