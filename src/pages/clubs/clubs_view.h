#pragma once
#include "engine/ui/blocks.h"
#include "features/clubs/clubs_manager.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class ClubsContent;

// From now on, or no longer, this method hears news of that kind:
//     HearOfClubs<Message>(on, this, &ClubsChat::OnMessage);
template<class T, class Owner, class Method> void HearOfClubs(bool on, Owner* owner, Method method) {
    const Callback<const T&> hears(owner, method);
    if (on) ClubsManager::Notifications().AddListener<T>(hears); else ClubsManager::Notifications().RemoveListener<T>(hears);
}

// A view of the clubs page, or a window over it. Each is made when it is first needed, and kept.
class ClubsView : public Component {
public:
    virtual void OnSetup() {}                          // it stands in its page, and all of it is there
    virtual void Refresh(const ClubPtr& club) {}       // something about the player's club has changed
protected:
    ClubsContent& Page() const;
};

// Dims the page, and closes with its keys or a tap beside it.
class ClubsWindow : public ClubsView {
public:
    Event<> closed;
    void Hide() { node->SetActive(false); }
protected:
    void OnCreate() override { for (auto& button : m_closeButtons) button->clicked.Add(this, &ClubsWindow::Hide); }
    void OnDisable() override { closed(); }
    std::vector<Ref<Button>> m_closeButtons;
    FIELDS(m_closeButtons)
};
class ClubsPerks : public ClubsWindow {};              // why one joins a club
class ClubsRules : public ClubsWindow {};              // how one behaves in it

}  // namespace game
