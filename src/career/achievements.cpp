#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "career/player_data.h"
#include "foundation/app_utils.h"
#include "services/r_analytics.h"

namespace game {

int AchievementInfo::Reached(int progress) const {
    int level = 0;
    while (level < 3 && progress >= m_data->Value(level)) ++level;
    return level;
}
bool AchievementInfo::Update(int progress) {
    m_progress = progress;
    const int before = std::exchange(m_reached, Reached(progress));
    currProgress = progress;
    targetProgress = m_data->Value(NextLevel());
    reward = m_data->Reward(NextLevel());
    hasToCollect = m_reached > int(status);
    normalizedProgress = float(progress) / float(std::max(1, targetProgress));
    return m_reached > before;
}
void AchievementInfo::UnlockNextLevel() {
    if (IsCompleted()) return;
    status = LevelStatus(int(status) + 1);
    Update(m_progress);
    AchievementUpdated(*this);
}

std::string AchievementInfo::title() const { return Localization::Get(LocalizationKeys::Achievements::GetTitleKeyByID(id)); }
std::string AchievementInfo::desc() const {
    const int target = m_data->Value(NextLevel());
    const std::string text = Localization::Get(LocalizationKeys::Achievements::GetDescKeyByID(id));
    return m_data->Label == "TIME_HOUR" ? Format(text, target / 3600)
        : m_data->Label == "CURRENCY"   ? Format(text, AppUtils::FormatPrettyCurrencies(target))
                                        : Format(text, target);
}
std::string AchievementInfo::AsText(int value) const {             // "3.5 of 5" hours: no more decimals than there are
    return m_data->Label == "TIME_HOUR" ? Format(Culture::Device(), "{0:0.##}", double(value) / 3600)
                                        : AppUtils::FormatPrettyCurrencies(value);
}

// ---- All of them ------------------------------------------------------------------------------------------------------------------------
static Rules::Achieved Achieved(const PlayerData& player) {
    Rules::Achieved all{player.HubCount(), player.patentsData, player.genericStatistic, {}, {}};
    all.licenses.insert(all.licenses.end(), player.patentsZeroData.begin(), player.patentsZeroData.end());
    for (auto& [id, record] : player.aircraftStatistic) all.airplanes.push_back(record);
    for (auto& [id, record] : player.airportsStatistic) all.airports.push_back(record);
    return all;
}
void PlayerData::InitAchievements(const OrderedMap<std::string, int>& levels) {
    const auto achieved = Achieved(*this);
    for (auto& data : m_tables->achievementData) {
        auto level = levels.find(data->AchievementID);
        userAchievements.emplace_back(data, AchievementInfo::LevelStatus(level == levels.end() ? 0 : std::clamp(level->second, 0, 3)))
            .Update(Rules::ProgressOf(*m_tables, *data, achieved));
    }
}
void PlayerData::CheckAchievements() {
    if (IServer::current && IServer::current->isTutorial) return;
    const auto achieved = Achieved(*this);
    for (auto& data : m_tables->achievementData) {
        auto* info = GetAchievementInfo(data->AchievementID);
        if (!info || !info->Update(Rules::ProgressOf(*m_tables, *data, achieved))) continue;
        RAnalytics::DesignEvents("ACHIEVEMENT", "Gain", info->id, std::to_string(Level()));
        AchievementInfo::AchievementUnlocked(*info);
    }
}
void PlayerData::PatchAchievements(const TitleData& titleData, bool isPatch) {
    if (isPatch && titleData.contains("Achievements"))
        for (auto& data : m_tables->achievementData) if (auto* info = GetAchievementInfo(data->AchievementID)) info->Patch(data);
}
AchievementInfo* PlayerData::GetAchievementInfo(const std::string& id) {
    for (auto& info : userAchievements) if (info.id == id) return &info;
    return nullptr;
}
int PlayerData::GetCollectableAchievementsCount() const {
    return int(std::ranges::count_if(userAchievements, &AchievementInfo::hasToCollect));
}
int PlayerData::GetTotCollectableAchievementsCount() const {
    int levels = 0;
    for (auto& info : userAchievements) levels += std::max(0, info.GetCollectableCount());
    return levels;
}

}  // namespace game
