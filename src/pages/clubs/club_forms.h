#pragma once
#include "model/clubs.h"
#include "ui/widgets/ui_base_toggle.h"

namespace game {

// A field that tells how much of its room is used: "(12/200)".
class CountedInput : public InputField {
public:
    void SetLimit(int characters);
    void Load(const std::string& text);                // as if it had always been there
protected:
    void OnCreate() override;
private:
    void ShowUsed();
    Ref<Label> m_used;
    FIELDS(m_used)
};

// Who may join a club: one of three.
class ClubStatusChoice : public Component {
public:
    Event<ClubStatus> chosen;
    ClubStatus Status() const { return m_status; }
    void Load(ClubStatus status, bool mayChange = true);
protected:
    void OnCreate() override;
private:
    std::vector<Ref<UIBaseToggle>> m_toggles;          // by status
    FIELDS(m_toggles)
    ClubStatus m_status = ClubStatus::OPEN;
};

}  // namespace game
