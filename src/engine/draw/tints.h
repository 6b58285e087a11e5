#pragma once
#include "engine/draw/texture.h"

#include <array>

namespace engine {

// A drawing may leave some of its parts to three colours of the moment. It says {"tinted": true} in the .json beside it, and its file holds
// three drawings of one size, the highest first: all of it with those parts black; alone what the first colour tints; and in its red and
// green how much of the second and the third there is.
using Tints = std::array<Color, 3>;

void SetTints(const Tints& tints);                    // what is seen already changes, too
std::shared_ptr<Sprite> InTints(std::string_view path, const Tints& tints);              // one in colours of its own

}  // namespace engine
