#include "aircraft/systems/weather_manager.h"
#include "aircraft/aircraft.h"
#include "app/master.h"
#include "world/navigation/rw_navigation_manager.h"

namespace game {

COMPONENT(WeatherManager, UpdateEveryBase)

static constexpr int size = 256;                                         // pixels along each side
static constexpr Color green{0, 1, 0}, yellow{1, 0.92156863f, 0.015686275f}, red{1, 0, 0}, magenta{1, 0, 1};

void WeatherManager::OnCreate() { meteoTexture = Texture::Make(size, size, Texture::NoMipmaps); }

void WeatherManager::initFromWheaterTemplate(int index) {
    m_weatherTemplateIndex = index;
    std::shared_ptr<Texture> cells;
    if (index != 0) cells = Resources::Load<Texture>(Format("WeatherTemplate/WeatherTemplate{0:00}", index));
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float strength = cells ? cells->Pixel(x * cells->Width() / size, y * cells->Height() / size).a : 0;
            const Color& color = strength < 0.2f ? empty
                : strength < 0.4f                ? green
                : strength < 0.6f                ? yellow
                : strength < 0.8f                ? red
                                                 : magenta;
            meteoTexture->SetPixel(x, y, index == 0 ? Color(0, 0, 0, 0) : color);
        }
    meteoTexture->Upload();
}

void WeatherManager::UpdateEvery() {
    if (Master::Paused() || !Aircraft::Active || Master::GameState == eGameState::INTRO) return;
    if (m_weatherTemplateIndex == 0) return SetEnabled(false);
    if (m_weatherTemplateIndex < 0) return;
    const auto& navigation = RW_NavigationManager::instance;             // the cells lie around where it leads
    const RW_NavigationState to = navigation ? navigation->NavigationState : RW_NavigationState();
    const Vec3 away = glm::inverse(FromEuler(to.Orientation)) * (Aircraft::Active->node->Position() - to.Position);
    const int x = ToInt(away.x / Range * 255 + 127), y = ToInt(away.z / Range * 255 + 127);
    if (x < 0 || x > 255 || y < 0 || y > 255) { targetRisk = 0; return; }
    const uint32_t seen = meteoTexture->Pixel(x, y).Bytes();
    for (auto& [color, risk] : {std::pair{magenta, 0.8f}, {red, 0.6f}, {yellow, 0.4f}, {green, 0.02f}, {empty, 0.f}})
        if (seen == color.Bytes()) targetRisk = risk;
}

}  // namespace game
