#pragma once
#include "engine/engine.h"

namespace game {

ENUM(ControlSetting, ACCELEROMETER, VIRTUAL_JOYSTICK)

// One setting of the player: read from memory, written through to its preference when it changes.
template<class T> class Stored {
public:
    constexpr Stored(const char* key, T otherwise) : m_key(key), m_otherwise(otherwise), m_value(otherwise) {}
    operator T() const { return m_value; }
    void operator=(T value) {
        if (value == m_value) return;
        m_value = value;
        if constexpr (std::is_same_v<T, float>) Preferences::SetFloat(m_key, value); else Preferences::SetInt(m_key, int(value));
    }
    void Load() {
        if constexpr (std::is_same_v<T, float>) m_value = Preferences::GetFloat(m_key, m_otherwise);
        else if constexpr (std::is_same_v<T, bool>) m_value = Preferences::GetInt(m_key, m_otherwise) == 1;
        else m_value = T(Preferences::GetInt(m_key, int(m_otherwise)));
    }

private:
    const char* m_key;
    T m_otherwise, m_value;
};

// What the player has chosen on this device.
struct RPlayerSettings {
    static inline Stored<bool> MasterAudioEnabled{"audio_master", true}, MusicEnabled{"music", true}, Sfx{"sfx", true},
        RadioEnabled{"radio", true}, Subtitle{"subtitle", true}, FlightSupport{"flight_support", true},
        IsJoystickInverted{"VirtualJoystickInverted", false};
    static inline Stored<int> SelectedAirplaneIndex{"s_airplane", 0};
    static inline Stored<float> MusicVolume{"music_volume", 0.5f};       // 0 to 1
    static inline Stored<ControlSetting> ActiveControlSetting{"VirtualJoystick", ControlSetting::ACCELEROMETER};

    static void Init();                                                  // reads them all; writes nothing
    static void Clear();                                                 // back to a new player's; volume and controls stay
};

}  // namespace game
