#pragma once
#include "aircraft/systems/fuel_manager.h"

namespace engine {
class Graphic;
class Label;
}

namespace game {

// Switches of the airplane's systems. Each shows what its system does when the panel appears, and also when somebody else has set it. The
// switch itself is lit then, not its name.
class GUI_SystemSwitch : public UpdateEveryBase {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateEvery() override;
    virtual bool IsOn() const = 0;
    virtual void Set(bool on) = 0;
    void OnSwitch(bool on);
    void Play(const std::string& clip);
    virtual std::string SoundOf(bool on) { return on ? soundOn : soundOff; }
    std::string soundOn, soundOff;                                       // clips; empty: the switch's own click is enough
    FIELDS(soundOn, soundOff)
    METHODS(OnSwitch)
private:
    Ref<AudioSource> m_sound;                                            // of the child "label"
};
class GUI_APU : public GUI_SystemSwitch {                                // electricity without engines
    bool IsOn() const override;
    void Set(bool on) override;
};
class GUI_AntiIce : public GUI_SystemSwitch {
    bool IsOn() const override;
    void Set(bool on) override;
};
class GUI_ASM : public GUI_SystemSwitch {                                // keeps the airplane steady. Switched on again, it may work again
    bool IsOn() const override;
    void Set(bool on) override;
    std::string SoundOf(bool on) override;
    std::string m_soundFail;
    bool m_failed = false;
    FIELDS(m_soundFail)
};
class GUI_EngineSwitch : public GUI_SystemSwitch {
    void OnCreate() override;
    bool IsOn() const override;
    void Set(bool on) override;
    int m_engineIndex = 0;
    bool m_withStarter = false;                                          // where there is no key for that
    FIELDS(m_engineIndex, m_withStarter)
};
// The doors. Refused while the airplane rolls: then it flips back and blinks, as its name does while the door moves.
class GUI_RN123_Pedane : public GUI_SystemSwitch {
    void OnCreate() override;
    void UpdateEvery() override;
    bool IsOn() const override;
    void Set(bool on) override;
    bool m_Anteriore = false;                                            // the front one
    std::string m_soundFails;
    Ref<engine::Graphic> m_label;
    Color m_failColorOn{"red"}, m_colorOn{"amber"}, m_colorOff{"soft"};
    bool m_lampeggio = false;
    int m_lastFail = 0;                                                  // refreshes that it still blinks
    FIELDS(m_Anteriore, m_soundFails, m_failColorOn, m_colorOn, m_colorOff)
};

// The fire handle floods its engine.
class GUI_AntiFire : public Component {
    void OnSwitch(bool on);
    int m_engineIndex = 0;
    FIELDS(m_engineIndex)
    METHODS(OnSwitch)
};
// Dumps fuel while it is held. Nothing flows when the panel appears.
class GUI_Defuel : public Component {
    void OnEnable() override;
    void OnSwitch(bool on);
    FuelManager::TankPosition m_defuelTarget{};
    FIELDS(m_defuelTarget)
    METHODS(OnSwitch)
};
class GUI_EngineStartButton : public Component {
    void OnEnable() override;
    void OnSwitch(bool on);
    int m_engineIndex = 0;                                               // -1: the one that is selected
    bool m_withSwitch = false;                                           // puts the engine's switch to "run" first
    FIELDS(m_engineIndex, m_withSwitch)
    METHODS(OnSwitch)
};
class GUI_EngineStart_Selector : public Component {                      // which engine that is
    void OnEnable() override;
    void OnSwitch(int engine);
    Ref<engine::Label> m_label;
    FIELDS(m_label)
    METHODS(OnSwitch)
};

}  // namespace game
