/*
 * Reads the signed distances to the main roads once and answers from them, both for single places
 * and as a texture for shaders.
 */
#include "world/terrain/main_roads.h"

namespace game {

const MainRoads& MainRoads::Get() { static const MainRoads roads; return roads; }

MainRoads::MainRoads() {
    const auto file = Files::Read(Resources::File("World/Roads", "png"));
    const auto picture = file ? Texture::Decode(*file, "World/Roads") : nullptr;
    std::vector<uint8_t> metres;
    if (picture) for (uint32_t pixel : picture->Pixels()) metres.push_back(uint8_t(pixel));
    else metres.push_back(255), LogError("World/Roads is missing or damaged: the land has no main roads");
    if (picture) m_side = picture->Width();
    // Makes the index in Away valid even if the picture is not square.
    metres.resize(size_t(m_side) * size_t(m_side), 255);
    m_metres = std::make_shared<std::vector<uint8_t>>(std::move(metres));
}

float MainRoads::Away(Vec2 place) const {
    const Vec2 at = place / Width * float(m_side) - 0.5f, low = glm::floor(at), part = at - low;
    auto metres = [&](int east, int north) {
        const int x = (int(low.x) + east) % m_side, y = (int(low.y) + north) % m_side;
        return float((*m_metres)[size_t((y + m_side) % m_side * m_side + (x + m_side) % m_side)]) - Middle;
    };
    // The sign is dropped only after blending: halfway between -3 and 3 lies the road's middle, 0,
    // where blending bare distances would give 3.
    return std::abs(glm::mix(glm::mix(metres(0, 0), metres(1, 0), part.x), glm::mix(metres(0, 1), metres(1, 1), part.x), part.y));
}

std::shared_ptr<Texture> MainRoads::Picture() const {
    auto mask = Mask::Make(m_side, m_metres);
    mask->name = "World/Roads";
    mask->wrap = Texture::Wrap::Repeat;
    return mask;
}

}  // namespace game
