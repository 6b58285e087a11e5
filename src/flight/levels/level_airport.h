#pragma once
#include "flight/levels/level_replay.h"

namespace game {

class CameraAirport;
struct ChallengeData;

// Nobody flies: one looks at an airport and its traffic, or at the recorded challenge of another player (RW_Main::ReplaySer). It belongs
// to the scene "airport", which the menu loads beside its own.
class Level_Airport : public Level_Replay {
public:
    void LoadWeatherSet() override;
    void StartMission() override {}
    void InstantiateControls() override {}
    void LoadWorldEnded() override;
    void ResetTraffic() override;
    using Level_Replay::InitReplay;
    void InitReplay(float index) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override {}
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    void LoadReplay();
    void BeginReplay();
    void LookAlongGates();
    void changeAircraft();                                               // the camera looks at another one
    Ref<AudioListener> m_levelAudioListener;
    std::shared_ptr<RW_Airport> m_airport;
    Ref<CameraAirport> m_cameraAirport;
    std::shared_ptr<ChallengeData> m_challengeData;                      // of the replay
    Ref<Node> m_addiotnalChallengeGO;
    Ref<RW_OtherAirplane> m_activeAirplane;
    FIELDS(m_levelAudioListener)
};

}  // namespace game
