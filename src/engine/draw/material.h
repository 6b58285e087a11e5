#pragma once
#include "engine/core/event.h"
#include "engine/draw/texture.h"

#include <map>

namespace engine {

// A shader with its values, as content/Materials/*.json says it. Renderers share it; Copy() makes one of your own.
// Which values there are, and what they are when nothing is said, stands at the top of each shader.
class Material : public DataAsset {
public:
    std::string shader = "lit";                                          // a file of content/Shaders, then words that are defined in it:
                                                                         // "worldmap CYCLE_ON"
    std::map<std::string, float, std::less<>> floats;
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, Vec4, std::less<>> vectors;                    // also a texture's scale and offset: "_MainTex_ST"
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
    bool transparent = false, twoSided = false, castsShadow = true;
    int layer = 0;                                                       // what lies flat on something has a higher one: marks on a runway.
                                                                         // Clear things below 0 come before all others: a deck of clouds

    bool Prepare() override;                                             // its pictures, and its shader
    bool OfPages() const { return shader.starts_with("UI/"); }           // canvases are drawn with it, not the world
    static inline Event<const Material&> prepared;                       // a renderer makes its shader, before somebody sees it
    std::shared_ptr<Material> Copy() const;
    void Define(std::string_view word, bool on);                         // for its shader
    float GetFloat(std::string_view name) const { auto it = floats.find(name); return it == floats.end() ? 0 : it->second; }
    void SetFloat(std::string_view name, float value) { floats.insert_or_assign(std::string(name), value); }
    void SetColor(std::string_view name, Color value) { colors.insert_or_assign(std::string(name), value); }
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value) {
        textures.insert_or_assign(std::string(name), std::move(value));
    }
    FIELDS(shader, floats, colors, vectors, textures, transparent, twoSided, castsShadow, layer)
};

}  // namespace engine
