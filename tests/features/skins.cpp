#include "../backend/client_test.h"
#include "features/skins/skins_manager.h"

namespace {

struct Paints : ClientTest {};
TEST_F(Paints, AreWornByWhoHasThem) {
    SkinsManager& skins = SkinsManager::Instance();
    std::string worn = "nothing";
    skins.SkinChanged.Add(server.get(), [&](const std::string&, const std::string& skin) { worn = skin; });
    skins.TrySelectSkin("S340", "S340.Sunrise", {}, Done);
    Answered();
    EXPECT_EQ(answers, 1) << "it is not his";
    EXPECT_EQ(worn, "nothing");
    Change([](HostPlayer& player) { player.Give(Reward{RewardType::AirplaneSkin, 1, "S340.Sunrise"}); });
    EXPECT_TRUE(SkinsManager::HasSkin("S340.Sunrise"));
    for (const std::string skin : {"S340.Sunrise", ""}) {
        skins.TrySelectSkin("S340", skin, Done);
        Answered();
        EXPECT_EQ(worn, skin);
        EXPECT_EQ(Shown().GetCurrentSkinForAirplane("S340"), skin);
    }
}

}  // namespace
