#pragma once
#include "flight/levels/level.h"

#include <deque>

namespace game {

class ReplayCamera;
class Replay_Ser;

// A level that remembers the last minutes of its flight, to show them again (Master::Replay) or to fly on from one of their moments.
class Level_Replay : public Level {
public:
    static constexpr float frameSpan = 0.0334f;                          // seconds between frames, at least
    static constexpr float FramesPerSecond = 30;

    std::deque<ReplayFrame> replayFrames;                                // the oldest first
    int replayIndex = 0;                                                 // of the next frame to be shown
    Event<> OnReplayEnded;                                               // the last one was shown; it stands at the first one again

    float replayDuration() const { return frameSpan * float(replayFrames.size()); }  // seconds
    int ReplayFrameCount() const { return int(replayFrames.size()); }
    float RecordedSeconds() const;                                       // of the flight, as long as they took
    float MetresSince(float index) const;                                // that it would go back from here to there
    bool FliesAt(float index) const;                                     // once it has gone back to there
    Ref<ReplayCamera> ActiveReplayCamera() const;                        // none: the view from behind
    void SeekToCurrentFrame();

    void ResetCameraCinema() override;
    float ReplayedPart() const override { return replayFrames.empty() ? 0 : float(replayIndex) / float(replayFrames.size()); }
    void PanReplay(Vec2 angle) override;
    bool ZoomReplay(float zoom) override;
    void ResetReplay() override;                                         // forgets the recording: its places no longer fit the scene
    using Level::InitReplay;
    void InitReplay(float index) override;                               // stands still there, until PlayPauseReplay
    void RewindTime(float index) override;                               // the flight goes on from there, and what came later is forgotten
    void StartReplay() override;
    void StopReplay() override;
    void PlayPauseReplay() override;
    void SetReplayCamera(int Index) override;                            // -1: from behind
    void NextReplayCamera() override;                                    // that sees the airplane
    void ClearReplayParticles() override;

protected:
    void OnFixedUpdate() override;                                       // records, or plays
    void OnDestroy() override;
    void OnLateUpdate() override;                                        // what lies between the frames
    void ShowFrame(int index);                                           // all objects as they were then, without their way there
    void TakeFrames(const Replay_Ser& replay);                           // those of a file whose objects are here
    void PrepareReplayScene();                                           // weather, lights and cameras of a replay
    void SwapWeatherEffects();
    DateTime recordedUntil;                                              // UTC of the last frame
    int FrameAt(float index) const;                                      // 0 to 1 of the recording
    // From which the flight can go on, near that one: it has not crashed there, and doesn't stand in the air.
    virtual int FlyableFrame(int index) const;
    template<class Frame> const Frame* FrameOf(const Ref<Node>& object, int index) const {
        if (index < 0 || index >= ReplayFrameCount()) return nullptr;
        return dynamic_cast<const Frame*>(replayFrames[size_t(index)].ObjectFrames.Find(object));
    }

private:
    void Record();
    std::shared_ptr<const std::vector<std::string>> NamesOf(const ReplayFrame::Objects& objects) const;
    void Play();
    void DimLandingLights();
    const struct ObjectFrameAircraft* AircraftAt(int index) const;
    static float FramePeriod() { return (std::floor(frameSpan / Time::step) + 1) * Time::step; }      // seconds: physics steps are whole
    template<class F> void EachObject(const ReplayFrame& frame, F f);    // those that are not in it go

    float m_replayTime = 0, m_lastReplayFrame = 0;                       // seconds played; at the last frame
    float m_sinceStep = 0;                                               // seconds that were shown since the last physics step
    int m_playedIndex = -1;                                              // of that frame; -1: it stands still at a moment
    float m_sinceLastFrame = 1;                                          // seconds flown since the last one was recorded
    std::deque<ReplayFrame> m_forgotten;                                 // not yet freed
    std::vector<Ref<ReplayCamera>> m_replayCameras;
    int m_replayCameraIndex = -2;                                        // -1: from behind; -2: not yet chosen
};

}  // namespace game
