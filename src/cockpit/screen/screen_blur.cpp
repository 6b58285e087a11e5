#include "cockpit/screen/screen_blur.h"

#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(ScreenBlurBase)
COMPONENT(ScreenBlur, ScreenBlurBase)
COMPONENT(ScreenBlurInGame, ScreenBlurBase)
COMPONENT(UseBlurerTexture)
COMPONENT(PanelSimpleFade)
COMPONENT(UICenterOnSelected)

static constexpr int kSmaller = 16, kPasses = 5;

static void Tell(const Ref<Node>& who, const std::string& what) { if (who && !what.empty()) who->Send(what); }

// Each pixel takes on some of its neighbours.
static void Soften(Texture& picture) {
    const int width = picture.Width(), height = picture.Height();
    std::vector<uint32_t> pixels(picture.Pixels().begin(), picture.Pixels().end());
    for (int y = 1; y < height - 1; ++y)
        for (int x = 1; x < width - 1; ++x) {
            const size_t at = size_t(y * width + x), row = size_t(width);
            uint32_t mixed = 0xff000000;
            for (int shift : {0, 8, 16}) {
                auto part = [&](size_t i) { return pixels[i] >> shift & 0xff; };
                mixed |= (part(at - 1) + part(at + 1) + part(at - row) + part(at + row) + 2 * part(at)) / 6 << shift;
            }
            pixels[at] = mixed;
        }
    picture.SetPixels(pixels);
    picture.Upload();
}

void ScreenBlurBase::OnEnable() {
    if (!uiTexture) uiTexture = node->Get<RawImage>();
    if (m_disableDinamicBlur) return DoAtEnd();
    if (uiTexture) uiTexture->SetAlpha(0);
    StartRoutine(Blur());
}
Routine ScreenBlurBase::Blur() {
    co_await EndOfFrame();
    auto camera = InitCamera();
    if (!camera || !uiTexture) co_return;
    auto seen = camera->Picture(Screen::width / kSmaller, Screen::height / kSmaller);
    UnsetCamera(*camera);
    if (!seen) co_return;                             // without a graphics card
    auto picture = Texture::Make(seen->Width(), seen->Height(), Texture::NoMipmaps);
    picture->SetPixels(seen->Pixels());
    for (int i = 0; i < kPasses; ++i) Soften(*picture);
    uiTexture->SetTexture(picture);
    uiTexture->SetAlpha(1);
    DoAtEnd();
}
void ScreenBlurBase::DoAtEnd() { Tell(m_AtEndTargetObject, m_AtEndTargetMessage); }

Ref<Camera> ScreenBlur::InitCamera() { return Level::ActiveLevel ? Level::ActiveLevel->views.getActiveCamera() : Ref<Camera>(); }
void ScreenBlur::DoAtEnd() {
    if (uiTexture) Master::blurTexture = uiTexture->Texture();
    ScreenBlurBase::DoAtEnd();
}

Ref<Camera> ScreenBlurInGame::InitCamera() {
    auto level = Level::ActiveLevel;
    if (!level) return {};
    const bool inside = (Master::CameraView() == 1 || Master::CameraView() == 2) && level->views.CockpitCameraComponent;
    auto camera = inside ? level->views.CockpitCameraComponent : level->views.MainCameraComponent;
    if (camera) m_originalNearClipPlane = std::exchange(camera->nearClip, 1.f);
    return camera;
}
void ScreenBlurInGame::UnsetCamera(Camera& camera) { camera.nearClip = m_originalNearClipPlane; }

void UseBlurerTexture::OnCreate() {
    if (auto image = node->Get<RawImage>()) image->SetTexture(Master::blurTexture);
    if (!Master::blurTexture) node->SetActive(false);
}

// ---- Fade -------------------------------------------------------------------------------------------------------------------------------
void PanelSimpleFade::OnCreate() {
    m_panel = node->Get<CanvasGroup>();
    if (m_panel) m_panel->SetAlpha(!m_inverse);
    if (m_inverse) node->SetActive(false);            // whoever wants it shows it
}
void PanelSimpleFade::StartFade() {
    if (m_inverse) node->SetActive(true);
    if (m_panel) m_panel->SetAlpha(!m_inverse);
    m_started = true;
    m_startTime = Time::real;
}
void PanelSimpleFade::OnUpdate() {
    if (!m_started || !m_panel) return;
    const float part = Clamp01(float(Time::real - m_startTime) / m_timeToFade);
    m_panel->SetAlpha(m_inverse ? part : 1 - part);
    if (part < 1) return;
    m_started = false;
    Tell(m_AtEndTargetObject, m_AtEndTargetMessage);
}

// ---- Lists ------------------------------------------------------------------------------------------------------------------------------
void UICenterOnSelected::Recenter() {
    auto list = node->GetAbove<ScrollRect>();
    if (!list || !list->content) return SetEnabled(false);
    list->Stop();
    const auto chosen = EventSystem::Selected();
    centeredObject = nullptr;
    for (Node* above = chosen.Get(); above; above = above->Parent()) if (above->Parent() == node) centeredObject = above;
    if (!centeredObject) return;
    const RectTransform& view = list->viewport ? *list->viewport : *list->node->Rectangle();
    const Vec2 spare = list->content->Size() - view.Size(), middle = Vec2(centeredObject->LocalPosition()) - list->content->LocalRect().min;
    Vec2 position = list->NormalizedPosition();
    for (int axis : {0, 1}) if (spare[axis] > 0) position[axis] = Clamp01((middle[axis] - view.Size()[axis] / 2) / spare[axis]);
    list->SetNormalizedPosition(position);
}

}  // namespace game
