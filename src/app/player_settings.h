#pragma once
#include "engine/engine.h"

namespace game {

ENUM(ControlSetting, ACCELEROMETER, VIRTUAL_JOYSTICK)

// One setting of the player: read from memory, written through to its preference when it changes.
template<class T> class Stored {
public:
    constexpr Stored(const char* key, T otherwise) : _key(key), _otherwise(otherwise), _value(otherwise) {}
    operator T() const { return _value; }
    void operator=(T value) {
        if (value == _value) return;
        _value = value;
        if constexpr (std::is_same_v<T, float>) Preferences::SetFloat(_key, value); else Preferences::SetInt(_key, int(value));
    }
    void Load() {
        if constexpr (std::is_same_v<T, float>) _value = Preferences::GetFloat(_key, _otherwise);
        else if constexpr (std::is_same_v<T, bool>) _value = Preferences::GetInt(_key, _otherwise) == 1;
        else _value = T(Preferences::GetInt(_key, int(_otherwise)));
    }

private:
    const char* _key;
    T _otherwise, _value;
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
