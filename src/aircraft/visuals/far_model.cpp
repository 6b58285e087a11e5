#include "aircraft/visuals/far_model.h"
#include "engine/draw/camera.h"

namespace game {

COMPONENT(FarModel, UpdateEveryBase)

void FarModel::UpdateEvery() {
    auto camera = Camera::Main();
    const bool isNear = distance == 0 || (camera && glm::distance(camera->node->Position(), node->Position()) < distance);
    if (m_near == isNear || !near || !far) return;
    m_near = isNear;
    near->SetActive(isNear);
    for (auto& part : near->GetAllBelow<MeshRenderer>()) part->side = MeshRenderer::NotInMirrors, part->castsShadow = false;           // nobody counts the windows of a shadow
    for (auto& part : far->GetAllBelow<MeshRenderer>()) part->side = isNear ? MeshRenderer::OnlyInMirrors : MeshRenderer::Everywhere, part->castsShadow = true;
}

static std::shared_ptr<Mesh> Painted(const std::shared_ptr<Mesh>& plain, const std::vector<std::shared_ptr<Material>>& materials) {
    static std::map<std::vector<uint32_t>, std::weak_ptr<Mesh>> known;
    std::vector<uint32_t> look{uint32_t(plain->Id())};
    for (auto& material : materials) {
        const auto color = material ? material->colors.find("_Color") : decltype(material->colors.find("")){};
        look.push_back(material && color != material->colors.end() ? color->second.Bytes() : Color().Bytes());
    }
    std::erase_if(known, [](auto& mesh) { return mesh.second.expired(); });
    if (auto mesh = known[look].lock()) return mesh;
    auto mesh = std::make_shared<Mesh>();
    for (size_t i = 0; i < plain->parts.size(); ++i) {
        const Color paint = Color::FromBytes(look[std::min(i, materials.size() - 1) + 1]);
        for (uint32_t k = plain->parts[i].first; k < plain->parts[i].first + plain->parts[i].count; ++k) {
            Mesh::Vertex corner = plain->vertices[plain->indices[k]];
            corner.color = (Color::FromBytes(corner.color) * paint).Bytes();
            mesh->indices.push_back(uint32_t(mesh->vertices.size()));
            mesh->vertices.push_back(corner);
        }
    }
    mesh->Changed();
    known[look] = mesh;
    return mesh;
}

void FarModel::KeepPaint() {
    if (!far) return;
    const auto look = Resources::Load<Material>("Materials/Airliner/Plain");
    for (auto& part : far->GetAllBelow<MeshRenderer>()) {
        auto special = [](auto& m) { return !m || m->transparent || m->textures.contains("_MainTex"); };
        if (!part->mesh || part->mesh->parts.size() < 2 || part->materials.empty() || std::any_of(part->materials.begin(), part->materials.end(), special)) continue;
        auto painted = part->node->Find("Painted");
        auto& shown = (painted ? *painted : Node::Make("Painted", part->node)).GetOrAdd<MeshRenderer>();
        shown.mesh = Painted(part->mesh, part->materials);
        shown.materials = {look};
        shown.side = part->side;
        part->SetEnabled(false);
    }
}

}  // namespace game
