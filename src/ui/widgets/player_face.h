#pragma once
#include "engine/ui_kit.h"

namespace game {

// A player's face, on an Image: the picture that he has on the web, or one of ours until it is here, and where he has none.
class PlayerFace : public Component {
public:
    void Show(const std::string& playerId, const std::string& avatarUrl);
private:
    Task<> Load(std::string url);
    std::string m_url;                                 // of the picture that it shows or waits for
};

}  // namespace game
