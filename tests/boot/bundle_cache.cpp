#include "../engine/patience.h"
#include "assets/bundle_cache.h"
#include "../engine/world_test.h"

#include <zip.h>
using namespace game;

namespace {
struct Bundles : WorldTest {
    ~Bundles() override { BundleCache::assetBundles.clear(); }
    static void Make(const std::string& file, int pictureWidth) {
        std::string picture = Texture::Make(pictureWidth, 1)->EncodePng();
        Files::Write(file, "");                       // makes the folder
        zip_t* zip = zip_open(Files::Path(file).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        zip_file_add(zip, "grass.png", zip_source_buffer(zip, picture.data(), picture.size(), 0), 0);
        zip_close(zip);
    }
    template<class T> std::shared_ptr<T> Ask(const std::string& name, const std::string& bundle) {
        auto asked = BundleCache::LoadFromBundleAsync<T>("", name, bundle);
        Await([&] { return asked.Finished(); }, [this] { Frames(1); });
        return asked.Result() ? *asked.Result() : nullptr;
    }
};

TEST_F(Bundles, GiveTheirAssetsAndNothingWhenTheyAreMissing) {
    EXPECT_FALSE(Ask<Texture>("grass", "scenery"));
    EXPECT_FALSE(BundleCache::LoasAssetBundle("scenery"));
    Files::Write("scenery", "half of a downl");
    EXPECT_FALSE(Ask<Texture>("grass", "scenery"));
    EXPECT_TRUE(Logged("scenery"));

    Make("scenery", 3);                               // the next try finds it
    auto grass = Ask<Texture>("grass", "scenery");
    ASSERT_TRUE(grass);
    EXPECT_EQ(grass->Width(), 3);
    Files::Delete("scenery");
    EXPECT_TRUE(Ask<Sprite>("grass", "scenery"));     // it stays open
    EXPECT_FALSE(Ask<Texture>("../scenery", "scenery"));

    BundleCache::assetBundles.clear();
    Make("scenery", 4);                               // a newer one
    EXPECT_EQ(Ask<Texture>("grass", "scenery")->Width(), 4);
    EXPECT_EQ(grass->Width(), 3);
}
}  // namespace
