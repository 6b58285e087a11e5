#include "services/consent_form.h"

namespace game {

namespace {
class NothingToAsk : public ConsentForm {
    void UpdateInformation(bool, Done done) override {
        m_status = Status::NotRequired;
        World::Post([done] { done({}); });
    }
    void ShowIfRequired(Done done) override { World::Post([done] { done({}); }); }
    Status GetStatus() const override { return m_status; }
    std::string Read(const std::string& key) const override { return Preferences::GetString("device." + key); }
    Status m_status = Status::Unknown;
};
}  // namespace

void Consent::Set(bool value) {
    [[maybe_unused]] static const bool once = (World::ended.Add(nullptr, [] { given = false; }), true);
    given = value;
    changed();
}
std::unique_ptr<ConsentForm> ConsentForm::Make() { return std::make_unique<NothingToAsk>(); }

}  // namespace game
