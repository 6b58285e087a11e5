#pragma once
#include "world/flights/player_career.h"

namespace game {

// Flies as long as this is there, and has learned nothing unless the test says so.
struct Novice : IUserLicensesDataProvider {
    bool hasLearned = false;
    Novice() { charterFleet = this; }
    ~Novice() override { charterFleet = nullptr; }
    Novice(const Novice&) = delete;
    std::vector<std::shared_ptr<SkillData>> GetSkillsAvailable() const override { return {}; }
    bool IsSkillAvailable(std::string_view) const override { return hasLearned; }
};

}  // namespace game
