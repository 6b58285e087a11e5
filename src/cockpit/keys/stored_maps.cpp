#include "cockpit/keys/stored_maps.h"

#include "app/master.h"

namespace game {

using Maps = StoredControllerMaps;
using Device = Actions::Device;

ENGINE_AT_START((Master::LoadingBindings.Add(nullptr, [](bool) { Maps::UndoChange(); }), true))
ENGINE_AT_START((Actions::connected.Add(nullptr, [](int controller) { Maps::LoadJoystickMaps(controller); }), true))

static const Input::Controller* ControllerOf(int id) {
    for (auto& controller : Input::Controllers()) if (controller.id == id) return &controller;
    return nullptr;
}
static std::string Player() { return std::string(Maps::playerPrefsBaseKey) + "|playerName=Player0"; }

std::string Maps::KeyOf(const Actions::Map& map) {
    std::string key = Player() + "|dataType=ControllerMap|controllerMapType=" + Name(map.device) +
        "Map|categoryId=" + std::to_string(map.category) + "|layoutId=" + std::to_string(map.layout) + "|hardwareIdentifier=";
    const auto* controller = map.device == Device::Joystick ? ControllerOf(map.controller) : nullptr;
    return controller ? key + controller->name + "|hardwareGuid=" + controller->guid : key + Name(map.device);
}
std::string Maps::CalibrationKeyOf(const Input::Controller& controller) {
    return std::string(playerPrefsBaseKey) + "|dataType=CalibrationMap|controllerType=Joystick|hardwareIdentifier=" + controller.name +
           "|hardwareGuid=" + controller.guid;
}
std::string Maps::BehaviorKey() { return Player() + "|dataType=InputBehavior|id=" + std::to_string(Actions::KeyBehavior().id); }

static void Load(Actions::Map& map) {
    const std::string text = Preferences::GetString(Maps::KeyOf(map));
    if (!text.empty()) Actions::Import(map, text);
}
static void LoadCalibration(const Input::Controller& controller) {
    std::vector<Actions::Calibration> stored;
    const std::string text = Preferences::GetString(Maps::CalibrationKeyOf(controller));
    auto& now = Actions::CalibrationOf(controller.id);
    auto reads = [](const Actions::Calibration& how) {
        return how.min < how.max && how.deadZone >= 0 && how.deadZone < 1 && std::isfinite(how.min + how.max + how.zero);
    };
    if (!text.empty() && FromJson(text, stored) && stored.size() == now.size() && std::ranges::all_of(stored, reads)) now = stored;
}

void Maps::LoadAllMaps() {
    Actions::Behavior keys;
    const std::string text = Preferences::GetString(BehaviorKey());
    if (!text.empty() && FromJson(text, keys) && keys.sensitivity > 0 && keys.gravity > 0) Actions::KeyBehavior() = keys;
    for (auto& map : Actions::Maps()) Load(map);
    for (auto& controller : Input::Controllers()) LoadCalibration(controller);
}
void Maps::LoadJoystickMaps(int controller) {
    if (auto* map = Actions::MapOf(Device::Joystick, controller)) Load(*map);
    if (const auto* there = ControllerOf(controller)) LoadCalibration(*there);
}
static void Save(const Actions::Map& map) { Preferences::SetString(Maps::KeyOf(map), ToJson(map)); }
void Maps::SaveJoystickMaps(int controller) {
    if (const auto* map = Actions::MapOf(Device::Joystick, controller)) Save(*map);
    if (const auto* there = ControllerOf(controller)) Preferences::SetString(CalibrationKeyOf(*there), ToJson(Actions::CalibrationOf(controller)));
}
void Maps::SaveAllMaps() {
    Preferences::SetString(BehaviorKey(), ToJson(Actions::KeyBehavior()));
    for (auto& map : Actions::Maps()) if (map.device != Device::Joystick) Save(map);
    for (auto& controller : Input::Controllers()) SaveJoystickMaps(controller.id);
    Preferences::Save();
}
void Maps::LoadDefault() {
    Preferences::Delete(BehaviorKey());
    for (auto& map : Actions::Maps()) Preferences::Delete(KeyOf(map));
    for (auto& controller : Input::Controllers()) {
        Preferences::Delete(CalibrationKeyOf(controller));
        auto& axes = Actions::CalibrationOf(controller.id);
        axes.clear();
        Actions::CalibrationOf(controller.id);
    }
    Preferences::Save();
    UndoChange();
}
void Maps::UndoChange() {
    for (Device device : {Device::Keyboard, Device::Mouse, Device::Joystick}) Actions::LoadDefaults(device);
    LoadAllMaps();
}

}  // namespace game
