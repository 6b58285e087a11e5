#pragma once
#include <string>

namespace engine {

// The window, or an unseen one, with the graphics card behind it. There is one, from its opening to the end of the program.
// It tells Input, Screen and App what happens.
struct Window {
    // 0: as large as it suits the screen; of an unseen one
    struct Wish { int width = 0, height = 0; bool offscreen = false; int dpi = 0; };

    static bool Open(const Wish& wish);               // false without a graphics card; opened again it only changes its size
    static void Close();
    static void Events();                             // once a frame, before anything reads the input
    static void Present();                            // shows what was drawn
    static bool WaitsForScreen();                     // before it shows the next picture
    static void WaitForScreen(bool on);
    static bool HasDisplay();                         // there should be one: the machine has a desktop
    // why the game can't start: a line, and a box on the screen
    static void Tell(const std::string& key, const std::string& english);
    static bool Seen();                               // a person can look at it
    static bool Focused();
    static bool Away();                               // minimised, or in the background of a phone
};

}  // namespace engine
