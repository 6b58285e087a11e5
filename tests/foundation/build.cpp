/*
 * Checks that the build data agrees with the app's version, and how the build code is put
 * together.
 */
#include "../engine/world_test.h"
#include "foundation/build_version_data.h"
#include "foundation/playfab_server_config.h"
using namespace game;

namespace {

struct Build : WorldTest {};
TEST_F(Build, KnowsItsVersionAndBackend) {
    auto data = BuildVersionData::Data();
    EXPECT_EQ(data->AppVersion(), App::Version()); EXPECT_FALSE(data->BundleVersion().empty());
    EXPECT_EQ(data->BuildCode().substr(5), "-100");
    EXPECT_EQ(PlayFabServerConfig::GetServerTitleId().size(), 4u);
}
TEST_F(Build, CodeTellsDateAndEngine) {
    BuildVersionData data;
    // 1709647200 is 5 March 2024, 14:00 UTC: C for the third month, 05, 14, then the engine
    // version without its dots.
    for (auto [json, code] : {std::pair{R"({"buildDate":1709647200,"engineVersion":"1.2.3f1"})", "C0514-123f1"},
                              {R"({"buildDate":1704013200,"engineVersion":"2"})", "L3109-2"}}) {
        FromJson(json, data); data.GenerateBuildCode();
        EXPECT_EQ(data.BuildCode(), code);
    }
}

}  // namespace
