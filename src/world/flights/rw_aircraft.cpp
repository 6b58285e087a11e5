#include "world/flights/rw_aircraft.h"

#include "model/server.h"
#include "world/flights/player_career.h"

namespace game {

std::vector<std::shared_ptr<SkillData>> RW_Aircraft::GetSkillsAvailable(const IUserLicensesDataProvider& dataProvider) const {
    if (!IServer::current) return {};
    const bool anyEngine = failureEngine1 || (engines != 1 && failureEngine2) ||
        (engines != 1 && engines != 2 && (failureEngine3 || failureEngine4));
    const std::pair<std::string_view, bool> possible[] = {{"sensorspeed", failureSpeedSensor}, {"sensoraltitude", failureAltitudeSensor},
        {"asm", failureASM}, {"tankbroken", failureLeftTank || failureRightTank}, {"tankempty", failureLeftTank || failureRightTank},
        {"airbrake", failureAirBrake}, {"gear", failureGear}, {"engine", anyEngine}, {"flaps", failureFlaps}, {"turn", failureTurn},
        {"inversor", failureInversor}, {"deflate", failureDeflate}, {"rudder", failureRudder}, {"brake", failureBrake},
        {"radar", failureRadar}};
    auto skills = dataProvider.GetSkillsAvailable();
    std::erase_if(skills, [&](auto& skill) {
        return std::ranges::any_of(possible, [&](auto& failure) { return !failure.second && failure.first == skill->SkillID; });
    });
    return skills;
}

}  // namespace game
