#include "../pages/stranger.h"
#include "devtools/asset_bundle_debug_page.h"

namespace game {

using BundlePage = Stranger;

TEST_F(BundlePage, ADeveloperSeesWhatABundleDoesAndSendsForIt) {
    ReachHome();
    ui()->PushNewPageFromTemplate("AssetBundleDebugPage");
    Tap("Pause");
    auto skins = AssetBundlesControl::GetManager("Skins_Production");
    ASSERT_TRUE(skins);
    EXPECT_TRUE(skins->IsPaused());
    Tap("Resume");
    Tap("at42 aurora");
    Tap("Use it");
    EXPECT_TRUE(Until([&] { return skins->Worker().IsBundleInRam("at42_aurora"); }));
    const Ref<Node> picture = Node::FindFirst<AssetBundleDebugPage>()->node->Find("All/Bundle/Picture");
    EXPECT_TRUE(Until([&] { return picture->ActiveSelf(); })) << "its paint, which lies in another bundle";
    Tap("Delete");
    EXPECT_TRUE(Until([&] { return !skins->Worker().IsBundleInCache("at42_aurora"); }));
}

}  // namespace game
