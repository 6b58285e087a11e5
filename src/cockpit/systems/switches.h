#pragma once
#include "aircraft/systems/fuel_manager.h"

namespace engine {
class Graphic;
class Label;
}

namespace game {

// Switches of the airplane's systems. Each shows what its system does when the panel appears, and also when somebody else has set it.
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
    Ref<AudioSource> sound;                                              // of the child "label"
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
    std::string soundFail;
    bool failed = false;
    FIELDS(soundFail)
};
class GUI_EngineSwitch : public GUI_SystemSwitch {
    void OnCreate() override;
    bool IsOn() const override;
    void Set(bool on) override;
    int engineIndex = 0;
    bool withStarter = false;                                            // where there is no key for that
    FIELDS(engineIndex, withStarter)
};
// The doors. Refused while the airplane rolls: then it flips back and blinks, as its name does while the door moves.
class GUI_RN123_Pedane : public GUI_SystemSwitch {
    void OnCreate() override;
    void UpdateEvery() override;
    bool IsOn() const override;
    void Set(bool on) override;
    bool Anteriore = false;                                              // the front one
    std::string soundFails;
    Ref<engine::Graphic> label;
    Color failColorOn{"red"}, colorOn{"amber"}, colorOff{"soft"};
    bool lampeggio = false;
    int lastFail = 0;                                                    // refreshes that it still blinks
    FIELDS(Anteriore, soundFails, failColorOn, colorOn, colorOff)
};

// The fire handle floods its engine.
class GUI_AntiFire : public Component {
    void OnSwitch(bool on);
    int engineIndex = 0;
    FIELDS(engineIndex)
    METHODS(OnSwitch)
};
// Dumps fuel while it is held. Nothing flows when the panel appears.
class GUI_Defuel : public Component {
    void OnEnable() override;
    void OnSwitch(bool on);
    FuelManager::TankPosition defuelTarget{};
    FIELDS(defuelTarget)
    METHODS(OnSwitch)
};
class GUI_EngineStartButton : public Component {
    void OnEnable() override;
    void OnSwitch(bool on);
    int engineIndex = 0;                                                 // -1: the one that is selected
    bool withSwitch = false;                                             // puts the engine's switch to "run" first
    FIELDS(engineIndex, withSwitch)
    METHODS(OnSwitch)
};
class GUI_EngineStart_Selector : public Component {                      // which engine that is
    void OnEnable() override;
    void OnSwitch(int engine);
    Ref<engine::Label> label;
    FIELDS(label)
    METHODS(OnSwitch)
};

}  // namespace game
