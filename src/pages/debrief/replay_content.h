#pragma once
#include "flight/overlay/flight_pages.h"
#include "engine/ui/blocks.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class Level_Replay;

// The flight once more, over the whole screen: from any moment, and from any camera.
class ReplayContent : public UIContent, public IReplayContent {
public:
    void SetBack(Callback<> action) { m_backAction = std::move(action); }            // in place of the way to the debriefing
    void SetCameraTitleText(const std::string& cameraTitle) override;
    void Play() override;                              // from its first moment

    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentDidAppear() override;
    void ContentDidDisappear() override;
    void OnUpdate() override;

private:
    static Level_Replay* Replay();
    void Leave() { ContentBackNavigation(); }
    void OnPlayPause();
    void OnCamera();
    void OnHold();                                     // the finger has the timeline: it stands still there
    void OnRelease();
    void Seek(float position);                         // 0 to 1
    void OnReplayEnded() { ShowRunning(false); }
    void ShowRunning(bool running);
    Callback<> m_backAction;
    bool m_isPointerDown = false, m_isRunning = false;
    Ref<Caption> m_playPause, m_camera;
    Ref<Slider> m_timeline;
    Ref<Label> m_time;
    FIELDS(m_playPause, m_camera, m_timeline, m_time)
    METHODS(Leave, Play, OnPlayPause, OnCamera)
};

}  // namespace game
