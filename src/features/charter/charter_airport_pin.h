#pragma once
#include "engine/motion/animator.h"
#include "world/map/pins.h"

namespace game {

class RW_Airport;

// An airport of the charter fleet, as it is for the chosen airplane.
class MapCharterAirportPin : public MapPin {
public:
    explicit MapCharterAirportPin(const std::shared_ptr<RW_Airport>& airport);
    static std::vector<std::shared_ptr<MapCharterAirportPin>> OfFleet();             // where that one has flights, or will have them again
    const std::shared_ptr<RW_Airport> airport;
};

// Its view. It breathes when another airplane was chosen, and keeps a ring while its flights are shown.
class CharterAirportPin : public PinBase, public IPointerDown {
public:
    void SetData(const MapPinRef& pin) override;
    float NameWidth() const override { return m_plate->Get<HorizontalLayout>()->Sizes(0).preferred; }
    void PutName(Vec2 side) override { Put(*m_plate, side, 22); }
    void OnPointerDown(PointerEvent&) override;
    void OnButtonClicked();

private:
    Ref<Sequencer> m_animation;
    Ref<Box> m_dot;
    Ref<Node> m_plate;
    std::string m_airplaneID;                          // for which it has breathed
    FIELDS(m_animation, m_dot, m_plate)
    METHODS(OnButtonClicked)
};

}  // namespace game
