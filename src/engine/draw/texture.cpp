#include "engine/draw/texture.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/files/files.h"

#include <epoxy/gl.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <cmath>
#include <cstring>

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

static std::shared_ptr<Texture> ReadPicture(const std::string& file) {
    auto bytes = Files::Read(file);
    return bytes ? Texture::Decode(*bytes, file) : nullptr;
}
static std::shared_ptr<Sprite> MakeSprite(std::shared_ptr<Texture> texture, std::string_view path) {
    bool drawing = !Resources::File(path, "svg").empty();                // those come in twice their size
    auto sprite = Sprite::Make(std::move(texture), Vec2(0.5f), drawing ? 200 : 100);
    std::string settings = Resources::File(path, "json");
    if (!settings.empty() && !FromJson(Files::ReadText(settings).value_or(""), *sprite)) LogError("damaged: " + settings);
    return sprite;
}

static std::shared_ptr<Asset> LoadTexture(const std::string& file, std::string_view) { return ReadPicture(file); }
static std::shared_ptr<Asset> LoadSprite(const std::string&, std::string_view path) {
    auto texture = Resources::Load<Texture>(path);
    return texture ? MakeSprite(std::move(texture), path) : nullptr;
}

// "Flags.atlas" stands for the pictures in the folder "Flags".
static std::shared_ptr<Asset> LoadAtlas(const std::string&, std::string_view folder) {
    constexpr int rim = 2;                            // each picture's edge goes on a little, for smaller sizes
    struct Part { std::string path; std::shared_ptr<Texture> picture; };
    std::vector<Part> parts;
    std::vector<stbrp_rect> places;
    for (const std::string& path : Resources::List(folder)) {
        std::string file = Resources::File(path, "png jpg");
        auto picture = file.empty() ? nullptr : ReadPicture(file);
        if (!picture) continue;
        places.push_back({int(parts.size()), picture->Width() + 2 * rim, picture->Height() + 2 * rim, 0, 0, 0});
        parts.push_back({path, std::move(picture)});
    }
    int width = 64, height = 64;
    std::vector<stbrp_node> nodes;
    for (stbrp_context context;;) {
        nodes.resize(size_t(width));
        stbrp_init_target(&context, width, height, nodes.data(), width);
        if (stbrp_pack_rects(&context, places.data(), int(places.size()))) break;
        if (height < width) height *= 2; else width *= 2;
        if (width <= 8192) continue;
        LogError("too many pictures for one texture: " + std::string(folder));
        return nullptr;
    }
    auto atlas = std::make_shared<SpriteAtlas>();
    auto texture = Texture::Make(width, height);
    std::vector<uint32_t> pixels(size_t(width) * size_t(height));
    for (const stbrp_rect& place : places) {
        const Part& part = parts[size_t(place.id)];
        int w = part.picture->Width(), h = part.picture->Height();
        auto from = part.picture->Pixels();
        for (int y = 0; y < place.h; ++y) {
            for (int x = 0; x < place.w; ++x) {
                pixels[size_t((place.y + y) * width + place.x + x)] = from[size_t(std::clamp(y - rim, 0, h - 1) * w + std::clamp(x - rim, 0, w - 1))];
            }
        }
        auto sprite = MakeSprite(texture, part.path);
        sprite->name = part.path.substr(part.path.rfind('/') + 1);
        sprite->area = {{place.x + rim, place.y + rim}, {place.x + rim + w, place.y + rim + h}};
        atlas->sprites.emplace(sprite->name, sprite);
    }
    texture->SetPixels(pixels);
    return atlas;
}

ASSET_KIND(Texture, "png jpg", LoadTexture)
ASSET_KIND(Sprite, "png jpg", LoadSprite)
ASSET_KIND(SpriteAtlas, "atlas", LoadAtlas)

}  // namespace engine
