#include "pages/briefing/warnings_view.h"

#include "app/static_conf.h"
#include "backend/titledata/license_data.h"
#include "backend/titledata/skill_data.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

COMPONENT(WarningsView)

void WarningsView::SetWarning(RW_FlightActivity& flight) {
    const auto skill = flight.isExam() && flight.ExamLicense->Skill ? flight.ExamLicense->Skill : flight.EmergencySkill();
    node->SetActive(bool(skill));
    if (!skill) return;

    const SkillClass about = skill->ClassEnum();
    for (auto& [icon, kind] : {std::pair(m_controls, SkillClass::Control), {m_faults, SkillClass::Failure},
                               {m_communications, SkillClass::Communications}, {m_weather, SkillClass::Weather}}) {
        icon->node->Parent()->SetActive(kind == about);
        icon->SetName(StaticConf::IconName::GetSkillClassIcon(kind));
        icon->SetColor(StaticConf::ConstColor::GetWarningColor(kind, skill->Level));
    }
}

}  // namespace game
