#include "devtools/debug_test_flight_content.h"

#include "aircraft/types/aircrafts_data.h"
#include "app/master.h"
#include "backend/titledata/datasets.h"
#include "ui/ui_manager.h"
#include "world/flights/user_slot_data.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(DebugTestFlightContent, UIContent)

static constexpr const char* LastSettings = "DTF_";
using TestType = DebugTestFlight::TestType;

static std::vector<Dropdown::Option> Options(const engine::EnumNames& names) {
    std::vector<Dropdown::Option> options;
    for (auto& [name, value] : names.items) options.push_back({name, {}});
    return options;
}

void DebugTestFlight::Clear() {
    simulationMode = false;
    testType = TestType::TUTORIAL;
    tutorialID = 0;
    for (auto* text : {&realFlightID, &activityAirport, &forceAircraft, &forceSkill}) text->clear();
    forceSkillClass.reset();
    minutes = 0;
}

void DebugTestFlightContent::ContentDidLoad() {
    if (Preferences::Has(LastSettings)) FromJson(Preferences::GetString(LastSettings), m_debugTestFlight);
    m_testType->SetOptions(Options(NamesOf(TestType())));
    m_testType->changed.Add(this, [this](int) { EnableFields(), PlanWay(); });
    m_challengeType->SetOptions(Options(NamesOf(RW_ChallengeType())));
    m_rewardType->SetOptions(Options(NamesOf(GrindRewardType())));
    m_backButton->Init({this, [this] { ContentBackNavigation(); }});
    m_clearButton->Init({this, [this] { m_debugTestFlight.Clear(), ShowSettings(); }});
    m_weatherButton->Init({this, &DebugTestFlightContent::ShowWeather});
    m_startButton->Init({this, &DebugTestFlightContent::StartActivity});
    for (auto& field : {m_flightID, m_airportIcao, m_otherAirportIcao, m_aircraft}) field->ended.Add(this, [this](auto&) { PlanWay(); });
    ShowSettings();
    if (m_plan.LoadData()) ShowWay(); else PlanWay();
}
void DebugTestFlightContent::ShowSettings() {
    const auto& last = m_debugTestFlight;
    m_testType->SetValueSilently(int(last.testType));
    m_challengeType->SetValueSilently(int(last.challengeType));
    m_rewardType->SetValueSilently(int(last.testRewardType));
    m_simulationMode->SetOnSilently(last.simulationMode);
    m_contractActivity->SetOnSilently(last.contractActivity);

    m_tutorialID->SetTextSilently(std::to_string(last.tutorialID));
    m_flightID->SetTextSilently(last.realFlightID);
    m_airportIcao->SetTextSilently(last.activityAirport);
    m_airportRwIdx->SetTextSilently(std::to_string(last.activityAirportRunwayIdx));
    m_otherAirportIcao->SetTextSilently(last.otherAirport);
    m_otherAirportRwIdx->SetTextSilently(std::to_string(last.otherAirportRunwayIdx));
    m_aircraft->SetTextSilently(last.forceAircraft);
    m_landingMinutes->SetTextSilently(ToText(last.minutes));
    m_forceSkillID->SetTextSilently(last.forceSkillClass ? Name(*last.forceSkillClass) : last.forceSkill);
    EnableFields();
}
void DebugTestFlightContent::EnableFields() {
    const auto type = TestType(m_testType->Value());
    m_tutorialID->SetInteractable(type == TestType::TUTORIAL);
    m_flightID->SetInteractable(type == TestType::REAL);
    m_challengeType->SetInteractable(type == TestType::CHALLENGE);
    m_forceSkillID->SetInteractable(type >= TestType::TAKEOFF && type <= TestType::FLIGHT_COMPLETE);
    m_contractActivity->SetInteractable(type == TestType::FLIGHT_COMPLETE);
}

// A flight of the timetable, by its id or by its carrier and number.
static std::shared_ptr<RW_Flight> FlightCalled(const std::string& words) {
    for (auto& [hash, flight] : RW_Main::LoadedFlights) if (flight->flightID == words || flight->CarrierAndNumber() == words) return flight;
    return {};
}
void DebugTestFlightContent::PlanWay() {
    const auto real = TestType(m_testType->Value()) == TestType::REAL ? FlightCalled(m_flightID->Text()) : nullptr;
    m_plan.Reset();
    if (real) for (auto& end : {real->departureAirport(), real->arrivalAirport()}) m_plan.AddTarget(end);
    else for (auto& field : {m_airportIcao, m_otherAirportIcao}) m_plan.AddTarget(RW_Main::GetAirport(field->Text()));
    if (real && m_plan.Targets().size() == 2) real->Initialize(), m_plan.LoadFlight(*real);              // it has a way of its own
    m_plan.SaveData();
    ShowWay();
}
// A type by its id, by its code in flight schedules, "73H", or by the licence for it, "L3_A".
static std::string TypeCalled(const std::string& words) {
    if (words.find('_') != words.npos) return AircraftsData::DebugGetAircraftDataFromLicenseID(words);
    const auto* type = words.size() == 3 ? AircraftsData::GetAircraftDataFromIataCode(words) : nullptr;
    return type ? type->id : words;
}

void DebugTestFlightContent::ShowWay() {
    const std::string id = TypeCalled(m_aircraft->Text());
    const auto* type = id.size() == 4 ? AircraftsData::GetAircraftDataFromID(id) : nullptr;
    const std::string about = type ? type->Title + ": " + type->SubDescription() : "";
    if (m_plan.Targets().size() < 2) return m_way->SetText(about);
    auto name = [](auto& end) { return dynamic_cast<const RW_Airport&>(*end).MenuDescription(); };
    m_way->SetText(Format("{0} - {1}, {2:0} km, {3} points\n{4}\n{5}\n{6}", name(m_plan.Targets().front()), name(m_plan.Targets().back()),
        m_plan.TotalDistance / 1000, m_plan.Points().size(), m_plan.GetOriginMetar(), m_plan.GetDestinationMetar(), about));
}

void DebugTestFlightContent::ShowWeather() {
    const bool wasShown = m_weather->node->ActiveSelf();
    std::vector<std::shared_ptr<RW_Weather>> weathers;
    for (auto& field : {m_airportIcao, m_otherAirportIcao})
        if (auto airport = wasShown ? nullptr : RW_Main::GetAirport(field->Text())) weathers.push_back(airport->CurrentWeather());
    m_weather->Refresh(weathers);
    m_form->SetActive(!m_weather->node->ActiveSelf());
}

static std::optional<SkillClass> ClassCalled(const std::string& name) {
    for (auto& [known, value] : NamesOf(SkillClass()).items) if (EqualAnyCase(known, name)) return SkillClass(value);
    return {};
}
void DebugTestFlightContent::Read() {
    auto number = [](const Ref<InputField>& field) { return std::atoi(field->Text().c_str()); };

    // A mission can be told by a licence that has it, too.
    auto license = Datasets::current() ? Datasets::current()->GetLicenseData(m_tutorialID->Text()) : nullptr;
    m_debugTestFlight = {
        .simulationMode = m_simulationMode->IsOn(),
        .testType = TestType(m_testType->Value()),
        .tutorialID = license ? license->GetLicenseTutorialID() : number(m_tutorialID),
        .challengeType = RW_ChallengeType(m_challengeType->Value()),
        .realFlightID = m_flightID->Text(),
        .activityAirport = m_airportIcao->Text(),
        .activityAirportRunwayIdx = number(m_airportRwIdx),
        .otherAirport = m_otherAirportIcao->Text(),
        .otherAirportRunwayIdx = number(m_otherAirportRwIdx),
        .forceAircraft = TypeCalled(m_aircraft->Text()),
        .minutes = float(std::atof(m_landingMinutes->Text().c_str())),
        .forceSkill = Lower(m_forceSkillID->Text()),
        .forceSkillClass = ClassCalled(m_forceSkillID->Text()),
        .contractActivity = m_contractActivity->IsOn(),
        .testRewardType = GrindRewardType(m_rewardType->Value())};
}

static std::string AnyOf(SkillClass kind) {
    auto skills = SkillData::All();
    std::erase_if(skills, [&](auto& skill) { return skill.ClassEnum() != kind; });
    return skills.empty() ? "" : skills[size_t(Random::Shared().Range(0, int(skills.size())))].SkillID;
}
std::shared_ptr<RW_FlightActivity> DebugTestFlightContent::Make() const {
    const auto& wanted = m_debugTestFlight;
    if (wanted.testType == TestType::REAL) {
        if (auto flight = FlightCalled(wanted.realFlightID)) return RW_FlightActivity::Create(flight, RW_FlightActivityType::LANDING);
        throw std::invalid_argument("Real flight id not found");
    }
    TestFlight test;
    const std::string skill = wanted.forceSkillClass ? AnyOf(*wanted.forceSkillClass) : wanted.forceSkill;
    std::string words = wanted.activityAirport + " " + wanted.otherAirport + " " + wanted.forceAircraft + " " + skill;
    if (wanted.testType == TestType::TUTORIAL) words = Format("M{0:000} ", wanted.tutorialID) + wanted.forceAircraft;
    if (const std::string wrong = test.Read(words); !wrong.empty()) throw std::invalid_argument(wrong.substr(0, wrong.find('\n')));
    if (wanted.testType == TestType::CHALLENGE) test.challenge = wanted.challengeType;
    else if (wanted.testType == TestType::RANDOM) test.type = RW_FlightActivityEnum::GetRandomStdType();
    else if (wanted.testType != TestType::TUTORIAL) test.type = Parse<RW_FlightActivityType>(Name(wanted.testType)).value();
    auto activity = test.MakeActivity();
    if (wanted.testType == TestType::TUTORIAL) return activity;
    activity->m_grindRewardType = wanted.testRewardType;
    activity->Flight->takeoffRunwayIndex = wanted.activityAirportRunwayIdx;
    activity->Flight->landingRunwayIndex = wanted.otherAirportRunwayIdx;
    if (RW_FlightActivityEnum::IsLanding(activity->Type))
        activity->AddictiveTimeSec = std::max(0, ToInt(wanted.minutes * 60) - 60);
    if (wanted.contractActivity && activity->Type == RW_FlightActivityType::FLIGHT_COMPLETE) {
        activity->UserSlot = std::make_shared<UserSlotData>();
        activity->UserSlot->ContractID = "test";
    }
    return activity;
}

void DebugTestFlightContent::StartActivity() {
    Read();
    Preferences::SetString(LastSettings, ToJson(m_debugTestFlight));
    try {
        auto activity = Make();
        Master::SimulationMode = m_debugTestFlight.simulationMode;
        uiManager()->UnloadAllContents();
        TestFlight::Begin(activity);
    } catch (const std::exception& wrong) {
        LogWarning(std::string("test flight: ") + wrong.what());
        uiManager()->ShowOverlayMessage(
            {.message = std::string("Check Fields!\n") + wrong.what(), .layout = OverlayMessage::Layout::FULLSCREEN, .autoCloseTime = 2});
    }
}

}  // namespace game
