#include "engine/draw/seldom_seen.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/draw/card_memory.h"
#include "engine/draw/sampling.h"
#include "engine/draw/tints.h"
#include "engine/files/files.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <memory>
#include <mutex>
#include <optional>
#include <png.h>
#include <stb/stb_rect_pack.h>
#include <turbojpeg.h>

namespace engine {

static constexpr int64_t kMostPixels = 1 << 25;       // 128 MB: a small file may claim any size, and unpack to it

struct Picture { int width = 0, height = 0; std::vector<uint32_t> pixels; bool opaque = false; };

// Pictures also come from outside, damaged or made to harm. The libraries that read them here have stood that for decades.
static Picture ReadPng(std::string_view file, std::string& wrong) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    std::unique_ptr<png_image, void (*)(png_image*)> freed(&image, png_image_free);
    std::vector<uint32_t> pixels;
    bool opaque = false;
    if (png_image_begin_read_from_memory(&image, file.data(), file.size())) {
        if (int64_t(image.width) * image.height > kMostPixels) return wrong = "too large", Picture();
        pixels.resize(size_t(image.width) * image.height);
        opaque = !(image.format & PNG_FORMAT_FLAG_ALPHA);
        image.format = PNG_FORMAT_RGBA;
        image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
        png_image_finish_read(&image, nullptr, pixels.data(), -int(image.width) * 4, nullptr);          // from the bottom up
    }
    if (PNG_IMAGE_FAILED(image)) return wrong = image.message, Picture();
    return {int(image.width), int(image.height), std::move(pixels), opaque};
}

static Picture MeasurePng(std::string_view file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    std::unique_ptr<png_image, void (*)(png_image*)> freed(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
    return {int(image.width), int(image.height), {}, !(image.format & PNG_FORMAT_FLAG_ALPHA)};
}

static Picture ReadJpeg(std::string_view file, std::string& wrong) {
    std::unique_ptr<void, int (*)(void*)> reader(tjInitDecompress(), tjDestroy);
    auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    int width = 0, height = 0, sampling, colors = 0;
    auto failed = [&](int result) {                   // a picture that is cut off, or damaged in places, still shows what there is
        if (result == 0 || tjGetErrorCode(reader.get()) == TJERR_WARNING) return false;
        wrong = tjGetErrorStr2(reader.get());
        return true;
    };
    if (failed(tjDecompressHeader3(reader.get(), bytes, file.size(), &width, &height, &sampling, &colors))) return {};
    if (int64_t(width) * height > kMostPixels) return wrong = "too large", Picture();
    std::vector<uint32_t> pixels(size_t(width) * size_t(height));
    const bool inks = colors == TJCS_CMYK || colors == TJCS_YCCK;
    auto* to = reinterpret_cast<uint8_t*>(pixels.data());
    if (failed(tjDecompress2(reader.get(), bytes, file.size(), to, width, 0, height, inks ? TJPF_CMYK : TJPF_RGBA,
                             TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS))) return {};
    if (inks) for (uint32_t& p : pixels) {            // all of them write such pictures inverted
        auto lit = [&](int shift) { return (p >> shift & 255) * (p >> 24) / 255; };
        p = lit(0) | lit(8) << 8 | lit(16) << 16 | 0xff000000;
    }
    return {width, height, std::move(pixels), true};
}

static Picture MeasureJpeg(std::string_view file) {
    std::unique_ptr<void, int (*)(void*)> reader(tjInitDecompress(), tjDestroy);
    auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    int width = 0, height = 0, sampling, colors;
    if (tjDecompressHeader3(reader.get(), bytes, file.size(), &width, &height, &sampling, &colors)) return {};
    return {width, height, {}, true};
}

static Picture Read(std::string_view file, const std::string& name) {
    std::string wrong = "neither PNG nor JPEG";
    Picture picture;
    if (file.starts_with("\x89PNG")) picture = ReadPng(file, wrong);
    if (file.starts_with("\xFF\xD8")) picture = ReadJpeg(file, wrong);
    if (picture.pixels.empty()) LogWarning("damaged picture " + (name.empty() ? "from memory" : name) + ": " + wrong);
    return picture;
}

// Only how large it is. Nothing where that is in doubt.
static Picture Measure(std::string_view file) {
    Picture picture = file.starts_with("\x89PNG") ? MeasurePng(file) : file.starts_with("\xFF\xD8") ? MeasureJpeg(file) : Picture();
    return int64_t(picture.width) * picture.height > kMostPixels ? Picture() : picture;
}

std::shared_ptr<Texture> Texture::Decode(std::string_view file, std::string name) {
    Picture picture = Read(file, name);
    if (picture.pixels.empty()) return nullptr;
    auto texture = std::make_shared<Texture>();
    texture->name = std::move(name);
    texture->width_ = picture.width;
    texture->height_ = picture.height;
    texture->pixels_ = std::move(picture.pixels);
    texture->opaque_ = picture.opaque;
    return texture;
}

std::string Texture::EncodePng() const {
    auto pixels = Pixels();
    if (pixels.empty()) return {};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width_);
    image.height = png_uint_32(height_);
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, 0);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), -width_ * 4, nullptr)) return {};
    file.resize(size);
    return file;
}

// ---- In colours of the moment -----------------------------------------------------------------------------------------------------------

struct TintsOfNow { std::mutex mutex; Tints tints{Color(), Color(0.4f, 0.6f, 0.9f), Color(0.9f, 0.7f, 0.3f)}; int number = 1; };
static TintsOfNow& Now() {
    static auto* now = new TintsOfNow;
    return *now;
}
void SetTints(const Tints& tints) {
    auto& now = Now();
    std::scoped_lock only(now.mutex);
    if (std::exchange(now.tints, tints) != tints) ++now.number;
}
static Picture Tinted(const Picture& sheet, const Tints& tints) {
    Picture picture{sheet.width, sheet.height / 3, {}, false};
    const size_t count = size_t(picture.width) * size_t(picture.height);
    picture.pixels.resize(count);
    for (size_t i = 0; i < count; ++i) {
        const uint32_t shares = sheet.pixels[i], first = sheet.pixels[i + count], rest = sheet.pixels[i + 2 * count];    // from the bottom up
        const float second = float(shares & 255), third = float(shares >> 8 & 255);
        uint32_t pixel = rest & 0xff000000;
        for (int part = 0; part < 3; ++part) {
            auto of = [&](uint32_t color) { return float(color >> 8 * part & 255); };
            auto tint = [&](const Color& color) { return part == 0 ? color.r : part == 1 ? color.g : color.b; };
            const float seen = of(rest) + of(first) * tint(tints[0]) + second * tint(tints[1]) + third * tint(tints[2]);
            pixel |= uint32_t(std::min(seen + 0.5f, 255.f)) << 8 * part;
        }
        picture.pixels[i] = pixel;
    }
    return picture;
}

// ---- Those of content/ -----------------------------------------------------------------------------------------------------------------
// What the card has needs no copy here, where nobody reads its pixels. Who does all the same waits until they come from the file again.
class FilePicture : public Texture {
public:
    bool keepsCopy = true;                            // false: only for what the main thread reads
    bool packed = false;                              // an eighth of the memory, for flat colours that nobody studies from near
    bool seldom = false;                              // only read when somebody calls it back to the card
    bool tinted = false;                              // see tints.h
    FIELDS(BASE(Texture), keepsCopy, packed, seldom, tinted)
    std::optional<Tints> ownTints;

    // What is only there to be seen stays in its file where there is no graphics card.
    bool Open(const std::string& file) {
        file_ = file;
        const auto bytes = Files::Read(file);
        Picture picture;
        if (bytes && (seldom || (!keepsCopy && !gl::IsExpected()))) picture = Measure(*bytes);
        if (bytes && !picture.width) picture = Tint(Read(*bytes, file));
        else if (tinted) picture.height /= 3;
        width_ = picture.width;
        height_ = picture.height;
        pixels_ = std::move(picture.pixels);
        opaque_ = picture.opaque;
        return width_ > 0;
    }
    // Any thread: it takes some milliseconds.
    void Pack() {
        if (!packed || keepsCopy || !opaque_ || !gl::Ready() || !gl::ReadsPacked()) return;
        levels_.emplace(*this);
        pixels_ = std::vector<uint32_t>();
    }
    bool Prepare() override {
        if (levels_) return SendPacked(*std::exchange(levels_, std::nullopt)), true;
        if (HasLeft()) return true;                   // who shows it calls it back
        if (!Texture::Prepare()) return false;
        if (!keepsCopy && !stale_ && !pixels_.empty()) pixels_ = std::vector<uint32_t>();        // {} would keep the memory
        return true;
    }

    unsigned Handle() override {
        if (HasLeft()) ReadBack();
        if (tinted && !ownTints && shownTints_ != Now().number) ReadBack(), Upload();
        return Texture::Handle();
    }

    void Leave() {
        texture_.Reset();
        pixels_ = std::vector<uint32_t>();
        Upload();
    }
    bool HasLeft() const { return stale_ && pixels_.empty() && !levels_; }
    void Return(std::vector<uint32_t> pixels) { if (HasLeft()) pixels_ = std::move(pixels); }
    static Picture ReadAgain(const std::string& file) { return Read(Files::Read(file).value_or(""), file); }
    const std::string& File() const { return file_; }

private:
    void ReadBack() const override { pixels_ = Tint(ReadAgain(file_)).pixels; }
    Picture Tint(Picture picture) const {
        if (!tinted || picture.pixels.empty()) return picture;
        auto& now = Now();
        std::scoped_lock only(now.mutex);
        shownTints_ = now.number;
        return Tinted(picture, ownTints.value_or(now.tints));
    }
    void SendPacked(const PackedPicture& picture) {
        stale_ = false;
        gl::Change(texture_.Id());
        gl::Name(texture_.Id(), path);
        SetSampling(filter, wrap, mipmaps_);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, GLint(picture.levels.size()) - 1);
        for (size_t i = 0; i < picture.levels.size(); ++i) {
            const auto& level = picture.levels[i];
            glCompressedTexImage2D(GL_TEXTURE_2D, GLint(i), FormatOf(picture), picture.width >> i, picture.height >> i, 0,
                GLsizei(level.size() * sizeof level[0]), level.data());
        }
    }
    std::string file_;
    mutable int shownTints_ = 0;                      // whose colours these are
    std::optional<PackedPicture> levels_;             // until the card has them
};

void LeaveCard(Texture& picture) {
    if (auto* file = dynamic_cast<FilePicture*>(&picture)) file->Leave();
}
Task<> ReturnToCard(std::shared_ptr<Texture> picture) {
    const auto file = std::dynamic_pointer_cast<FilePicture>(picture);
    if (!file || !gl::Ready() || !file->HasLeft()) co_return;
    const auto read = co_await InBackground([name = file->File()] { return std::make_shared<Picture>(FilePicture::ReadAgain(name)); });
    file->Return(std::move(read->pixels));
    co_await Resources::Prepare({picture});
}

static std::shared_ptr<FilePicture> ReadPicture(const std::string& file) {
    auto picture = std::make_shared<FilePicture>();
    return picture->Open(file) ? picture : nullptr;
}
template<class T> static void ReadSettings(std::string_view path, T& to) {
    std::string settings = Resources::File(path, "json");
    if (!settings.empty() && !FromJson(Files::ReadText(settings).value_or(""), to)) LogError("damaged: " + settings);
}
static std::shared_ptr<Sprite> MakeSprite(std::shared_ptr<Texture> texture, std::string_view path) {
    bool drawing = !Resources::File(path, "svg").empty();                // those come in twice their size
    auto sprite = Sprite::Make(std::move(texture), Vec2(0.5f), drawing ? 200 : 100);
    ReadSettings(path, *sprite);
    return sprite;
}

static std::shared_ptr<Asset> LoadPicture(const std::string& file, std::string_view path, bool keepsCopy) {
    auto picture = std::make_shared<FilePicture>();
    picture->keepsCopy = keepsCopy;
    ReadSettings(path, *picture);
    if (!picture->Open(file)) return nullptr;
    picture->Pack();
    return picture;
}
static std::shared_ptr<Asset> LoadTexture(const std::string& file, std::string_view path) { return LoadPicture(file, path, true); }
static std::shared_ptr<Asset> LoadToBeSeen(const std::string& file, std::string_view path) { return LoadPicture(file, path, false); }

static std::shared_ptr<Asset> LoadSprite(const std::string&, std::string_view path) {
    auto picture = Resources::Load<FilePicture>(path);
    if (!picture) return nullptr;
    picture->keepsCopy = false;                       // it may have been loaded as a texture before
    return MakeSprite(std::move(picture), path);
}

std::shared_ptr<Sprite> InTints(std::string_view path, const Tints& tints) {
    const std::string file = Resources::File(path, "png jpg");
    auto picture = std::make_shared<FilePicture>();
    picture->keepsCopy = false;
    picture->ownTints = tints;
    ReadSettings(path, *picture);
    return !file.empty() && picture->Open(file) ? MakeSprite(std::move(picture), path) : nullptr;
}

// "Flags.atlas" stands for the pictures in the folder "Flags".
static std::shared_ptr<Asset> LoadAtlas(const std::string&, std::string_view folder) {
    constexpr int rim = 2;                            // each picture's edge goes on a little, for smaller sizes
    struct Part { std::string path; std::shared_ptr<FilePicture> picture; };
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
                pixels[size_t((place.y + y) * width + place.x + x)] =
                    from[size_t(std::clamp(y - rim, 0, h - 1) * w + std::clamp(x - rim, 0, w - 1))];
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
ASSET_KIND(FilePicture, "png jpg", LoadToBeSeen)
ASSET_KIND(Sprite, "png jpg", LoadSprite)
ASSET_KIND(SpriteAtlas, "atlas", LoadAtlas)

}  // namespace engine
