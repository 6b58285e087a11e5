#include "engine/platform/app.h"

#include <SDL2/SDL.h>

namespace engine {

std::string App::Clipboard() {
    char* held = SDL_GetClipboardText();
    std::string text = held ? held : "";
    SDL_free(held);
    return text;
}
void App::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
void App::ShowKeyboard(bool on) {
    if (!SDL_HasScreenKeyboardSupport()) return;      // a real one always types
    if (on) SDL_StartTextInput(); else SDL_StopTextInput();
}

}  // namespace engine
