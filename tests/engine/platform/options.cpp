#include "engine/platform/options.h"
#include <gtest/gtest.h>
using namespace engine;

static std::string Read(Options& options, std::initializer_list<const char*> words) { return options.Read({words.begin(), words.end()}); }

TEST(OptionsTest, ReadsWhatIsAskedFor) {
    Options o;
    EXPECT_EQ(Read(o, {"--offscreen", "--size", "1280x720", "--frames", "30", "--page", "Home", "--tap", "5,7@3", "--tap", "8,9@4",
                       "--key", "Escape@5", "--picture", "a@2x.png", "--picture", "b.png@30"}), "");
    EXPECT_TRUE(o.offscreen);
    EXPECT_EQ(o.width, 1280);
    EXPECT_EQ(o.frames, 30);
    ASSERT_EQ(o.taps.size(), 2u);
    EXPECT_EQ(o.taps[1].at, Vec2(8, 9));
    EXPECT_EQ(o.keys.at(0).key, "Escape");
    ASSERT_EQ(o.pictures.size(), 2u);
    EXPECT_EQ(o.pictures[0].file, "a@2x.png");
    EXPECT_EQ(o.pictures[0].frame, 0);
    EXPECT_EQ(o.pictures[1].frame, 30);
    EXPECT_EQ(Read(o, {"flight://gift_code?code=SUN"}), "");
    EXPECT_EQ(o.link, "flight://gift_code?code=SUN");
}

TEST(OptionsTest, SaysWhatIsWrong) {
    for (auto words : std::initializer_list<std::initializer_list<const char*>>{
             {"--size", "1280"}, {"--size", "0x5"}, {"--frames", "0"}, {"--frames", "-3"}, {"--frames"}, {"--tap", "5,7"}, {"--tap", "5@7"},
             {"--key", "A"}, {"--key", "A@0"}, {"--what"}, {"Home"}, {"--frames", "3", "--picture", "a.png@4"}, {"--page", ""}}) {
        Options o;
        EXPECT_NE(Read(o, words), "") << *words.begin();
    }
}
