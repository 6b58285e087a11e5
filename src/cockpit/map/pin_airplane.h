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
