#pragma once
#include "engine/engine.h"

namespace game {

// A control of the cockpit on the screen.
class SingleControlManager : public Component {
public:
    virtual void Evidence(const std::string& verb) {}                    // points the player at it: "click0", "up"
    virtual void StopEvidence() {}
};

// One of three places of a panel chooser.
class SingleControlManager_Selector : public SingleControlManager {
public:
    int SelectedIndex() const { return m_selectedIndex; }                // -99: none
    virtual void SetSelectedIndex(int index) { m_selectedIndex = index; }
private:
    int m_selectedIndex = 0;
};

// Slides its object out of the screen and in again, in 0.33 s, and tells its components "Hided" or "Showed".
class SingleControlManager_Hider : public SingleControlManager {
public:
    static constexpr float showDuration = 0.33f, hideDuration = 0.33f;
    bool isHide() const { return m_isHide; }
    void SetIsHide(bool hide);
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    Vec3 hiddenOffset{0, 200, 0};                                        // canvas units, from where it is shown
    Vec3 m_shownAt{0};
    bool m_isHide = true, m_moving = false;
    float m_hidden = 1;                                                  // 0 to 1
    FIELDS(hiddenOffset)
};

}  // namespace game
