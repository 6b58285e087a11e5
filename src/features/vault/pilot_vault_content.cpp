#include "features/vault/pilot_vault_content.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "backend/titledata/shop_data.h"
#include "features/economy/resource_views.h"
#include "foundation/app_utils.h"
#include "ui/application_context.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/ui_manager.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(PilotVaultIconView)
COMPONENT(PilotVaultProgressBarView)
COMPONENT(PilotVaultButtonView)
COMPONENT(PilotVaultContent, UIContent)

using enum PilotVaultState;

void PilotVaultIconView::Set(PilotVaultState state) {
    m_image->SetSprite(state == allToClaim                ? m_filledSprite
            : state == allClaimed || state == freeClaimed ? m_claimedSprite
                                                          : m_defaultSprite);
    if (m_light) m_light->SetActive(state == allToClaim);
}

void PilotVaultProgressBarView::Set(const VaultServerData& vault) {
    const int points = vault.state.Points, limit = std::max(1, vault.capacities.Limit());
    const float part = std::min(1.f, float(points) / float(limit));
    const PilotVaultState state = vault.State();
    m_fill->SetAnchors({0, 0}, {part, 1});
    const bool claimed = state == allClaimed || state == freeClaimed;
    m_fill->node->Get<Box>()->SetLook(claimed ? "bar.grey" : state == filling ? "bar.amber" : "bar.green");
    m_score->node->SetActive(!claimed);
    m_score->SetText(Format(Master::AppCulture, "{0:N0} / {1:N0}", points, limit));
    if (!m_divider) return;
    constexpr float halfWidth = 0.002f, least = 0.07f;                   // so that a small free part can be seen
    const float ends = std::max(float(vault.capacities.FreeCapacity) / float(limit) - halfWidth, least);
    m_divider->SetAnchors({ends, 0}, {ends + 2 * halfWidth, 1});
    for (auto& tick : {m_freeTick, m_premiumTick}) tick->node->SetActive(claimed);
    m_freeTick->node->Rectangle()->SetAnchors({0, 0}, {ends, 1});
    m_premiumTick->node->Rectangle()->SetAnchors({ends + 2 * halfWidth, 0}, {1, 1});
    m_premiumTick->SetName(state == allClaimed ? "check-circle" : "close-circle");
    m_premiumTick->SetColor(Look::NamedColor(state == allClaimed ? "green" : "red"));

    // It stands where nothing crosses it: neither the divider nor the end of what is filled.
    const std::array edges{0.f, std::min(ends, part), std::max(ends, part), 1.f};
    size_t widest = 0;
    for (size_t i : {1, 2}) if (edges[i + 1] - edges[i] > edges[widest + 1] - edges[widest]) widest = i;
    m_score->node->Rectangle()->SetAnchors({edges[widest], 0}, {edges[widest + 1], 1});
    m_score->SetColor(Look::NamedColor(edges[widest + 1] <= part ? "ink" : "text"));
}

// ---- Its two keys -----------------------------------------------------------------------------------------------------------------------

void PilotVaultButtonView::ShowOffer(bool show) {
    m_price->node->SetActive(show);
    m_part->node->SetActive(show);
    m_gain->node->Parent()->SetActive(show);
    m_word->node->SetActive(!show);

    constexpr float wholeOffer = 268, oneWord = 120;   // units high
    node->Get<LayoutElement>()->Set(1, {.min = show ? wholeOffer : oneWord});
}
void PilotVaultButtonView::Set(const Offer& offer, Callback<> onClick) {
    ShowOffer(true);
    m_price->SetText(offer.price);
    m_part->SetText(offer.part);
    m_gain->SetText(offer.gain);
    node->Get<Box>()->SetLook(offer.look);
    m_button->SetInteractable(offer.interactable);
    m_button->Init(std::move(onClick));
}
void PilotVaultButtonView::SetWord(const std::string& word) {
    ShowOffer(false);
    m_word->SetText(word);
    m_button->SetInteractable(false);
}

static std::string PartOf(int part, int all) {
    std::string text = Localization::Get("pilot_vault_percent_value");
    if (auto place = text.find("{}"); place != text.npos)
        text.replace(place, 2, std::to_string(RoundToInt(100 * float(part) / float(std::max(1, all)))));
    return text;
}
static std::string Gain(int amount) {
    return Localization::Get("pilot_vault_claim") + " " + ResourceViewManager::Price(CurrencyType::SC, amount);
}

static std::string PriceOf(const ShopItemData& key) {
    return ResourceViewManager::Price(key.Cost.PaymentType == PurchaseType::HC ? CurrencyType::HC : CurrencyType::SC, key.Cost.Price);
}

void PilotVaultContent::FillKeys(const VaultServerData& vault) {
    const PilotVaultState state = vault.State();
    const bool full = state == allToClaim;
    auto* key = VaultManager::GetPremiumItemData();
    m_premium->node->SetActive(key != nullptr);
    const bool paid = vault.state.HasPremium;         // whoever has the key gets everything, and the free part with it
    m_free->node->SetActive(!paid);
    if (state == allClaimed || state == freeClaimed || state == timePassed) {
        const std::string claimed = Localization::Get("pilot_vault_claimed"), late = Localization::Get("pilot_vault_time_passed");
        m_free->SetWord(state == timePassed ? late : claimed);
        m_premium->SetWord(state == timePassed ? late : state == allClaimed ? claimed : Localization::Get("pilot_vault_lost"));
        return;
    }
    const auto& room = vault.capacities;
    m_free->Set({.price = Localization::Get("pilot_vault_free"),
                    .part = PartOf(room.FreeCapacity, room.Limit()),
                    .gain = Gain(room.FreeCapacity),
                    .look = "key.green",
                    .interactable = full},
        {this, &PilotVaultContent::AskForFreePart});

    if (!key) return;                                 // green collects, yellow spends, as everywhere
    m_premium->Set({.price = paid ? Localization::Get("pilot_vault_premium") : PriceOf(*key),
                    .part = PartOf(room.Limit(), room.Limit()),
                    .gain = Gain(room.Limit()),
                    .look = paid ? "key.green" : "key.yellow",
                    .interactable = full},
                   {this, [] { VaultManager::Instance().BuyPremium(); }});
}

// It opens only once, so he is asked.
void PilotVaultContent::AskForFreePart() {
    auto popup = std::make_shared<GenericPopupContext>();
    popup->Title.SetValue(Localization::Get("pilot_vault_name"));
    popup->TopText.SetValue(Localization::Get("attentionPilotVaultPopup"));
    auto add = [&](const char* title, const std::string& price, const char* style, void (VaultManager::*action)()) {
        auto& button = *popup->PopupButtons.emplace_back(std::make_shared<ButtonFullModel>());
        button.ButtonTitle.SetValue(Localization::Get(title));
        button.ButtonIconText.SetValue(price);
        button.ButtonStyle.SetValue(style);
        button.OnClick.Add(&VaultManager::Instance(), action);
    };
    add("pilot_vault_free", "", "green", &VaultManager::ClaimReward);
    if (auto* key = VaultManager::GetPremiumItemData()) add("pilot_vault_premium", PriceOf(*key), "price", &VaultManager::BuyPremium);
    uiManager()->ShowGenericPopup(popup);
}

// ---- The page ---------------------------------------------------------------------------------------------------------------------------

void PilotVaultContent::Open() {
    if (auto page = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate("PilotVaultContent")) page->Show();
}
void PilotVaultContent::ContentDidLoad() {
    m_closeButton->Init({this, &PilotVaultContent::HideAndUnload});
    m_help->Init({this, [this] { ShowLesson(true); }});
    m_lessonButton->Init({this, [this] { ShowLesson(false); }});
    VaultManager::Instance().OnVaultChanged.Add(this, &PilotVaultContent::Refresh);
    Every(1, 1, &PilotVaultContent::ShowTime, Clock::Real);
}
void PilotVaultContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Refresh();
    VaultManager::Instance().TryRefreshStates();
}
bool PilotVaultContent::ContentBackNavigation() {
    if (m_lesson->BlocksRaycasts()) ShowLesson(false); else HideAndUnload();
    return true;
}
void PilotVaultContent::ShowLesson(bool show) {
    Tweens::Fade(m_lesson, show ? 1 : 0, 0.16f);
    m_lesson->SetBlocksRaycasts(show);
}

void PilotVaultContent::Refresh() {
    const auto& vault = VaultManager::Instance().GetServerData();
    const PilotVaultState state = vault ? vault->State() : timePassed;
    const bool isEmptied = std::exchange(m_wasFull, state == allToClaim) && !m_wasFull;
    // what came out is shown elsewhere, or its days are over
    if (!vault || isEmptied) return m_isFilled ? HideAndUnload() : void();
    m_isFilled = true;
    m_icon->Set(state);
    m_progressBar->Set(*vault);
    m_inTheVault->node->Parent()->SetActive(state != allClaimed && state != freeClaimed);
    m_inTheVault->SetText(Localization::Labelled(
        Localization::Get("pilot_vault_in_the_vault"), ResourceViewManager::Price(CurrencyType::SC, vault->state.Points)));
    const bool hasChosen = vault->state.HasPremium;    // its key is bought: there is one thing left to do
    m_help->node->SetActive(!hasChosen);
    m_newsBox->SetActive(!hasChosen && (state == allToClaim || state == filling));
    m_newsBox->Get<Box>()->SetLook(state == allToClaim ? "inner.green" : "inner");
    m_news->SetText(Localization::Get(state == allToClaim ? "pilot_vault_claim_both" : "pilot_vault_fill_in_to_collect"));
    FillKeys(*vault);
    ShowTime();
}
void PilotVaultContent::ShowTime() {
    const auto& vault = VaultManager::Instance().GetServerData();
    if (!vault) return;
    const int left = vault->EndsIn();
    m_endsIn->node->Parent()->SetActive(left > 0 && !vault->state.HasPremium);       // what is paid for waits for him
    m_endsIn->SetText(AppUtils::FormatPrettyTimeCeil(left));
    if (left <= 0 && !std::exchange(m_hasEnded, true)) VaultManager::Instance().TryRefreshStates();
}

}  // namespace game
