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
    m_key->Init({this, [this, variant] { if (m_data.IsMultiOffer()) ShowOffer(); else OfferPacksManager::Instance().Buy(variant); }});
    node->Get<UIBaseButton>()->Init({this, &ShopOfferPackView::ShowOffer});
}
void ShopOfferPackView::ShowOffer() { OfferPacksManager::Instance().ShowOfferPacksContent(OfferPlacementType::Shop, {m_data}); }

void ShopOfferPacksContainer::Initialize(Callback<> onInitialized) {
    m_loadingIndicator->SetActive(true);
    const Callback<const OfferPacksManager::Packs&> show{this, [=, this](const OfferPacksManager::Packs& packs) {
        m_loadingIndicator->SetActive(false);
        m_cards->Clear();
        for (auto& pack : packs) {
            if (pack.Variants.empty()) LogError("Offer " + pack.OfferId + " has no variants");
            else Instantiate<ShopOfferPackView>(*m_card, m_cards.Get()).Initialize(pack);
        }
        onInitialized();
    }};
    OfferPacksManager::Instance().GetOfferPacksDataForPlacement(
        OfferPlacementType::Map, show, {this, [this] { m_loadingIndicator->SetActive(false); }});
}

}  // namespace game
