/*
 * Lays flat strips for runways into one mesh. BuildRunway works out start and direction,
 * AddRunwayLine appends to the shared lists of vertices, uv and triangles, and BuildMesh copies
 * the whole lists into a new mesh that all the renderers then show.
 */
#include "world/props/runway_generator.h"

namespace game {

COMPONENT(RunwayGenerator)

void RunwayGenerator::BuildRunway(const std::vector<World_runway>& runways) {
    for (auto& runway : runways) {
        const float heading = Radians(runway.Heading);
        // Heading 0 points along +z, 90 along +x. A runway of 3000 m gets a strip from 750 m
        // before its middle, 1500 m long.
        const Vec3 direction(std::sin(heading), 0, std::cos(heading));
        AddRunwayLine(
            runway.Offset - direction * (runway.Lenght / 4), direction, runway.Lenght / 2, float(50 + Random::Shared().Range(0, 10)));
    }
    auto mesh = BuildMesh();
    for (auto& shown : RunwaysMeshes) if (shown) shown->mesh = mesh;
}

// The picture is mirrored every 200 metres, so that it never has to repeat beyond its own length.
void RunwayGenerator::AddRunwayLine(Vec3 start, Vec3 direction, float runwayLenght, float runwayWidth) {
    constexpr float piece = 200;
    const Vec3 side = Vec3(direction.z, 0, -direction.x) * (runwayWidth / 2);
    // Adds one row of two points; vertices and uv must grow together, because BuildMesh pairs them
    // by index.
    auto across = [&](float far, float v) {
        vertices.push_back(start + direction * far + side), vertices.push_back(start + direction * far - side);
        uv.push_back({1, v}), uv.push_back({0, v});
    };
    across(0, 2);
    const int pieces = int(std::ceil(runwayLenght / piece));
    for (int i = 1; i <= pieces; ++i) {
        // Taken before the new row is added, so n - 2 and n - 1 are the row before, which both
        // pieces share.
        const int n = int(vertices.size());
        const float far = std::min(piece * float(i), runwayLenght), share = 1 - (piece * float(i) - far) / piece;
        // v runs from 2 to 0 and back. With 500 m the third piece ends halfway: share is 0.5 and v
        // is 1, so the picture is cut and not squeezed.
        across(far, 2 * (i & 1 ? 1 - share : share));
        triangles.insert(triangles.end(), {n - 2, n - 1, n, n, n - 1, n + 1});
    }
    lines.emplace_back(start, direction * runwayLenght, runwayWidth);
}

std::shared_ptr<Mesh> RunwayGenerator::BuildMesh() const {
    auto mesh = std::make_shared<Mesh>();
    for (size_t i = 0; i < vertices.size(); ++i) mesh->vertices.push_back({vertices[i], {0, 1, 0}, uv[i]});
    mesh->indices.assign(triangles.begin(), triangles.end());
    mesh->ComputeNormals();
    mesh->Changed();
    return mesh;
}

}  // namespace game
