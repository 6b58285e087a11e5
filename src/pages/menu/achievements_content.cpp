#include "pages/menu/achievements_content.h"

#include "app/texts/localization.h"
#include "backend/client/player_utils_api.h"
#include "backend/client/server_playfab.h"
#include "career/ga_events.h"
#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(AchievementsContent, UIContent)

void AchievementsContent::ContentDidLoad() { m_backButton->Init({this, &AchievementsContent::Leave}); }
bool AchievementsContent::ContentBackNavigation() {
    RAnalytics::DesignEvents("ACHIEVEMENT", "Exit", GAEvents::PlayerLevel());
    Hide();
    return true;
}

void AchievementsContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    RAnalytics::DesignEvents("ACHIEVEMENT", "View", GAEvents::PlayerLevel());
    RAnalytics::DesignEvents("ACHIEVEMENT", "ViewFrom", GAEvents::GetCurrentMainView(), GAEvents::PlayerLevel());
    auto player = PlayerData::Current();
    if (!player) return;
    std::vector<AchievementInfo*> order;
    for (auto& achievement : player->userAchievements) order.push_back(&achievement);
    std::ranges::stable_sort(order, {}, [](auto* each) { return each->hasToCollect ? 0 : each->IsCompleted() ? 2 : 1; });
    m_rows->Clear();
    for (auto* achievement : order) FillRow(Instantiate(*m_row, m_rows.Get()), *achievement);
    if (auto scroll = m_rows->Parent()->Get<ScrollRect>()) scroll->SetNormalizedPosition({0, 1});
}

void AchievementsContent::FillRow(Node& row, AchievementInfo& achievement) {
    row.name = achievement.id;
    for (int level = 0; level < 3; ++level)
        row.Find("Levels")->Children()[size_t(level)]->Get<Box>()->SetLook(level < int(achievement.status) ? "window.lit" : "window");
    row.Find("Texts/Title")->Get<Label>()->SetText(achievement.title());
    row.Find("Texts/Goal")->Get<Label>()->SetText(achievement.desc());
    const bool done = achievement.IsCompleted(), collect = achievement.hasToCollect && !done;
    row.Find("Progress")->SetActive(!done && !collect);
    row.Find("Progress/Bar")->Get<ProgressBar>()->SetValue(achievement.normalizedProgress);
    row.Find("Progress/Count")->Get<Label>()->SetText(Format(Localization::Get("achiev_progress"), achievement.GetCurrProgress(), achievement.GetTargetProgress()));
    row.Find("Reward")->SetActive(!collect);
    row.Find("Reward")->Get<Label>()->SetText(done ? "<color=green><sprite name=check-circle></color>" : ResourceViewManager::Price(CurrencyType::HC, achievement.reward));
    auto key = row.Find("Collect")->Get<UIBaseButton>();
    key->node->SetActive(collect);
    key->SetLabelString(ResourceViewManager::Price(CurrencyType::HC, achievement.reward));
    key->Init({this, [this, id = achievement.id] { Collect(id); }});
}

void AchievementsContent::Collect(const std::string& id) {
    auto player = PlayerData::Current();
    auto* achievement = player->GetAchievementInfo(id);
    if (!achievement || !achievement->hasToCollect) return;
    ServerPlayFab::current()->playerUtilsAPI->UnlockAchievement(*achievement, {this, [id, reward = achievement->reward](auto&) {
        RAnalytics::DesignEvents("ACHIEVEMENT", "Redeem", id, GAEvents::PlayerLevel());
        RAnalytics::SourceResource(RAnalytics::Currencies::Hard, float(reward), RAnalytics::ItemTypes::Achievement, id);
    }});
    player->CheckAchievements();
    FillRow(*m_rows->Find(id), *achievement);
}

}  // namespace game
