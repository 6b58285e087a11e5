#include "engine/sound/recording.h"
#include "engine/core/log.h"

#include <bit>

namespace engine {

static_assert(std::endian::native == std::endian::little);               // as in the file

Recording::Recording(const std::string& file) : m_sound(file, std::ios::binary), m_list(file + ".txt") {
    if (!m_sound || !m_list) {
        LogError("Can't write " + file);
        return;
    }
    WriteHeader();
    Speakers::overheard = [this](const float* samples, size_t count) {
        m_sound.write(reinterpret_cast<const char*>(samples), std::streamsize(count * 2 * sizeof(float)));
        m_samples += uint32_t(count);
    };
    soundBegan = [this](const AudioClip& clip, const AudioSource& source, bool once) {
        m_list << float(m_samples) / 48000 << ' ' << clip.length << ' ' << (source.loop && !once ? "loop" : "once") << ' ' << clip.path << '\n';
    };
}

Recording::~Recording() {
    Speakers::overheard = nullptr;
    soundBegan = nullptr;
    m_sound.seekp(0);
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
    header.size = m_samples * 8;
    header.rest = header.size + 36;
    m_sound.write(reinterpret_cast<const char*>(&header), sizeof header);
}

}  // namespace engine
