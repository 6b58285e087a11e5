#include "engine/core/math.h"

#include "engine/core/log.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

namespace engine {

Quat FromEuler(Vec3 degrees) {
    Vec3 half = degrees * (Pi / 360);
    auto about = [](float angle, Vec3 axis) { return Quat(std::cos(angle), axis * std::sin(angle)); };
    return about(half.y, {0, 1, 0}) * about(half.x, {1, 0, 0}) * about(half.z, {0, 0, 1});
}

Vec3 ToEuler(const Quat& q) {
    auto positive = [](float degrees) { return degrees < 0 ? degrees + 360 : degrees; };
    float sine = std::clamp(2 * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
    Vec3 radians;
    radians.x = std::asin(sine);
    if (std::abs(sine) > 0.99999f) {                                     // straight up or down: yaw and roll are one turn
        radians.y = 2 * std::atan2(q.y, q.w);
        radians.z = 0;
    } else {
        radians.y = std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y));
        radians.z = std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z));
    }
    return {positive(Degrees(radians.x)), positive(Degrees(radians.y)), positive(Degrees(radians.z))};
}

std::optional<Color> Color::Parse(std::string_view text) {
    if (!text.starts_with('#')) {
        const Color* known = named ? named(text) : nullptr;
        return known ? std::optional(*known) : std::nullopt;
    }
    uint32_t bytes = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bytes, 16);
    if ((text.size() != 7 && text.size() != 9) || error != std::errc() || end != text.data() + text.size()) return {};
    if (text.size() == 7) bytes = bytes << 8 | 0xff;
    return Color(float(bytes >> 24) / 255, float(bytes >> 16 & 255) / 255, float(bytes >> 8 & 255) / 255, float(bytes & 255) / 255);
}
Color::Color(std::string_view text) : Color(1, 0, 1) {
    if (auto color = Parse(text)) *this = *color;
    else LogError("unknown colour \"" + std::string(text) + '"');
}

uint32_t Color::Bytes() const {
    auto byte = [](float v) { return v >= 1 ? 255u : v > 0 ? uint32_t(v * 255 + 0.5f) : 0u; };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}
std::string Color::Hex() const {
    uint32_t b = Bytes();
    char text[9];
    std::snprintf(text, sizeof text, "%02X%02X%02X%02X", b & 255, b >> 8 & 255, b >> 16 & 255, b >> 24);
    return text;
}

}  // namespace engine
