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
    Ref<Node> compass, targetHeading, targetLine;
    Ref<Label> compassText, targetHeadingText;
    Color missionTargetColor{"cyan"}, customTargetColor{"amber"};
    bool missionSelected = false, radardFailureRendered = false, colored = false;
    float valueUpdate = 1;                                               // seconds since the texts were written
    FIELDS(compass, targetHeading, targetLine, compassText, targetHeadingText, missionTargetColor, customTargetColor)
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
    float valueUpdate = 1;                                               // seconds since the texts were written
};
// The same with the way to its target. Without radar, neither shows.
class PinAircraftDunmarrow : public PinAircraft {
    void OnStart() override;
    void OnUpdate() override;
    void UpdateTexts() override;
    void ShowTarget(bool mission);
    Ref<Node> targetHeading;
    Ref<engine::WorldText> targetHeadingText;
    Ref<engine::MeshRenderer> targetLine;
    Color missionTargetColor{1, 0, 0, 0.75f}, customTargetColor{1, 0, 0, 0.75f};
    bool missionSelected = true, radardFailureRendered = false;
    FIELDS(targetHeading, targetHeadingText, targetLine, missionTargetColor, customTargetColor)
};

// The line from the airplane to the target that the player has chosen on the map.
class MapCustomTargetLine : public Graphic, public MapListener {
public:
    MapCustomTargetLine() { raycastTarget = false; }
    void MapChanged() override { Changed(); }
protected:
    void Build(Paint& paint) override;
private:
    Ref<MapManager> mapManager;
    FIELDS(mapManager)
};

}  // namespace game
