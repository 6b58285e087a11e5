/*
 * Asks the player for consent in a popup and makes sure that closing it leaves an answer. A
 * provider in the popup queue decides when the question comes, and the hide action lets the queue
 * go on.
 */
#include "features/ads/consent_question.h"

#include "app/texts/localization.h"
#include "services/consent_form.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/ui_manager.h"
#include "world/flights/player_career.h"

namespace game {

// Both answers look alike, and to close the question means no.
void ConsentQuestion::Show() {
    auto question = std::make_shared<GenericPopupContext>();
    question->Title.SetValue(Localization::Get("consent_title"));
    question->TopText.SetValue(Localization::Get("consent_message"));
    question->BottomText.SetValue(Localization::Get("consent_change"));
    for (auto [text, yes] : {std::pair("consent_no", false), {"consent_yes", true}}) {
        auto key = question->PopupButtons.emplace_back(std::make_shared<ButtonFullModel>());
        key->ButtonTitle.SetValue(Localization::Get(text));
        key->ButtonStyle.SetValue("blue");
        // Each key takes its own copy of the answer, as the loop variable is gone by the time of
        // the click.
        key->OnClick.Add(nullptr, [yes] { Consent::Answer(yes); });
    }
    question->HidePopupAction = {nullptr, [] {
        // Runs for every way of closing, so an answer already given by a key must not be
        // overwritten with no.
        if (!Consent::IsAnswered()) Consent::Answer(false);
        AnnoyingPopupsManager::DequeuePopup();
    }};
    UI()->ShowGenericPopup(question);
}

// A first evening is for flying.
class ConsentAnnoyingPopupProvider : public AnnoyingPopupProviderBase {
public:
    bool CanShowPopup() override {
        constexpr int routesBefore = 4;
        auto player = PlayerCareer::Current();
        // Without a career there is no question yet. Once answered, either way, it doesn't come up
        // again from here.
        return player && player->Routes() >= routesBefore && !Consent::IsAnswered();
    }
private:
    void ShowPopup() override { ConsentQuestion::Show(); }
};
[[maybe_unused]] static const auto beforeConsent =
    AnnoyingPopupsManager::Join<ConsentAnnoyingPopupProvider>(AnnoyingPopupsManager::Turn::Consent);

}  // namespace game
