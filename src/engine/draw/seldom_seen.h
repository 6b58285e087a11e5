#pragma once
#include "engine/core/routine.h"
#include "engine/draw/texture.h"

namespace engine {

// A large picture of content/ that is seen seldom leaves the graphics card meanwhile. Its next use reads the file again, at once.
void LeaveCard(Texture& picture);
// The same beside the game, before anybody sees it. Done at once where it has not left.
Task<> ReturnToCard(std::shared_ptr<Texture> picture);

}  // namespace engine
