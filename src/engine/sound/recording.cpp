#include "engine/sound/recording.h"
#include "engine/core/log.h"

#include <bit>

namespace engine {

static_assert(std::endian::native == std::endian::little);               // as in the file

Recording::Recording(const std::string& file) : sound_(file, std::ios::binary), list_(file + ".txt") {
    if (!sound_ || !list_) {
        LogError("Can't write " + file);
        return;
    }
    WriteHeader();
    Speakers::overheard = [this](const float* samples, size_t count) {
        sound_.write(reinterpret_cast<const char*>(samples), std::streamsize(count * 2 * sizeof(float)));
        samples_ += uint32_t(count);
    };
    soundBegan = [this](const AudioClip& clip, const AudioSource& source, bool once) {
        list_ << float(samples_) / 48000 << ' ' << clip.length << ' ' << (source.loop && !once ? "loop" : "once") << ' ' << clip.path << '\n';
    };
}

Recording::~Recording() {
    Speakers::overheard = nullptr;
    soundBegan = nullptr;
    sound_.seekp(0);
    WriteHeader();                                     // now its length is known
}

void Recording::WriteHeader() {
    struct {
        char riff[4] = {'R', 'I', 'F', 'F'};
        uint32_t rest;
        char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        uint32_t formatBytes = 16;
        uint16_t floats = 3, sides = 2;
        uint32_t rate = 48000, bytesASecond = 48000 * 8;
        uint16_t bytes = 8, bits = 32;
        char data[4] = {'d', 'a', 't', 'a'};
        uint32_t size;
    } header;
    header.size = samples_ * 8;
    header.rest = header.size + 36;
    sound_.write(reinterpret_cast<const char*>(&header), sizeof header);
}

}  // namespace engine
