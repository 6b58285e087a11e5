/*
 * Tells what the ground looks like at a place of the scene and which houses stand on it. Seen does
 * the main work: it finds the square, mixes its kinds of land with two noise textures and settles
 * on a picture layer and a shifted copy of it. Picture samples that copy, and Houses runs the same
 * shift backwards, then asks Seen whether each house really shows. Numbers changed in Seen must be
 * changed in the shader too.
 */
#include "world/terrain/land_view.h"

#include "world/airfields/style.h"
#include "world/terrain/main_roads.h"

namespace game {

static constexpr float kPicture = 2500;                // metres: then it repeats
// Picture uses these as indices into the set's small pictures, so the order matters. Seen never
// gives kWater: water leaves the layer at -1.
enum { kPlain, kForest, kRock, kTown, kWater, kCore };

const LandView::Square* LandView::Find(Vec2 at) const {
    for (auto& square : squares) {
        const Vec2 in = at - square.from;
        // Both edges count as inside, so on a shared border the first square in the list wins.
        if (in.x >= 0 && in.y >= 0 && in.x <= Size && in.y <= Size) return &square;
    }
    return nullptr;
}

float LandView::Height(Vec2 at) const {
    auto square = Find(at);
    return square ? square->shape->Height(at - square->from) : 0;
}

float LandView::Town(Vec2 at) const {
    auto square = Find(at);
    const Vec4 kinds = square ? square->shape->Kinds(at - square->from) : Vec4(0);
    const bool water = kinds.w > 0.49f;
    return water ? 0 : kinds.z;
}

// As content/Shaders/terrain.glsl does it.
LandView::Look LandView::Seen(Vec2 at) const {
    static const auto clouds = Resources::Load<Texture>("World/Clouds");
    static const auto relief = Resources::Load<Texture>("World/Relief");
    Look look{Find(at)};
    if (!clouds || !relief || !look.square) return look;

    const Vec4 kinds = look.square->shape->Kinds(at - look.square->from);
    const Vec2 place = pattern.At(at);
    const Color broad = clouds->Sample(place.x / 30000, place.y / 30000), fold = relief->Sample(place.x / 15000, place.y / 15000);
    // Noise around 0 that frays the borders between kinds of land, which would otherwise follow
    // the smooth values of the shape.
    const float ragged = (fold.b - 0.45f) * 0.5f + (broad.b - 0.5f) * 0.35f + (broad.r - 0.5f) * 0.2f;

    const bool water = kinds.w + ragged * 0.12f > 0.45f, rock = kinds.y + ragged > 0.5f;
    if (water || rock) return look;
    const bool onMainRoad = MainRoads::Get().Away(place) < 34;
    // Roads, like water and rock, keep layer -1 and forest 0, so no picture is sampled and no
    // house stands there.
    if (onMainRoad) return look;

    // The first smoothstep has its edges reversed: it is 1 below 0.12 and 0 above 0.16. So large
    // woods also grow where kinds.x is only about 0.3, which the next line alone would leave bare
    // without noise.
    const float great = glm::smoothstep(0.16f, 0.12f, broad.r + (fold.b - 0.48f) * 0.16f) * glm::smoothstep(0.22f, 0.27f, kinds.x);
    look.forest = std::max(glm::smoothstep(0.35f, 0.65f, kinds.x * 1.4f - 0.4f + ragged), great);
    const bool town = glm::smoothstep(0.25f, 0.42f, kinds.z + ragged * 0.7f) > 0.5f, core = kinds.z + ragged * 0.35f > 0.76f;
    if (town) look.layer = core ? kCore : kTown;
    else look.layer = look.forest > 0.5f ? kForest : kPlain;
    // With channels from 0 to 1 the sum runs from -0.245 to 9.345, so copy can be -1 to 9. Houses
    // loops over just these values; widen its loop if the weights grow.
    look.copy = int(std::floor(broad.g * 9 + (fold.b - 0.5f) * 0.35f + (fold.r + fold.g - 1) * 0.12f + 0.05f));
    return look;
}

static Vec2 Jump(int copy) { return Vec2(0.41f, 0.73f) * float(copy) * kPicture; }

Color LandView::Picture(Vec2 at, float& forest) const {
    const Look look = Seen(at);
    forest = look.forest;
    // The layer must be tested first: square may be null when it is -1.
    if (look.layer < 0 || size_t(look.layer) >= look.square->set->small.size()) return {};
    const auto& picture = look.square->set->small[size_t(look.layer)];
    const Vec2 place = (pattern.At(at) + Jump(look.copy)) / kPicture;
    const Color paint = picture ? picture->Sample(place.x, place.y) : Color{};
    const bool jungle = look.layer == kForest && look.square->warm > 0.5f;
    return jungle ? Color(std::min(paint.r, 0.24f), std::min(paint.g, 0.32f), std::min(paint.b, 0.18f)) : paint;
}

std::vector<GroundSet::House> LandView::Houses(Vec2 corner, float wide) const {
    const Vec2 middle = corner + wide / 2;
    // Seen is costly for every house, so land without people at these five points is given up
    // early.
    const Vec2 looked[] = {middle, corner, corner + wide, {corner.x + wide, corner.y}, {corner.x, corner.y + wide}};
    auto square = Find(middle);
    if (!square || std::ranges::none_of(looked, [&](Vec2 at) { return Town(at) > 0; })) return {};

    std::vector<GroundSet::House> found;
    const Vec2 on = pattern.At(middle);
    const float c = std::cos(pattern.turn), s = std::sin(pattern.turn);
    auto add = [&](const GroundSet::House& house, int layer, int copy) {
        Vec2 off = house.at - Jump(copy) - on;
        // This picks one repeat per house, which is enough only while the square, however turned,
        // stays within half a picture of its middle: 1,700 m has a half diagonal of 1,202 m, below
        // 1,250.
        off -= kPicture * glm::round(off / kPicture);  // the nearest time the picture repeats
        // Turns the offset back from the pattern into the scene; the house's own turn is reduced
        // by the same angle below.
        off = Vec2(c * off.x + s * off.y, c * off.y - s * off.x);
        if (std::abs(off.x) > wide / 2 || std::abs(off.y) > wide / 2) return;

        const Look look = Seen(middle + off);
        // Another layer or copy may be painted at this spot, and then the house would stand on a
        // picture that does not show it.
        if (look.layer != layer || look.copy != copy) return;
        found.push_back(house);
        found.back().at = middle + off;
        found.back().turn = house.turn - pattern.turn;
        if (square->style) found.back().roof = GroundSet::Roof(Color::FromBytes(house.roof), square->style->tiles).Bytes();
    };
    for (int copy = -1; copy < 10; ++copy) {
        for (auto& house : square->set->houses) add(house, kTown, copy);
        for (auto& house : square->set->core) add(house, kCore, copy);
    }
    return found;
}

}  // namespace game
