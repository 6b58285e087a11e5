#include "devtools/debug_test_flight_content.h"

#include "app/master.h"
#include "backend/titledata/datasets.h"
#include "ui/ui_manager.h"
#include "world/flights/user_slot_data.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(DebugTestFlightContent, UIContent)

static constexpr const char* LastSettings = "DTF_";
using TestType = DebugTestFlightContent::TestType;

static std::vector<Dropdown::Option> Options(const engine::EnumNames& names) {
    std::vector<Dropdown::Option> options;
    for (auto& [name, value] : names.items) options.push_back({name, {}});
    return options;
}

void DebugTestFlightContent::ContentDidLoad() {
    Settings last;
    if (Preferences::Has(LastSettings)) FromJson(Preferences::GetString(LastSettings), last);
    m_testType->SetOptions(Options(NamesOf(TestType())));
    m_testType->SetValueSilently(int(last.testType));
    m_testType->changed.Add(this, [this](int) { EnableFields(); });
    m_challengeType->SetOptions(Options(NamesOf(RW_ChallengeType())));
    m_challengeType->SetValueSilently(int(last.challengeType));
    m_simulationMode->SetOnSilently(last.simulation);
    m_contractActivity->SetOnSilently(last.contract);
    for (auto& [field, text] : {std::pair{m_tutorialID, last.tutorial}, {m_flightID, last.flight}, {m_airportIcao, last.airport},
             {m_airportRwIdx, last.runway}, {m_otherAirportIcao, last.other}, {m_otherAirportRwIdx, last.otherRunway},
             {m_aircraft, last.aircraft}, {m_landingMinutes, last.minutes}, {m_forceSkillID, last.skill}})
        field->SetTextSilently(text);
    m_backButton->Init({this, [this] { ContentBackNavigation(); }});
    m_startButton->Init({this, &DebugTestFlightContent::StartActivity});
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

auto DebugTestFlightContent::Read() const -> Settings {
    return {TestType(m_testType->Value()), RW_ChallengeType(m_challengeType->Value()), m_simulationMode->IsOn(), m_contractActivity->IsOn(),
        m_tutorialID->Text(), m_flightID->Text(), m_airportIcao->Text(), m_airportRwIdx->Text(), m_otherAirportIcao->Text(),
        m_otherAirportRwIdx->Text(), m_aircraft->Text(), m_landingMinutes->Text(), Lower(m_forceSkillID->Text())};
}

std::shared_ptr<RW_FlightActivity> DebugTestFlightContent::Make(const Settings& wanted) {
    if (wanted.testType == TestType::REAL) {
        for (auto& [hash, flight] : RW_Main::LoadedFlights)
            if (flight->flightID == wanted.flight || flight->CarrierAndNumber() == wanted.flight)
                return RW_FlightActivity::Create(flight, RW_FlightActivityType::LANDING);
        throw std::invalid_argument("Real flight id not found");
    }
    TestFlight test;
    std::string words = wanted.airport + " " + wanted.other + " " + wanted.aircraft + " " + wanted.skill;
    if (wanted.testType == TestType::TUTORIAL) {       // by its number, or by a licence that has it
        auto license = Datasets::current() ? Datasets::current()->GetLicenseData(wanted.tutorial) : nullptr;
        words = Format("M{0:000} ", license ? license->GetLicenseTutorialID() : std::atoi(wanted.tutorial.c_str())) + wanted.aircraft;
    }
    if (const std::string wrong = test.Read(words); !wrong.empty()) throw std::invalid_argument(wrong.substr(0, wrong.find('\n')));
    if (wanted.testType == TestType::CHALLENGE) test.challenge = wanted.challengeType;
    else if (wanted.testType == TestType::RANDOM) test.type = RW_FlightActivityEnum::GetRandomStdType();
    else if (wanted.testType != TestType::TUTORIAL) test.type = Parse<RW_FlightActivityType>(Name(wanted.testType)).value();
    auto activity = test.MakeActivity();
    if (wanted.testType == TestType::TUTORIAL) return activity;
    activity->Flight->takeoffRunwayIndex = std::atoi(wanted.runway.c_str());
    activity->Flight->landingRunwayIndex = std::atoi(wanted.otherRunway.c_str());
    if (RW_FlightActivityEnum::IsLanding(activity->Type))
        activity->AddictiveTimeSec = std::max(0, ToInt(std::atof(wanted.minutes.c_str()) * 60) - 60);
    if (wanted.contract && activity->Type == RW_FlightActivityType::FLIGHT_COMPLETE) {
        activity->UserSlot = std::make_shared<UserSlotData>();
        activity->UserSlot->ContractID = "test";
    }
    return activity;
}

void DebugTestFlightContent::StartActivity() {
    const Settings wanted = Read();
    Preferences::SetString(LastSettings, ToJson(wanted));
    try {
        auto activity = Make(wanted);
        Master::SimulationMode = wanted.simulation;
        uiManager()->UnloadAllContents();
        TestFlight::Begin(activity);
    } catch (const std::exception& wrong) {
        LogWarning(std::string("test flight: ") + wrong.what());
        uiManager()->ShowOverlayMessage(
            {.message = std::string("Check Fields!\n") + wrong.what(), .layout = OverlayMessage::Layout::FULLSCREEN, .autoCloseTime = 2});
    }
}

}  // namespace game
