#include "app/player_settings.h"

#include "app/static_conf.h"

namespace game {

void RPlayerSettings::Init() {
    for (auto* on : {&MasterAudioEnabled, &MusicEnabled, &Sfx, &RadioEnabled, &Subtitle, &FlightSupport, &IsJoystickInverted}) on->Load();
    SelectedAirplaneIndex.Load();
    MusicVolume.Load();
    ActiveControlSetting.Load();
}

void RPlayerSettings::Clear() {
    for (auto key : StaticConf::PreferenceKey::userPrefsKeys) Preferences::Delete(key);
    Init();
}

}  // namespace game
