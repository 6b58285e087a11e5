#include "backend/titledata/license_data.h"

#include "backend/rules.h"

#include <openssl/evp.h>
#include <set>

namespace game {

// ---- Skills ------------------------------------------------------------------------------------------------------------------------
static game::SkillClass ClassOfSkill(std::string_view id) {
    using enum game::SkillClass;
    static const std::map<game::SkillClass, std::set<std::string_view>> ids{
        {Failure, {"airbrake", "apu", "asm", "brake", "deflate", "eletricalfault", "engine", "enginefire", "enginepressure", "enginestop",
                   "flaps", "gear", "geartank", "inversor", "radar", "rudder", "sensorall", "sensoraltitude", "sensorspeed", "tankbroken",
                   "tankempty", "turn"}},
        {Communications, {"cabinfire", "changealtitude1", "changealtitude2", "changealtitude3", "changeautopilot1", "changeautopilot2",
                          "changeautopilot3", "changerunway", "runwaylocked"}},
        {Weather, {"fog", "fogintense", "fogsevere", "ice", "icesevere", "microburst", "storm", "turbulence", "turbulenceintense",
                   "turbulencesevere", "wind", "windintense", "windsevere"}}};
    for (auto& [skillClass, known] : ids) if (known.contains(id)) return skillClass;
    return Control;
}
SkillData::SkillData(std::string skillId) : SkillID(Lower(skillId)), Class(Name(ClassOfSkill(SkillID))) {}

bool SkillData::CheckType(RW_FlightActivityType activity) const {
    using enum RW_FlightActivityType;
    switch (Parse<SkillActivityType>(ActivityType).value_or(SkillActivityType::NONE)) {
    case SkillActivityType::TO: return activity == TAKEOFF || activity == TAKEOFF_COMPLETE;
    case SkillActivityType::LD: return activity == LANDING || activity == LANDING_COMPLETE || activity == FLIGHT_COMPLETE;
    case SkillActivityType::ALL: return true;
    default: return false;
    }
}

// ---- Licences ----------------------------------------------------------------------------------------------------------------------
int LicenseData::MinReward() const { return std::min({Reward_TO, Reward_TOC, Reward_LD, Reward_LDC, Reward_FC, Reward_CLN}); }
int LicenseData::MaxReward() const { return std::max({Reward_TO, Reward_TOC, Reward_LD, Reward_LDC, Reward_FC, Reward_CLN}); }
int LicenseData::MediumReward() const {
    return RoundToInt(float(Reward_TO + Reward_TOC + Reward_LD + Reward_LDC + Reward_FC + Reward_CLN) / 6);
}
int LicenseData::GetReward(RW_FlightActivityType type, bool isChallenge) const {
    if (isChallenge) return Reward_CLN;
    switch (type) {
    case RW_FlightActivityType::TAKEOFF: return Reward_TO;
    case RW_FlightActivityType::TAKEOFF_COMPLETE: return Reward_TOC;
    case RW_FlightActivityType::FLIGHT_COMPLETE: return Reward_FC;
    case RW_FlightActivityType::LANDING: return Reward_LD;
    case RW_FlightActivityType::LANDING_COMPLETE: return Reward_LDC;
    default: return 0;
    }
}

std::string LicenseData::CertificateNumber(const std::string& playfabId) const {
    const std::string text = playfabId + LicenseID + AirplaneID;
    std::string digest(16, '\0');
    EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(), nullptr);
    std::string number = Base64(digest);
    std::erase_if(number, [](char c) { return !std::isalnum(static_cast<unsigned char>(c)) && c != ' ' && c != '-'; });
    return number.substr(0, 10);
}

LicenseStatus LicenseData::GetLicenseStatus() const {
    return CareerState::current ? Rules::StatusOf(*this, *CareerState::current) : LicenseStatus::LOCKED;
}
int LicenseData::SofCurrencyCost() const { return CareerState::current ? Rules::PriceOf(*this, *CareerState::current) : VCS; }
int LicenseData::UnlockTime() const { return CareerState::current ? Rules::WaitFor(*this, *CareerState::current) : Time; }
bool LicenseData::IsLicenseUnlockedByLevel() const { return CareerState::current && CareerState::current->Level() >= Level; }
static bool Passed(const std::string& licenseID) {
    auto* record = CareerState::current ? CareerState::current->FindLicense(licenseID) : nullptr;
    return record && record->Passed();
}
bool LicenseData::IsLicenseUnlockedByLicense() const { return Required.empty() || Passed(Required); }
bool LicenseData::IsLicenseCompleted() const { return Passed(LicenseID); }

}  // namespace game
