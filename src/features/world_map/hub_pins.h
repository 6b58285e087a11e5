#pragma once
#include "career/airport_for_aircraft_data.h"
#include "ui/animators/ui_scene_animator.h"
#include "world/map/pins.h"

namespace game {

// One of the player's hubs, as it is for the airplane that he has chosen.
class MapAirportPin : public MapPin {
public:
    MapAirportPin(AirportForAircraftData data, float zoomFrom, float zoomTo, std::string resourceName, bool showAlways);
    const AirportForAircraftData airportForAircraftData;
    static std::vector<std::shared_ptr<MapAirportPin>> OfHubs();         // none before the login
};

// Its view: a dot, a name, and a chip that tells what waits there.
class PinAirport : public PinBase, public IPointerDown {
public:
    static constexpr float ZOOM_SIZE_THRESHOLD = 80;   // the camera's size below which there is room for the whole name
    void SetData(const MapPinRef& pin) override;
    void RefreshLabel(float refSize) override;
    float NameWidth() const override { return m_chip->node->Parent()->Get<HorizontalLayout>()->Sizes(0).preferred; }
    void PutName(Vec2 side) override { Put(*m_chip->node->Parent(), side, 22); }
    void OnPointerDown(PointerEvent&) override;
    void OnButtonClicked();
    bool IsClickable() const { return m_isClickable; }

private:
    struct Chip {
        const char* look = nullptr;                    // without one there is no chip
        const char* icon = nullptr;
        std::string text;
        std::string words = {};                        // in its place, where there is room
    };
    Chip Describe(const AirportForAircraftData& data, float& alpha);
    Ref<CanvasGroup> m_canvasGroup;
    Ref<Box> m_dot, m_chip;
    Ref<Icon> m_chipIcon;
    Ref<Label> m_chipText;
    std::string m_titleSmall, m_titleBig;
    bool m_hasWords = false;                           // on its chip
    bool m_isClickable = true;
    Ref<UISceneAnimator> m_animation;                  // another airplane finds other flights here
    std::string m_airplaneID;
    FIELDS(m_canvasGroup, m_dot, m_chip, m_chipIcon, m_chipText, m_animation)
    METHODS(OnButtonClicked)
};

}  // namespace game
