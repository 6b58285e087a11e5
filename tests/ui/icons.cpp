#include "../engine/world_test.h"
#include "engine/ui_kit.h"

#include <fstream>
#include <regex>
#include <set>
using namespace engine;

// An icon that its font doesn't have leaves a hole on the page.
TEST(Icons, AreInTheirFont) {
    const std::regex named(R"re("icon": "([a-z][^"]*)"|sprite name=\\?"?([a-z0-9-]+))re"), ofReward(R"re("value": "([^"]+)")re");
    std::set<std::string> seen;
    auto look = [&](const std::filesystem::path& file, const std::regex& named) {
        std::ifstream stream(file);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        for (std::sregex_iterator found(text.begin(), text.end(), named), end; found != end; ++found) {
            const std::string icon = (*found)[1].matched ? (*found)[1] : (*found)[2];
            if (!seen.insert(icon).second) continue;
            const auto layout = LayOut("<sprite name=\"" + icon + "\">", {.font = "Icons", .wrap = false}, Vec2(1000));
            EXPECT_EQ(layout->glyphs.size(), 1u) << file.filename() << ": " << icon;
        }
    };
    look(Files::Content() + "/Styles/Rewards.json", ofReward);
    EXPECT_GT(seen.size(), 10u);
    for (auto& file : std::filesystem::recursive_directory_iterator(Files::Content() + "/UI"))
        if (file.path().extension() == ".json") look(file.path(), named);
    EXPECT_GT(seen.size(), 50u);
}
