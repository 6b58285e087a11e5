#pragma once
#include "flight/cameras/camera_animation_datas.h"

namespace game {

struct AirlineData;

// Where the player's airplane waits behind the menu, in the colours of his airline. The camera moves slowly as the airplane's own
// data say. Without a player another airplane stands there, and the camera stays as the scene has it. When another one takes its place the
// old one is pushed out and the new one rolls in, and the picture is covered for a moment in between.
class HangarStand : public Component {
public:
    static inline Event<> AircraftReady;               // another one stands there, and is seen
    using Airline = std::shared_ptr<AirlineData>;      // for whom it flies; null: his own
    void Show(const std::string& airplaneID, const Airline& airline = {});
    // on the stand of this scene, if it has one
    static void ShowAirplane(const std::string& airplaneID, const Airline& airline = {});
    static void ShowOwn();                             // the one that he flies with
    static void Repaint();                             // in the airline's colours of now
    static void StandAside(Component& panel, bool aside);                // in the left half of the screen while there is such a panel
    static void StandAbove(bool above);                // over panels that fill the lower part of the page, where the screen is high enough
    // From one place after another until somebody turns it; else only from the front. Who paints it sees what he paints.
    static void LookAround(bool around, bool paints = false);
    static bool IsTurned();                            // a finger or the mouse is at it: what lets go of it is no tap
    static void SetVisible(bool visible);              // off while another picture fills the screen, such as the map

protected:
    void OnCreate() override;
    void OnStart() override { MoveCamera(); }                            // it may be younger than this
    void OnUpdate() override;

private:
    void Place();                                      // the one that was asked for
    Routine Exchange();
    void Paint();
    void MoveCamera();
    void StopCamera();
    Rect Frame() const;                                // of the camera's picture
    void Film();
    std::string m_airplane;                           // the other one
    Airline m_airline;                                 // whose colours it wears
    std::string m_wanted;                             // it takes the place of that one
    Airline m_wantedAirline;
    Routine m_exchange;                               // goes on while this is off
    bool m_around = false, m_paints = false;
    Ref<Node> m_shown;

    static inline std::vector<Ref<Component>> m_panels;                  // beside which it stands: one page comes before the other has gone
    static bool HasPanels();

    float m_aside = 0;                                 // 1: in the left half
    float m_above = 0;                                 // 1: over the panels
    Vec3 m_nose{0};
    Ref<Camera> m_camera;
    FIELDS(m_airplane)
};

}  // namespace game
