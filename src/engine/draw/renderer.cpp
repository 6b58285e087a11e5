#include "engine/draw/paint.h"

#include "engine/platform/app.h"
#include "engine/platform/window.h"

#include <epoxy/gl.h>

namespace engine {

Renderer* Renderer::Get() {
    static Renderer renderer;
    return gl::Ready() ? &renderer : nullptr;
}

void Renderer::Begin() {
    counts = {};
    Color night{0.039f, 0.086f, 0.188f};
    gl::Target(0, 0, 0, Screen::width, Screen::height);
    gl::Clear(&night, false);
}

void Renderer::Present() { Window::Present(); }

std::shared_ptr<Texture> Renderer::Picture() {
    auto picture = Texture::Make(Screen::width, Screen::height, false);
    std::vector<uint32_t> pixels(size_t(Screen::width) * size_t(Screen::height));
    gl::Target(0, 0, 0, Screen::width, Screen::height);
    glReadPixels(0, 0, Screen::width, Screen::height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (uint32_t& p : pixels) p |= 0xff000000;       // the window itself lets nothing through
    picture->SetPixels(pixels);
    return picture;
}

}  // namespace engine
