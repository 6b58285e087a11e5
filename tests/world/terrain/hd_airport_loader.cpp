#include "world/terrain/hd_airport_loader.h"
#include "../../engine/world_test.h"
#include "assets/bundle_cache.h"
#include "engine/draw/camera.h"
#include "ui/application_context.h"

#include <thread>
#include <zip.h>

using namespace game;

namespace {
struct Hubs : WorldTest {
    ~Hubs() override {
        BundleCache::assetBundles.clear(),
            ApplicationContext::SetCurrent(std::make_shared<ApplicationContext>(ApplicationContext::Managers{}));
    }
    static void Bundle(const std::string& name, std::initializer_list<const char*> pictures) {
        const std::string picture = Texture::Make(2, 2)->EncodePng();
        Files::Write(name, "");
        zip_t* zip = zip_open(Files::Path(name).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const char* file : pictures)
            zip_file_add(zip, (std::string(file) + ".png").c_str(), zip_source_buffer(zip, picture.data(), picture.size(), 0), 0);
        zip_close(zip);
    }
    // A hub whose land is painted roughly, until its bundle is there.
    HDAirportLoader& Model(std::initializer_list<const char*> parts) {
        Node& model = Node::Make("EGLL(Clone)");
        for (const char* part : parts) {
            auto& renderer = Node::Make(part, &model).Add<MeshRenderer>();
            renderer.materials = {std::make_shared<Material>()};
            renderer.node->SetLocalPosition({0, -5, 0});
        }
        return model.Add<HDAirportLoader>();
    }
    void Wait() { for (int i = 0; i < 60; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(2)), Frames(1); }
};

TEST_F(Hubs, TakeTheirPicturesFromTheirBundle) {
    Bundle("egll", {"EGLL_T1", "EGLL_T3", "Buildings_HD_d", "Buildings_HD_n"});
    auto& alone = Model({"Terrain_1", "Terrain_3", "Buildings_HD"});     // nobody manages bundles
    Wait();
    EXPECT_FALSE(alone.terrain_1mat);

    ApplicationContext::SetCurrent(
        std::make_shared<ApplicationContext>(ApplicationContext::Managers{.assetBundles = &Node::Make("Bundles").Add<MeshRenderer>()}));
    auto& hub = Model({"Terrain_1", "Terrain_3", "Buildings_HD", "Base"});
    for (int i = 0; i < 40 && !hub.buildings_HDmat; ++i) Wait();
    ASSERT_TRUE(hub.terrain_1mat && hub.terrain_3mat && hub.buildings_HDmat);
    EXPECT_EQ(hub.terrain_1mat->textures["_MainTex"], hub.texture_T1);
    EXPECT_EQ(hub.terrain_3mat->textures["_Splat0"], hub.texture_T3);
    EXPECT_EQ(hub.buildings_HDmat->textures["_BumpMap"], hub.texture_Buildings_HD_n);
    EXPECT_EQ(hub.node->Find("Terrain_1")->LocalPosition(), Vec3(0));
    EXPECT_FALSE(hub.node->Find("Base")->ActiveSelf());

    auto land = hub.terrain_1mat;
    hub.node->Destroy();
    Frames(1);
    EXPECT_TRUE(land->textures.empty());
}

TEST_F(Hubs, KeepTheirOwnWhereSomethingIsMissing) {
    Bundle("egll", {"EGLL_T1", "EGLL_T3", "Buildings_HD_d"});
    ApplicationContext::SetCurrent(
        std::make_shared<ApplicationContext>(ApplicationContext::Managers{.assetBundles = &Node::Make("Bundles").Add<MeshRenderer>()}));
    auto& hub = Model({"Terrain_1", "Buildings_HD"});
    for (int i = 0; i < 40 && !(hub.texture_T1 && hub.texture_T3); ++i) Wait();
    Wait();
    EXPECT_TRUE(Logged("the model has no Terrain_3"));
    EXPECT_FALSE(hub.buildings_HDmat);
}
}  // namespace
