#pragma once
#include "engine/sound/sound.h"

namespace engine {

// Sets a loop's volume and pitch, and plays it only while somebody can hear it.
void Hear(AudioSource* loop, float volume, float pitch = 1);

}  // namespace engine
