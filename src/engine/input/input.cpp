/*
 * Collects what Events reports into one shared Devices and answers Input's queries from it.
 * NewFrame opens a frame: it wipes what lasts for one frame, then applies the finger news that had
 * to wait, so the events of a frame come after it and the queries after them. Fingers go through
 * Happen, which may hold news back; the left mouse button takes the same path as finger 0.
 */
#include "engine/input/input.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <array>

namespace engine {

std::string Input::typed;

namespace {
using Touch = Input::Touch;
using Phase = Input::Phase;

struct Devices {
    std::vector<std::string> held, down, up;          // keys: now, and what happened to them in this frame
    Vec2 mouse{0};
    std::array<bool, 3> buttons{}, pressed{};
    float wheel = 0;
    std::vector<Touch> touches, later;                // later: what happened to a finger that already has news in this frame
    std::vector<Input::Controller> controllers;
    Vec3 tilt{0, -1, 0};
};
// Made on the first call and kept for the rest of the run. World::ended replaces the contents in
// place, so the pointer stays good, but plugged controllers are forgotten with the rest.
Devices& Felt() {
    static Devices* state = [] {
        auto* s = new Devices;
        World::ended.Add(nullptr, [s] { *s = {}; Input::typed.clear(); });
        return s;
    }();
    return *state;
}

bool Has(const std::vector<std::string>& names, std::string_view name) {
    for (auto& n : names) if (n == name) return true;                    // mostly there are none, and many ask
    return false;
}
Touch* Find(std::vector<Touch>& touches, int finger) {
    auto it = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.finger == finger; });
    return it == touches.end() ? nullptr : &*it;
}
Input::Controller* FindController(int id) {
    auto& all = Felt().controllers;
    auto it = std::find_if(all.begin(), all.end(), [&](const Input::Controller& c) { return c.id == id; });
    return it == all.end() ? nullptr : &*it;
}
bool Over(Phase phase) { return phase == Phase::Ended || phase == Phase::Canceled; }

// Each finger begins or ends once a frame, so that nobody misses a quick tap; what follows waits for the next frame.
void Happen(Touch news) {
    // Binds by position: the names must match the members of Devices in number and order.
    auto& [held, down, up, mouse, buttons, pressed, wheel, touches, later, controllers, tilt] = Felt();
    Touch* touch = Find(touches, news.finger);
    // News waits while older news of that finger waits, or once the finger has begun or ended in
    // this frame. Began, Ended and Began within one frame thus show as Began, Ended, Began over
    // three frames.
    if (Find(later, news.finger) || (touch && (touch->phase == Phase::Began || Over(touch->phase)))) {
        if (news.phase == Phase::Moved && !later.empty() && later.back().finger == news.finger && later.back().phase == Phase::Moved)
            later.back().position = news.position;
        else later.push_back(news);
    } else if (news.phase == Phase::Began) {
        if (!touch) touches.push_back(news);
    } else if (touch) {                               // else it came from nowhere
        touch->phase = news.phase;
        // Several moves in one frame add up: from 10 to 12 and on to 15 leaves a delta of 5.
        touch->delta += news.position - touch->position;
        touch->position = news.position;
    }
}
}  // namespace

// A key pressed and released within one frame has already left `held`; asking `down` too lets it
// count as held for that frame.
bool Input::Key(std::string_view name) { return Has(Felt().held, name) || KeyDown(name); }
bool Input::KeyDown(std::string_view name) { return Has(Felt().down, name); }
bool Input::KeyUp(std::string_view name) { return Has(Felt().up, name); }
std::string Input::AnyKeyDown() { return Felt().down.empty() ? "" : Felt().down.front(); }
bool Input::KeyDown(int code) {
    if (code == 27) return KeyDown("Escape");
    return KeyDown(std::string(1, char(code >= 'a' && code <= 'z' ? code - 32 : code)));
}

Vec2 Input::Mouse() { return Felt().mouse; }
bool Input::MouseButton(int button) { return button >= 0 && button < 3 && (Felt().buttons[button] || Felt().pressed[button]); }
float Input::Wheel() { return Felt().wheel; }
const std::vector<Input::Touch>& Input::Touches() { return Felt().touches; }
const std::vector<Input::Controller>& Input::Controllers() { return Felt().controllers; }
const std::vector<std::string>& Input::KeysHeld() { return Felt().held; }
Vec3 Input::Tilt() { return Felt().tilt; }

void Input::Events::NewFrame() {
    Devices& now = Felt();
    now.down.clear();
    now.up.clear();
    now.pressed = {};
    now.wheel = 0;
    typed.clear();
    for (Controller& c : now.controllers) c.pressed.assign(c.buttons.size(), false);
    std::erase_if(now.touches, [](const engine::Input::Touch& t) { return Over(t.phase); });
    for (engine::Input::Touch& t : now.touches) {
        t.phase = Phase::Stationary;
        t.delta = Vec2(0);
    }
    // Must follow the reset above, which would turn these phases into Stationary. `later` is
    // emptied first because Happen may put news back into it.
    for (auto& news : std::exchange(now.later, {})) Happen(news);
}
void Input::Events::Key(std::string name, bool down) {
    Devices& now = Felt();
    // A repeated press of a held key is dropped here, so it goes down once.
    if (Has(now.held, name) == down) return;
    if (down) now.held.push_back(name); else std::erase(now.held, name);
    (down ? now.down : now.up).push_back(std::move(name));
}
void Input::Events::Text(std::string text) { typed += text; }
void Input::Events::Touch(int finger, Phase phase, Vec2 position) { Happen({finger, phase, position, Vec2(0)}); }
void Input::Events::Mouse(Vec2 position, int button, bool down) {
    Devices& now = Felt();
    bool moved = now.mouse != position;
    now.mouse = position;
    // Goes before the button change: a release at a new place first moves the finger there and
    // then ends it.
    if (moved && now.buttons[0]) Touch(0, Phase::Moved, position);
    if (button < 0 || button > 2 || now.buttons[button] == down) return;
    now.buttons[button] = down;
    now.pressed[button] |= down;
    if (button == 0) Touch(0, down ? Phase::Began : Phase::Ended, position);
}
void Input::Events::Tilt(Vec3 acceleration) { Felt().tilt = acceleration; }
void Input::Events::Wheel(float lines) { Felt().wheel += lines; }
void Input::Events::Plug(Controller controller) {
    // A second report of an id replaces the first. `pressed` then gets the length of `buttons`,
    // the only one Button checks its index against.
    Unplug(controller.id);
    controller.pressed.resize(controller.buttons.size());
    Felt().controllers.push_back(std::move(controller));
}
void Input::Events::Unplug(int id) { std::erase_if(Felt().controllers, [&](const Controller& c) { return c.id == id; }); }
void Input::Events::Axis(int controller, int axis, float value) {
    Controller* c = FindController(controller);
    if (c && axis >= 0 && size_t(axis) < c->axes.size()) c->axes[axis] = value;
}
void Input::Events::Button(int controller, int button, bool down) {
    Controller* c = FindController(controller);
    if (!c || button < 0 || size_t(button) >= c->buttons.size()) return;
    // The mark outlives a release in the same frame; NewFrame clears it.
    if (down && !c->buttons[button]) c->pressed[button] = true;
    c->buttons[button] = down;
}

}  // namespace engine
