#pragma once
#include "engine/sound/sound.h"

#include <fstream>

namespace engine {

// Keeps what would be heard without a sound card, as a WAV file that cuts nothing at full scale. FILE.txt beside it tells when which sound
// began. `tools/hear` measures both.
class Recording {
public:
    explicit Recording(const std::string& file);
    ~Recording();
    Recording(const Recording&) = delete;

private:
    void WriteHeader();

    std::ofstream sound_, list_;
    uint32_t samples_ = 0;                             // of each side
};

// Whoever wants to know which sound begins. Once: as a one-shot.
inline std::function<void(const AudioClip& clip, const AudioSource& source, bool once)> soundBegan;

}  // namespace engine
