#pragma once
#include "engine/draw/texture.h"

namespace engine {

// How shaders read the texture that glTex... calls are about.
void SetSampling(Texture::Filter filter, Texture::Wrap wrap, bool mipmaps);
unsigned FormatOf(const PackedPicture& picture);                         // on the card: an eighth as large if one can't see through it anywhere

}  // namespace engine
