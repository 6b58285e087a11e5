#pragma once
#include "engine/engine.h"

namespace game {

class PopupContentSimple;

// How far the last start got, so that one which never finished can be told from a first one.
struct StartState {
    static constexpr const char *Key = "Obb_Status", *LoadingObb = "loadingObb", *LoadingScene = "loadingScene", *AppStarted = "appStarted";
    static std::string Get() { return Preferences::GetString(Key); }
    static void Advance(const char* state) { if (Get() != AppStarted) Preferences::SetString(Key, state); }
    static bool Stuck() { auto state = Get(); return !state.empty() && state != AppStarted; }
};

// The very first scene: loads the next one beside itself, and says so when that fails.
class OBBDownload : public Component {
public:
    enum class PermissionState { Granted, ShouldAsk, Denied };
    void CheckPermissionState(PermissionState state);                    // where a platform asks before files may be written

protected:
    void OnStart() override;

private:
    Routine LoadScene();
    void CheckCompletion();
    void ShowError(const char* title, const char* message);
    void StartLoading() { StartRoutine(LoadScene()); }

    Ref<PopupContentSimple> m_popup;
    std::string m_expPath;                                               // folder of files that a failed start empties; none on a desktop
    float m_counter = 10;                                                // seconds to wait for the second scene
    bool m_downloadStarted = false;
    FIELDS(m_popup, m_expPath, m_counter)
};

}  // namespace game
