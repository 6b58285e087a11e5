#include "backend/host/function.h"
#include "backend/requests/contracts.h"
#include "backend/requests/licenses.h"
#include "backend/rules.h"

// Exams, and airplanes, which are licences without one.
namespace game {

static CareerResult Situation(HostPlayer& player) { return {.Workers = {}, .ContractSituation = *player.ContractSituation, .Slots = {}}; }
static void MustBe(const HostPlayer& player, const LicenseData& license, LicenseStatus status) {
    const auto now = Rules::StatusOf(license, player);
    if (now != status) player.Refuse(license.LicenseID + " is " + Name(now));
}
static LicenseRecord* Begun(HostPlayer& player, const std::string& id) { return FindIn(*player.Patents, &LicenseRecord::LicenseID, id); }
static LicenseRecord& Begin(HostPlayer& player, const LicenseData& license) {
    const LicenseRecord begun{.LicenseID = license.LicenseID, .AirplaneID = license.AirplaneID, .TimeStatus = player.now};
    HostHooks::licenseBegun(player, begun);
    return player.Patents->emplace_back(begun);
}
static CareerResult Pass(HostPlayer& player, LicenseRecord& record, LicenseExamStatus how) {
    record.TimeStatus = 0;
    record.ExamStatus = how;
    record.TimeCompleted = player.now;
    HostHooks::licensePassed(player, record);
    player.DealContracts();
    return Situation(player);
}

SERVE("StartUnlockLicense", ElseReload)(HostPlayer& player, const LicenseRequest& in) {
    const LicenseData& license = player.License(in.LicenseID);
    if (Begun(player, in.LicenseID)) return;
    if (license.IsZero()) player.Refuse("an airplane is bought");
    MustBe(player, license, LicenseStatus::AVAILABLE);
    if (!std::ranges::all_of(*player.Patents, &LicenseRecord::Passed)) player.Refuse("another exam is under way");
    player.ChargeRestHard(CurrencyType::SC, Rules::PriceOf(license, player));
    Begin(player, license);
};

// An advertisement was watched, or tickets are used up: "reduce_license_time.600" takes ten minutes off.
SERVE("ReduceUnlockLicenseTime")(HostPlayer& player, const ReduceLicenseRequest& in) {
    LicenseRecord* record = Begun(player, in.LicenseID);
    if (!record || !Rules::WaitLeft(player.License(in.LicenseID), player)) player.Refuse("there is no wait");
    record->TimeStatus = std::max<int64_t>(1, record->TimeStatus - player.SaveLicenseTime(in.Consumables));
};

// Ends the wait, when it is over or for hard currency; "force" passes the exam, too.
SERVE("FinishUnlockLicense", ElseReload)(HostPlayer& player, const FinishLicenseRequest& in) {
    const LicenseData& license = player.License(in.LicenseID);
    LicenseRecord* record = Begun(player, in.LicenseID);
    if (record && record->Passed()) return CareerResult();
    const int left = Rules::WaitLeft(license, player), price = Rules::PriceOfWait(player.titles.configData, left);
    if (in.UsePremiumCurrency && in.ForceUnlock) {
        if (!record) MustBe(player, license, LicenseStatus::AVAILABLE);
        if (license.IsZero()) player.Refuse("an airplane is bought");
        player.Charge(CurrencyType::HC, record ? price + license.VCPSkipExam : license.VCPUnlock);
        return Pass(player, record ? *record : Begin(player, license), LicenseExamStatus::Payed);
    }
    if (!record) player.Refuse("it was not begun");
    if (in.UsePremiumCurrency) player.Charge(CurrencyType::HC, price);
    else if (left > Rules::ClockTolerance) player.Refuse("the wait is not over yet");
    record->TimeStatus = 0;
    return CareerResult();
};

// The exam is passed: flown, or paid. The game sends this again when it hears nothing.
SERVE("EnableLicense")(HostPlayer& player, const EnableLicenseRequest& in) {
    const LicenseData& license = player.License(in.LicenseID);
    LicenseRecord* record = Begun(player, in.LicenseID);
    if (record && record->Passed()) return Situation(player);
    if (license.IsZero()) player.Refuse("an airplane is bought");
    if (!record) {                                    // the tutorial begins its two exams by itself
        if (!player.IsInTutorial() || (in.LicenseID != "A1_L1" && in.LicenseID != "A1_L2")) player.Refuse("it was not begun");
        MustBe(player, license, LicenseStatus::AVAILABLE);
        record = &Begin(player, license);
        record->TimeStatus = 0;
    }
    const int left = Rules::WaitLeft(license, player);
    if (in.UsePremiumCurrency) player.Charge(CurrencyType::HC, license.VCPSkipExam + Rules::PriceOfWait(player.titles.configData, left));
    else if (left > Rules::ClockTolerance) player.Refuse("the wait is not over yet");
    return Pass(player, *record, in.UsePremiumCurrency ? LicenseExamStatus::Payed : LicenseExamStatus::Completed);
};

SERVE("BuyAircraft", ElseReload)(HostPlayer& player, const BuyAircraftRequest& in) {
    const LicenseData& license = player.License(in.LicenseID);
    if (!license.IsZero()) player.Refuse("this is an exam");
    if (auto* record = Begun(player, in.LicenseID); record && record->Passed()) return Situation(player);
    MustBe(player, license, LicenseStatus::AVAILABLE);
    if (in.UseConsumable) player.TakeConsumable("buy_airplane", 1);
    else if (in.UsePremiumCurrency) player.Charge(CurrencyType::HC, Rules::HardPriceOf(player.titles.configData, license, player));
    else player.ChargeRestHard(CurrencyType::SC, Rules::PriceOf(license, player));
    player.GiveAirplane(in.LicenseID);
    return Situation(player);
};

}  // namespace game
