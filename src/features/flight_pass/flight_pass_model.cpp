/*
 * Works out from the season's levels and the player's experience what is reached, what can be
 * claimed and how full the current level is. The constructor copies the season's data, sorts the
 * levels and runs UpdateFlightPassProgress, which has to run again whenever experience, the pass
 * or a claim changes, since the public sums are stored and not computed on reading. The index
 * methods rely on the order of the levels.
 */
#include "features/flight_pass/flight_pass_model.h"

namespace game {

FlightPassModel::FlightPassModel(const FlightPassData& season)
    : SeasonNumber(season.seasonNumber), SeasonStartTime(season.from), SeasonEndTime(season.to), SeasonName(season.seasonName),
      PremiumProductId(season.premiumProductId), PremiumValue(season.premiumValue), IsPremiumPass(season.isPremium), Levels(season.levels),
      TotalRewards(season.totalRewards), SeasonExp(season.currentXp) {
    // Sorted before the first update, because that takes the neighbour in the list for the level
    // before.
    std::ranges::stable_sort(Levels, {}, &Level::levelId);
    UpdateFlightPassProgress();
}

void FlightPassModel::UpdateFlightPassProgress(int seasonXp) {
    SeasonExp = seasonXp;
    UnclaimedLevelsAmount = 0;
    UnclaimedRewards.clear();
    for (auto& level : Levels) {
        if (level.requiredXp > SeasonExp) continue;
        level.isCompleted = true;
        // A level reached while he has the pass stays open for him when the pass is gone; see
        // IsOpen.
        level.isKept |= IsPremiumPass;
        if (!IsClaimable(level)) continue;
        ++UnclaimedLevelsAmount;
        UpdateUnclaimedRewards(UnclaimedRewards, level);
    }
    // Without levels the next index is -1, which must not be used below.
    if (Levels.empty()) return;

    const auto next = size_t(NextUncompletedIndex());
    // For levels at 100, 250 and 450 and an experience of 300, next is 2 and before is 250, so the
    // bar shows 50 of 200. At 500 next stays 2 and the clamp holds it at 200 of 200.
    const int before = next ? Levels[next - 1].requiredXp : 0;
    LevelRequiredExp = Levels[next].requiredXp - before;
    LevelCurrentExp = std::clamp(SeasonExp - before, 0, std::max(0, LevelRequiredExp));
    IsPremiumLevel = Levels[next].isPremium;
}

// Marks the levels but leaves UnclaimedRewards and the count as they were; the caller has to run
// UpdateFlightPassProgress afterwards.
std::vector<Reward> FlightPassModel::ClaimRewards(const std::vector<int>& levelIds) {
    std::vector<Reward> rewards;
    for (int id : levelIds)
        for (auto& level : Levels) {
            if (level.levelId != id) continue;
            level.isClaimed = true;
            UpdateUnclaimedRewards(rewards, level);
        }
    return rewards;
}
void FlightPassModel::UpdateUnclaimedRewards(std::vector<Reward>& rewards, const Level& level) {
    for (auto& reward : level.rewards) {
        // The type alone tells rewards apart: 50 and 30 of one type become a single entry of 80.
        auto known = std::ranges::find(rewards, reward.clientRewardType, &Reward::clientRewardType);
        if (known == rewards.end()) rewards.push_back(reward);
        else known->value += reward.value;
    }
}

int FlightPassModel::LastCompletedLevelIndex() const {
    // Searched from the end, so a gap below the highest completed level makes no difference.
    int index = int(Levels.size()) - 1;
    while (index >= 0 && !Levels[size_t(index)].isCompleted) --index;
    return index;
}
const FlightPassLevelData* FlightPassModel::LastCompleted() const {
    const int index = LastCompletedLevelIndex();
    return index < 0 ? nullptr : &Levels[size_t(index)];
}
// Of five levels, none completed gives 0 and all completed gives min(5, 4), which is 4.
int FlightPassModel::NextUncompletedIndex() const { return std::min(LastCompletedLevelIndex() + 1, int(Levels.size()) - 1); }
const FlightPassLevelData* FlightPassModel::NextUncompleted() const {
    return Levels.empty() ? nullptr : &Levels[size_t(NextUncompletedIndex())];
}
const FlightPassLevelData* FlightPassModel::FindLevel(int levelId) const {
    auto level = std::ranges::find(Levels, levelId, &Level::levelId);
    return level == Levels.end() ? nullptr : &*level;
}

std::string FlightPassModel::Sky() const {
    std::string name;
    for (size_t at = SeasonName.find('_'); at != std::string::npos; at = SeasonName.find('_', at + 1)) {
        const size_t end = SeasonName.find('_', at + 1);
        // In "season_first_light" the first underscore is at 6 and the next at 12, so five letters
        // from 7 on are taken: "first". After the last underscore the rest is taken; what stands
        // before the first one is left out.
        std::string word = SeasonName.substr(at + 1, end == std::string::npos ? end : end - at - 1);
        // Two underscores in a row give an empty word, which has no first letter to change.
        if (!word.empty()) word[0] = char(std::toupper(word[0]));
        name += word;
    }
    return "Pictures/Seasons/" + name;
}

}  // namespace game
