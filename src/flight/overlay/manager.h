#pragma once
#include "engine/engine.h"

namespace game {

class CargoHUDView;
class CargoViewModel;
class GUI_Challenger;
class GUI_SkipButton;
class GUIMessage;
class SingleControlManager;

// A panel that offers something for sale in flight: to skip the way to the runway, to go back in time. The shop's are such.
struct IConsumablePanel {
    virtual ~IConsumablePanel() = default;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual void OnControlPanelChanged(const Ref<Node>& controlPanel) = 0;           // it keeps clear of the cockpit's panels
};

// Opens a flight: sets the clock, makes the level that the activity names, and keeps the parts of the picture that lie over the flight.
// It is in the flight scene, in an object named "Manager".
class Manager : public Component {
public:
    static inline Ref<Manager> instance;                                 // of the latest flight scene
    static void EndCurrentMessage();
    static inline std::optional<uint64_t> nextSeed;                      // the same one draws the same emergencies; none: by the clock
    static constexpr float SafeTimeWaypoint = 20;                        // seconds that a landing has at least to its next point

    Ref<Node> UIInGame;                                                  // all that lies over the flight
    // the cockpit's panels, their choosers "SwitchR" and "SwitchL", "MissionTimer"
    Ref<Node> AirplaneControls;
    Ref<Node> AlarmButton, ViewButton, PauseButton;
    Ref<game::GUIMessage> GUIMessage;
    Ref<GUI_SkipButton> SkipButton;
    Ref<Node> DarkBGPause;                                               // while a step pauses the game
    Ref<Node> ContainerHUDOtherAirplane, ContainerHUDFlightPoint;        // pins
    Ref<GUI_Challenger> guiChallenger;
    Ref<Node> CargoNavTemplate;                                          // a template: the marker over the next drop
    Ref<Node> ArrivalTimeView;
    Ref<IConsumablePanel> _skipTaxiView, _rewindView;
    Ref<CargoHUDView> _cargoView;
    bool AirportMode = false;                                            // for scenes without a flight of one's own

    void SetActiveInGameUI(bool isActivate);
    void UpdateCargoHud(const CargoViewModel& model);
    void HideCargoHud();
    void ShowSkipButton();
    void HideSkipButton();
    void ShowRewindButton();
    void HideRewindButton();
    void OnControlPanelChanged(const Ref<Node>& controlPanel);
    void showPanelSelector(bool left, bool right);
    bool isRightPanelActive() const;
    bool isLeftPanelActive() const;
    Ref<SingleControlManager> getControl(const std::string& name) const; // "0_Throttle"; an unknown one is logged
    void ShowDarkBGPause(bool show);

protected:
    void OnCreate() override;

private:
    void Open();
    void SetClock();
    void MakeLevel();
    void ShowCargo(bool show);
    FIELDS(UIInGame, AirplaneControls, AlarmButton, ViewButton, PauseButton, GUIMessage, SkipButton, DarkBGPause, ContainerHUDOtherAirplane,
           ContainerHUDFlightPoint, guiChallenger, CargoNavTemplate, ArrivalTimeView, _skipTaxiView, _rewindView, _cargoView, AirportMode)
};

}  // namespace game
