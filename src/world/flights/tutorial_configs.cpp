/*
 * Looks up how a training mission starts and decides which controls the player may use. The start
 * comes from a table keyed by mission number, with a default for numbers that it lacks. Permission
 * comes from the player's licences: a second table names the missions that teach each thing, and a
 * passed licence for one of them is enough. These checks need a login, while the mission table can
 * be read at any time. At start-up the permission check is also handed to ActivityTutorials, so
 * that code there can ask without knowing this class.
 */
#include "world/flights/tutorial_configs.h"

#include "backend/titledata/datasets.h"
#include "foundation/date_time_extensions.h"
#include "model/server.h"
#include "world/rw_main.h"

namespace game {

using enum RW_FlightActivityType;

DateTime TutorialConfig::actvityUtcTime() const {
    // Builds the reading of the airport's clock first, marked as UTC only so that seconds can be
    // added: 12.5 gives 45000 seconds, which is 12:30 on that day.
    auto local = DateTime::Of(2017, 6, 1, 0, 0, 0, DateTime::Utc).AddSeconds(m_actvityAirportTimeHour * 3600);
    auto airport = RW_Main::GetAirport(activityAirportIcao());
    // The longitude of the airport then turns that reading into real UTC. When the airport isn't
    // found the reading is returned unshifted, as if its clock showed UTC.
    return airport ? TimeZoneToUtc(local, airport->Longitude) : local;
}

// Stands in for missions without an entry: a landing at 13:06 on the airport's clock, begun a
// minute and a half before touchdown.
static const TutorialConfig defaultConfig{LANDING, 13.1f, -1.5f, "SBSP", "YBBN", "Level_M006"};

// Hours on the airport's clock; minutes from take-off or touchdown to the start; landings and take-offs of others in ten minutes.
// Lessons about speed and wheels begin earlier: the examiner has to have said all before the runway is there.
static const std::map<int, TutorialConfig> m_tutorialConfigs{
    {-2, {LANDING, 12, -1.2f, "SBLO", "SBSP", "Level_TutorialGyro"}},
    {0, {LANDING, 12, -1.2f, "SBLO", "SBSP", "Level_M000"}},
    {1, {TAKEOFF, 13, 0, "YBBN", "YPPH", "Level_M001", 10, 5}},
    {2, {LANDING, 12.5f, -2.6f, "YSCB", "YBBN", "Level_M002", 0, 10}},
    {3, {TAKEOFF_COMPLETE, 13.1f, 0, "SBSP", "EGNT", "Level_M003"}},
    {4, {LANDING, 13, -4.2f, "VOCL", "VABB", "Level_M004"}},
    {5, {TAKEOFF, 11.2f, 0, "LTBA", "LTAZ", "Level_M005"}},
    {6, {LANDING, 0.5f, -1.3f, "LIRF", "YBBN", "Level_M006"}},
    {7, {LANDING, 14.5f, -3, "LEMD", "VABB", "Level_M007"}},
    {8, {LANDING, 10.2f, -2.35f, "EGCN", "EGLL", "Level_M008"}},
    {9, {TAKEOFF, 11.1f, 0, "EGLL", "FACT", "Level_M009"}},
    {10, {LANDING, 12.9f, -2.3f, "EGNT", "EGLL", "Level_M010"}},
    {11, {LANDING, 11.4f, -2, "EGCN", "EGLL", "Level_M011"}},
    {12, {LANDING, 16, -2.5f, "FACT", "LTBA", "Level_M012"}},
    {13, {LANDING, 13.6f, -2.4f, "LIRF", "OMDB", "Level_M013"}},
    {14, {LANDING, 5.3f, -1.65f, "KJFK", "KLAX", "Level_M014"}},
    {15, {LANDING, 15.8f, -50, "EGLL", "LIRF", "Level_M015"}},
    {16, {LANDING, 16.7f, -2, "VDSR", "VABB", "Level_M016"}},
    {17, {LANDING, 15.5f, -2, "VTBS", "VABB", "Level_M017"}},
    {18, {LANDING, 15, -2, "KLAX", "KATL", "Level_M018"}},
    {19, {LANDING, 12.6f, -2.2f, "EGLL", "LFPG", "Level_M019"}},
    {20, {LANDING, 6.7f, -2, "KLAX", "KATL", "Level_M020"}},
    {21, {LANDING, 12.5f, -1.8f, "LIRF", "EGLL", "Level_M021"}},
    {22, {LANDING, 10.9f, -2, "LIRF", "OEJN", "Level_M022"}},
    {23, {LANDING, 14.6f, -2.1f, "SBSP", "WSSS", "Level_M023"}},
    {24, {LANDING, 0.3f, -2.5f, "YSSY", "VABB", "Level_M024"}},
    {25, {LANDING, 11, -1.05f, "RJTT", "LTBA", "Level_M025"}},
    {26, {LANDING, 10.9f, -1.5f, "WSSS", "LFPG", "Level_M026"}},
    {27, {LANDING, 16.5f, -4.5f, "OMDB", "SBSP", "Level_M027"}},
    {28, {LANDING, 9, -2.25f, "YSCB", "YBBN", "Level_M028"}},
    {29, {LANDING, 19.5f, -2.2f, "LSZH", "LTBA", "Level_M029"}},
    {30, {TAKEOFF, 7.5f, 0, "OEJN", "OMDB", "Level_M030"}},
    {31, {LANDING, 14.7f, -5.5f, "SBGL", "SKBO", "Level_M031"}},
    {32, {TAKEOFF, 7, 0, "EHAM", "LFPG", "Level_M032"}},
    {33, {LANDING, 18, -2, "VTBS", "YBBN", "Level_M033"}},
    {34, {LANDING, 12.5f, -2.2f, "EDDF", "EGLL", "Level_M034"}},
    {35, {LANDING, 16.5f, -2, "EHAM", "LTBA", "Level_M035"}},
    {36, {TAKEOFF, 10, 0, "VIDP", "VABB", "Level_M036"}},
    {37, {LANDING, 17.1f, -2.5f, "VHHH", "WSSS", "Level_M037"}},
    {38, {LANDING, 17.1f, -1.5f, "LIRF", "LTBA", "Level_M038"}},
    {39, {LANDING, 12.1f, -1.9f, "LFPG", "UUDD", "Level_M039"}},
    {41, {FLIGHT_COMPLETE, 12.1f, 0, "LIPX", "LTBA", "Level_M041"}},
    {42, {LANDING, 14.1f, -31.8f, "YMML", "VABB", "Level_M042"}},
    {43, {LANDING, 15.1f, -65, "YMML", "RJTT", "Level_M043"}},
    {44, {LANDING, 16.5f, -5.5f, "SBGL", "SBBR", "Level_M044"}},
    {45, {LANDING_COMPLETE, 13.8f, -0.6f, "SBGL", "SBSP", "Level_M045"}},
    {46, {TAKEOFF, 13.8f, -0.6f, "YBBN", "YPPH", "Level_M046"}},
    {47, {TAKEOFF, 13, 0, "YBBN", "YPPH", "Level_M047", 10, 5}},
    {48, {LANDING, 12.5f, -2.2f, "EDDF", "EGLL", "Level_M048"}},
    {49, {LANDING, 12.5f, -2.2f, "EDDF", "EGLL", "Level_M049"}},
};

// The missions that teach each thing. Those of the charter fleet teach none: there everything is known.
static const std::vector<int>& MissionsOf(TutorialConfigs::Tutorial tutorial) {
    // The rows are picked by the number of the enumerator, so they must stay in the order of
    // Tutorial: the first belongs to GEAR, the last to CHANGE_RUNWAY. A new enumerator needs its
    // row at the same place, or the index runs past the end.
    static const std::vector<int> missions[] = {{4, 5}, {3}, {3}, {5}, {4}, {3}, {8, 41}, {45}, {28, 29}, {25}};
    return missions[size_t(tutorial)];
}

// The result refers to a static table or the static default, so callers may keep the reference.
// There is no entry for 40, for example: asking for it logs an error and gives the default.
const TutorialConfig& TutorialConfigs::GetTutorialConfig(int missionID) {
    if (auto config = m_tutorialConfigs.find(missionID); config != m_tutorialConfigs.end()) return config->second;
    LogError("TutorialConfig: license " + std::to_string(missionID) + " configuration not exist!");
    return defaultConfig;
}
// Same lookup by the skill's own tutorial number, but a miss gives the default without logging.
const TutorialConfig& TutorialConfigs::GetTutorialConfig(const SkillData& skill) {
    auto config = m_tutorialConfigs.find(skill.TutorialID);
    return config == m_tutorialConfigs.end() ? defaultConfig : config->second;
}

// The server pointer is tested before it is used, and the data sets and career after it. The
// callers below dereference both without further tests, so they must ask this first.
static bool LoggedIn() { return IServer::current && IServer::current->isInitialized() && Datasets::current() && CareerState::current; }
static bool Teaches(const LicenseData& license, TutorialConfigs::Tutorial tutorial) {
    auto& missions = MissionsOf(tutorial);
    // Compares the licence's tutorial number, not its LicenseID, with the missions of that row.
    return std::ranges::find(missions, license.GetLicenseTutorialID()) != missions.end();
}

bool TutorialConfigs::CheckTutorial(Tutorial tutorial) {
    // In the charter career a login is enough, whatever has been passed; in the main one a passed
    // licence decides.
    return LoggedIn() && (Type == TutorialConfigType::Charter || HasPassed(tutorial));
}
bool TutorialConfigs::HasPassed(Tutorial tutorial) {
    // One passed mission is enough: GEAR is known after 4 or 5, whichever comes first. The
    // player's record is looked up only for licences that teach it, and a licence without a record
    // counts as not passed.
    return LoggedIn() && std::ranges::any_of(Datasets::current()->licenseData, [&](auto& license) {
        auto record = Teaches(*license, tutorial) ? CareerState::current->FindLicense(license->LicenseID) : nullptr;
        return record && record->Passed();
    });
}
bool TutorialConfigs::CheckActivityTutorial(const RW_FlightActivity* activity, Tutorial tutorial) {
    // Looks at the exam being flown and not at the player's record, so it works without a login. A
    // null activity, or one that is no exam, gives false.
    return activity && activity->ExamLicense && Teaches(*activity->ExamLicense, tutorial);
}
bool TutorialConfigs::IsJunior() {
    auto hub = LoggedIn() ? Datasets::current()->GetCurrentHub() : nullptr;
    // Without a login or a current hub the answer is false, so an unknown player doesn't count as
    // a junior. Two airports still do, three no longer.
    return hub && hub->HubCount < 3;
}

ENGINE_AT_START((ActivityTutorials::CheckTutorial = [](ActivityTutorial tutorial) {
    // The enumerators are matched by number alone, so ActivityTutorial has to keep the same order
    // as Tutorial.
    return TutorialConfigs::CheckTutorial(TutorialConfigs::Tutorial(int(tutorial)));
}, true))

}  // namespace game
