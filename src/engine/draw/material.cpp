/*
 * Readies a material's textures before announcing it, and switches words in its shader's name.
 */
#include "engine/draw/material.h"

namespace engine {

bool Material::Prepare() {
    for (auto& [name, texture] : textures) if (texture && !texture->Prepare()) return false;
    prepared(*this);
    return true;
}
// The space in front keeps the file's own name from matching: "lit" with FOG on becomes "lit FOG",
// and off again "lit".
void Material::Define(std::string_view word, bool on) {
    const std::string known = ' ' + std::string(word);
    const size_t at = shader.find(known);
    if (on == (at != shader.npos)) return;
    if (on) shader += known;
    else shader.erase(at, known.size());
}

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>();
    copy->name = name;
    engine::Copy(copy.get(), this, ValueTypeOf<Material>::type);
    return copy;
}
DATA_ASSET(Material)

}  // namespace engine
