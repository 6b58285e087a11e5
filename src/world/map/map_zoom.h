#pragma once
#include "world/map/map_move.h"

namespace game {

// Flies the map's camera to a place and a size, in half a second or at once. Beside its MapMove; off until it is asked.
class MapZoom : public Component {
public:
    static inline Event<> ZoomAnimationEnd;            // after any flight

    Ref<MapMove> mapMove;
    FIELDS(mapMove)
    float Raised = 0;                                  // places come to lie so far above the middle, in half heights of the view

    void Zoom(float Latitude, float Longitude, float ZoomTarget);
    void Zoom(float Latitude, float Longitude);                          // as near as now
    void Zoom(float ZoomTarget);                                         // where it is
    void ZoomAndReset(float Latitude, float Longitude);                  // from then on the map follows the aircraft again
    void ZoomImmediate(float ZoomTarget);
    void ZoomImmediate(float Latitude, float Longitude, float ZoomTarget);
    void ZoomImmediate(float Latitude, float Longitude);

protected:
    void OnUpdate() override;

private:
    static constexpr float Seconds = 0.5f;
    Camera& Eye() const { return *mapMove->refCamera; }
    void Start(float size);
    void End();

    Vec3 m_coordinate{0, 0, -10};                      // where to, on the map
    float m_zoomTarget = 0.6f, m_timeLeft = 0;
    bool m_reset = false;
};

}  // namespace game
