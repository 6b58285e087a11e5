#include "flight/traffic/runway_strip.h"

#include "world/airfields/airfields.h"
#include "world/airfields/model.h"
#include "world/navigation/rw_ils.h"

namespace game {

static float BeforeThreshold(const RW_ILS& end) {
    const auto* airport = Airfields::Find(end.AirportIdent());
    if (!airport || end.runwayIndex < 0 || end.runwayIndex >= int(airport->runways.size())) return 0;
    for (auto& known : airport->runways[size_t(end.runwayIndex)].ends) if (known.ident == end.runwayIdent) return known.displaced;
    return 0;
}

RunwayStrip::RunwayStrip(const RW_ILS& end) {
    const Vec3 at = end.node->Position(), ahead = end.node->Forward();
    const float before = BeforeThreshold(end);
    way = glm::normalize(Vec2(ahead.x, ahead.z));
    from = Vec2(at.x, at.z) - way * before;
    length = before + end.Length();
    for (auto& other : RW_ILS::OfAirport(end.AirportIdent()))
        if (other.Get() != &end && other->runwayIndex == end.runwayIndex) length += BeforeThreshold(*other);
    id = IdOf(end);
}
uint32_t RunwayStrip::IdOf(const RW_ILS& end) {
    const std::string_view airport = std::string_view(end.ILS_ID).substr(0, end.ILS_ID.find('_'));
    return (TextHash(airport.data(), airport.size()) + uint32_t(end.runwayIndex)) | 1u << 31;
}
std::vector<RunwayStrip> RunwayStrip::All() {
    std::vector<RunwayStrip> all;
    for (auto& end : RW_ILS::AllILSs) {
        if (!end) continue;
        const RunwayStrip strip(*end);
        if (std::ranges::find(all, strip.id, &RunwayStrip::id) == all.end()) all.push_back(strip);
    }
    return all;
}

bool RunwayStrip::Has(Vec2 place, float aside, float beyond) const {
    const Vec2 off = place - from;
    const float along = Along(place);
    return along > -beyond && along < length + beyond && std::abs(Side(way, off)) < aside;
}
std::optional<float> RunwayStrip::Crosses(const RunwayStrip& other) const {
    const auto meet = Crossing(from, from + way * length, other.from, other.from + other.way * other.length);
    return meet ? std::optional(meet->x * length) : std::nullopt;
}

}  // namespace game
