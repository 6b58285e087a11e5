#include "flight/levels/taxi_steps.h"

#include "aircraft/state_manager.h"
#include "flight/levels/level_live_base.h"

namespace game {

LevelStep_ReachTaxiPoint::LevelStep_ReachTaxiPoint(Message message, int index, float tolerance)
    : LevelStep_ReachTaxiPoint(std::move(message), tolerance, Slower()) {
    m_taxiPointIndex = index;
}
LevelStep::Pool LevelStep_ReachTaxiPoint::Slower() {
    return TextMessagePool::Of(15, {"msg_mss_00_taxiway_tooSpeed_1", "msg_mss_00_taxiway_tooSpeed_2"});
}
Vec3 LevelStep_ReachTaxiPoint::Target() const { return Live()->GetTaxyWayPoint(m_taxiPointIndex); }
Vec3 LevelStep_ReachLastTaxiPoint::Target() const { return Live()->GetLastTaxiWayPoint(); }
void LevelStep_ReachTaxiPoint::Init() {
    LevelStep::Init();
    m_targetPos = Target();
}
void LevelStep_ReachTaxiPoint::checkForOtherSolicitMessage() {
    if (m_tooSpeed && State().Speed() >= Plane().groundWarningSpeed) m_tooSpeed->ShowIfCan();
}
bool LevelStep_ReachTaxiPoint::isAccomplished() {
    const bool isThere = glm::distance(Plane().node->Position(), m_targetPos) <= m_tollerance;
    return isThere || HasPassed();
}
// Something else may have kept him busy when he came by.
bool LevelStep_ReachTaxiPoint::HasPassed() const {
    const Level_LiveBase& flight = *Live();
    using Status = Level_LiveBase::Status;
    const bool taxies = flight.AircraftStatus() == Status::TAXI_START || flight.AircraftStatus() == Status::TAXI_END;
    const int point = m_taxiPointIndex < 0 ? flight.TaxiwayPointCount() - 1 + m_taxiPointIndex : m_taxiPointIndex;
    return taxies ? Level_LiveBase::NextTaxiwayPointIndex > point : flight.AircraftStatus() > Status::TAXI_START;
}

}  // namespace game
