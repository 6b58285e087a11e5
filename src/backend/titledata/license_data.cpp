/*
 * Answers questions about skills and licences: which flights a skill covers, what a licence pays,
 * and how it stands for the current player. Pay comes straight from the licence's own row. Status,
 * price and waiting time are worked out by Rules from CareerState::current, and without a career
 * they fall back to locked or to the plain table values.
 */
#include "backend/titledata/license_data.h"

#include "backend/rules.h"
#include "engine/files/asset.h"

#include <openssl/evp.h>

namespace game {

// ---- Skills ------------------------------------------------------------------------------------------------------------------------
const std::vector<SkillData>& SkillData::All() {
    // Read from the content files at the first call and kept for the rest of the run. A failed
    // read is logged once and not tried again.
    static const std::vector<SkillData> all = [] {
        std::vector<SkillData> rows;
        if (!Resources::Read("backend/title/Skills", rows)) LogError("content/backend/title/Skills.json is missing");
        return rows;
    }();
    return all;
}
// Only Class is copied from the row found; an unknown id leaves it at its default. The id is put
// in lower case before the search, so it matches only rows whose SkillID is in lower case too.
SkillData::SkillData(std::string skillId) : SkillID(Lower(skillId)) {
    if (auto row = std::ranges::find(All(), SkillID, &SkillData::SkillID); row != All().end()) Class = row->Class;
}

bool SkillData::CheckType(RW_FlightActivityType activity) const {
    using enum RW_FlightActivityType;
    // Text that names no known type counts as NONE and covers no flight. A whole flight belongs to
    // the landing skills, not to the take-off ones.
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
// All six kinds count alike, so one that pays 0 still pulls the average down: five of 120 and one
// of 0 give 100.
int LicenseData::MediumReward() const {
    return RoundToInt(float(Reward_TO + Reward_TOC + Reward_LD + Reward_LDC + Reward_FC + Reward_CLN) / 6);
}
int LicenseData::GetReward(RW_FlightActivityType type, bool isChallenge) const {
    // Tested first, so for a challenge the type of flight makes no difference.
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
    // The number depends on nothing but these three ids and their order; a change to either would
    // give players other numbers for the licences they hold.
    const std::string text = playfabId + LicenseID + AirplaneID;
    std::string digest(16, '\0');
    EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(), nullptr);
    std::string number = Base64(digest);
    // Base64 can contain plus signs, slashes and equals signs, which are taken out before the cut
    // so that they don't use up any of the ten places.
    std::erase_if(number, [](char c) { return !std::isalnum(static_cast<unsigned char>(c)) && c != ' ' && c != '-'; });
    return number.substr(0, 10);
}

LicenseStatus LicenseData::GetLicenseStatus() const {
    return CareerState::current ? Rules::StatusOf(*this, *CareerState::current) : LicenseStatus::LOCKED;
}
int LicenseData::SofCurrencyCost() const { return CareerState::current ? Rules::PriceOf(*this, *CareerState::current) : VCS; }
int LicenseData::UnlockTime() const { return CareerState::current ? Rules::WaitFor(*this, *CareerState::current) : Time; }
bool LicenseData::IsLicenseUnlockedByLevel() const { return CareerState::current && CareerState::current->Level() >= Level; }
// False without a career and for a licence that has no record yet, not only for a failed exam.
static bool Passed(const std::string& licenseID) {
    auto* record = CareerState::current ? CareerState::current->FindLicense(licenseID) : nullptr;
    return record && record->Passed();
}
// An empty Required means that no exam comes before this one, so it is open even without a career.
bool LicenseData::IsLicenseUnlockedByLicense() const { return Required.empty() || Passed(Required); }
bool LicenseData::IsLicenseCompleted() const { return Passed(LicenseID); }

}  // namespace game
