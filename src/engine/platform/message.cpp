#include "engine/platform/window.h"

#include "engine/core/log.h"
#include "engine/files/asset.h"
#include "engine/platform/app.h"
#include "engine/text/layout.h"

#include <SDL2/SDL.h>
#include <unicode/locid.h>

#include <map>

namespace engine {

// The game's own texts are not there yet, and may be what is missing.
static std::string InPlayersLanguage(const std::string& key, const std::string& english) {
    icu::UnicodeString name;
    std::string language;
    icu::Locale(App::Language().c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(language);
    std::map<std::string, std::map<std::string, std::string>> texts;
    Resources::Read("Texts/trouble", texts);
    const std::string& text = texts[key][language];
    return text.empty() ? english : text;
}

// A text on a plain panel, painted without a graphics card.
static void Paint(SDL_Surface* panel, const TextLayout& text, int margin) {
    constexpr uint32_t ground[3] = {0x10, 0x21, 0x4A}, ink[3] = {0xFF, 0xF6, 0xE8};
    SDL_FillRect(panel, nullptr, SDL_MapRGB(panel->format, ground[0], ground[1], ground[2]));
    for (auto& glyph : text.glyphs) {
        const GlyphBitmap picture = Rasterize(glyph.face, glyph.index, glyph.size);
        const int left = margin + RoundToInt(glyph.at.x) + picture.left, top = margin - RoundToInt(glyph.at.y) - picture.top;
        for (int y = 0; y < picture.height && !picture.colored; ++y) for (int x = 0; x < picture.width; ++x) {
            if (left + x < 0 || left + x >= panel->w || top + y < 0 || top + y >= panel->h) continue;
            const uint32_t a = picture.pixels[size_t(y * picture.width + x)];
            auto mix = [&](int part) { return uint8_t((ground[part] * (255 - a) + ink[part] * a) / 255); };
            if (a)
                reinterpret_cast<uint32_t*>(static_cast<char*>(panel->pixels) + (top + y) * panel->pitch)[left + x] = SDL_MapRGB(
                    panel->format, mix(0), mix(1), mix(2));
        }
    }
}
static bool Show(const std::string& message) {        // until the player has read it
    constexpr int width = 784, margin = 56;
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");                 // what can't draw the game might not show this either
    auto text = LayOut(message, {.align = TextAlign::Center}, {width - 2 * margin, 1000});
    if (text->glyphs.empty() || SDL_Init(SDL_INIT_VIDEO) != 0) return false;
    SDL_Window* box = SDL_CreateWindow("Flight", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, int(text->size.y) + 2 * margin, 0);
    SDL_Surface* panel = box ? SDL_GetWindowSurface(box) : nullptr;
    if (!panel || panel->format->BytesPerPixel != 4) return false;
    for (SDL_Event e{}; e.type != SDL_QUIT && e.type != SDL_KEYDOWN && e.type != SDL_MOUSEBUTTONDOWN && e.type != SDL_FINGERDOWN;) {
        Paint(panel, *text, margin);
        SDL_UpdateWindowSurface(box);
        if (!SDL_WaitEvent(&e)) break;
    }
    SDL_DestroyWindow(box);
    return true;
}

void Window::Tell(const std::string& key, const std::string& english) {
    Close();
    LogError(english);
    if (!HasDisplay()) return;
    const std::string text = InPlayersLanguage(key, english);
    if (!Show(text)) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Flight", text.c_str(), nullptr);
    SDL_Quit();
}

}  // namespace engine
