#pragma once
#include "engine/draw/renderer.h"
#include "engine/files/files.h"
#include "engine/platform/app.h"
#include "engine/platform/window.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

// For as long as it lives there is a graphics card, and whatever the world steps through is drawn, unseen.
//     struct Pages : WorldTest { Unseen window{1920, 1080}; };
//     TEST_F(Pages, Home) { ...; Frames(3); EXPECT_TRUE(LooksLike("home")); }
struct Unseen {
    explicit Unseen(int width = 1920, int height = 1080) { EXPECT_TRUE(engine::Window::Open({width, height, true})); }
    ~Unseen() { engine::gl::Stop(); }
};

// Each pixel is the mean of those it stands for, so that sizes of a few hundred pixels are enough to compare.
inline std::shared_ptr<engine::Texture> Smaller(const engine::Texture& picture, int width) {
    int height = std::max(1, picture.Height() * width / picture.Width());
    auto small = engine::Texture::Make(width, height, engine::Texture::NoMipmaps);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            int left = x * picture.Width() / width, right = std::max(left + 1, (x + 1) * picture.Width() / width);
            int low = y * picture.Height() / height, high = std::max(low + 1, (y + 1) * picture.Height() / height);
            engine::Color sum{0, 0, 0, 0};
            for (int py = low; py < high; ++py) for (int px = left; px < right; ++px) sum = sum + picture.Pixel(px, py);
            small->SetPixel(x, y, sum * (1.0f / float((right - left) * (high - low))));
        }
    }
    return small;
}

// Compares what the last frame showed with tests/pictures/NAME.png, 480 pixels wide. Another processor or driver rounds some edges
// the other way: that moves single small pixels by a few steps of 255. A pixel that differs by more than 16 is wrong, and so is the
// picture when more than 12 of its 130,000 pixels are: less than the smallest icon. What was drawn is then kept in the build folder,
// large and small; the small one can take the place of the stored one when the change was meant.
inline testing::AssertionResult LooksLike(const std::string& name) {
    using namespace engine;
    auto drawn = Renderer::Get()->Picture();
    auto small = Smaller(*drawn, std::min(480, drawn->Width()));
    std::string folder = Files::Program() + "/pictures/", stored = "tests/pictures/" + name + ".png";
    auto bytes = Files::Read(std::filesystem::absolute(stored).string());
    auto expected = bytes ? Texture::Decode(*bytes, stored) : nullptr;
    int wrong = 0, most = 0;
    bool sameSize = expected && expected->Width() == small->Width() && expected->Height() == small->Height();
    if (sameSize) {
        auto a = expected->Pixels(), b = small->Pixels();
        for (size_t i = 0; i < a.size(); ++i) {
            int off = 0;
            for (int shift = 0; shift < 24; shift += 8) off = std::max(off, std::abs(int(a[i] >> shift & 255) - int(b[i] >> shift & 255)));
            wrong += off > 16;
            most = std::max(most, off);
        }
        if (wrong <= 12) return testing::AssertionSuccess();
    }
    Files::Write(folder + name + ".large.png", drawn->EncodePng());
    Files::Write(folder + name + ".png", small->EncodePng());
    auto failure = testing::AssertionFailure();
    if (!expected) failure << "there is no " << stored;
    else if (!sameSize) failure << stored << " has another size";
    else failure << wrong << " pixels differ from " << stored << ", by up to " << most;
    return failure << "; what was drawn is " << folder << name << ".png";
}
