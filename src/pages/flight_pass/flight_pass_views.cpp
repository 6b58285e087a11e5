#include "pages/flight_pass/flight_pass_views.h"

#include "app/texts/localization.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "features/economy/shop_manager.h"
#include "features/flight_pass/flight_pass_manager.h"
#include "features/quests/quest_views.h"
#include "features/skins/airplane_portrait.h"
#include "foundation/app_utils.h"
#include "layouts/fill.h"
#include "pages/flight_pass/flight_pass_main_screen.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(FlightPassLevelInformationView)
COMPONENT(FlightPassLevelBadgeView)
COMPONENT(FlightPassBanner)
COMPONENT(FlightPassContainer)
COMPONENT(BigReward)
COMPONENT(FlightPassPrize)
COMPONENT(FlightPassCollectRewardContainer)
COMPONENT(FlightPassLevelRewardPreview)
COMPONENT(FlightPassPanelView)


// ---- Levels -----------------------------------------------------------------------------------------------------------------------------

void FlightPassLevelInformationView::Setup(const FlightPassLevelData& level) {
    auto* season = Pass().FlightPassModel();
    const bool ready = season && season->IsClaimable(level);
    m_levelId = level.levelId;
    node->Get<Box>()->SetLook(ready ? "season.level.ready" : level.isPremium ? "season.premium" : "season.level");
    m_locker->SetActive(season && !season->IsOpen(level));
    m_hintToCollect->SetActive(ready);
    m_collectedCheck->SetActive(level.isClaimed);

    m_rewards->Clear();
    Fill<Reward>(*m_rewards, level.rewards.size() > 1 ? *m_smallReward : *m_reward, level.rewards);
    m_rewards->Get<CanvasGroup>()->SetAlpha(level.isClaimed ? 0.45f : 1);
}
void FlightPassLevelInformationView::ShowChosen(int levelId) { Tweens::Fade(m_selection, levelId == m_levelId, 0.2f); }
void FlightPassLevelInformationView::OnSelect() { node->GetAbove<FlightPassMainScreenView>()->SelectLevel(m_levelId); }

void FlightPassLevelBadgeView::Setup(const FlightPassLevelData& level) {
    m_number->SetText(std::to_string(level.number));
    m_plate->SetLook(level.isCompleted ? "season.number.done" : "season.number");
}

void FlightPassBanner::Setup(const FlightPassStretch& stretch) {
    m_stretch = stretch;
    m_hidden = -1;
    node->Get<Box>()->SetLook(stretch.isPremium ? "season.banner.premium" : "season.banner");
    auto caption = node->Get<Caption>();
    caption->SetIcon(stretch.isPremium ? "crown" : "airplane");
    caption->SetText(Localization::Get(stretch.isPremium ? "page_with_premium" : "flightpass_for_everybody"));
    node->Rectangle()->SetSize(0, stretch.width);
}
void FlightPassBanner::KeepWordsInSight(float edge) {
    const float hidden = std::clamp(edge - m_stretch.from, 0.f, m_stretch.width);
    if (std::exchange(m_hidden, hidden) == hidden) return;               // as all are but the one at the edge

    constexpr float margin = 24;
    auto line = node->Get<HorizontalLayout>();
    const float words = Layout::SizesOf(*node->Rectangle(), 0).preferred - line->Padding().x;
    line->SetPadding({std::clamp(hidden + margin, margin, std::max(margin, m_stretch.width - words)), 0, margin, 0});
}

// ---- All of them ------------------------------------------------------------------------------------------------------------------------

void FlightPassContainer::RefreshView(const FlightPassModel& season) {
    const int reached = season.LastCompletedLevelIndex(), seen = std::exchange(LevelSeen, reached);
    const bool goesOn = std::exchange(SeasonSeen, season.SeasonNumber) == season.SeasonNumber && seen < reached;
    m_rows->SetSize(0, PlaceOf(int(season.Levels.size())) + m_margin);
    ShowLevels(season, goesOn ? seen : reached);
    Tweens::Kill(m_airplane.Get());
    if (!goesOn) return Fly(BehindLevel(reached));

    Tweens::Value(m_airplane, BehindLevel(seen), BehindLevel(reached), 0.6f, [this](float place) { Fly(place); }).SetEase(Ease::InOut)
        .OnComplete(this, [this, reached] { if (auto* now = Pass().FlightPassModel()) ShowLevels(*now, reached); });
}
void FlightPassContainer::ShowLevels(const FlightPassModel& season, int reached) {
    auto levels = season.Levels;
    for (size_t i = size_t(reached + 1); i < levels.size(); ++i) levels[i].isCompleted = false;
    Fill(*m_levels, *m_levelView, levels);
    Fill(*m_numbers, *m_badgeView, levels);

    constexpr float between = 10;
    std::vector<FlightPassStretch> stretches;
    for (size_t i = 0; i < levels.size(); ++i) {
        if (!i || levels[i].isPremium != levels[i - 1].isPremium)
            stretches.push_back({levels[i].isPremium, m_margin + m_step * float(i), -between});
        stretches.back().width += m_step;
    }
    Fill(*m_banners, *m_banner, stretches);
    m_lookedFrom = -1;
}

// Not over the number, but on its way to the next one.
float FlightPassContainer::BehindLevel(int level) const {
    constexpr float behind = 100;
    return level < 0 ? m_margin : PlaceOf(level) + behind;
}
void FlightPassContainer::Fly(float place) {
    m_airplane->SetAnchoredPosition({place, m_airplane->AnchoredPosition().y});
    m_flown->SetSize(0, place - m_flown->AnchoredPosition().x);
}

void FlightPassContainer::ShowChosen(int levelId) {
    for (auto& level : m_levels->GetAllBelow<FlightPassLevelInformationView>()) level->ShowChosen(levelId);
}
void FlightPassContainer::LookAt(int level, Animate animate) {
    const float view = node->Rectangle()->Size().x, most = std::max(0.f, m_rows->Size().x - view);
    node->Get<ScrollRect>()->Stop();
    Tweens::Move(
        m_rows, {-std::clamp(PlaceOf(level) - view / 2, 0.f, most), m_rows->AnchoredPosition().y}, animate == Animate::Yes ? 0.6f : 0)
        .SetEase(Ease::InOut);
}
void FlightPassContainer::OnLateUpdate() {
    const float from = -m_rows->AnchoredPosition().x;
    if (std::exchange(m_lookedFrom, from) == from) return;
    for (auto& banner : m_banners->GetAllBelow<FlightPassBanner>()) banner->KeepWordsInSight(from);
}

// ---- The chosen one ---------------------------------------------------------------------------------------------------------------------

void BigReward::Setup(const Reward& reward) {
    m_reward = reward;
    auto view = ResourceViewManager::GetRewardViewData(reward);
    m_picture->SetSprite(view && !view->Picture.empty() ? Resources::Load<Sprite>(view->Picture) : nullptr);
    m_amount->SetText(view && reward.value > 1 ? view->VisibleRewardAmount : "");
    const bool paint = reward.clientRewardType == RewardType::AirplaneSkin;
    m_picture->node->SetActive(!paint);
    m_airplane->node->SetActive(paint);
    if (paint) ShowPaint();
}
Task<> BigReward::ShowPaint() {
    const Ref<BigReward> self = this;
    const std::string skinId = m_reward.itemId;
    m_airplane->SetTexture(nullptr), m_airplane->SetAlpha(0);
    auto portrait = co_await AirplanePortrait::Take(skinId);
    if (!self || m_reward.itemId != skinId) co_return;
    m_picture->node->SetActive(!portrait);            // a drawing of it, without the paint
    if (!portrait) co_return;
    m_airplane->SetTexture(portrait);
    Tweens::Fade(m_airplane, 1, 0.24f);
}
void BigReward::ShowInformation() { ShopManager::ShowResourceDetails(m_reward, *node->Rectangle()); }

void FlightPassPrize::Setup(const Reward& reward) {
    auto view = ResourceViewManager::GetRewardViewData(reward);
    m_name->SetText(view ? view->Name : "");
    m_description->SetText(view ? view->Description : "");
}

void FlightPassLevelRewardPreview::Show(const FlightPassModel& season, const FlightPassLevelData& level, Animate animate) {
    m_badge->Setup(level);
    m_collectReward->RefreshView(season, level);
    const bool other = std::exchange(m_shown, level.levelId) != level.levelId;
    if (!other || animate == Animate::No) return ShowRewards(level);
    Tweens::Fade(m_words, 0, 0.08f);
    Tweens::Fade(m_stage, 0, 0.08f).OnComplete(this, [this, level] { if (level.levelId == m_shown) ShowRewards(level); });
}
void FlightPassLevelRewardPreview::ShowRewards(const FlightPassLevelData& level) {
    Fill<Reward>(*m_stage->node, *m_bigReward, level.rewards);
    Fill<Reward>(*m_prizes, *m_prize, level.rewards);
    for (auto& group : {m_stage, m_words}) Tweens::Fade(group, 1, 0.24f);
}

void FlightPassCollectRewardContainer::RefreshView(const FlightPassModel& season, const FlightPassLevelData& level) {
    const auto waiting = std::ranges::count_if(season.Levels, [&](auto& each) { return season.IsClaimable(each); });
    auto& shown = level.isClaimed        ? m_collected
                  : !season.IsOpen(level) ? m_lockedPremium
                  : !level.isCompleted    ? m_locked
                  : waiting > 1           ? m_multi
                                          : m_single;
    for (auto& key : {m_locked, m_lockedPremium, m_collected, m_single, m_multi}) key->SetActive(key == shown);
    m_expToUnlock->SetText(Format("{0} <sprite name=\"{1}\">", AppUtils::FormatPrettyCurrencies(level.requiredXp - season.SeasonExp),
        RewardViewConfig::GetRewardIcon(RewardType::Xp)));
}
void FlightPassCollectRewardContainer::Collect() { Pass().CollectReward(); }
void FlightPassCollectRewardContainer::GetPass() { ShopManager::Instance().ShowShop(ShopCategoryType::ShopPacc); }

// ---- The way there ----------------------------------------------------------------------------------------------------------------------

void FlightPassPanelView::OnCreate() {
    Pass().OnCreateFlightPassModel.Add(this, &FlightPassPanelView::Refresh);
    Pass().OnRefreshFlightPassModel.Add(this, &FlightPassPanelView::Refresh);
    Refresh();
}
void FlightPassPanelView::Refresh() {
    auto* season = Pass().FlightPassModel();
    auto* next = season ? season->NextUncompleted() : nullptr;
    m_tile->SetActive(next && FlightPassManager::IsActive());
    if (!next) return;
    const bool isOver = next->isClaimed;               // the last one, too: nothing waits any more
    m_tile->Get<Box>()->SetLook(season->IsPremiumLevel ? "season.tile.premium" : "tile");
    m_forWhom->SetName(isOver ? "check" : season->IsPremiumLevel ? "crown" : "airplane");
    m_forWhom->SetColor(Color(isOver ? "green" : season->IsPremiumLevel ? "amber" : "soft"));
    Fill<Reward>(*m_rewards, *m_reward, next->rewards);
    m_rewards->Get<CanvasGroup>()->SetAlpha(isOver ? 0.45f : 1);
    m_progressBar->SetValue(float(season->LevelCurrentExp) / float(std::max(1, season->LevelRequiredExp)), 0.5f);
    m_toCollect->SetCount(season->UnclaimedLevelsAmount);
}
void FlightPassPanelView::DisplayMainScreen() {
    ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate("FlightPassMainScreen")->Show();
}

}  // namespace game
