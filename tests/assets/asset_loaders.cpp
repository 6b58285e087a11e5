#include "../pages/stranger.h"
#include "assets/app_asset_bundles_manager.h"
#include "assets/asset_loaders.h"
#include "foundation/feature_manager.h"

namespace game {

struct AssetLoaders : Stranger {
    ~AssetLoaders() override { FeatureManager::AreAirplanesAssetBundlesEnabled = false; }
    static size_t Parts(const Ref<Node>& of) { return of ? of->GetAllBelow<Component>().size() : 0; }
    template<class T> T Wait(Task<T> task) {
        EXPECT_TRUE(Until([&] { return task.Finished(); }));
        return task.Result() ? *task.Result() : T();
    }
};

TEST_F(AssetLoaders, AnAirplaneFromItsBundleIsTheSameAsTheBuiltInOne) {
    ReachHome();
    Node& node = Node::Make("Loaders");
    auto builtIn = AssetLoaderFactory::GetAirplaneLoader(node);
    FeatureManager::AreAirplanesAssetBundlesEnabled = true;
    AppAssetBundlesManger::Instance().Initialize();
    auto downloaded = AssetLoaderFactory::GetAirplaneLoader(node);

    const auto own = Wait(builtIn->LoadAirplane("A320"));
    auto fetched = Wait(downloaded->LoadAirplane("A320"));
    ASSERT_TRUE(own && fetched);
    EXPECT_NE(own->AirplaneTemplate, fetched->AirplaneTemplate);
    for (auto role :
         {&AirplaneAssetResult::AirplaneTemplate, &AirplaneAssetResult::OtherAirplaneTemplate, &AirplaneAssetResult::ShadowTemplate,
          &AirplaneAssetResult::CockpitTemplate, &AirplaneAssetResult::InstrumentTemplate})
        EXPECT_EQ(Parts((*fetched).*role), Parts((*own).*role));
    auto mesh = fetched->OtherAirplaneTemplate->Find("Airplane/Far")->GetBelow<MeshRenderer>()->mesh;
    EXPECT_TRUE(mesh->path.starts_with(Files::Home())) << "it comes from the bundle: " << mesh->path;

    downloaded->UnloadAllAirplanes();
    Frames(60);
    const Ref<Node> model = fetched->AirplaneTemplate;
    EXPECT_TRUE(model) << "a flight keeps the airplane that it is flown with";
    fetched.reset();
    EXPECT_TRUE(Until([&] { return !model; }));
    EXPECT_TRUE(own->AirplaneTemplate);
    EXPECT_TRUE(Wait(downloaded->LoadAirplane("A318"))) << "what is in no bundle comes from the game itself";

    auto late = downloaded->LoadAirplane("A320");     // and the page that asked for it goes
    node.DestroyNow();
    EXPECT_FALSE(Wait(late));
    auto& skies = *AssetBundlesControl::GetManager<AsyncAssetBundlesManager>(AsyncAssetBundlesManager::NameFor(BundleType::Airplanes));
    EXPECT_TRUE(Until([&] { return !skies.Worker().IsWorking(); }));
    EXPECT_TRUE(skies.Worker().GetInRamBundleNames().empty()) << "nobody has it";
}

}  // namespace game
