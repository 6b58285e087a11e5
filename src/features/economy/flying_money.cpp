#include "features/economy/flying_money.h"

#include "career/player_wallet.h"
#include "engine/ui_kit.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "foundation/singleton.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(FlyingMoney, UIContent)

struct OnItsWay : Singleton<OnItsWay> {};              // whose money the purse doesn't show

static std::optional<CurrencyType> MoneyIn(const Reward& reward) {
    const bool isMoney = reward.clientRewardType >= RewardType::SC && reward.clientRewardType <= RewardType::PP;
    return isMoney ? std::optional(CurrencyType(int(reward.clientRewardType))) : std::nullopt;
}
void FlyingMoney::Hold(const std::vector<Reward>& rewards) {
    auto player = PlayerWallet::Current();
    for (auto& reward : rewards)
        if (auto currency = MoneyIn(reward); currency && player)
            player->HideFromCurrencyBar(&OnItsWay::Instance(), *currency, RoundToInt(reward.value));
}
static void Reveal(CurrencyType currency, int amount) {
    if (auto player = PlayerWallet::Current()) player->RevealOnCurrencyBar(&OnItsWay::Instance(), currency, amount);
}

void FlyingMoney::Launch(const Node& cards) {
    constexpr int most = 8;                           // of one card
    constexpr float between = 0.035f;                 // seconds
    Ref<FlyingMoney> sky;
    for (auto& card : cards.GetAllBelow<RewardItemView>()) {
        const auto currency = MoneyIn(card->Shown());
        if (!currency) continue;
        const int amount = RoundToInt(card->Shown().value);
        const Ref<Node> purse = PlaceInPurse ? PlaceInPurse(*currency) : Ref<Node>();
        if (purse && !sky) sky = ApplicationContext::current()->ui()->LoadContentExtraFromTemplate<FlyingMoney>("FlyingMoney");
        if (!purse || !sky) {
            Reveal(*currency, amount);
            continue;
        }
        for (int i = 0; i < std::clamp(amount, 1, most); ++i) {
            const Callback<> count{nullptr, [=] { Reveal(*currency, amount); }};     // it counts from the first one on
            sky->Fly(*currency, card->node->Position(), purse, between * float(i), i ? Callback<>() : count);
        }
    }
    if (sky) sky->ShowImmediately();
}

// Out of the card in all directions, then in a curve to the purse.
void FlyingMoney::Fly(CurrencyType currency, Vec3 from, const Ref<Node>& to, float after, Callback<> landed) {
    constexpr float spread = 150, seconds = 0.7f;     // units
    Node& coin = Instantiate(*m_coin, node);
    coin.Get<Label>()->SetText(std::string("<sprite name=\"") + ResourceViewManager::Icon(currency) + "\">");
    coin.SetPosition(from);
    coin.SetActive(false);

    const float scale = node->ToWorld()[0][0], angle = 2.4f * float(m_flying++);     // the golden angle: no two take the same way
    const Vec3 out = from + Vec3(std::cos(angle), std::sin(angle), 0) * spread * scale;
    Tweens::Value(&coin, 0, 1, seconds, [coin = Ref(&coin), from, out, to](float part) {
        coin->SetActive(true);
        const Vec3 there = to ? to->Position() : out, first = glm::mix(from, out, std::min(1.f, part * 2.5f));
        coin->SetPosition(glm::mix(first, there, part * part * (3 - 2 * part)));
        coin->SetLocalScale(Vec3(1.1f - 0.5f * part));
    }).SetEase(Ease::InSine).SetDelay(after).OnComplete(this, [this, landed, coin = Ref(&coin)] {
        if (coin) coin->Destroy();
        landed();
        Landed();
    });
}
void FlyingMoney::Landed() { if (--m_flying == 0) Hide(); }

}  // namespace game
