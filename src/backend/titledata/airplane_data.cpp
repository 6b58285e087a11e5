#include "backend/titledata/airplane_data.h"

#include "backend/titledata/datasets.h"
#include "backend/world_lookup.h"
#include "foundation/string_ext.h"

namespace game {

void AirplaneData::InitIds() {
    std::erase(Airports, ' ');
    std::erase(AirplaneFamily, ' ');
    if (AirplaneFamily.ends_with(',')) AirplaneFamily.pop_back();
    if (!Airports.empty()) AirportIds = Split(Airports);
    if (!AirplaneFamily.empty()) AirplaneFamilyIds = Split(AirplaneFamily);
}

void AirplaneData::Init(int index) { InitCharter(index, false); }
void AirplaneData::InitCharter(int index, bool isLocked) {
    Index = currentIndex = index;
    InitIds();
    if (!isLocked && WorldLookup::Aircraft) AircraftData = WorldLookup::Aircraft(AirplaneID);
}

bool AirplaneData::IsAirplaneLocked() const {
    auto zero = Datasets::current() ? Datasets::current()->GetLicenseZeroOfAirplane(AirplaneID) : nullptr;
    return !zero || zero->GetLicenseStatus() == LicenseStatus::LOCKED;
}
bool AirplaneData::IsPurchasable() const {
    if (!CareerState::current || !Datasets::current()) return true;
    auto zero = Datasets::current()->GetLicenseZeroOfAirplane(AirplaneID);
    return zero && zero->GetLicenseStatus() == LicenseStatus::AVAILABLE;
}
bool AirplaneData::IsCompleted() const {
    return CareerState::current && Datasets::current() &&
        std::ranges::all_of(
            Datasets::current()->GetLicensesOfAirplane(AirplaneID), &LicenseData::IsLicenseCompleted, [](auto& l) -> auto& { return *l; });
}

}  // namespace game
