#pragma once
#include "engine/core/math.h"
#include "engine/draw/gl.h"
#include "engine/files/asset.h"

#include <map>
#include <span>

namespace engine {

// A picture on the graphics card. Pixel rows run from the bottom up. On the card, and only there, colours are multiplied by
// their alpha: shaders that sample one blend with gl::State::Premultiplied.
class Texture : public Asset {
public:
    INNER_ENUM(Filter, Linear, Point)
    INNER_ENUM(Wrap, Clamp, Repeat)

    static std::shared_ptr<Texture> Make(int width, int height, bool mipmaps = true, Filter filter = Filter::Linear);
    static std::shared_ptr<Texture> Decode(std::string_view file, std::string name = {});    // PNG or JPEG bytes; null when damaged
    static std::shared_ptr<Texture> White();

    int Width() const { return width_; }
    int Height() const { return height_; }
    // Pixels as they are read: each part is exactly byte / 255. Reading what was only ever on the card waits for it.
    Color Pixel(int x, int y) const;
    Color Sample(float u, float v) const;                                // bilinear
    void SetPixel(int x, int y, Color color);
    std::span<const uint32_t> Pixels() const;                            // RGBA, one byte each
    void SetPixels(std::span<const uint32_t> pixels);
    void Upload();                                                       // after writing; until then the card shows the old ones
    std::string EncodePng() const;

    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Clamp;

    virtual unsigned Handle();                                           // of the graphics card; uploads when needed

protected:
    virtual void ReadBack() const {}                                     // fills pixels_ from the card
    int width_ = 0, height_ = 0;
    bool mipmaps_ = true, stale_ = true;
    gl::TextureId texture_;
    mutable std::vector<uint32_t> pixels_;
};

// A texture that cameras draw into.
class RenderTexture : public Texture {
public:
    static std::shared_ptr<RenderTexture> Make(int width, int height, bool depth = true, int samples = 1);
    unsigned Frame();                                                    // for gl::Target
    void Resolve();                                                      // after drawing into it
    unsigned Handle() override;
private:
    void ReadBack() const override;
    void Create();
    mutable gl::Frame frame_, resolved_;                                 // the second one when there are several samples
    gl::Storage color_, depth_;
    bool hasDepth_ = true;
    int samples_ = 1;
};

// A part of a texture, as the UI shows it. A picture "key.png" may have a "key.json" beside it that says {"border": [8, 8, 8, 8]}.
class Sprite : public Asset {
public:
    std::shared_ptr<Texture> texture;
    Rect area;                                                           // pixels
    Vec2 pivot{0.5f};
    Vec4 border{0};                                                      // left, bottom, right, top: the corners that slicing keeps
    float pixelsPerUnit = 100;

    static std::shared_ptr<Sprite> Make(std::shared_ptr<Texture> texture, Vec2 pivot = Vec2(0.5f), float pixelsPerUnit = 100);
    Vec2 Size() const { return area.Size(); }
    FIELDS(pivot, border, pixelsPerUnit)
};

// Sprites by name, drawn from one texture: a file "Flags.atlas" stands for all pictures of the folder "Flags" beside it.
class SpriteAtlas : public Asset {
public:
    std::map<std::string, std::shared_ptr<Sprite>, std::less<>> sprites;
    std::shared_ptr<Sprite> Get(std::string_view name) const { auto it = sprites.find(name); return it == sprites.end() ? nullptr : it->second; }
};

}  // namespace engine
