#include "engagement/ads/ad_consent.h"

#include "foundation/boot_timer.h"
#include "foundation/string_ext.h"
#include "services/r_analytics.h"

namespace game {

static constexpr const char *Purposes = "IABTCF_PurposeConsents", *Advertisers = "IABTCF_AddtlConsent";      // keys of the consent form

void AdConsent::Ask() {
    auto timed = BootTimer::Scope("ads_consent_update");
    ConsentForm::Get().UpdateInformation(false, {this, &AdConsent::OnConsentInformation});
}
void AdConsent::OnConsentInformation(const Error& error) {
    if (!error) return ConsentForm::Get().ShowIfRequired({this, &AdConsent::OnConsentForm});
    LogInfo("[Ads] OnConsentInformation(" + std::to_string(error->code) + ":" + error->message + ")");
    Decide(false);
}
void AdConsent::OnConsentForm(const Error& error) {
    if (!error) return Decide(HasAdditionalAdsConsent(ConsentForm::Get().Read(Advertisers)));
    LogInfo("[Ads] OnConsentForm(" + std::to_string(error->code) + ":" + error->message + ")");
    Decide(false);
}
bool AdConsent::HasAdditionalAdsConsent(const std::string& addtlConsent) {
    const auto parts = Split(addtlConsent, '~');
    if (parts.size() < 2) return false;
    const auto ids = Split(parts[1], '.');
    return std::ranges::find(ids, "2878") != ids.end();
}

// ---- What the device itself asks ----------------------------------------------------------------------------------------

static void RecordIdfaStatusAnalytics(Tracker::Status status) {
    if (Preferences::GetInt(RAnalytics::PPKey)) return;                  // once for each installation
    RAnalytics::DesignEvents(RAnalytics::EVENT_NAME, status == Tracker::Status::Authorized ? RAnalytics::OK : RAnalytics::KO);
    Preferences::SetInt(RAnalytics::PPKey, 1);
}

void AdConsent::Decide(bool value) {
    LogInfo(std::string("[Ads] OnConsent(") + (value ? "True)" : "False)"));
    Consent::Set(value);
    auto& tracker = Tracker::Get();
    if (ShouldRequestAtt()) {
        tracker.AuthorizationReceived.Once(this, &AdConsent::OnAttAuthorizationReceived);
        return tracker.RequestAuthorization();
    }
    RecordIdfaStatusAnalytics(tracker.GetStatus());
    settled();
}
// Who has just refused isn't asked the same thing by another window.
bool AdConsent::ShouldRequestAtt() const {
    using Status = ConsentForm::Status;
    auto& form = ConsentForm::Get();
    if (!Tracker::Get().IsAuthorizationRequired()) return false;
    if (form.GetStatus() == Status::Unknown || form.GetStatus() == Status::NotRequired) return true;
    return form.Read(Purposes).starts_with('1') || HasAdditionalAdsConsent(form.Read(Advertisers));
}
void AdConsent::OnAttAuthorizationReceived(Tracker::Status status) {
    const bool authorized = status == Tracker::Status::Authorized;
    RAnalytics::DesignEvents("IDFA/Popup", authorized ? "IDFA/IdfaPopup_OK" : "IDFA/IdfaPopup_NOOK");
    RecordIdfaStatusAnalytics(status);
    settled();
}

}  // namespace game
