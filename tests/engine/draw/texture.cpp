#include "engine/draw/texture.h"
#include "../world_test.h"

using namespace engine;

struct TextureTest : WorldTest {};

TEST_F(TextureTest, PngKeepsEveryPixel) {
    auto drawn = Texture::Make(3, 2);
    for (int i = 0; i < 6; ++i) drawn->SetPixel(i % 3, i / 3, Color::FromBytes(0x01020304u * uint32_t(i * 7 + 1)));
    auto read = Texture::Decode(drawn->EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 3);
    EXPECT_EQ(std::vector(read->Pixels().begin(), read->Pixels().end()), std::vector(drawn->Pixels().begin(), drawn->Pixels().end()));
    EXPECT_EQ(read->Pixel(1, 1).r, float(0x01020304u * 29 & 255) / 255);                 // exactly
}

TEST_F(TextureTest, DamagedPicturesAreNone) {
    std::string png = Texture::Make(40, 40)->EncodePng();
    auto jpeg = Texture::Decode(*Files::Read(std::filesystem::absolute("tests/inputs/damaged.jpg").string()));
    EXPECT_TRUE(!jpeg || jpeg->Width() == 33);        // it once ended the game
    EXPECT_FALSE(Texture::Decode(""));
    EXPECT_FALSE(Texture::Decode("not a picture"));
    EXPECT_FALSE(Texture::Decode(png.substr(0, 60)));
    png[17] = char(0x7f);                             // a width that no memory could hold
    EXPECT_FALSE(Texture::Decode(png));
}

TEST_F(TextureTest, SamplesBetweenPixelsFromTheBottomUp) {
    auto t = Texture::Make(2, 2);
    t->SetPixel(0, 0, {0, 0, 0});
    t->SetPixel(1, 0, {1, 0, 0});
    t->SetPixel(0, 1, {0, 1, 0});
    t->SetPixel(1, 1, {1, 1, 0});
    EXPECT_EQ(t->Sample(0.25f, 0.25f), Color(0, 0, 0));
    EXPECT_EQ(t->Sample(0.5f, 0.25f), Color(0.5f, 0, 0));
    EXPECT_EQ(t->Sample(0.25f, 0.9f), Color(0, 1, 0));                   // beyond the last middle: the edge goes on
    t->wrap = Texture::Wrap::Repeat;
    EXPECT_EQ(t->Sample(0, 0.25f), Color(0.5f, 0, 0));
}

TEST_F(TextureTest, AFolderOfPicturesIsOneAtlas) {
    std::string folder = Files::Home() + "/content";
    Resources::AddFolder(folder);
    for (int i = 0; i < 5; ++i) {
        auto t = Texture::Make(10 + i, 20);
        t->SetPixels(std::vector<uint32_t>(size_t(t->Width() * 20), Color(0, float(i) / 5, 1).Bytes()));
        Files::Write(folder + "/Flags/f" + std::to_string(i) + ".png", t->EncodePng());
    }
    Files::Write(folder + "/Flags/f3.json", R"({"border": [1, 2, 3, 4]})");
    Files::Write(folder + "/Flags.atlas", "");
    auto atlas = Resources::Load<SpriteAtlas>("Flags");
    ASSERT_TRUE(atlas);
    EXPECT_EQ(atlas->sprites.size(), 5u);
    auto sprite = atlas->Get("f3");
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->Size(), Vec2(13, 20));
    EXPECT_EQ(sprite->border, Vec4(1, 2, 3, 4));
    EXPECT_EQ(sprite->texture, atlas->Get("f0")->texture);
    for (Vec2 at : {sprite->area.min, sprite->area.max - 1.0f}) EXPECT_EQ(sprite->texture->Pixel(int(at.x), int(at.y)).Bytes(), Color(0, 0.6f, 1).Bytes());
    EXPECT_FALSE(atlas->Get("f9"));
}
