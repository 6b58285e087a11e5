#include "world/terrain/hd_airport_loader.h"

#include "app/master.h"
#include "assets/bundle_cache.h"
#include "engine/draw/camera.h"
#include "ui/application_context.h"

namespace game {

COMPONENT(HDAirportLoader)

void HDAirportLoader::OnCreate() {
    auto context = ApplicationContext::current();
    if (!context || !context->assetBundleManager<Component>()) return;
    const std::string name = node->name.substr(0, node->name.find('('));                                 // not "EGLL(Clone)"
    std::string bundle = name;
    for (char& c : bundle) c = char(std::tolower(uint8_t(c)));
    Fetch(bundle, name + "_T1", &HDAirportLoader::texture_T1, &HDAirportLoader::ShowLand);
    Fetch(bundle, name + "_T3", &HDAirportLoader::texture_T3, &HDAirportLoader::ShowLand);
    Fetch(bundle, "Buildings_HD_d", &HDAirportLoader::texture_Buildings_HD_d, &HDAirportLoader::ShowBuildings);
    Fetch(bundle, "Buildings_HD_n", &HDAirportLoader::texture_Buildings_HD_n, &HDAirportLoader::ShowBuildings);
}

Task<> HDAirportLoader::Fetch(std::string bundle, std::string name, Picture HDAirportLoader::* to, void (HDAirportLoader::*show)()) {
    const Ref<HDAirportLoader> self = this;
    auto loaded = co_await BundleCache::LoadFromBundleAsync<Texture>("", name, bundle);
    if (!self || !loaded) co_return;
    this->*to = loaded;
    Guard("HDAirportLoader", bundle, [&] { (this->*show)(); });          // a model that lacks a part keeps its own pictures
}

Node& HDAirportLoader::Part(const char* name) const {
    if (auto part = Master::FindGO(node, name)) return *part;
    throw std::runtime_error(std::string("the model has no ") + name);
}
std::shared_ptr<Material> HDAirportLoader::MaterialOf(Node& part) {
    if (auto renderer = part.Get<MeshRenderer>(); renderer && !renderer->materials.empty()) return renderer->OwnMaterials().front();
    throw std::runtime_error(part.name + " has no material");
}

void HDAirportLoader::ShowLand() {
    if (!texture_T1 || !texture_T3) return;
    Node &near = Part("Terrain_1"), &around = Part("Terrain_3");
    near.SetLocalPosition(Vec3(0));
    terrain_1mat = MaterialOf(near);
    terrain_1mat->SetTexture("_MainTex", texture_T1);
    terrain_1mat->vectors["_MainTex_ST"] = {1, 1, 0, 0};
    around.SetLocalPosition(Vec3(0));
    terrain_3mat = MaterialOf(around);
    if (terrain_3mat->shader == "KAVRIN/Terrain2016Fade3_low") terrain_3mat->shader = "KAVRIN/Terrain2016Fade3";
    terrain_3mat->SetTexture("_Splat0", texture_T3);
    if (auto base = Master::FindGO(node, "Base")) base->SetActive(false);
}
void HDAirportLoader::ShowBuildings() {
    if (!texture_Buildings_HD_d || !texture_Buildings_HD_n) return;
    buildings_HDmat = MaterialOf(Part("Buildings_HD"));
    buildings_HDmat->SetTexture("_MainTex", texture_Buildings_HD_d);
    buildings_HDmat->SetTexture("_BumpMap", texture_Buildings_HD_n);
}

void HDAirportLoader::OnDestroy() {
    for (auto& material : {terrain_1mat, terrain_3mat, buildings_HDmat})
        if (material) for (const char* picture : {"_MainTex", "_Splat0", "_BumpMap"}) material->textures.erase(picture);
}

}  // namespace game
