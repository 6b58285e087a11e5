#pragma once
#include "backend/titledata/skill_data.h"
#include "model/career.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// An exam in the list of an airplane's: its letter, what it brings, and a key for each thing that can be done now.
class LicenseRow : public Component {
public:
    struct Key {
        std::string label;
        std::function<void()> press;
    };
    struct Exam {
        LicenseStatus status{};
        bool hasLine = false;                          // above it
        bool isNext = true;                            // false: another airplane's is under way
        std::string letter, title;
        std::shared_ptr<SkillData> skill{};            // that it is about
        std::string purpose, gain, note, condition;    // what is empty isn't shown
        Key practise, main, second;

        bool CanGoOn() const { return status != LicenseStatus::LOCKED && status != LicenseStatus::COMPLETED; }
        bool Shines() const { return CanGoOn() && isNext; }
    };
    void Setup(const Exam& exam);
    void SetWait(const std::string& left, const std::string& instead);   // how long it still takes, and the key that ends it
    Node& Letter() const { return *m_letter->node; }

private:
    void Bind(UIBaseButton& button, const Key& key);
    void ShowSkill(const std::shared_ptr<SkillData>& skill);

    Ref<Box> m_box, m_letter;
    Ref<Label> m_letterLabel, m_title, m_purpose, m_gain, m_note, m_condition;
    Ref<UIBaseButton> m_practise, m_main, m_second;
    Ref<Icon> m_skill;                                 // at the letter's corner: controls, faults, radio or weather, and how hard
    Ref<Node> m_film;                                  // there is one that shortens the wait
    Ref<Node> m_keys, m_line;
    FIELDS(m_skill, m_film, m_box, m_letter, m_letterLabel, m_title, m_purpose, m_gain, m_note, m_condition, m_practise, m_main, m_second, m_keys, m_line)
};

}  // namespace game
