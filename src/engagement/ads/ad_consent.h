#pragma once
#include "services/consent_form.h"
#include "services/tracker.h"

namespace game {

// Whether advertisements may follow the player: asks him where the law or the device wants it, once a run, before the first one is loaded.
// Whatever goes wrong on the way counts as no.
class AdConsent : public Object {
public:
    Event<> settled;                                  // nothing more to ask: advertisements may begin
    void Ask();

    // Of the list of advertisers he agreed to, as the consent form notes it: "2~43.2878.3100~dv.70".
    static bool HasAdditionalAdsConsent(const std::string& addtlConsent);

private:
    using Error = std::optional<ConsentForm::Error>;
    void OnConsentInformation(const Error& error);
    void OnConsentForm(const Error& error);
    void Decide(bool value);
    bool ShouldRequestAtt() const;
    void OnAttAuthorizationReceived(Tracker::Status status);
};

}  // namespace game
