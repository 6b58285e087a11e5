#include "engagement/ads/ad_consent.h"

#include "foundation/boot_timer.h"
#include "foundation/string_ext.h"
#include "services/r_analytics.h"

namespace game {

static constexpr const char *Purposes = "IABTCF_PurposeConsents", *Advertisers = "IABTCF_AddtlConsent";      // keys of the consent form

void AdConsent::Ask() {
    LogInfo("[Ads] ShowConsentInformation");
    auto timed = BootTimer::Scope("ads_consent_update");
    ConsentForm::Get().UpdateInformation(false, {this, &AdConsent::OnConsentInformation});
}
static void Tell(const char* step, const std::optional<ConsentForm::Error>& error) {
    LogInfo(error ? Format("[Ads] {0}({1}:{2})", step, error->code, error->message) : Format("[Ads] {0}", step));
}
void AdConsent::OnConsentInformation(const Error& error) {
    Tell("OnConsentInformation", error);
    if (error) Decide(false);
    else ConsentForm::Get().ShowIfRequired({this, &AdConsent::OnConsentForm});
}
void AdConsent::OnConsentForm(const Error& error) {
    Tell("OnConsentForm", error);
    if (error) return Decide(false);
    const std::string agreed = ConsentForm::Get().Read(Advertisers);
    LogInfo("[Ads] OnConsentValue(" + agreed + ")");
    Decide(HasAdditionalAdsConsent(agreed));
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
    LogInfo(Format("[Ads] OnConsent({0})", value));
    Consent::Set(value);
    auto& tracker = Tracker::Get();
    if (ShouldRequestAtt()) {
        LogInfo("[Ads] Requesting ATT after GDPR");
        tracker.AuthorizationReceived.Once(this, &AdConsent::OnAttAuthorizationReceived);
        return tracker.RequestAuthorization();
    }
    LogInfo(Format("[Ads] Skipping ATT (gdpr={0})", Name(ConsentForm::Get().GetStatus())));
    RecordIdfaStatusAnalytics(tracker.GetStatus());
    settled();
}
// Who has just refused isn't asked the same thing by another window.
bool AdConsent::ShouldRequestAtt() const {
    using Status = ConsentForm::Status;
    auto& form = ConsentForm::Get();
    if (!Tracker::Get().IsAuthorizationRequired()) return false;
    if (form.GetStatus() == Status::Unknown || form.GetStatus() == Status::NotRequired) return true;
    const bool accepted = form.Read(Purposes).starts_with('1') || HasAdditionalAdsConsent(form.Read(Advertisers));
    LogInfo(Format("[Ads] GDPR applies ({0}), accepted={1}", Name(form.GetStatus()), accepted));
    return accepted;
}
void AdConsent::OnAttAuthorizationReceived(Tracker::Status status) {
    LogInfo("[Ads] ATT result " + Name(status));
    const bool authorized = status == Tracker::Status::Authorized;
    RAnalytics::DesignEvents("IDFA/Popup", authorized ? "IDFA/IdfaPopup_OK" : "IDFA/IdfaPopup_NOOK");
    RecordIdfaStatusAnalytics(status);
    settled();
}

}  // namespace game
