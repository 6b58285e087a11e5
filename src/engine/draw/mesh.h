#pragma once
#include "engine/draw/texture.h"

#include <map>

namespace engine {

// Triangles, clockwise from their front. Made by code or from content/*.obj.
class Mesh : public Asset {
public:
    struct Vertex { Vec3 position{0}, normal{0, 1, 0}; Vec2 uv{0}; uint32_t color = 0xffffffff; };
    struct Part { uint32_t first = 0, count = 0; };                      // of the indices; one material each

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;                                             // empty: one part of everything
    Vec3 boundsMin{0}, boundsMax{0};

    // The common text format: y up, -z forward, with colours behind the positions where there are any. Each new material
    // starts a part. False when the text is damaged; then `wrong` says where.
    bool ReadObj(std::string_view text, std::string* wrong = nullptr);
    void Changed();                                                      // after writing: bounds, and the card's copy
    void ComputeNormals();                                               // smooth ones

    gl::Array& OnCard();                                                 // uploads when needed

private:
    gl::Array array_;
    gl::Buffer buffer_, elements_;
    bool stale_ = true;
};

// A shader with its values, as content/Materials/*.json says it. Renderers share it; Copy() makes one of your own.
// Which values there are, and what they are when nothing is said, stands at the top of each shader.
class Material : public DataAsset {
public:
    std::string shader = "lit";                                          // a file of content/Shaders
    std::map<std::string, float, std::less<>> floats;
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, Vec4, std::less<>> vectors;                    // also a texture's scale and offset: "_MainTex_ST"
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
    bool transparent = false, twoSided = false, castsShadow = true;

    std::shared_ptr<Material> Copy() const;
    float GetFloat(std::string_view name) const { auto it = floats.find(name); return it == floats.end() ? 0 : it->second; }
    void SetFloat(std::string_view name, float value) { floats.insert_or_assign(std::string(name), value); }
    void SetColor(std::string_view name, Color value) { colors.insert_or_assign(std::string(name), value); }
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value) { textures.insert_or_assign(std::string(name), std::move(value)); }
    FIELDS(shader, floats, colors, vectors, textures, transparent, twoSided, castsShadow)
};

}  // namespace engine
