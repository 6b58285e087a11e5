#include "../../aircraft/test_airfield.h"
#include "../../engine/world_test.h"
#include "flight/levels/parking_camera_script.h"
#include "world/airfields/airfield.h"

using namespace game;

// How low an airplane comes over each place at its gate, whichever type stands there, in squares of half a metre. It comes with its door to
// the bridge, and begins a flight with its nose there.
struct AtTheGate : WorldTest, TestAirfield {
    static constexpr float kGate = 18, kSquare = 0.5f; // metres from the wall
    using Square = std::pair<int, int>;                // to the side, whichever; away from the wall
    std::map<Square, std::pair<float, std::string>> low;
    static Square At(float aside, float away) { return {int(std::abs(aside) / kSquare), int(std::floor(away / kSquare))}; }

    void Measure(const std::string& type) {
        Place(type, Vec3(0));
        const auto toPlane = glm::inverse(a->node->ToWorld());
        auto ahead = [&](const Node& part) { return (toPlane * Vec4(part.Position(), 1)).z; };
        const float ends[] = {ahead(*a->doorTargets.front()), ahead(*a->node->GetBelow<ParkingCameraScript>()->node)};
        auto see = [&](Vec3 p) {
            const float above = p.y + high;
            if (above > 0.1f && above < 6) for (float end : ends) {
                auto [at, isNew] = low.try_emplace(At(p.x, kGate + end - p.z), above, type);
                if (!isNew && above < at->second.first) at->second = {above, type};
            }
        };
        for (auto& part : a->node->GetAllBelow<MeshRenderer>()) {
            if (!part->mesh) continue;
            const auto& mesh = *part->mesh;
            const auto place = toPlane * part->node->ToWorld();
            for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
                Vec3 corners[3];
                for (size_t k = 0; k < 3; ++k) corners[k] = Vec3(place * Vec4(mesh.vertices[mesh.indices[i + k]].position, 1));
                const Vec3 u = corners[1] - corners[0], v = corners[2] - corners[0];
                const int steps = 1 + int(std::max({glm::length(u), glm::length(v), glm::length(u - v)}) / kSquare);
                for (int k = 0; k <= steps; ++k)
                    for (int l = 0; k + l <= steps; ++l) see(corners[0] + (u * float(k) + v * float(l)) / float(steps));
            }
        }
    }
};

TEST_F(AtTheGate, NothingThatStandsAboutTouchesAnAirplane) {
    for (const char* type :
        {"S340", "AT72", "DHC8", "CRJ9", "E190", "BM80", "B737", "A320", "B757", "A300", "B767", "A330", "B777", "A350", "B747", "A380"})
        Measure(type);
    ASSERT_GT(low.size(), 3000u);
    int seen = 0;
    for (const char* ident : {"EGLL", "LFPG", "KATL", "SBSP", "OMDB", "RJTT"}) {
        auto known = Airfields::Find(ident);
        const Vec2 scale(111320 * std::cos(Radians(float(known->latitude))), 111132);
        const Airfield field(*known,
            [&](double north, double east) { return Vec2(float(east - known->longitude), float(north - known->latitude)) * scale; });
        Node& site = field.Stand(Node::Make("Place"));
        for (Node* thing : site.Find("Ground_Asphalt")->Find("Templates")->Children()) {
            if (thing->name != "Train" && thing->name != "Tanker" && thing->name != "Caterer" && thing->name != "Tug" &&
                thing->name != "Bus")
                continue;
            ++seen;
            const Mesh& mesh = *Resources::Load<Mesh>("rworld/templates/" + thing->name);
            for (float x = mesh.boundsMin.x - 0.5f; x <= mesh.boundsMax.x + 0.5f; x += kSquare)
                for (float z = mesh.boundsMin.z - 0.5f; z <= mesh.boundsMax.z + 0.5f; z += kSquare) {         // with half a metre to spare
                    const Vec3 there = thing->LocalPosition() + thing->LocalRotation() * Vec3(x, 0, z);
                    for (Vec2 stand : field.plan.stands) {
                        const Vec2 off = Vec2(there.x, there.z) - stand;
                        auto above = low.find(At(glm::dot(off, field.plan.along), glm::dot(off, field.plan.out)));
                        if (above == low.end() || above->second.first > mesh.boundsMax.y + 0.3f) continue;
                        FAIL() << ident << ": " << thing->name << " under " << above->second.second << ", "
                               << glm::dot(off, field.plan.along) << " m beside its middle, " << glm::dot(off, field.plan.out)
                               << " m from the wall";
                    }
                }
        }
    }
    EXPECT_GT(seen, 80);
}
