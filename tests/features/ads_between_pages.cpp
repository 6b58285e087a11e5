#include "../engagement/cinema.h"
#include "../ui/ui_test.h"
#include "career/player_data.h"
#include "features/ads/ads_between_pages.h"
#include "foundation/feature_manager.h"
#include "ui/annoying_popups_manager.h"
using namespace game;

// Films that come by themselves. The game's own tables have none.
struct FilmsBetweenPages : Films {
    FilmsBetweenPages() {
        ads.TryProcessResponse(
            R"([{"PlacementID": "AfterFlight", "AdType": 1, "IsEnabled": true}, {"PlacementID": "Start", "AdType": 1, "IsEnabled": true}])");
    }
    std::string AfterFlight(bool failed) {
        cinema->shown.clear();
        AdsBetweenPages::TryShowAfterFlight(failed);
        if (cinema->playing) cinema->End();
        return cinema->shown;
    }
};

TEST_F(FilmsBetweenPages, SpareWhoIsStillLearningAndWhoHasBought) {
    ASSERT_TRUE(FeatureManager::IsNoAdsOnFirst5FailsEnabled);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(AfterFlight(true), "");
    EXPECT_EQ(AfterFlight(true), "AfterFlight ");
    EXPECT_EQ(AfterFlight(false), "AfterFlight ");
    Shown().UserInventory = {"coins"};
    EXPECT_EQ(AfterFlight(false), "");
}

TEST_F(FilmsBetweenPages, TheFirstOneIsWaitedForAtHome) {
    Preferences::SetString("InterstitialAdMaxWaitingTime", "5");
    cinema->hasFilms = false;
    AfterFlight(false);                                // the last one
    cinema->shown.clear();
    Node& managers = Node::Make("Managers");
    Ref<UIManager> ui = &managers.Add<UIManager>();
    PersistentCanvasRegistry::Scaled = UITest::MakeCanvas("Persistent");
    UITest::MakeContext(ui, &managers.Add<UISceneAnimatorManager>());
    ui->InitWith({UITest::MakeCanvas("0")}, {}, {});
    ApplicationContext::current()->SetServerPlayFab(server);
    LoadTemplate("UI/HomeContent",
        R"({"name": "HomeContent", "components": [{"type": "RectTransform"}, {"type": "CanvasGroup"}, {"type": "UIContent"}]})");
    ui->PushNewPageFromTemplate("HomeContent");
    Frames(60);
    AnnoyingPopupsManager::DequeuePopup();
    Frames(60);
    EXPECT_EQ(cinema->shown, "");
    cinema->hasFilms = true;
    cinema->Load(cinema->interstitial);
    Frames(60);
    EXPECT_EQ(cinema->shown, "Start ");
    cinema->End();
    AnnoyingPopupsManager::DequeuePopup();
    Frames(60);
    EXPECT_EQ(cinema->shown, "Start ");                // once a run
}
