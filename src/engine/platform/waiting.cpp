// Weak answers for what is being built next door, so that this branch links alone. Goes with the last of them.
#include "engine/draw/paint.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/scene/scenes.h"
#include "engine/ui/layout.h"

#define WEAK [[gnu::weak]]
namespace engine {

WEAK void Renderer::DrawCameras() {}
WEAK GlyphBitmap Rasterize(uint16_t, uint32_t, float, float) { return {}; }
WEAK void UI::Draw() {}
WEAK void Preferences::Save() {}
WEAK const std::vector<std::string>& Scenes::All() { static const std::vector<std::string> none; return none; }
WEAK void Scenes::Load(int, Mode) {}
WEAK void Scenes::Load(std::string, Mode) {}

WEAK void Input::Events::NewFrame() {}
WEAK void Input::Events::Key(std::string, bool) {}
WEAK void Input::Events::Text(std::string) {}
WEAK void Input::Events::Touch(int, Phase, Vec2) {}
WEAK void Input::Events::Mouse(Vec2, int, bool) {}
WEAK void Input::Events::Wheel(float) {}
WEAK void Input::Events::Plug(Controller) {}
WEAK void Input::Events::Unplug(int) {}
WEAK void Input::Events::Axis(int, int, float) {}
WEAK void Input::Events::Button(int, int, bool) {}

}  // namespace engine
