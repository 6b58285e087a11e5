#pragma once
#include "pages/hub/home_tiles.h"

namespace game {

class CharterFleetTile : public BaseHomeTile {         // its map; who has no airplane yet sees which there are
public:
    static constexpr int UNLOCK_LEVEL = 3;
    static bool IsUnlocked();
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
private:
    static std::string Count();
};

}  // namespace game
