#include "flight/guidance/cruise_talk.h"

#include "aircraft/state_manager.h"
#include "flight/base_level.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/flown.h"
#include "flight/ground/tower.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"
#include "flight/scoring/level_marks.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/flights/shown_times.h"
#include "world/navigation/compass.h"
#include "world/rw_main.h"
#include "world/terrain/earth.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(CruiseTalk)

using Character = TextMessageEntity::Character;
static constexpr float kAirport = 50'000, kHigh = 3000;                  // metres: farther from airports, and above the sea
static constexpr float kSeen = 45'000;                 // metres at which one knows a city, or a mountain

void CruiseTalk::OnCreate() {
    const auto& activity = RW_Main::Activity;
    SetEnabled(activity && activity->Type == RW_FlightActivityType::FLIGHT_COMPLETE && !activity->isExam() && !activity->isChallenge());
}

void CruiseTalk::OnUpdate() {
    const float passed = Time::dt / std::max(Time::scale, 1.f);
    m_silent += passed;
    if ((m_untilLook -= passed) > 0) return;
    m_untilLook = 1;

    const auto& strip = Manager::instance->GUIMessage;
    if (strip && !strip->isAvailable()) m_silent = std::min(m_silent, Silence - AfterOthers);
    if (m_silent >= Silence && NothingElseMatters()) LookAround();
}

bool CruiseTalk::NothingElseMatters() const {
    const auto plane = FlownAircraft();
    if (Master::GameState != eGameState::PLAYING || Master::Replay || Master::Paused() || !plane || !plane->Flies()) return false;
    if (!FlownLevel()->marks.Emergency.empty()) return false;
    if (auto alarms = GUI_Alarm_Manager::instance; alarms && !alarms->alarmsList().empty()) return false;

    constexpr float level = 15;                        // degrees of bank
    const bool isCalm = std::abs(WrapAngle(plane->node->LocalEuler().z)) < level;
    return isCalm && StateManager::ActiveStateManager->Altitude > kHigh && Flight().departureAirport()->ActualDistance() > kAirport &&
        Flight().arrivalAirport()->ActualDistance() > kAirport;
}

// What is gone soonest comes first.
void CruiseTalk::LookAround() {
    const auto& world = *RW_WorldManager::instance;
    if (!world.CurrentCoord) return;
    m_here = *world.CurrentCoord;
    m_heading = TrueHeading(ToEuler(FlownAircraft()->node->Rotation()).y);

    for (auto tell : {&CruiseTalk::TellOfDescent, &CruiseTalk::TellOfHalfWay, &CruiseTalk::TellOfAirplane, &CruiseTalk::TellOfCoast,
             &CruiseTalk::TellOfSun, &CruiseTalk::TellOfMountain, &CruiseTalk::TellOfCity})
        if ((this->*tell)()) return;
    const float longSilence = Time::scale > 1 ? LongSilence / 2 : LongSilence;
    if (m_silent < longSilence) return;
    for (auto tell : {&CruiseTalk::TellOfHighLand, &CruiseTalk::TellOfCabin, &CruiseTalk::TellOfWeather, &CruiseTalk::TellOfCold,
             &CruiseTalk::TellOfArrival})
        if ((this->*tell)()) return;
    // Over an ocean all has been said at some time. By then the weather and the hour may be others, and there is new coffee.
    if (m_silent >= 2 * longSilence) for (auto* subject : {"weather", "arrival", "cabin"}) m_said.erase(subject);
}

// ---- The way ----------------------------------------------------------------------------------------------------------------------------
static const RW_FlightPoint* NextPoint() {
    const auto& way = Flight().FlightPath;
    const int next = Flight().NextFlightPointIndex;
    return next >= 0 && next < int(way.size()) ? &way[size_t(next)] : nullptr;
}
float CruiseTalk::WayLeft() const {
    const auto* next = NextPoint();
    return next ? m_here.Distance(*next) + Flight().FlightPath.back().FlightDistance - next->FlightDistance : 0;
}

bool CruiseTalk::TellOfDescent() {
    constexpr float soon = 12 * NauticalMile, early = 60 * NauticalMile, lower = 600;                // metres
    const auto* next = NextPoint();
    if (!next) return false;
    const auto& way = Flight().FlightPath;
    const float height = StateManager::ActiveStateManager->Altitude;
    const auto* point = next;
    while (point != &way.back() && point[1].Altitude > height - lower) ++point;      // the last one up here
    const float left = m_here.Distance(*next) + point->FlightDistance - next->FlightDistance;
    return next->Altitude > height - lower && left > soon && left < early && Say("descent", "com_cruise_descent", {left / NauticalMile});
}
bool CruiseTalk::TellOfHalfWay() {
    const float all = Flight().FlightPath.back().FlightDistance, left = WayLeft();
    return left < 0.5f * all && left > 0.4f * all &&
        Say("half", "com_cruise_half", {left / NauticalMile, Flight().arrivalAirport()->City});
}
// As he will find it there: a career's flights spare him some of it.
bool CruiseTalk::TellOfWeather() {
    const auto& to = Flight().arrivalAirport();
    const bool isSpared = RW_WeatherSet::IsCareer();
    const auto reported = to->CurrentWeather(), weather = isSpared ? RW_WeatherSet::OfCareer(reported) : reported;
    const float wind = isSpared ? RW_WeatherSet::WindOfCareer(reported->Wind()) : reported->Wind();
    return Say("weather", "com_cruise_weather",
        {CallSign(), to->City, weather->GetWeatherDescription(), std::max(wind / Knot, 1.f)}, Character::Tower);
}

// The time that he has read before, as long as he is about to keep it. While he still climbs nobody knows.
bool CruiseTalk::TellOfArrival() {
    constexpr double punctual = 15 * 60;               // seconds
    if (StateManager::ActiveStateManager->Altitude < 0.9f * Flight().cruiseAltitude) return false;
    const float left = WayLeft() / std::max(StateManager::ActiveStateManager->Speed(), 50.f);
    const double late = double(RW_Main::TimeUtc.AddSeconds(left).ticks - Flight().arrivalDate.ticks) / DateTime::PerSecond;
    return std::abs(late) < punctual && Say("arrival", "com_cruise_arrival", {Flight().arrivalAirport()->City, ShownArrival()});
}

// ---- What one sees ----------------------------------------------------------------------------------------------------------------------
static bool CloudsBelow() {
    const auto& sky = RW_WeatherSet::instance;
    const auto now = sky ? sky->currentWeather : nullptr;
    return now && (now->CloudType >= RW_CloudType::Broken || now->WeatherType != RW_WeatherType::Clear);
}
static float SunHeight() {                              // degrees above the horizon
    const auto& set = RW_WeatherSet::instance;
    return set && set->sky ? set->sky->SunHeight() : 90;
}

float CruiseTalk::Aside(const RW_Coordinate& place) const { return WrapAngle(RW_Coordinate::TargetHeading(m_here, place) - m_heading); }
bool CruiseTalk::Show(const std::string& name, const RW_Coordinate& place) {
    constexpr float ahead = 30, behind = 100;          // degrees
    const float aside = Aside(place);
    if (std::abs(aside) > behind) return false;
    return Say(name, std::abs(aside) < ahead ? "com_cruise_ahead" : aside < 0 ? "com_cruise_left" : "com_cruise_right", {name});
}

bool CruiseTalk::TellOfCity() {
    constexpr float known = 4, below = 15'000;         // kilometres that it reaches; metres away, under clouds
    const Earth::Town* largest = nullptr;
    for (auto& town : Earth::Get().Towns()) {
        const bool counts = town.reach >= known && (!largest || town.reach > largest->reach) && !m_said.contains(town.name);
        if (!counts || std::abs(town.latitude - m_here.Latitude) > 1) continue;
        const RW_Coordinate there(town.longitude, town.latitude);
        if (m_here.Distance(there) < (CloudsBelow() ? below : kSeen) && std::abs(Aside(there)) < 100) largest = &town;
    }
    if (!largest) return false;
    if (CloudsBelow()) return Say(largest->name, "com_cruise_clouds", {largest->name});
    return Show(largest->name, {largest->longitude, largest->latitude});
}
bool CruiseTalk::TellOfMountain() {
    constexpr float high = 1500;                       // metres: seen from up here
    if (SunHeight() < 0 || CloudsBelow()) return false;
    const auto* peak = Earth::Get().HighestPeak(m_here.Latitude, m_here.Longitude, kSeen);
    return peak && peak->Height > high && Show(peak->Name, {peak->Longitude, peak->Latitude});
}
bool CruiseTalk::TellOfHighLand() {
    constexpr float high = 1800;                       // metres above the sea
    if (SunHeight() < 0 || CloudsBelow()) return false;
    return Earth::Get().HeightAt(m_here.Latitude, m_here.Longitude) > high && Say("high land", "com_cruise_mountains");
}
bool CruiseTalk::TellOfAirplane() {
    constexpr float near = 15'000, above = 2000;       // metres away, and above the ground
    for (auto& other : OtherAirplanes()) {
        if (!other || !other->IsActive || !other->flight || other->Distance > near) continue;
        const Vec3 to = glm::inverse(FlownAircraft()->node->ToWorld()) * Vec4(other->node->Position(), 1);
        const auto& airline = other->flight->airlineData();
        if (to.z < 0 || !airline || other->node->Position().y < above) continue;
        return Say(other->flight->flightID, "com_cruise_airplane", {airline->Name, other->flight->arrivalAirport()->City});
    }
    return false;
}

// Some 40 km of water or land behind the shore of the sea: no river, and no lake.
bool CruiseTalk::TellOfCoast() {
    constexpr int soonest = 3, latest = 8, wide = 8;   // steps
    constexpr float step = 5000, tide = 5;             // metres; lakes lie higher
    std::vector<Shores::Place> ahead;
    for (int i = 0; i <= latest + wide; ++i) {
        const RW_Coordinate there = m_here.TranslateBearing(Radians(m_heading), step * float(i));
        ahead.push_back({there.Longitude, there.Latitude});
    }
    const auto shores = Earth::Get().GetShores().Around(ahead, int(ahead.size()));
    auto wet = [&](int i) { return shores[size_t(i)].away < 0; };
    int shore = 1;
    while (shore <= latest && wet(shore) == wet(0)) ++shore;
    if (shore < soonest || shore > latest) return false;
    for (int i = shore; i < shore + wide; ++i) if (wet(i) == wet(0)) return false;
    if (shores[size_t(wet(0) ? 0 : shore)].level > tide) return false;
    return wet(0) ? Say("land", "com_cruise_land") : Say("sea", "com_cruise_sea");
}

// ---- On board ---------------------------------------------------------------------------------------------------------------------------
bool CruiseTalk::TellOfSun() {
    constexpr float low = 4;                           // degrees above the horizon
    const float now = SunHeight(), before = std::exchange(m_sun, now);
    if (now < 0 || now > low || before == 0 || now == before || CloudsBelow()) return false;
    const char* what = now < before ? "com_cruise_sunset" : "com_cruise_sunrise";
    return Say(what, what, {}, Character::Crew);
}
bool CruiseTalk::TellOfCold() {
    constexpr float cold = -30, colder = 0.0065f;      // degrees Celsius; so much with each metre
    const float outside = FlownLevel()->TempAtSeaLevel - colder * StateManager::ActiveStateManager->Altitude;
    return outside < cold && Say("cold", "com_cruise_cold", {Round(outside)});
}
bool CruiseTalk::TellOfCabin() {
    // An ocean is wide: each hour brings something else.
    static constexpr const char* news[] = {
        "com_cruise_cabin", "com_cruise_cabin_child", "com_cruise_cabin_asleep", "com_cruise_cabin_juice"};
    const size_t hour = size_t(FlownLevel()->LevelTime / 3600) % std::size(news);
    return FlownLevel()->marks.Comfort == 1 && Say("cabin", news[hour], {}, Character::Crew);
}

bool CruiseTalk::Say(const std::string& subject, const char* key, std::vector<Arg> values, Character who) {
    if (!m_said.insert(subject).second) return false;
    TextMessageEntity::CreateLocalized(key, {.character = who, .localizationParams = std::move(values)})->Show();
    m_silent = 0;
    return true;
}

}  // namespace game
