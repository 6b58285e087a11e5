#pragma once
#include "foundation/singleton.h"

namespace game {

// The lesson in tilting: a short flight in a scene of its own, with which a newcomer begins, and which the settings offer again.
class TutorialManager : public Singleton<TutorialManager> {
public:
    TutorialManager();
    static constexpr const char* Code = "TutorialGyro";                  // as the server knows it

    Event<> OnPlayTutorialGyro;
    static bool CanPlay();                                               // only who holds his device in his hands can tilt it
    static void NotifyPlayTutorialGyro() { Instance().OnPlayTutorialGyro(); }
    void FinishGyroTutorial() { IsGyroTutorial = false; }
    bool IsGyroTutorial = false;                                         // from its start until its last step is done: nothing pauses it

private:
    void PlayTutorialGyro();
};

}  // namespace game
