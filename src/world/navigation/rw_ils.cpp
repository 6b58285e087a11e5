/*
 * Collects the runway ends and named tags of the scene in two static lists and answers questions
 * about runways from them. A marker joins its list when enabled and leaves it when destroyed, and
 * lookups by airport go through OfAirport. Seen and InScene change between scene places and the
 * runway's own frame, in which z grows along the landing direction. The hill checks sample the
 * ground at negative z, so GlideSlope and AboveHills both rest on Lowest.
 */
#include "world/navigation/rw_ils.h"

#include "world/ground.h"

namespace game {

COMPONENT(RW_ILS)
COMPONENT(TargetTag)

// A marker that comes again with a new scene takes its old one's place, at the end.
template<class T> static void Join(std::vector<Ref<T>>& all, T& one, std::string T::* name) {
    // Empty references go out along with the namesake, and since the newcomer joins at the end,
    // positions in the list can shift.
    std::erase_if(all, [&](auto& other) { return !other || (*other).*name == one.*name; });
    all.push_back(&one);
}
void RW_ILS::OnEnable() { Join(AllILSs, *this, &RW_ILS::ILS_ID); }
void RW_ILS::OnDestroy() { std::erase(AllILSs, this); }
void TargetTag::OnEnable() { Join(AllTargetTags, *this, &TargetTag::Name); }
void TargetTag::OnDestroy() { std::erase(AllTargetTags, this); }

static constexpr float kNearest = 3000, kStep = 200;   // metres before the threshold: nearer the land is free
float RW_ILS::Lowest(float out) const {
    constexpr float beside = 300;                      // metres that one may be off the way
    // The margin grows with distance up to a limit: 90 m at 3000 m out, and 200 m from about 6700
    // m on.
    const float room = std::min(0.03f * out, 200.f);
    float highest = -1e9f;
    for (float x : {-beside, 0.f, beside}) highest = std::max(highest, Ground::Known(InScene({x, 0, -out})));
    return highest + room - node->Position().y;
}
float RW_ILS::GlideSlope(float from) const {
    // With the default 12,000 m this is 9000 m. Something that demands 600 m at 12,000 m out
    // therefore asks for 600 / 9000 = 0.067, not 0.05, which is steeper than the usual slope.
    const float level = std::max(from, Far) - Settles;                   // farther out one doesn't sink yet
    float slope = UsualSlope;
    for (float out = kNearest; out <= from; out += kStep) slope = std::max(slope, Lowest(out) / std::min(out, level));
    return slope;
}
float RW_ILS::AboveHills(float from) const {
    // Starting at 0 keeps the result from falling below the threshold's height, also when from is
    // under kNearest and nothing is sampled.
    float highest = 0;
    for (float out = kNearest; out <= from; out += kStep) highest = std::max(highest, Lowest(out));
    return highest;
}

void RW_ILS::KeepFree(bool his) {
    for (auto& end : OfAirport(AirportIdent())) {
        if (end->runwayIndex == runwayIndex) end->IsRunwayBusy = his;
    }
}

Vec3 RW_ILS::Seen(Vec3 place) const { return glm::inverse(node->ToWorld()) * Vec4(place, 1); }
Vec3 RW_ILS::InScene(Vec3 seen) const { return node->ToWorld() * Vec4(seen, 1); }

float RW_ILS::Length() const {
    for (auto& end : OfAirport(AirportIdent()))
        if (end != this && end->runwayIndex == runwayIndex) return glm::distance(end->node->Position(), node->Position());
    // The other end isn't in the list, so LengthFrom then gives just the negated z.
    return 0;
}
float RW_ILS::LengthFrom(Vec3 place) const { return Length() - Seen(place).z; }
float RW_ILS::Width() const {
    constexpr float usual = 45;
    const auto zone = node->GetAbove<BoxCollider>();
    return zone ? zone->Size().x : usual;
}

std::vector<Ref<RW_ILS>> RW_ILS::OfAirport(const std::string& ident) {
    std::vector<Ref<RW_ILS>> ends;
    // The ident may stand anywhere in the ID, so an empty one matches every end.
    for (auto& ils : AllILSs) if (ils && ils->ILS_ID.find(ident) != std::string::npos) ends.push_back(ils);
    return ends;
}
Ref<RW_ILS> RW_ILS::OfRunway(const std::string& airport, const std::string& runway) {
    for (auto& end : OfAirport(airport)) if (end->runwayIdent == runway) return end;
    return {};
}

}  // namespace game
