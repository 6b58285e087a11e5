#include "app/static_conf.h"

#include "foundation/feature_manager.h"
#include "foundation/playfab_server_config.h"
#include "app/settings.h"

namespace game {

const std::string& StaticConf::CloudflareBaseURL() { return AppSettings::Get().contentHost; }
const std::string& StaticConf::SupportMail() { return AppSettings::Get().supportMail; }
std::string StaticConf::PlayFabKey::TitleId() { return PlayFabServerConfig::GetServerTitleId(); }

const std::string& StaticConf::ConstAssetBundle::URLRemoteDownload() {
    static const std::string url = CloudflareBaseURL() + "/file/Torvane/RemoteAssetBundles/" + Lower(App::DataPlatform());
    return url;
}
const std::string& StaticConf::ConstAssetBundle::URLLocalDownload() {
    static const std::string url = "file://" + Files::Content() + "/AssetBundles/" + App::DataPlatform();
    return url;
}

const std::vector<AirlineData>& StaticConf::FakeData::FakeAirlinesList() {
    static const std::vector<AirlineData> airlines{
        {"XNW", "Northwake Air", "F4F7FB", "1C4E8A", "7FC4E8", "1C4E8A", "F4F7FB", "7FC4E8"},
        {"XSO", "Solana Wings", "FFF4E0", "E8702A", "7A2E12", "E8702A", "FFF4E0", "7A2E12"},
        {"XGL", "Greenlark", "F2FAF3", "1F8A5B", "BDE3A8", "1F8A5B", "F2FAF3", "BDE3A8"},
        {"XPM", "Palma Express", "FFFFFF", "C2324B", "FFB64D", "C2324B", "FFFFFF", "FFB64D"},
        {"XVI", "Violet Isles", "F6F2FC", "5A3C99", "B79BE0", "5A3C99", "F6F2FC", "B79BE0"},
        {"XTE", "Terra Alta", "F7F1E6", "7B5B34", "C79F5B", "7B5B34", "F7F1E6", "C79F5B"},
        {"XAQ", "Aquila Blue", "EAF6FA", "127C94", "4BC6D6", "127C94", "EAF6FA", "4BC6D6"},
        {"XNT", "Nightline", "DDE3EE", "18213C", "F2C14E", "18213C", "DDE3EE", "F2C14E"}};
    return airlines;
}
const AirlineData& StaticConf::FakeData::GetRandomFakeAirline(Random& random) {
    auto& all = FakeAirlinesList();
    return all[random.Range(0, int(all.size()))];
}

Word StaticConf::IconName::GetFlightActivityTypeIcon(RW_FlightActivityType type) {
    switch (type) {
    case RW_FlightActivityType::TAKEOFF: return TakeOff;
    case RW_FlightActivityType::TAKEOFF_COMPLETE: return TakeOffComplete;
    case RW_FlightActivityType::FLIGHT_COMPLETE: return FlightCustom;
    case RW_FlightActivityType::LANDING_COMPLETE: return LandingComplete;
    case RW_FlightActivityType::LANDING: case RW_FlightActivityType::UNKNOWN: return Landing;
    }
    LogError("FlightActivityType " + Name(type) + " not exist");
    return TakeOff;
}
Word StaticConf::IconName::GetLicenseStatusIcon(LicenseStatus status) {
    switch (status) {
    case LicenseStatus::AVAILABLE: return Available;
    case LicenseStatus::EXAM: return Exam;
    case LicenseStatus::IN_PROGRESS: return InProgress;
    default: return "";
    }
}
Word StaticConf::IconName::GetSkillClassIcon(SkillClass skillClass) {
    switch (skillClass) {
    case SkillClass::Control: return Control;
    case SkillClass::Failure: return Failure;
    case SkillClass::Communications: return Communications;
    case SkillClass::Weather: return Weather;
    }
    return nullptr;
}

std::optional<Color> StaticConf::ConstColor::GetLicenseStatusColor(LicenseStatus status) {
    switch (status) {
    case LicenseStatus::AVAILABLE: return LicensesAvailable;
    case LicenseStatus::EXAM: return LicensesExamAvailable;
    case LicenseStatus::IN_PROGRESS: return LicensesInProgress;
    default: return {};
    }
}
std::optional<Color> StaticConf::ConstColor::GetColorFromState(RW_FlightActivityState state) {
    switch (state) {
    case RW_FlightActivityState::PLAYABLE: return FlightActivityFlightNow;
    case RW_FlightActivityState::OBTAIN_LICENSE: return FlightActivityObtainLicense;
    case RW_FlightActivityState::EXPIRED: return FlightActivityExpired;
    case RW_FlightActivityState::LOCKED: case RW_FlightActivityState::UNUSABLE: return FlightActivityLocked;
    default: return {};
    }
}

int StaticConf::Notifications::GetReminderNotificationID(int dayIdx) {
    std::string text = ReminderIDPrefix + std::to_string(dayIdx);
    return int(TextHash(text.data(), text.size()));
}

Word StaticConf::Tutorial::MiniTutorialTemplateNames::OtherAirlineFirstTutorial() {
    return FeatureManager::HasNoOffersFromOtherAirlines ? EventToggleFirstTutorial : AirlineToggleFirstTutorial;
}
Word StaticConf::Tutorial::MiniTutorialTemplateNames::OtherAirlineTutorial() {
    return FeatureManager::HasNoOffersFromOtherAirlines ? EventToggleTutorial : AirlineToggleTutorial;
}

std::string StaticConf::GPGSConfig::ClientId::Test() { return AppSettings::Get().gamesClientIdTest; }
std::string StaticConf::GPGSConfig::ClientId::Submission() { return AppSettings::Get().gamesClientIdSubmission; }

}  // namespace game
