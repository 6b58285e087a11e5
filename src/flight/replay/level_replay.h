#pragma once
#include "flight/levels/level.h"

#include <deque>

namespace game {

class ReplayCamera;

// A level that remembers the last minutes of its flight, to show them again (Master::Replay) or to fly on from one of their moments.
class Level_Replay : public Level {
public:
    static constexpr int MaxFrames = 3600;
    static constexpr float frameSpan = 0.0334f;                          // seconds between frames, at least
    static constexpr float FramesPerSecond = 30;

    std::deque<ReplayFrame> replayFrames;                                // the oldest first
    int replayIndex = 0;                                                 // of the next frame to be shown
    Event<> OnReplayEnded;                                               // the last one was shown; it stands at the first one again

    float replayDuration() const { return frameSpan * float(replayFrames.size()); }  // seconds
    int ReplayFrameCount() const { return int(replayFrames.size()); }
    float RecordedSeconds() const;                                       // of the flight, as long as they took
    Ref<ReplayCamera> ActiveReplayCamera() const;                        // none: the view from behind
    void SeekToCurrentFrame();

    void ResetCameraCinema() override;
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
    void ShowFrame(int index);                                           // all objects as they were then, without their way there
    void PrepareReplayScene();                                           // weather, lights and cameras of a replay
    void SwapWeatherEffects();
    int FrameAt(float index) const;                                      // 0 to 1 of the recording
    template<class Frame> const Frame* FrameOf(const Ref<Node>& object, int index) const {
        if (index < 0 || index >= ReplayFrameCount()) return nullptr;
        auto& objects = replayFrames[size_t(index)].ObjectFrames;
        auto found = objects.find(object);
        return found == objects.end() ? nullptr : dynamic_cast<const Frame*>(found->second.get());
    }

private:
    void Record();
    void Play();
    int FlyableFrame(int index) const;                                   // near it: not crashed, and not standing in the air
    const struct ObjectFrameAircraft* AircraftAt(int index) const;
    template<class F> void EachObject(const ReplayFrame& frame, F f);    // those that are not in it go

    float replayTime = 0, lastReplayFrame = 0;                           // seconds played; at the last frame
    float sinceLastFrame = 1;                                            // seconds flown since the last one was recorded
    std::vector<Ref<ReplayCamera>> replayCameras;
    int replayCameraIndex = -2;                                          // -1: from behind; -2: not yet chosen
};

}  // namespace game
