// Warns of a stall before it comes, and keeps the nose from going too high.
#include "app/texts/localization.h"
#include "flight/overlay/gui_message.h"
#include "flight/levels/level_live_base.h"
#include "flight/overlay/manager.h"
#include "flight/overlay/text_message_entity.h"
#include "world/rw_main.h"

#include <numeric>

namespace game {

void Level_LiveBase::OnFixedUpdate() {
    Level_Replay::OnFixedUpdate();
    if (!Started || Master::Replay || RW_Main::Activity->isChallenge()) return;
    if (ActiveAircraft->Stato == eAereoState::ATTERRAGGIO) CheckStallPredictionMessageClosed();
    else if (ActiveAircraft->Flies() && savesFromStall) CheckStallPredictionMessage();
    if (!Master::SimulationMode) StallAvoidance();
}

void Level_LiveBase::StallAvoidance() {
    const float nearStall = savesFromStall ? ActiveAircraft->GetCurrentNearToStallAngle(1.1f) : 0;

    // Who takes off too early hops, and with a higher nose the tail would hit the runway.
    constexpr float low = 8, clearOfTail = 350;        // metres above the ground; an Euler angle: ten degrees up
    const bool mayHitTail = ActiveAircraft->Altitude < low && !ComesDownAt();
    ActiveAircraft->limitAsseV = std::max({nearStall, highestNose, mayHitTail ? clearOfTail : 0});
}

void Level_LiveBase::CheckStallPredictionMessageClosed() { if (m_stallWarningMSG->isVisible) Manager::instance->GUIMessage->HideMessage(); }

void Level_LiveBase::CheckStallPredictionMessage() {
    const Aircraft& plane = *ActiveAircraft;
    auto box = Manager::instance->GUIMessage;
    const float speed = plane.Velocita, change = (speed - std::exchange(m_prevSpeed, speed)) / Time::dt, slow = plane.GetNearToStallSpeed();
    if (change < DEC_TRESH) {
        if (m_speedSamples.size() >= size_t(STALL_WARN_SAMPL_SECS)) m_speedSamples.erase(m_speedSamples.begin());
        m_speedSamples.push_back(speed);
    } else m_speedSamples.clear();

    // Who loses it slowly is warned, too.
    const float mean = m_speedSamples.empty() ? speed : std::accumulate(m_speedSamples.begin(), m_speedSamples.end(), 0.f) / float(m_speedSamples.size());
    const bool losesFast = m_speedSamples.size() >= 2 && mean + change * STALL_WARN_PREDICT_INTERVAL_SECS < slow;
    const bool isSlow = speed < slow && change < 0.1f;
    const bool hears = box && !plane.AutoPilot.hasControl() && !plane.Stallo && plane.Altitude > STALL_WARN_MIN_ALTITUDE;
    if (hears && (losesFast || isSlow) && Time::real - m_warningShownAt > STALL_WARN_REPEAT_SECS) {
        m_warningShownAt = Time::real;
        box->skipMessage();
        const bool hasPower = ActiveAircraft->powerResult.numberOfEngineWord > 0;
        if (!hasPower) TextMessageEntity::CreateLocalized("msg_mss_stall_sol1", {.character = TextMessageEntity::Teacher()})->Show();
        else {
            m_stallWarningMSG->text = Localization::Get(m_stallWarningMSG->key);     // the texts may have come after this level
            m_stallWarningMSG->Show();
        }
    }
    if (box && change > ACC_TRESH && m_stallWarningMSG->isVisible && speed > slow
        && Time::real - m_warningShownAt > STALL_WARN_DURATION_SECS)
        box->HideMessage();
}

}  // namespace game
