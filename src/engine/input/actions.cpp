/*
 * Turns keys, mouse and controllers into named actions with a held state and a value from -1 to 1.
 * Now loads the authored actions and default maps on first use. Update follows controllers that
 * come and go, notes which device was used last, then adds up what the elements of the maps say
 * into one Reading for each action, which Held, Down, Up and Axis look up. Calibrations turn raw
 * axis values into usable ones on the way. It all hangs on one State, which is emptied when the
 * world ends and loaded anew at the next call.
 */
#include "engine/input/actions.h"

#include "engine/core/json.h"
#include "engine/files/asset.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <span>
#include <sstream>

namespace engine {

FRAME_STAGE(Actions, Actions::Update)

namespace {
using Action = Actions::Action;
using Element = Actions::Element;
using Map = Actions::Map;

using Lying = OrderedMap<std::string, std::vector<std::string>>;         // of an action: "lefty inverted"
struct Authored {                                     // content/Input.json
    std::vector<Actions::Category> categories;
    std::map<std::string, int> numbers;
    Lying keyboard, mouse, gamepad, joystick;
    FIELDS(categories, numbers, keyboard, mouse, gamepad, joystick)
};
struct Reading {
    float axis = 0, keys = 0;                         // all together; the part that keys have, which moves slowly
    float pulled = 0;                                 // -1 to 1: where keys want it
    bool held = false, before = false;
    // before counts too: the frame after a release must still be worked through, or Up would stay
    // true.
    bool Rests() const { return axis == 0 && keys == 0 && !held && !before; }
};
struct Touched { std::vector<float> axes; double when = -1e9; };         // where they lay then; real time
struct State {
    Authored authored;
    std::vector<Action> actions;
    std::map<std::string, size_t, std::less<>> byName;
    std::vector<Reading> values;                        // of the actions
    std::vector<Map> maps;
    std::map<int, std::vector<Actions::Calibration>> calibrations;
    std::map<int, Touched> touched;                   // the controllers
    int inHand = -1;
    Actions::Behavior behavior;
    int lastId = 0;
    std::vector<float> lying;                         // the axes of the controller that is polled, as that began
    double polled = -1;
    float left = 0, right = 0;                        // the motors
    double told = 0;
    bool ready = false, rests = false;                // all actions do
};
State& Now() {
    static State* state = [] {
        auto* s = new State;
        // Only emptied here: ready is false again, so the next call loads everything afresh.
        // Pointers and references into the old content must not be kept beyond this.
        World::ended.Add(nullptr, [s] { *s = {}; });
        return s;
    }();
    if (!state->ready) {
        // Set before the loading, since LoadDefaults calls Now itself and would start over without
        // end.
        state->ready = true;
        if (Resources::Exists("Input")) Resources::Read("Input", state->authored);
        auto add = [&](int category, Actions::Kind kind, const std::vector<std::string>& names) {
            for (const std::string& name : names) {
                auto number = state->authored.numbers.find(name);
                // A name that comes twice leads to the first action of that name, as emplace
                // doesn't replace.
                state->byName.emplace(name, state->actions.size());
                state->actions.push_back({name, kind, category, number == state->authored.numbers.end() ? -1 : number->second});
            }
        };
        for (int i = 0; i < int(state->authored.categories.size()); ++i) {
            const auto& category = state->authored.categories[size_t(i)];
            add(i, Actions::Kind::Axis, category.axes), add(i, Actions::Kind::Lever, category.levers),
                add(i, Actions::Kind::Button, category.buttons);
        }
        state->values.resize(state->actions.size());
        Actions::LoadDefaults(Actions::Device::Keyboard);
        Actions::LoadDefaults(Actions::Device::Mouse);
    }
    return *state;
}
const Reading& ValueOf(std::string_view action) {
    static const Reading nothing;
    State& now = Now();
    auto found = now.byName.find(action);
    return found == now.byName.end() ? nothing : now.values[found->second];
}

const Input::Controller* ControllerOf(int id) {
    auto& all = Input::Controllers();
    auto it = std::ranges::find(all, id, &Input::Controller::id);
    return it == all.end() ? nullptr : &*it;
}
constexpr const char* padAxes[] = {"leftx", "lefty", "rightx", "righty", "lefttrigger", "righttrigger"};
constexpr const char* padButtons[] = {"a", "b", "x", "y", "back", "guide", "start", "leftstick", "rightstick", "leftshoulder",
    "rightshoulder", "dpup", "dpdown", "dpleft", "dpright"};
// A pad's parts go by name or, like those of other controllers, by number from 1: "Axis3" gives 2.
// "Axis0", "Axis3x" and numbers beyond what the controller has give -1.
int Place(const Input::Controller& c, const std::string& element, bool axis) {       // -1: it has no such part
    const size_t count = axis ? c.axes.size() : c.buttons.size();
    if (c.IsPad()) {
        const std::span<const char* const> names = axis ? std::span<const char* const>(padAxes) : std::span<const char* const>(padButtons);
        for (size_t i = 0; i < names.size() && i < count; ++i) if (element == names[i]) return int(i);
    }
    const std::string_view kind = axis ? "Axis" : "Button";
    int number = 0;
    if (!element.starts_with(kind)) return -1;
    const auto [end, error] = std::from_chars(element.data() + kind.size(), element.data() + element.size(), number);
    return error == std::errc() && end == element.data() + element.size() && number > 0 && size_t(number) <= count ? number - 1 : -1;
}

bool ModifiersHeld(const Element& e) {
    // Each modifier asked for must come from some key that is held; further modifiers held at the
    // same time don't matter.
    return std::ranges::all_of(e.modifiers, [](const std::string& modifier) {
        return std::ranges::any_of(Input::KeysHeld(), [&](const std::string& key) { return Actions::Modifier(key) == modifier; });
    });
}
// What an element says now: keys and buttons 0 or 1, axes -1 to 1. None: its device has no such part.
struct Said { float value; bool axis; };
std::optional<Said> Read(const Map& map, const Element& e, Actions::Kind kind) {
    if (map.device == Actions::Device::Keyboard) return Said{Input::Key(e.element) && ModifiersHeld(e) ? 1.f : 0.f, false};
    if (map.device == Actions::Device::Mouse) {
        int number = 0;
        // The number follows the five letters of Mouse, so "Mouse1" gives 1; the min keeps a
        // shorter name from being read past its end.
        std::from_chars(e.element.data() + std::min<size_t>(5, e.element.size()), e.element.data() + e.element.size(), number);
        if (e.element.starts_with("Mouse")) return Said{Input::MouseButton(number) ? 1.f : 0.f, false};
        return e.element == "Wheel" ? std::optional(Said{Clamp01(std::abs(Input::Wheel())) * (Input::Wheel() < 0 ? -1 : 1), true})
                                    : std::nullopt;
    }
    const auto* c = ControllerOf(map.controller);
    if (!c) return {};
    if (int button = Place(*c, e.element, false); button >= 0)
        return Said{c->buttons[size_t(button)] || c->pressed[size_t(button)] ? 1.f : 0.f, false};
    const int axis = Place(*c, e.element, true);
    if (axis < 0) return {};
    const Actions::Calibration& how = Actions::CalibrationOf(c->id)[size_t(axis)];
    const float raw = c->axes[size_t(axis)];
    // A whole lever runs from 0 to 1. Everything else is measured from its zero point, and a half
    // is turned so that it points up: a value of -0.6 gives 0.6 as Negative and 0 as Positive.
    if (kind == Actions::Kind::Lever && e.part == Actions::Part::Whole) return Said{e.invert ? 1 - how.Lever(raw) : how.Lever(raw), true};
    float value = how.Of(raw);
    if (e.part == Actions::Part::Positive) value = std::max(value, 0.f);
    if (e.part == Actions::Part::Negative) value = std::max(-value, 0.f);
    return Said{e.invert ? -value : value, true};
}

// Sticks tremble, levers lie somewhere, and some switches stay down: only what has moved was touched.
bool IsTouched(const Input::Controller& c) {
    constexpr float trembles = 0.1f;                   // of an axis
    // The first sight of a controller only notes where its axes lie, so a lever that rests at an
    // end isn't a touch.
    auto& axes = Now().touched.try_emplace(c.id, Touched{c.axes}).first->second.axes;
    axes.resize(c.axes.size());
    bool touched = std::ranges::any_of(c.pressed, std::identity());
    for (size_t i = 0; i < axes.size(); ++i) {
        if (std::abs(c.axes[i] - axes[i]) <= trembles) continue;
        // The mark moves only here, so a slow push adds up: from a mark of 0.30, 0.38 is nothing
        // yet, while 0.41 is a touch and the new mark.
        axes[i] = c.axes[i];
        touched = true;
    }
    return touched;
}
void SeeWhatIsInHand(bool keysOrMouse) {
    State& now = Now();
    if (keysOrMouse) now.inHand = -1;
    // Controllers come after keys and mouse, so one that moved in the same frame wins; of several,
    // the last in the list.
    for (auto& c : Input::Controllers()) if (IsTouched(c)) {
        now.touched[c.id].when = Time::real;
        now.inHand = c.id;
    }
}

void Follow(const std::vector<int>& before) {         // what was plugged in, and pulled out, since the last frame
    State& now = Now();
    for (int id : before) {
        if (ControllerOf(id)) continue;
        // Listeners to leaving still find the maps and calibrations of the controller; those to
        // disconnected find them gone.
        Actions::leaving.Safely("a controller leaves", id);
        std::erase_if(now.maps, [&](const Map& map) { return map.controller == id; });
        now.calibrations.erase(id);
        Actions::disconnected.Safely("a controller has left", id);
        now.touched.erase(id);
        if (now.inHand == id) now.inHand = -1;
    }
    for (const int id : [] { std::vector<int> ids; for (auto& c : Input::Controllers()) ids.push_back(c.id); return ids; }()) {
        if (std::ranges::find(before, id) != before.end()) continue;
        // The map is there before connected is told, so a listener can change or replace it.
        Actions::LoadDefaults(Actions::Device::Joystick, id);
        Actions::connected.Safely("a controller comes", id);
    }
}
}  // namespace

const std::vector<Action>& Actions::All() { return Now().actions; }
const std::vector<Actions::Category>& Actions::Categories() { return Now().authored.categories; }
const Action* Actions::Find(std::string_view name) {
    auto found = Now().byName.find(name);
    return found == Now().byName.end() ? nullptr : &All()[found->second];
}
const std::string& Actions::NameOf(int number) {
    static const std::string none;
    auto found = std::ranges::find(All(), number, &Action::number);
    // Actions without a number all have -1, so a negative number names none.
    return number < 0 || found == All().end() ? none : found->name;
}

bool Actions::Held(std::string_view action) { return ValueOf(action).held; }
// True from one Update to the next: held now, and not at the Update before.
bool Actions::Down(std::string_view action) { return ValueOf(action).held && !ValueOf(action).before; }
bool Actions::Up(std::string_view action) { return !ValueOf(action).held && ValueOf(action).before; }
float Actions::Axis(std::string_view action) { return ValueOf(action).axis; }

void Actions::Update() {
    State& now = Now();
    std::vector<int> known;
    for (const Map& map : now.maps) if (map.device == Device::Joystick) known.push_back(map.controller);
    if (!known.empty() || !Input::Controllers().empty()) Follow(known);

    const bool typing = !Input::KeysHeld().empty() || !Input::AnyKeyDown().empty();
    const bool mouse = Input::MouseButton(0) || Input::MouseButton(1) || Input::MouseButton(2) || Input::Wheel() != 0;
    // Nothing to do when all lies still and no controller is there to be asked. rests turns true
    // only after the values have run back to 0 and before is cleared, so a release is still seen
    // through to its end.
    if (now.rests && !typing && !mouse && Input::Controllers().empty()) return;
    SeeWhatIsInHand(typing || mouse);

    for (Reading& value : now.values) {
        value.before = value.held;
        value.held = false;
        // keys stays as it is: it carries the slow movement from frame to frame.
        value.axis = value.pulled = 0;
    }
    for (const Map& map : now.maps) {
        const bool keyboard = map.device == Device::Keyboard;
        if (keyboard && !typing) continue;
        for (const Element& e : map.elements) {
            if (keyboard && !Input::Key(e.element)) continue;            // most of them, most of the time
            auto found = e.enabled ? now.byName.find(e.action) : now.byName.end();
            if (found == now.byName.end()) continue;
            const auto said = Read(map, e, now.actions[found->second].kind);
            if (!said || said->value == 0) continue;
            Reading& value = now.values[found->second];
            const float way = e.negative ? -said->value : said->value;
            // Past half way counts as held, in either direction. Two opposite keys cancel out in
            // pulled, yet the action is held.
            value.held |= std::abs(said->value) > 0.5f;
            (said->axis ? value.axis : value.pulled) += way;
        }
    }
    now.rests = true;
    for (size_t i = 0; i < now.values.size(); ++i) {
        Reading& value = now.values[i];
        // Buttons have no slow part, so keys give them a held state but add nothing to their axis.
        if (now.actions[i].kind != Kind::Button) {
            const float wanted = std::clamp(value.pulled, -1.f, 1.f);
            if (now.behavior.snap && wanted * value.keys < 0) value.keys = 0;
            // gravity is the speed back to 0, sensitivity the speed towards where keys pull: with
            // 3 and a frame of 0.02 seconds the step is 0.06, which makes some 17 frames from 0 to
            // 1.
            value.keys = MoveTowards(
                value.keys, wanted, (wanted == 0 ? now.behavior.gravity : now.behavior.sensitivity) * Time::unscaledDt);
        }
        value.axis = std::clamp(value.axis + value.keys, -1.f, 1.f);
        now.rests = now.rests && value.Rests();
    }
}

// ---- Maps -----------------------------------------------------------------------------------------------------------------
bool Element::Collides(const Element& other) const {
    // Whole overlaps both halves of an axis, but Positive and Negative can serve two actions.
    return element == other.element && modifiers == other.modifiers &&
        (part == other.part || part == Part::Whole || other.part == Part::Whole);
}
Element& Map::Add(Element element) {
    element.id = ++Now().lastId;
    return elements.emplace_back(std::move(element));
}
Element* Map::Find(int id) {
    auto found = std::ranges::find(elements, id, &Element::id);
    return found == elements.end() ? nullptr : &*found;
}
void Map::Remove(int id) { std::erase_if(elements, [&](const Element& e) { return e.id == id; }); }
std::vector<int> Map::Conflicts(const Element& with) const {
    std::vector<int> ids;
    // The element itself is left out by its id, so one that is already in the map can be tested
    // after a change. Disabled ones count as well.
    for (const Element& e : elements) if (e.id != with.id && e.Collides(with)) ids.push_back(e.id);
    return ids;
}

std::vector<Map>& Actions::Maps() { return Now().maps; }
Map* Actions::MapOf(Device device, int controller) {
    for (Map& map : Maps()) if (map.device == device && (device != Device::Joystick || map.controller == controller)) return &map;
    return nullptr;
}
void Actions::LoadDefaults(Device device, int controller) {
    State& now = Now();
    auto load = [&](const Lying& lying, int id) {
        Map map{.device = device, .controller = id};
        for (auto& [action, places] : lying) {
            for (const std::string& place : places) {
                std::istringstream words(place);
                Element e{.action = action};
                words >> e.element;
                // "lefty inverted" becomes the element lefty with invert set; down sets negative,
                // and unknown words are passed over.
                for (std::string word; words >> word;) {
                    e.negative |= word == "down";
                    e.invert |= word == "inverted";
                }
                const auto* c = ControllerOf(id);
                // Keyboard and mouse come with id -1, for which no controller is found, and keep
                // everything; a controller gets only the parts it has.
                if (!c || Place(*c, e.element, true) >= 0 || Place(*c, e.element, false) >= 0) map.Add(std::move(e));
            }
        }
        // The new map takes the place of the old one, and with it of whatever was changed there.
        std::erase_if(now.maps, [&](const Map& old) { return old.device == device && old.controller == id; });
        // Added even when empty: without a map, Follow would take the controller for new again at
        // the next frame.
        now.maps.push_back(std::move(map));
    };
    if (device == Device::Keyboard) load(now.authored.keyboard, -1);
    else if (device == Device::Mouse) load(now.authored.mouse, -1);
    else
        for (auto& c : Input::Controllers())
            if (controller < 0 || c.id == controller) load(c.IsPad() ? now.authored.gamepad : now.authored.joystick, c.id);
}
bool Actions::Import(Map& map, const std::string& text) {
    Map read;
    // Everything is tested on a map of its own, so a text that is refused leaves the caller's as
    // it was.
    try { read = ParseJson<Map>(text); } catch (const std::exception&) { return false; }
    if (read.device != map.device) return false;
    std::erase_if(read.elements, [](const Element& e) { return e.element.empty() || !Find(e.action); });        // of another version
    if (read.elements.empty() && map.device == Device::Keyboard) return false;           // nobody could steer
    for (Element& e : read.elements) {
        if (e.modifiers.size() > 3) e.modifiers.resize(3);
        // Ids in the text may come from another run and could clash with those given in this one.
        e.id = ++Now().lastId;
    }
    map.elements = std::move(read.elements);
    return true;
}
Actions::Behavior& Actions::KeyBehavior() { return Now().behavior; }

// ---- Devices --------------------------------------------------------------------------------------------------------------
float Actions::Calibration::Of(float raw) const {
    if (!enabled || raw != raw) return 0;
    // Each side of zero has its own scale, so a stick that isn't centred still reaches -1 and 1.
    // With zero 0, max 1 and deadZone 0.1, a raw 0.55 gives 0.45 / 0.9 = 0.5.
    const float way = raw - zero, room = way < 0 ? zero - min : max - zero, far = std::abs(way);
    const float value = far <= deadZone || room <= deadZone ? 0 : std::min((far - deadZone) / (room - deadZone), 1.f);
    return (way < 0) != invert ? -value : value;
}
// Few levers come quite to their ends.
float Actions::Calibration::Lever(float raw) const {
    constexpr float missing = 0.02f;                   // parts of the way
    // The outer 0.02 at each end is cut off: half way stays 0.48 / 0.96 = 0.5, and 0.98 of the way
    // already gives 1. zero and deadZone play no part.
    const float value = enabled ? InverseLerp(missing, 1 - missing, InverseLerp(min, max, raw)) : 0;
    return invert ? 1 - value : value;
}
std::vector<Actions::Calibration>& Actions::CalibrationOf(int controller) {
    auto& all = Now().calibrations[controller];
    const auto* c = ControllerOf(controller);
    while (c && all.size() < c->axes.size()) {
        if (c->IsPad() && all.size() >= 4) all.push_back({.min = 0});    // triggers rest at their lowest value
        else all.emplace_back();
    }
    return all;
}
int Actions::InHand() { return Now().inHand; }
double Actions::LastTouched(int controller) {
    const auto found = Now().touched.find(controller);
    return found == Now().touched.end() ? Touched().when : found->second.when;
}
std::string Actions::Modifier(std::string_view key) {
    for (std::string_view name : {"Control", "Alt", "Shift"}) if (key.ends_with(name) && key != name) return std::string(name);
    return key.ends_with("GUI") || key.ends_with("Command") ? "Command" : "";
}
std::string Actions::AxisName(const Input::Controller& c, size_t axis) {
    return c.IsPad() && axis < 6 ? padAxes[axis] : "Axis" + std::to_string(axis + 1);
}
std::string Actions::ButtonName(const Input::Controller& c, size_t button) {
    return c.IsPad() && button < std::size(padButtons) ? padButtons[button] : "Button" + std::to_string(button + 1);
}
std::optional<Element> Actions::Polled(Device device, int controller) {
    Element e;
    if (device == Device::Keyboard) {
        for (const std::string& key : Input::KeysHeld()) {
            if (key == "AltGr") continue;
            // The first ordinary key is the element and modifiers gather beside it, at most three
            // as in Import; modifiers alone give nothing.
            if (const std::string modifier = Modifier(key); modifier.empty()) { if (e.element.empty()) e.element = key;
            } else if (std::ranges::find(e.modifiers, modifier) == e.modifiers.end() && e.modifiers.size() < 3)
                e.modifiers.push_back(modifier);
        }
        return e.element.empty() ? std::nullopt : std::optional(e);
    }
    if (device == Device::Mouse) {
        for (int i = 0; i < 3; ++i) if (Input::MouseButton(i)) return e.element = "Mouse" + std::to_string(i), e;
        return Input::Wheel() != 0 ? e.element = "Wheel", std::optional(e) : std::nullopt;
    }
    const auto* c = ControllerOf(controller);
    if (!c) return {};
    for (size_t i = 0; i < c->buttons.size(); ++i) if (c->buttons[i] || c->pressed[i]) return e.element = ButtonName(*c, i), e;

    // A lever lies at one of its ends: what counts is how far it has come since somebody began to ask.
    State& now = Now();
    std::vector<float> axes;
    for (size_t i = 0; i < c->axes.size(); ++i) axes.push_back(CalibrationOf(controller)[i].Of(c->axes[i]));
    // A pause of more than a quarter of a second counts as a new question, so the caller has to
    // ask more often than that, or the movement is measured from a fresh start each time.
    if (Time::real - std::exchange(now.polled, Time::real) > 0.25 || now.lying.size() != axes.size()) now.lying = axes;
    for (size_t i = 0; i < axes.size(); ++i) {
        // Without this, a stick held at 1 when the asking began would count as Negative on being
        // let go.
        if (axes[i] == 0) now.lying[i] = 0;           // a stick that was let go
        // A lever that lay at -1 and is now at -0.4 has come 0.6 and gives Positive.
        const float way = axes[i] - now.lying[i];
        if (std::abs(way) <= 0.5f) continue;
        e.element = AxisName(*c, i);
        e.part = way > 0 ? Part::Positive : Part::Negative;
        return e;
    }
    return {};
}

// The motors run for a second by themselves, so a game that hangs doesn't rumble on.
void Actions::Vibrate(float left, float right) {
    State& now = Now();
    // From 0.01 to 0 is a small step but stops the motor, so it must not count as the same.
    const bool same = std::abs(left - now.left) < 0.02f && std::abs(right - now.right) < 0.02f && (left > 0) == (now.left > 0) &&
        (right > 0) == (now.right > 0);
    // A steady strength is sent again once half a second has passed, before the motors run out;
    // standing still isn't repeated.
    if (!Input::vibrate || (same && (Time::real - now.told < 0.5 || left + right == 0))) return;
    now.left = left;
    now.right = right;
    now.told = Time::real;
    for (auto& c : Input::Controllers()) Input::vibrate(c.id, Clamp01(left), Clamp01(right));
}

}  // namespace engine
