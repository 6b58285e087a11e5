/*
 * Checks pictures from file to card: coding and decoding, tinted drawings, sampling, atlases, what
 * stays in memory, smaller copies and packed blocks. Most tests write their own pictures into a
 * content folder, add it to Resources and load them by name, so the file has to be there before
 * Load. Those that open an Unseen window have a graphics card; the others run without one, and
 * there a picture may wait in its file until its pixels are asked for. Pixels count from the
 * bottom left.
 */
#include "engine/draw/mesh.h"
#include "engine/draw/tints.h"
#include "../world_test.h"
#include "picture.h"

#include <cstring>
#include <epoxy/gl.h>
#include <malloc.h>

using namespace engine;

struct TextureTest : WorldTest {};

TEST_F(TextureTest, PngKeepsEveryPixel) {
    auto drawn = Texture::Make(3, 2);
    // The factor runs from 1 to 36, so no byte overflows into the next: the largest is 4 * 36 =
    // 144. Alpha stays below the colours, so a detour through colours multiplied by alpha would
    // lose steps and show here.
    for (int i = 0; i < 6; ++i) drawn->SetPixel(i % 3, i / 3, Color::FromBytes(0x01020304u * uint32_t(i * 7 + 1)));
    auto read = Texture::Decode(drawn->EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 3);
    EXPECT_EQ(std::vector(read->Pixels().begin(), read->Pixels().end()), std::vector(drawn->Pixels().begin(), drawn->Pixels().end()));
    // Pixel (1, 1) is i = 4, with the factor 29: its red is the lowest byte, 4 * 29 = 116.
    EXPECT_EQ(read->Pixel(1, 1).r, float(0x01020304u * 29 & 255) / 255);                 // exactly
}

TEST_F(TextureTest, DamagedPicturesAreNone) {
    std::string png = Texture::Make(40, 40)->EncodePng();
    auto jpeg = Texture::Decode(*Files::Read(std::filesystem::absolute("tests/inputs/damaged.jpg").string()));
    // Either answer will do, nothing or a picture of the right width, as long as the call returns.
    EXPECT_TRUE(!jpeg || jpeg->Width() == 33);        // it once ended the game
    EXPECT_FALSE(Texture::Decode(""));
    EXPECT_FALSE(Texture::Decode("not a picture"));
    // The signature and header chunk of a PNG take 33 bytes; 60 cut it off soon after them.
    EXPECT_FALSE(Texture::Decode(png.substr(0, 60)));
    // Bytes 16 to 19 hold the width, highest first: 40 becomes 0x7f0028, over 8 million.
    png[17] = char(0x7f);                             // a width that no memory could hold
    EXPECT_FALSE(Texture::Decode(png));
}

TEST_F(TextureTest, DrawingsWearTheColoursOfTheMoment) {
    auto sheet = Texture::Make(2, 3);
    const Color share(1, 0, 0), accent(0, 1, 0), skin(0.8f, 0.8f, 0.8f), shimmer(0, 0, 0.2f);
    // Each column becomes one pixel. The middle row is multiplied by the first tint, red and green
    // of the lowest row say how much of the second and third tint is added, and the top row is
    // added as it is.
    const Color drawn[3][2] = {{share, accent}, {skin, Color(0, 0, 0)}, {shimmer, shimmer}};             // the lowest first
    for (int y = 0; y < 3; ++y) for (int x = 0; x < 2; ++x) sheet->SetPixel(x, y, drawn[y][x]);
    Files::Write(Files::Path("content") + "/Drawn/plane.png", sheet->EncodePng());
    Files::Write(Files::Path("content") + "/Drawn/plane.json", R"({"tinted": true})");
    Resources::AddFolder(Files::Path("content"));

    // First column: 0.8 * 0.5 red from the first tint, all of the second's 0.6 green, and 0.2 blue
    // from the top. Second column: the whole third tint and 0.2 blue, which would be 1.2 and is
    // held at 1.
    auto plane = InTints("Drawn/plane", {Color(0.5f, 0, 0), Color(0, 0.6f, 0), Color(1, 0.5f, 1)});
    ASSERT_TRUE(plane);
    // Three rows were drawn, one comes out.
    EXPECT_EQ(plane->texture->Height(), 1);
    auto at = [&](int x) { return plane->texture->Pixel(x, 0); };
    EXPECT_NEAR(at(0).r, 0.4f, 0.01f);
    EXPECT_NEAR(at(0).g, 0.6f, 0.01f);
    EXPECT_NEAR(at(0).b, 0.2f, 0.01f);
    EXPECT_NEAR(at(1).r, 1, 0.01f);
    EXPECT_NEAR(at(1).b, 1, 0.01f) << "no more than there is";
    // These are for what is loaded by name from now on, while InTints was given its own. Red would
    // be 0.8 + 1 and stops at 1.
    SetTints({Color(1, 1, 1), Color(1, 0, 0), Color()});
    EXPECT_NEAR(Resources::Load<Sprite>("Drawn/plane")->texture->Pixel(0, 0).r, 1, 0.01f);
}

TEST_F(TextureTest, SamplesBetweenPixelsFromTheBottomUp) {
    auto t = Texture::Make(2, 2);
    t->SetPixel(0, 0, {0, 0, 0});
    t->SetPixel(1, 0, {1, 0, 0});
    t->SetPixel(0, 1, {0, 1, 0});
    t->SetPixel(1, 1, {1, 1, 0});
    // With two pixels across, their middles lie at 0.25 and 0.75: there the sample is the pixel
    // itself, and at 0.5 it is the mean of both.
    EXPECT_EQ(t->Sample(0.25f, 0.25f), Color(0, 0, 0));
    EXPECT_EQ(t->Sample(0.5f, 0.25f), Color(0.5f, 0, 0));
    EXPECT_EQ(t->Sample(0.25f, 0.9f), Color(0, 1, 0));                   // beyond the last middle: the edge goes on
    // At 0 the neighbour on the left is now the last pixel of the row, so the black and the red
    // one mix half and half. Held at the edge it would be black.
    t->wrap = Texture::Wrap::Repeat;
    EXPECT_EQ(t->Sample(0, 0.25f), Color(0.5f, 0, 0));
}

TEST_F(TextureTest, AFolderOfPicturesIsOneAtlas) {
    std::string folder = Files::Home() + "/content";
    Resources::AddFolder(folder);
    for (int i = 0; i < 5; ++i) {
        // Each has its own width and its own green, so a mix-up in the atlas shows in size and in
        // colour: f3 is 13 wide with 3 / 5 green.
        auto t = Texture::Make(10 + i, 20);
        t->SetPixels(std::vector<uint32_t>(size_t(t->Width() * 20), Color(0, float(i) / 5, 1).Bytes()));
        Files::Write(folder + "/Flags/f" + std::to_string(i) + ".png", t->EncodePng());
    }
    Files::Write(folder + "/Flags/f3.json", R"({"border": [1, 2, 3, 4]})");
    // An empty file is enough: its name makes the folder beside it an atlas.
    Files::Write(folder + "/Flags.atlas", "");
    auto atlas = Resources::Load<SpriteAtlas>("Flags");
    ASSERT_TRUE(atlas);
    EXPECT_EQ(atlas->sprites.size(), 5u);
    auto sprite = atlas->Get("f3");
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->Size(), Vec2(13, 20));
    EXPECT_EQ(sprite->border, Vec4(1, 2, 3, 4));
    EXPECT_EQ(sprite->texture, atlas->Get("f0")->texture);
    // The first and the last pixel of its area; max lies one beyond. A place wrong by one would
    // hit a neighbour or the space between.
    for (Vec2 at : {sprite->area.min, sprite->area.max - 1.0f})
        EXPECT_EQ(sprite->texture->Pixel(int(at.x), int(at.y)).Bytes(), Color(0, 0.6f, 1).Bytes());
    EXPECT_FALSE(atlas->Get("f9"));
}

// Reading it takes most of the time in which a page comes.
TEST_F(TextureTest, WithoutACardWhatIsOnlySeenStaysInItsFile) {
    const std::string folder = Files::Home() + "/content";
    Resources::AddFolder(folder);
    // Writes to the same path each time, always 3 by 2, so the size stays true after the second
    // drawing.
    auto draw = [&](Color color) {
        auto t = Texture::Make(3, 2);
        t->SetPixels(std::vector<uint32_t>(6, color.Bytes()));
        Files::Write(folder + "/Stamp.png", t->EncodePng());
    };
    draw({1, 0, 0});
    auto stamp = Resources::Load<Sprite>("Stamp");
    ASSERT_TRUE(stamp);
    EXPECT_EQ(stamp->Size(), Vec2(3, 2));
    // The file changes after Load. Had the pixels been read then, the stamp would still be red.
    draw({0, 0, 1});
    EXPECT_EQ(stamp->texture->Pixel(1, 1), Color(0, 0, 1)) << "read as soon as somebody asks";
}

// What a page shows would take its memory twice.
TEST_F(TextureTest, WhatTheCardHasLeavesNoCopy) {
    Unseen window{64, 36};
    constexpr int wide = 2048, high = 1024;
    // 2048 * 1024 * 4 bytes are 8.4 million, cut to 8.
    constexpr size_t megabytes = wide * high * 4 / 1'000'000;
    auto drawn = Texture::Make(wide, high);
    drawn->SetPixel(5, 7, {1, 0.6f, 0});
    Resources::AddFolder(Files::Path("content"));
    Files::Write(Files::Path("content/Poster.png"), drawn->EncodePng());
    // Large blocks are mapped on their own and missing from uordblks, so both numbers are needed
    // to see a whole picture come or go.
    auto inUse = [] { const auto heap = mallinfo2(); return (heap.uordblks + heap.hblkhd) / 1'000'000; };

    auto poster = Resources::Load<Sprite>("Poster");
    ASSERT_TRUE(poster);
    // The order matters: sending it once first lets the buffers for that be allocated before
    // anything is measured, and Pixels then brings the copy back, so that `before` includes it.
    poster->texture->Handle();                        // what sending it takes stays for the next one
    poster->texture->Pixels();
    const size_t before = inUse();
    // Prepare works in steps and is called until it says that it is done.
    while (!poster->Prepare()) {}
    // At least 7 of the 8 megabytes must be gone; the one spared is for cutting to whole numbers.
    EXPECT_LE(inUse() + megabytes - 1, before);
    EXPECT_EQ(poster->texture->Pixel(5, 7).Bytes(), Color(1, 0.6f, 0).Bytes());          // from its file again

    Mesh land;
    land.vertices.resize(1000), land.indices = {0, 1, 2}, land.parts = {{0, 3}};
    land.keepsCopy = false;
    land.OnCard();
    // The capacity and not the size, since an emptied vector keeps its memory.
    EXPECT_EQ(land.vertices.capacity() + land.indices.capacity(), 0u);
}

// Each smaller copy is the mean of colours that count as much as they can be seen: stripes of white and of nothing stay white.
TEST_F(TextureTest, FromFarAwayNothingHasADarkRim) {
    Unseen window{64, 36};
    auto drawn = Texture::Make(8, 2);
    // The row above is black and cannot be seen: its black must not darken the white.
    for (int i = 0; i < 8; ++i) drawn->SetPixel(i, 0, {1, 1, 1, float(i % 2)}), drawn->SetPixel(i, 1, {0, 0, 0, 0});
    Resources::AddFolder(Files::Path("content"));
    Files::Write(Files::Path("content/Stripes.png"), drawn->EncodePng());

    auto stripes = Resources::Load<Texture>("Stripes");
    ASSERT_TRUE(stripes);
    glBindTexture(GL_TEXTURE_2D, stripes->Handle());
    // Levels 1 to 3 are 4, 2 and 1 pixels wide, and one high.
    for (int level = 1, width = 4; width; ++level, width /= 2) {
        std::vector<uint32_t> seen(size_t(width), 0);
        glGetTexImage(GL_TEXTURE_2D, level, GL_RGBA, GL_UNSIGNED_BYTE, seen.data());
        // One of four pixels is visible, so alpha is 1/4, and white times that is 0x40 in each
        // channel. A plain mean of the colours would give half white and so 0x20.
        for (uint32_t pixel : seen) EXPECT_EQ(pixel, 0x40404040u) << level;              // multiplied by its alpha, a quarter
    }
    gl::Forget();
}

TEST_F(TextureTest, PackedPicturesLookTheSame) {
    for (const bool opaque : {false, true}) {
        auto t = Texture::Make(16, 8);
        for (int i = 0; i < 128; ++i) {               // red rises where blue falls
            // An encoder that took the highest of all channels for one end of a block and the
            // lowest for the other would mix along the wrong diagonal.
            const float x = float(i % 16) / 16, y = float(i / 16) / 8;
            t->SetPixel(i % 16, i / 16, {x, 0.3f, 1 - x, opaque ? 1 : 0.5f + 0.5f * y});
        }
        const PackedPicture packed(*t, true), plain(*t, false);
        ASSERT_EQ(packed.levels.size(), 4u);
        // 128 pixels are 8 blocks of 4 by 4. An opaque block takes 2 words, one with alpha 4: that
        // makes 16 or 32 words against 128.
        EXPECT_EQ(packed.levels[0].size() * (opaque ? 8 : 4), plain.levels[0].size());
        for (int i = 0; i < 128; ++i) {               // as a card reads them
            // `in` is the pixel's number inside its block; the blocks lie in rows of four.
            const int x = i % 16, y = i / 16, in = y % 4 * 4 + x % 4;
            const uint32_t* block = &packed.levels[0][size_t((y / 4 * 4 + x / 4) * (opaque ? 2 : 4))];
            uint64_t alpha = 255, color;
            // With alpha, the 8 bytes for it come before those of the colour. Without, the 255 set
            // above reads as a first end of 255 with code 0, which is fully opaque.
            if (!opaque) std::memcpy(&alpha, block, 8), block += 2;
            std::memcpy(&color, block, 8);
            // If the first colour were not the greater one, a card would read the block as three
            // colours, with code 3 for transparent black.
            if (opaque) ASSERT_GT(color & 0xffff, color >> 16 & 0xffff) << "cards would see a hole";
            const int which = int(alpha >> (16 + 3 * in) & 7);
            // How much of the first end each code takes. For colours 2 and 3 are the thirds
            // between; for alpha 2 to 7 go down from 6/7 to 1/7.
            const float share[] = {1, 0, 2 / 3.0f, 1 / 3.0f}, a = which == 0 ? 1 : which == 1 ? 0 : float(8 - which) / 7;
            auto part = [](uint64_t c, int shift, int most) { return float(c >> shift & uint64_t(most)) / float(most); };
            auto mixed = [&](int shift, int most) {
                return Lerp(part(color >> 16, shift, most), part(color, shift, most), share[color >> (32 + 2 * in) & 3]);
            };
            // The ends have 5 bits of red, 6 of green and 5 of blue, with red on top: hence the
            // shifts 11, 5 and 0.
            const Color was = t->Pixel(x, y),
                        is{mixed(11, 31), mixed(5, 63), mixed(0, 31), Lerp(float(alpha >> 8 & 255), float(alpha & 255), a) / 255};
            // 0.05 is about 13 steps of 255: room for the coarse ends and codes, but not for a
            // wrong block.
            for (float off : {was.r - is.r, was.g - is.g, was.b - is.b, was.a - is.a}) EXPECT_LT(std::abs(off), 0.05f) << x << ", " << y;
        }
    }
}
