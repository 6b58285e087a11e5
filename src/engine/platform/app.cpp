#include "engine/platform/app.h"

#include "engine/draw/gl.h"
#include "engine/draw/renderer.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/net/web.h"
#include "engine/platform/by_hand.h"
#include "engine/platform/graphics.h"
#include "engine/platform/options.h"
#include "engine/platform/window.h"
#include "engine/scene/read_ahead.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/sound/sound.h"
#include "engine/text/culture.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <iostream>
#ifdef __GLIBC__
#include <malloc.h>
#endif
#include <random>
#include <thread>
#include <unistd.h>

namespace engine {

// Left to itself, the GNU library soon takes even large pieces out of one heap, whose holes a program that loads flight after flight never
// gives back: 4 MB a flight. Those above a megabyte get pages of their own.
#ifdef __GLIBC__
ENGINE_AT_START(mallopt(M_MMAP_THRESHOLD, 1 << 20))
// With that it would also give the end of the heap back whenever 128 kB are free there, and fetch it anew a moment later.
ENGINE_AT_START(mallopt(M_TRIM_THRESHOLD, 8 << 20))
ENGINE_AT_START(mallopt(M_TOP_PAD, 1 << 20))
#endif

static std::optional<int> quitStatus;

Rect Screen::Usable() {
    Rect area = safeArea;
    const float whole = float(width), corner = whole * 0.025f;
    if (whole > 1.78f * float(height) && area.Width() >= whole) {
        area.min.x = corner;
        area.max.x = whole - corner;
    }
    return area;
}

std::string App::Version() { return FLIGHT_VERSION; }
std::string App::DataPlatform() { return "Android"; }
std::string App::Platform() { return SDL_GetPlatform(); }
bool App::HasFocus() { return Window::Focused(); }
bool App::Online() { return true; }                   // the embedded services always answer
uint64_t App::MemoryBytes() { return uint64_t(std::max(0, SDL_GetSystemRAM())) << 20; }
void App::Quit(int status) { quitStatus = status; }
bool App::Quitting() { return quitStatus.has_value(); }
bool App::Development() { return FLIGHT_DEVELOPMENT; }

static std::pair<std::string, std::string> Locale() {                    // "zh", "TW"
    std::pair<std::string, std::string> found;
    if (SDL_Locale* list = SDL_GetPreferredLocales()) {
        if (list->language) found = {list->language, list->country ? list->country : ""};
        SDL_free(list);
    }
    return found;
}
std::string App::Language() {
    auto [language, country] = Locale();
    if (language.empty() || language == "C") return "en";
    if (language != "zh") return language;
    return country == "TW" || country == "HK" || country == "MO" ? "zh-Hant" : "zh-Hans";
}
std::string App::Region() {
    std::string region = Locale().second;
    if (region.size() != 2) return "us";
    for (char& c : region) c = char(std::tolower(c));
    return region;
}

std::string App::DeviceId() {
    static std::string id, home;                      // a full disk still gives one id for the whole run
    if (home == Files::Home() && !id.empty()) return id;
    home = Files::Home();
    id = Files::ReadText("device-id").value_or("");
    if (id.size() == 32) return id;
    id.clear();
    std::random_device random;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[random() & 15];
    Files::Write("device-id", id);
    return id;
}
std::string App::DeviceModel() {
    std::string model = Files::ReadText("/sys/devices/virtual/dmi/id/product_name").value_or("");
    while (!model.empty() && std::isspace(static_cast<unsigned char>(model.back()))) model.pop_back();
    return model.empty() ? "Computer" : model;
}

void App::OpenLink(const std::string& url) {
    if (!IsWebAddress(url)) return LogWarning("not a web address: " + url);
    if (!Window::Seen()) return LogInfo("would open " + url);
    if (SDL_OpenURL(url.c_str()) != 0) LogWarning("no browser for " + url + ": " + SDL_GetError());
}

// Until the game brings its own way: the template on a canvas of its own.
static bool ShowTemplate(const std::string& name) {
    Ref<Node> page = FindTemplate("UI/" + name);
    if (!page) page = FindTemplate(name);
    if (!page) return false;
    Node& canvas = Node::Make("Page");
    canvas.Add("Canvas");
    canvas.Add("Raycaster");
    Instantiate(*page, &canvas);
    return true;
}
bool (*App::openPage)(const std::string& name) = ShowTemplate;

void App::KeepPicture(const std::string& file) {
    auto picture = Renderer::Get() ? Renderer::Get()->Picture() : nullptr;
    if (!picture) return LogError("There is no picture for " + file + " without a graphics card.");
    Files::Write(std::filesystem::absolute(file).string(), picture->EncodePng());
}

static void HandInput(const Options& options, int frame) {
    Input::Events::NewFrame();
    Window::Events();
    for (auto& tap : options.taps) {
        Vec2 at{tap.at.x, float(Screen::height) - 1 - tap.at.y};
        if (tap.frame == frame) Input::Events::Touch(0, Input::Phase::Began, at);
        if (tap.frame + 1 == frame) Input::Events::Touch(0, Input::Phase::Ended, at);
    }
    for (auto& press : options.keys)
        if (press.frame == frame || press.frame + 1 == frame) Input::Events::Key(press.key, press.frame == frame);
}

// Only pictures will tell what was drawn. Each needs the frame before it, too: what is new gets ready there.
static bool Unseen(const Options& options, int frame) {
    return options.offscreen && !options.pictures.empty() && std::ranges::none_of(options.pictures, [&](auto& shot) {
        const int last = shot.frame ? shot.frame : options.frames;
        return frame == last || frame == last - 1;
    });
}

static void Loop(const Options& options) {
    using Clock = std::chrono::steady_clock;
    Clock::time_point next = Clock::now();
    for (int frame = 1; !App::Quitting(); ++frame) {
        // Thousands of them would be over before the first file is read.
        while (options.frames && !App::Quitting() && Options::loading()) {
            Renderer::unseen = true;
            World::Get().Step(1.0f / 60);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        HandInput(options, frame);
        Renderer::unseen = Unseen(options, frame);
        if (options.frames) World::Get().Step(1.0f / 60); else World::Get().Step();
        if (frame == options.frames) App::Quit();
        for (auto& shot : options.pictures) if (shot.frame ? shot.frame == frame : App::Quitting()) App::KeepPicture(shot.file);
        if (Renderer::Get() && !Renderer::unseen) Renderer::Get()->Present();

        // The screen's own rhythm sets the pace where it is slow enough; else we wait. Never more than 60 a second.
        if (options.frames) continue;
        const auto frameTime = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / Graphics::frameRate));
        next = std::max(next + frameTime, Clock::now() - frameTime);
        if (next - Clock::now() > std::chrono::milliseconds(2)) std::this_thread::sleep_until(next);
    }
}

static constexpr const char* linkFile = "link.txt";
std::string App::TakeLink() {
    std::string link = Files::ReadText(linkFile).value_or("");
    if (!link.empty()) Files::Delete(linkFile);
    return link;
}

// Two games in one folder would undo each other's settings. A run that nobody sees makes do with a copy of them.
struct PlayersFolder {
    explicit PlayersFolder(const Options& options) {
        auto claim = Files::ClaimHome();
        // Who has just ended a game is quicker than the system, which still clears it away.
        for (int tries = 0; claim == Files::Claim::Taken && tries < 20; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            claim = Files::ClaimHome();
        }
        if (claim == Files::Claim::Unwritable) LogWarning("Nothing can be kept in " + Files::Home() + "; --home DIR names another folder.");
        if (claim != Files::Claim::Taken) return;
        if (!options.frames) {
            usable = false;
            if (options.link.empty()) Window::Tell("trouble_running", "The game is already running.");
            return;
        }
        const std::string settings = Files::Read("preferences.json").value_or("{}");
        copy = (std::filesystem::temp_directory_path() / "flight-XXXXXX").string();
        Files::SetHome(mkdtemp(copy.data()) ? copy : "/nonexistent");
        Files::Write("preferences.json", settings);
    }
    ~PlayersFolder() {
        std::error_code error;
        if (!copy.empty()) std::filesystem::remove_all(copy, error);
    }
    bool usable = true;
    std::string copy;
};

int App::Run(int argc, char** argv) {
    starting(Start::Begun);
    Options options;
    if (std::string wrong = options.Read({argv + 1, argv + std::max(1, argc)}); !wrong.empty()) {
        std::fprintf(stderr, "%s\n", wrong.c_str());
        return 2;
    }
    if (options.help) {
        std::fputs(Options::Help().c_str(), stdout);
        return 0;
    }
    verboseLog = options.verbose;
    if (!options.home.empty()) Files::SetHome(std::filesystem::absolute(options.home).string());
    if (options.RunExtras()) return LoggedErrors() > 0;                  // beside a running game, too
    Culture::SetDevice(Language() + '-' + Region());
    if (!options.link.empty()) Files::Write(linkFile, options.link);
    PlayersFolder folder(options);
    if (!folder.usable) return options.link.empty();
    quitStatus.reset();
    gl::Expect();
    starting(Start::BeforeWindow);
    if (options.scene.empty() && options.page.empty() && firstScene.empty()) gameStarts();
    const bool drawn = Window::Open({options.width, options.height, options.offscreen || options.byHand, options.dpi});
    if (!options.frames && !options.byHand && !Window::Seen())
        return LogError("There is no display to show the game on; --offscreen draws without one."), 1;
    if (!options.frames && !drawn)
        return Window::Tell("trouble_no_graphics", "No graphics card with OpenGL 3.3 or ES 3.0, so the game can't be drawn."), 1;
    if (options.scene.empty() && options.page.empty() && Scenes::All().empty())
        return Window::Tell("trouble_no_content", "There is no content/Scenes.json: parts of the game are missing."), 1;
    Speakers::wanted = Window::Seen();
    starting(Start::AfterWindow);
    starting(Start::BeforeFirstScene);
    {
        World world;
        if (!options.scene.empty()) Scenes::Load(options.scene);
        else if (options.page.empty() && !firstScene.empty()) Scenes::Load(firstScene);
        else if (options.page.empty() && !Scenes::All().empty()) Scenes::Load(0);            // a page alone shows itself, not the start
        const bool isStepped = options.frames || options.byHand;         // then no clock of the machine counts
        if (isStepped) world.Step(0); else world.Step();                 // at the end of which the first scene is there
        if (!options.page.empty() && !openPage(options.page)) LogError("There is no page \"" + options.page + "\".");
        if (options.byHand) PlayByHand(std::cin, std::cout); else Loop(options);
        if (!Quitting()) Quit();                      // nobody has more to say
        quitting();
    }
    Preferences::Save();
    Window::Close();
    return *quitStatus ? *quitStatus : LoggedErrors() > 0;
}

}  // namespace engine
