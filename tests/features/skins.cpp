#include "../pages/stranger.h"
#include "app/texts/localization.h"
#include "assets/app_asset_bundles_manager.h"
#include "features/skins/skin_data.h"

namespace game {

using Skins = Stranger;

TEST_F(Skins, ComeFromTheContentHostWhenTheyAreNeeded) {
    ReachHome();
    auto& bundles = AppAssetBundlesManger::Instance();
    EXPECT_FALSE(bundles.GetIds(BundleType::Skins).empty());
    auto fetch = [&](const char* id) {
        auto request = bundles.RequestBundle(BundleType::Skins, id);
        EXPECT_TRUE(Until([&] { return request.Finished(); })) << id;
        return request.Result() && *request.Result() ? (*request.Result())->First<SkinDataSO>() : nullptr;
    };
    auto sunrise = fetch("A320.Sunrise"), other = fetch("S340.Sunrise");
    ASSERT_TRUE(sunrise && other);
    EXPECT_EQ(sunrise->SkinId(), "A320.Sunrise");
    EXPECT_EQ(Localization::Get(sunrise->SkinName()), "Sunrise");
    EXPECT_EQ(sunrise->SkinMaterial()->textures.at("_MainTex"), sunrise->SkinTexture());
    EXPECT_EQ(sunrise->SkinMaterial(), other->SkinMaterial()) << "all airplanes share a paint";
    EXPECT_GT(sunrise->SkinIcon()->Size().x, 0);
    EXPECT_FALSE(fetch("A320.Nothing"));
}

}  // namespace game
