/*
 * Lists what a bundle offers, reads it into memory and gives it up again. LoadAllAssets goes
 * through the files at the bundle's top one after the other, and UnloadAssets takes a list such as
 * it returns. Create wraps such a list, a list of scene names or a bundle in the class for its
 * kind.
 */
#include "assets/bundles/bundle_contents.h"

#include "engine/draw/mesh.h"
#include "engine/draw/texture.h"

namespace game {

// The flag is true for the two lists and false for a bundle. A monostate gives null, and the flag
// is false then, too.
std::shared_ptr<AssetBundleLoadedData> AssetBundleLoadedData::Create(const BundleRamData& data, bool& isManagedData) {
    isManagedData = true;
    if (auto* assets = std::get_if<std::vector<BundleAsset>>(&data)) return std::make_shared<ContentBundleLoadedData>(*assets);
    if (auto* scenes = std::get_if<std::vector<std::string>>(&data)) return std::make_shared<SceneBundleLoadedData>(*scenes);
    isManagedData = false;
    if (auto* bundle = std::get_if<std::shared_ptr<AssetBundle>>(&data)) return std::make_shared<UnmanagedBundleLoadedData>(*bundle);
    return nullptr;
}

static std::string WithoutExtension(const std::string& file) { return file.substr(0, file.rfind('.')); }

std::vector<std::string> ScenesOf(const AssetBundle& bundle) {
    std::vector<std::string> scenes;
    for (auto& file : bundle.Names())
        if (file.starts_with("Scenes/") && file.ends_with(".json")) scenes.push_back(bundle.Template(WithoutExtension(file)));
    return scenes;
}

// Reads it beside the game. Null: it is a template, or nothing that the game knows.
static std::shared_ptr<Asset> Load(const std::string& path, std::string_view extension) {
    if (extension == ".json") return Resources::Load<DataAsset>(path);
    if (extension == ".png" || extension == ".jpg") return Resources::Load<Texture>(path);
    if (extension == ".opus") return Resources::Load<AudioClip>(path);
    if (extension == ".mesh") return Resources::Load<Mesh>(path);
    return nullptr;
}

Task<std::vector<BundleAsset>> LoadAllAssets(std::shared_ptr<AssetBundle> bundle, std::shared_ptr<float> progress) {
    std::vector<std::string> files = bundle->Names();
    std::erase_if(files, [](auto& file) { return file.find('/') != file.npos; });
    std::vector<BundleAsset> all;
    for (auto& file : files) {
        // For "oslo.json" the name is "oslo" and the extension ".json", with the dot, as Load
        // compares it.
        const std::string name = WithoutExtension(file), path = bundle->Template(name), extension = file.substr(name.size());
        BundleAsset one{.name = name, .asset = co_await InBackground([=] { return Load(path, extension); })};
        if (one.asset) {
            co_await Resources::Prepare({one.asset});
        } else if (extension == ".json") {
            // Load found no record at this path, so the .json is tried as a template.
            co_await PrepareTemplate(path);
            one.node = FindTemplate(path);
        }
        // What gave neither is left out but still counts for the progress: each of 4 files adds
        // 0.25.
        if (one.asset || one.node) all.push_back(std::move(one));
        *progress += 1.f / float(files.size());
    }
    co_return all;
}
// Assets are released one by one, but templates go for the whole bundle at once, whichever of them
// are in the list.
void UnloadAssets(AssetBundle& bundle, const std::vector<BundleAsset>& assets) {
    for (auto& one : assets) Resources::Release(one.asset);
    bundle.ForgetTemplates();
}

}  // namespace game
