#include "engine/draw/material.h"

namespace engine {

bool Material::Prepare() {
    for (auto& [name, texture] : textures) if (texture && !texture->Prepare()) return false;
    prepared(*this);
    return true;
}
std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>();
    copy->name = name;
    engine::Copy(copy.get(), this, ValueTypeOf<Material>::type);
    return copy;
}
DATA_ASSET(Material)

}  // namespace engine
