#include "engine/draw/texture.h"

#include "engine/core/log.h"
#include "engine/files/files.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_FAILURE_USERMSG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace engine {

static constexpr int kMostPixels = 1 << 28;           // a damaged header may claim any size

std::shared_ptr<Texture> Texture::Make(int width, int height, bool mipmaps, Filter filter) {
    auto t = std::make_shared<Texture>();
    t->width_ = std::max(1, width);
    t->height_ = std::max(1, height);
    t->mipmaps_ = mipmaps;
    t->filter = filter;
    t->pixels_.resize(size_t(t->width_) * size_t(t->height_));
    return t;
}

std::shared_ptr<Texture> Texture::Decode(std::string_view file, std::string name) {
    auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
    int width = 0, height = 0, parts = 0;
    if (!stbi_info_from_memory(bytes, int(file.size()), &width, &height, &parts) || int64_t(width) * height > kMostPixels) {
        LogWarning("not a PNG or JPEG picture: " + (name.empty() ? std::string("one from memory") : name));
        return nullptr;
    }
    stbi_uc* read = stbi_load_from_memory(bytes, int(file.size()), &width, &height, &parts, 4);
    if (!read) {
        LogWarning("damaged picture " + name + ": " + stbi_failure_reason());
        return nullptr;
    }
    auto t = Make(width, height);
    t->name = std::move(name);
    size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y) std::memcpy(&t->pixels_[size_t(height - 1 - y) * size_t(width)], read + size_t(y) * row, row);
    stbi_image_free(read);
    return t;
}

std::shared_ptr<Texture> Texture::White() {
    static const std::shared_ptr<Texture> white = [] { auto t = Make(1, 1, false); t->pixels_[0] = ~0u; return t; }();
    return white;
}

std::span<const uint32_t> Texture::Pixels() const {
    if (pixels_.empty()) ReadBack();
    return pixels_;
}
Color Texture::Pixel(int x, int y) const {
    auto pixels = Pixels();
    if (pixels.empty()) return {0, 0, 0, 0};
    x = std::clamp(x, 0, width_ - 1);
    y = std::clamp(y, 0, height_ - 1);
    return Color::FromBytes(pixels[size_t(y) * size_t(width_) + size_t(x)]);
}
Color Texture::Sample(float u, float v) const {
    float x = u * float(width_) - 0.5f, y = v * float(height_) - 0.5f;
    int left = ToInt(std::floor(x)), low = ToInt(std::floor(y));
    auto at = [&](int px, int py) {
        if (wrap == Wrap::Repeat) px = (px % width_ + width_) % width_, py = (py % height_ + height_) % height_;
        return Pixel(px, py);
    };
    return Lerp(Lerp(at(left, low), at(left + 1, low), x - float(left)), Lerp(at(left, low + 1), at(left + 1, low + 1), x - float(left)), y - float(low));
}
void Texture::SetPixel(int x, int y, Color color) {
    Pixels();
    if (x >= 0 && y >= 0 && x < width_ && y < height_ && !pixels_.empty()) pixels_[size_t(y) * size_t(width_) + size_t(x)] = color.Bytes();
}
void Texture::SetPixels(std::span<const uint32_t> pixels) {
    pixels_.assign(pixels.begin(), pixels.end());
    pixels_.resize(size_t(width_) * size_t(height_));
}
void Texture::Upload() { stale_ = true; }

std::string Texture::EncodePng() const {
    auto pixels = Pixels();
    std::string file;
    if (pixels.empty()) return file;
    int row = width_ * 4;                             // the file starts at the top
    stbi_write_png_to_func([](void* to, void* data, int size) { static_cast<std::string*>(to)->append(static_cast<char*>(data), size_t(size)); },
                           &file, width_, height_, 4, pixels.data() + size_t(height_ - 1) * size_t(width_), -row);
    return file;
}

static void SetSampling(Texture::Filter filter, Texture::Wrap wrap, bool mipmaps) {
    bool linear = filter == Texture::Filter::Linear;
    int wide = wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, linear ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, !mipmaps ? (linear ? GL_LINEAR : GL_NEAREST) : linear ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wide);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wide);
}

unsigned Texture::Handle() {
    if (!std::exchange(stale_, false)) return texture_.Id();
    std::vector<uint32_t> multiplied(pixels_);
    for (uint32_t& p : multiplied) {
        uint32_t a = p >> 24;
        if (a == 255) continue;
        auto times = [a](uint32_t part) { return (part * a + 127) / 255; };
        p = times(p & 255) | times(p >> 8 & 255) << 8 | times(p >> 16 & 255) << 16 | a << 24;
    }
    gl::Change(texture_.Id());
    SetSampling(filter, wrap, mipmaps_);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE, multiplied.data());
    if (mipmaps_) glGenerateMipmap(GL_TEXTURE_2D);
    return texture_.Id();
}

std::shared_ptr<RenderTexture> RenderTexture::Make(int width, int height, bool depth, int samples) {
    auto t = std::make_shared<RenderTexture>();
    t->width_ = std::max(1, width);
    t->height_ = std::max(1, height);
    t->mipmaps_ = false;
    t->hasDepth_ = depth;
    t->samples_ = std::max(1, samples);
    return t;
}
void RenderTexture::Create() {
    gl::Change(texture_.Id());
    SetSampling(filter, wrap, false);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    auto storage = [&](gl::Storage& s, GLenum format, GLenum place) {
        glBindRenderbuffer(GL_RENDERBUFFER, s.Id());
        if (samples_ > 1) glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, format, width_, height_);
        else glRenderbufferStorage(GL_RENDERBUFFER, format, width_, height_);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, s.Id());
    };
    if (samples_ > 1) {
        int most = 1;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        samples_ = std::min(samples_, most);
        gl::Target(resolved_.Id(), 0, 0, width_, height_);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_.Id(), 0);
    }
    gl::Target(frame_.Id(), 0, 0, width_, height_);
    if (samples_ > 1) storage(color_, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    else glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_.Id(), 0);
    if (hasDepth_) storage(depth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) LogError("the graphics card can't draw into a texture of this size");
    Color clear{0, 0, 0, 0};
    gl::Clear(&clear, hasDepth_);
}
unsigned RenderTexture::Frame() {
    if (!frame_) Create();
    return frame_.Id();
}
unsigned RenderTexture::Handle() { return Frame(), texture_.Id(); }
void RenderTexture::Resolve() {
    pixels_.clear();
    if (!resolved_) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_.Id());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved_.Id());
    glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    gl::Forget();
}
void RenderTexture::ReadBack() const {
    if (!frame_) return;
    pixels_.resize(size_t(width_) * size_t(height_));
    gl::Target((resolved_ ? resolved_ : frame_).Id(), 0, 0, width_, height_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels_.data());
    for (uint32_t& p : pixels_) {                     // back to plain colours
        uint32_t a = p >> 24;
        if (!a || a == 255) continue;
        auto plain = [a](uint32_t part) { return std::min(255u, (part * 255 + a / 2) / a); };
        p = plain(p & 255) | plain(p >> 8 & 255) << 8 | plain(p >> 16 & 255) << 16 | a << 24;
    }
}

std::shared_ptr<Sprite> Sprite::Make(std::shared_ptr<Texture> texture, Vec2 pivot, float pixelsPerUnit) {
    auto s = std::make_shared<Sprite>();
    if (texture) s->name = texture->name, s->area = {{0, 0}, {texture->Width(), texture->Height()}};
    s->texture = std::move(texture);
    s->pivot = pivot;
    s->pixelsPerUnit = pixelsPerUnit;
    return s;
}

static std::shared_ptr<Asset> LoadTexture(const std::string& file, std::string_view path) {
    auto bytes = Files::Read(file);
    return bytes ? Texture::Decode(*bytes, std::string(path)) : nullptr;
}
static std::shared_ptr<Asset> LoadSprite(const std::string& file, std::string_view path) {
    auto texture = Resources::Load<Texture>(path);
    return texture ? Sprite::Make(std::move(texture)) : nullptr;
}
ASSET_KIND(Texture, "png jpg", LoadTexture)
ASSET_KIND(Sprite, "png jpg", LoadSprite)

}  // namespace engine
