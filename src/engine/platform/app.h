#pragma once
#include "engine/core/event.h"
#include "engine/core/math.h"

#include <string>

namespace engine {

struct Screen {
    static inline int width = 1920, height = 1080;    // pixels
    static inline float dpi = 0;                      // 0: unknown, a normal case
    static inline Rect safeArea{{0, 0}, {1920, 1080}};                   // less what the device says that its cut-outs take
    static Rect Usable();                             // less the corners of very wide screens, too, which are round though nobody says so
    static inline Event<> changed;
    static inline bool mayDim = true;
};

// The running program and the device it runs on.
struct App {
    static std::string Version();                     // of this build, "1.0.0"
    static std::string DataPlatform();                // "Android": wherever data are chosen by platform
    static std::string Platform();                    // the real one
    static std::string Language();                    // the player's, "en", "zh-Hans"
    static std::string Region();                      // lower case, "us" when unknown
    static std::string DeviceId();                    // the same for every run in one home folder
    static std::string DeviceModel();
    static uint64_t MemoryBytes();                    // of the device
    static bool Development();
    static bool HasFocus();
    static bool Online();
    static void OpenLink(const std::string& url);     // http and https, in the player's browser
    static std::string TakeLink();                    // the one that opened the game, before or while it runs; once, then empty
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
    static void ShowKeyboard(bool on);                // the one on a phone's screen
    static void KeepPicture(const std::string& file); // what the last frame showed, as a PNG
    static void Quit(int status = 0);                 // at the end of this frame
    static bool Quitting();

    // How far the start has come, for those who measure it or must be there first.
    enum class Start { Begun, BeforeWindow, AfterWindow, BeforeFirstScene };
    static inline Event<Start> starting;

    static inline Event<bool> focusChanged, paused;
    static inline Event<> quitting, lowMemory;

    // with which the program begins, unless it is told otherwise; empty: as content/Scenes.json says
    static inline std::string firstScene;

    // How `./play --page NAME` shows a page; false when there is none. The game puts its own way here.
    static bool (*openPage)(const std::string& name);

    // The whole life of the program: window, frames, exit status. `./play --help` lists the options.
    static int Run(int argc, char** argv);
};

}  // namespace engine
