#include "engine/draw/texture.h"

#include <algorithm>
#include <array>

namespace engine {

// Blocks of 4 x 4 pixels, 8 bytes for their colours and as many for their alpha: how graphics cards know them as S3TC, or BC1 and BC3.
namespace {
using Pixels = std::array<uint32_t, 16>;

// Eight values between the highest and the lowest; each pixel names one.
uint64_t PackAlpha(const Pixels& p) {
    uint64_t low = 255, high = 0, bits = 0;
    for (uint32_t c : p) {
        low = std::min<uint64_t>(low, c >> 24);
        high = std::max<uint64_t>(high, c >> 24);
    }
    if (high > low) for (int i = 0; i < 16; ++i) {
        // 0: the lowest, 7: the highest
        const uint64_t step = (((p[size_t(i)] >> 24) - low) * 7 + (high - low) / 2) / (high - low);
        bits |= (step == 7 ? 0 : step == 0 ? 1 : 8 - step) << 3 * i;
    }
    return high | low << 8 | bits << 16;
}

// Four colours on a line through those of the block; each pixel names the nearest.
uint64_t PackColor(const Pixels& p) {
    int low[3] = {255, 255, 255}, high[3] = {0, 0, 0}, sum[3] = {0, 0, 0};
    auto part = [&](int i, int k) { return int(p[size_t(i)] >> 8 * k & 255); };
    for (int i = 0; i < 16; ++i) for (int k = 0; k < 3; ++k) {
        const int v = part(i, k);
        low[k] = std::min(low[k], v);
        high[k] = std::max(high[k], v);
        sum[k] += v;
    }
    // Which corners of their box the line joins: parts that fall where the widest one rises go the other way.
    int widest = 0;
    for (int k = 1; k < 3; ++k) if (high[k] - low[k] > high[widest] - low[widest]) widest = k;
    for (int k = 0; k < 3; ++k) {
        int together = 0;
        for (int i = 0; i < 16; ++i) together += (part(i, k) * 16 - sum[k]) * (part(i, widest) - low[widest]);
        const int inset = (high[k] - low[k]) / 16;
        low[k] += inset;
        high[k] -= inset;
        if (together < 0) std::swap(low[k], high[k]);
    }
    auto in565 = [](const int* c) {
        return uint64_t((c[0] * 31 + 127) / 255 << 11 | (c[1] * 63 + 127) / 255 << 5 | (c[2] * 31 + 127) / 255);
    };
    const uint64_t first = in565(high), second = in565(low);
    if (first == second) return first | second << 16;

    uint64_t bits = 0;
    const int way[3] = {high[0] - low[0], high[1] - low[1], high[2] - low[2]};
    if (const int length = way[0] * way[0] + way[1] * way[1] + way[2] * way[2]) for (int i = 0; i < 16; ++i) {
        int along = 0;
        for (int k = 0; k < 3; ++k) along += (part(i, k) - low[k]) * way[k];
        constexpr uint64_t names[4] = {1, 3, 2, 0};
        bits |= names[std::clamp((along * 6 + length) / (2 * length), 0, 3)] << 2 * i;
    }
    // The larger one has to come first: else cards know only three colours, and a hole.
    if (first < second) return second | first << 16 | (bits ^ 0x55555555) << 32;
    return first | second << 16 | bits << 32;
}
}  // namespace

PackedPicture::PackedPicture(const Texture& picture, bool packed) : width(picture.Width()), height(picture.Height()), packed(packed) {
    const bool opaque = std::ranges::all_of(picture.Pixels(), [](uint32_t p) { return p >> 24 == 255; });
    std::shared_ptr<Texture> smaller;
    for (const Texture* level = &picture;; level = smaller.get()) {
        const auto pixels = level->Pixels();
        const int wide = level->Width(), high = level->Height();
        auto& to = levels.emplace_back();
        if (!packed) to.assign(pixels.begin(), pixels.end());
        else for (int y = 0; y < high; y += 4) for (int x = 0; x < wide; x += 4) {
            Pixels block;
            for (int i = 0; i < 16; ++i)
                block[size_t(i)] = pixels[size_t(std::min(y + i / 4, high - 1) * wide + std::min(x + i % 4, wide - 1))];
            auto add = [&](uint64_t half) { to.push_back(uint32_t(half)), to.push_back(uint32_t(half >> 32)); };
            if (!opaque) add(PackAlpha(block));
            add(PackColor(block));
        }
        if (wide == 1 || high == 1) break;
        smaller = level->Halved();
    }
}

}  // namespace engine
