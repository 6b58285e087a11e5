#include "pages/clubs/club_forms.h"

#include "pages/clubs/club_words.h"

namespace game {

COMPONENT(CountedInput, InputField)
COMPONENT(ClubStatusChoice)

void CountedInput::OnCreate() {
    changed.Add(this, [this](auto&) { ShowUsed(); });
    if (limit) ShowUsed();
}
void CountedInput::SetLimit(int characters) {
    limit = characters;
    ShowUsed();
}
void CountedInput::Load(const std::string& text) {
    SetTextSilently(text);
    ShowUsed();
}
void CountedInput::ShowUsed() { m_used->SetText(ClubWords::Used(Text(), limit)); }

void ClubStatusChoice::OnCreate() {
    for (size_t i = 0; i < m_toggles.size(); ++i)
        m_toggles[i]->changed.Add(this, [this, status = ClubStatus(i)](bool on) {
            if (on && std::exchange(m_status, status) != status) chosen(status);
        });
}
void ClubStatusChoice::Load(ClubStatus status, bool mayChange) {
    m_status = status;
    for (size_t i = 0; i < m_toggles.size(); ++i) {
        m_toggles[i]->SetIsOnWithoutNotify(mayChange && ClubStatus(i) == status);
        m_toggles[i]->SetInteractable(mayChange);
    }
}

}  // namespace game
