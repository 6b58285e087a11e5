#include "../pages/stranger.h"
#include "career/player_data.h"
#include "engagement/ads/ad_controller.h"
#include "ui/screen/rect_transform_extensions.h"
using namespace game;

struct FilmKeys : Stranger {
    static auto& Ads() { return AdController::Instance(); }
    void OpenMap() {
        ReachHome();
        Tap("Routes");
        ASSERT_TRUE(Until([] { return bool(Key()); }));
    }
    static Ref<Selectable> Key() { return Find("+1"); }
    static bool IsLeft() { return Key()->node->ToWorld()[3].x < float(Screen::width) / 2; }
};
TEST_F(FilmKeys, AFilmFromTheMapIsPaidAndLeavesTheTimeUntilTheNextOne) {
    OpenMap();
    EXPECT_FALSE(IsLeft());
    const int diamonds = Career().Balance(CurrencyType::HC);
    Tap("+1");
    ASSERT_TRUE(Until([] { return bool(Node::FindActive("Film(Clone)")); }, 300));
    EXPECT_TRUE(Until([&] { return Career().Balance(CurrencyType::HC) == diamonds + 1; }));
    Touch(*Node::FindActive("Film(Clone)")->Find("Safe/Close"));
    EXPECT_TRUE(Until([] { return !Ads().IsShowingFullscreenAd; }, 300));
    Frames(90);
    EXPECT_FALSE(Key());                               // the time until the next one stands there
}
TEST_F(FilmKeys, TheHostSaysWhereOneStandsOnTheMap) {
    OpenMap();
    Ads().TryProcessResponse(
        R"([{"PlacementID": "MapAd", "AdType": 2, "IsEnabled": true, "ButtonLocation": 6, "RewardType": 1, "RewardValue": 1}])");
    EXPECT_TRUE(Until([] { return Key() && IsLeft(); }));
}
TEST_F(FilmKeys, NoneCoversTheHubWhoseListWasOpen) {
    OpenMap();
    Tap("See flights");
    Frames(200);
    Back();
    Frames(200);                                       // the map flies back
    ASSERT_TRUE(Hub() && Key());
    EXPECT_LT(Hub()->x + 30, GetWorldRect(*Key()->node->Rectangle()).min.x);
}
