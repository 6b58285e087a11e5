#include "services/consent_form.h"

namespace game {

namespace {
// As the forms of phones note an answer: purposes one by one, and advertisers by their numbers.
constexpr const char *Purposes = "device.IABTCF_PurposeConsents", *Advertisers = "device.IABTCF_AddtlConsent";

class AnswerOfTheGame : public ConsentForm {
    void UpdateInformation(bool, Done done) override { World::Post([done] { done({}); }); }
    void ShowIfRequired(Done done) override { World::Post([done] { done({}); }); }
    Status GetStatus() const override { return Consent::IsAnswered() ? Status::Obtained : Status::Required; }
    std::string Read(const std::string& key) const override { return Preferences::GetString("device." + key); }
};
}  // namespace

void Consent::Set(bool value) {
    [[maybe_unused]] static const bool once = (World::ended.Add(nullptr, [] { given = false; }), true);
    given = value;
    changed();
}
bool Consent::IsAnswered() { return Preferences::Has(Purposes); }
void Consent::Answer(bool yes) {
    Preferences::SetString(Purposes, yes ? "1" : "0");
    Preferences::SetString(Advertisers, yes ? "1~2878~" : "1~~");
    Preferences::Save();
    Set(yes);
}
std::unique_ptr<ConsentForm> ConsentForm::Make() { return std::make_unique<AnswerOfTheGame>(); }

}  // namespace game
