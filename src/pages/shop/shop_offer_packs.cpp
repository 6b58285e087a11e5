#include "pages/shop/shop_offer_packs.h"

#include "app/texts/localization.h"
#include "features/offer_packs/offer_packs_content.h"
#include "layouts/fill.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(ShopOfferPackView)
COMPONENT(ShopOfferPacksContainer)

void ShopOfferPackView::Initialize(const OfferPackData& pack) {
    m_data = pack;
    const auto variant = OfferPackVariantModel::AllOf({pack})[0];
    Fill<Reward>(*m_things, *m_thing, variant.Items);
    m_name->SetText(Localization::Get(pack.Name));
    m_left->SetText(Format(Localization::Get("offer_purchases_left"), pack.PurchaseLimitLeft));
    m_discount->SetText(variant.DiscountText());
    m_discount->node->Parent()->SetActive(!variant.DiscountFormat.empty());
    m_timer->Initialize(pack.EndTimestamp);
    m_key->SetLabelString(pack.IsMultiOffer() ? Localization::Get("offer_choose") : variant.PriceText());
    for (auto& key : {m_key, node->Get<UIBaseButton>()}) key->Init({this, &ShopOfferPackView::ShowOffer});
}
void ShopOfferPackView::ShowOffer() { OfferPacksManager::Instance().ShowOfferPacksContent(OfferPlacementType::Shop, {m_data}); }

// Of the one that was bought there is less now.
void ShopOfferPacksContainer::OnCreate() { OfferPacksManager::Instance().OfferPackPurchased.Add(this, [this](auto&) { Fill(); }); }
void ShopOfferPacksContainer::Initialize(Callback<> onInitialized) {
    m_onInitialized = std::move(onInitialized);
    m_loadingIndicator->SetActive(true);
    Fill();
}
void ShopOfferPacksContainer::Fill() {
    const Callback<const OfferPacksManager::Packs&> show{this, [this](const OfferPacksManager::Packs& packs) {
        m_loadingIndicator->SetActive(false);
        m_cards->Clear();
        for (auto& pack : packs) {
            if (pack.Variants.empty()) LogError("Offer " + pack.OfferId + " has no variants");
            else Instantiate<ShopOfferPackView>(*m_card, m_cards.Get()).Initialize(pack);
        }
        m_onInitialized();
    }};
    OfferPacksManager::Instance().GetOfferPacksDataForPlacement(
        OfferPlacementType::Map, show, {this, [this] { m_loadingIndicator->SetActive(false); }});
}

}  // namespace game
