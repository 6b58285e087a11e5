#include "features/upgrades/hangar_upgrades_manager.h"
#include "layouts/dynamic_layout.h"
#include "model/upgrades.h"
#include "stranger.h"

namespace game {

struct HangarRoad : Stranger {};
TEST_F(HangarRoad, OpensWithTheNextLevelInItsMiddle) {
    ReachHome([](HostPlayer& player) {
        auto& progress = (*player.Record<OrderedMap<std::string, HangarUpgradesDto>>("Progression"))["1"];
        progress.Points = 1500;
        for (int level = 1; level < 100; ++level) progress.ClaimedLevels.push_back(level);
    });
    PutNewsAside();
    auto& hangar = HangarUpgradesManager::Instance();
    const int reached = hangar.CurrentLevel();
    ASSERT_GT(reached, 4);
    ASSERT_LT(size_t(reached) + 4, hangar.Levels().size());

    auto page = ui()->GetOrLoadContentForCurrentPageFromTemplate("HangarUpgradesRoadContent");
    for (const char* time : {"first", "second"}) {
        page->Show();
        Frames(60);
        Picture("road");
        DynamicLayoutCreatedElement next;
        ASSERT_TRUE(page->node->Find("Road/Levels")->Get<DynamicLayout>()->TryGetCreateElement(reached, next)) << time;
        EXPECT_NEAR(next.uiRect->node->ToWorld()[3].x, page->node->Find("Road/Middle")->ToWorld()[3].x, 2) << time;
        page->node->Find("Road")->Get<ScrollRect>()->SetNormalizedPosition({0, 0});
        page->Hide();
        Frames(60);
    }
}

}  // namespace game
