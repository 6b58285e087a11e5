#include "flight/levels/level_comfort.h"

#include "aircraft/rough_air.h"
#include "aircraft/state_manager.h"
#include "app/static_conf.h"
#include "backend/titledata/skill_data.h"
#include "flight/levels/level_live.h"
#include "flight/scoring/score_manager.h"
#include "flight/overlay/text_message_entity.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(LevelComfort)

static constexpr float kRough = 0.7f;                  // below this comfort they begin to count
static constexpr float kPatience[] = {1, 6, 10};       // seconds, before each complaint
static constexpr float kCost[] = {0.1f, 0.3f, 0.5f};   // of the flight's comfort

bool LevelComfort::IsEmergency() const {
    auto* live = dynamic_cast<Level_Live*>(Level::ActiveLevel.Get());
    return live && live->mainSkill() && StaticConf::Skill::IsAltitudeOrAutopilot(live->mainSkill()->SkillID);
}

void LevelComfort::OnFixedUpdate() {
    auto plane = Level::ActiveLevel ? Level::ActiveLevel->ActiveAircraft : Ref<Aircraft>();
    auto state = StateManager::ActiveStateManager;
    if (!plane || !state || Master::Paused() || Master::Replay || Master::GameState != eGameState::PLAYING || !plane->Flies() ||
        IsEmergency())
        return;
    if (plane->AutoPilot.altOn() && plane->AutoPilot.hdgOn()) return;
    if (m_timerComfort > 1) {
        m_timerComfort = 0;
        ScoreManager::Instance().SetAcceleration(std::abs(state->AccelerationSelf.y));
        ScoreManager::Instance().SetRoll(std::abs(WrapAngle(state->AircraftEulerAngles.z)));
    } else m_timerComfort += Time::dt;

    // Who is pushed down by the air has to climb with all he has: nobody blames him for that.
    if (RW_Main::Activity->isChallenge() || state->Comfort >= kRough || InFallingAir(*plane)) {
        m_alertLevelTime = 0;
        m_alertLevel = m_alertLevelShowed = 0;
        return;
    }
    m_alertLevelTime += Time::dt;
    if (m_alertLevel < 3 && m_alertLevelTime > kPatience[m_alertLevel]) RaiseLevel();
}
void LevelComfort::RaiseLevel() {
    Level& level = *Level::ActiveLevel;
    level.marks.Comfort.Lose(kCost[m_alertLevel++], "cost_rough");
    // An exam practises stalls, and doesn't judge how one sits in it.
    if (RW_Main::Activity->isExam()) return;
    TextMessageEntity::CreateLocalized("gen_comfort_alert" + std::to_string(m_alertLevel), {.character = TextMessageEntity::Character::Crew,
                                       .urgency = TextMessageEntity::MessageUrgency::Moderate, .duration = 6})->Show();
    m_alertLevelShowed = m_alertLevel;
}

}  // namespace game
