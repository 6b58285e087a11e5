#include "pages/hangar/license_row.h"

#include "app/static_conf.h"

namespace game {

COMPONENT(LicenseRow)

static void Write(Label& label, const std::string& text) {
    label.node->SetActive(!text.empty());
    label.SetText(text);
}

void LicenseRow::Setup(const Exam& exam) {
    const bool isPassed = exam.status == LicenseStatus::COMPLETED;
    m_box->SetLook(exam.Shines() ? "exam.now" : "exam");
    m_letter->SetLook(isPassed ? "letter.done" : exam.Shines() ? "letter.now" : "letter");
    Write(*m_letterLabel, exam.letter);
    ShowSkill(exam.skill);
    Write(*m_title, exam.title);
    Write(*m_purpose, exam.purpose);
    Write(*m_gain, exam.gain);
    Write(*m_note, exam.note);
    Write(*m_condition, exam.condition);

    m_practise->node->SetActive(isPassed);
    m_keys->SetActive(exam.CanGoOn());
    m_film->SetActive(exam.status == LicenseStatus::IN_PROGRESS);
    m_line->SetActive(exam.hasLine);
    m_main->node->Get<Box>()->SetLook(exam.isNext ? "key.yellow" : "key.blue");
    Bind(*m_practise, exam.practise);
    Bind(*m_main, exam.main);
    Bind(*m_second, exam.second);
}

void LicenseRow::ShowSkill(const std::shared_ptr<SkillData>& skill) {
    const bool known = skill && !skill->SkillID.empty();
    m_skill->node->Parent()->SetActive(known);
    if (!known) return;
    m_skill->SetName(StaticConf::IconName::GetSkillClassIcon(skill->ClassEnum()));
    m_skill->SetColor(StaticConf::ConstColor::GetWarningColor(skill->ClassEnum(), skill->Level));
}

void LicenseRow::SetWait(const std::string& left, const std::string& instead) {
    Write(*m_note, left);
    m_second->SetLabelString(instead);
}

void LicenseRow::Bind(UIBaseButton& button, const Key& key) {
    if (!key.press) return;
    button.SetLabelString(key.label);
    button.Init({this, key.press});
}

}  // namespace game
