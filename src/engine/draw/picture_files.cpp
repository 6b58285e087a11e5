#include "engine/draw/texture.h"

#include "engine/core/log.h"

#include <memory>
#include <png.h>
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

std::shared_ptr<Texture> Texture::Decode(std::string_view file, std::string name) {
    std::string wrong = "neither PNG nor JPEG";
    Picture picture;
    if (file.starts_with("\x89PNG")) picture = ReadPng(file, wrong);
    if (file.starts_with("\xFF\xD8")) picture = ReadJpeg(file, wrong);
    if (picture.pixels.empty()) return LogWarning("damaged picture " + (name.empty() ? "from memory" : name) + ": " + wrong), nullptr;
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

}  // namespace engine
