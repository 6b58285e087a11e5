#pragma once
#include "world/map/pins.h"

namespace game {

// The player's airplane on the cockpit's map, with its heading and the way to its target. The map follows it until somebody moves the map.
class PinAirplane : public PinBase {
public:
    void MapChanged() override {}                                        // it moves anyway
protected:
    void OnUpdate() override;
private:
    void UpdateTexts();
    Ref<Node> m_compass, m_targetHeading, m_targetLine;
    Ref<Label> m_compassText, m_targetHeadingText;
    Color m_missionTargetColor{"cyan"}, m_customTargetColor{"amber"};
    bool m_missionSelected = false, m_radardFailureRendered = false, m_colored = false;
    float m_valueUpdate = 1;                                             // seconds since the texts were written
    FIELDS(m_compass, m_targetHeading, m_targetLine, m_compassText, m_targetHeadingText, m_missionTargetColor, m_customTargetColor)
};

// The player's aircraft on a map that stands in the world, such as a screen inside a cockpit.
class PinAircraft : public PinSelectable {
protected:
    void OnStart() override;
    void OnUpdate() override;
    virtual void UpdateTexts();
    float Heading() const;                                               // degrees, as the map lies
    Ref<Node> aircraft, compass;
    Ref<engine::WorldText> compassText;
    FIELDS(aircraft, compass, compassText)
private:
    float m_valueUpdate = 1;                                             // seconds since the texts were written
};
// The same with the way to its target. Without radar, neither shows.
class PinAircraftDunmarrow : public PinAircraft {
    void OnStart() override;
    void OnUpdate() override;
    void UpdateTexts() override;
    void ShowTarget(bool mission);
    Ref<Node> m_targetHeading;
    Ref<engine::WorldText> m_targetHeadingText;
    Ref<engine::MeshRenderer> m_targetLine;
    Color m_missionTargetColor{1, 0, 0, 0.75f}, m_customTargetColor{1, 0, 0, 0.75f};
    bool m_missionSelected = true, m_radardFailureRendered = false;
    FIELDS(m_targetHeading, m_targetHeadingText, m_targetLine, m_missionTargetColor, m_customTargetColor)
};

// The line from the airplane to the target that the player has chosen on the map.
class MapCustomTargetLine : public Graphic, public MapListener {
public:
    MapCustomTargetLine() { raycastTarget = false; }
    void MapChanged() override { Changed(); }
protected:
    void Build(Paint& paint) override;
private:
    Ref<MapManager> m_mapManager;
    FIELDS(m_mapManager)
};

}  // namespace game
