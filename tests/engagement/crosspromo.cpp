#include "../backend/client_test.h"
#include "../engine/background_work.h"
#include "../ui/ui_test.h"
#include "engagement/crosspromo/crosspromo_controller.h"
#include "engagement/crosspromo/crosspromo_icon_dragger.h"
#include "services/service_settings.h"
using namespace game;

namespace {
std::string reply, asked;                              // of our service in the test
ENGINE_AT_START(WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
    if (!request.url.starts_with("https://promos.test/")) return {};
    const bool picture = request.url.ends_with(".png");
    if (!picture) asked += request.body;
    return [](std::string body) -> Task<WebRequest::Answer> {
        co_return WebRequest::Answer{200, body};
    }(picture ? Texture::White()->EncodePng() : reply);
}))
}  // namespace

struct OtherGames : UITest {
    Node& place = Node::Make("Place", MakeCanvas("Home")->node);
    std::string real = std::exchange(ServiceSettings::Get().promotionsDebug, "https://promos.test/jsonrpc");
    OtherGames() { asked.clear(), place.Add<RectTransform>(); }
    ~OtherGames() override { ServiceSettings::Get().promotionsDebug = real; }
    static void Offer(const char* enabled, const char* duration, const char* picture = "https://promos.test/boat.png") {
        reply = Format(
            R"({{"result": {{"enabled": {0}, "imageUrl": "{2}", "hrefUrl": "boats.example/play", "campaignId": "c", "bannerId": "b", "duration": {1}}}}})",
            enabled, duration, picture);
    }
    bool Shows() {
        CrosspromoController::get()->TryToShowIcon(place);
        Fetch();
        return bool(Bubble());
    }
    void Fetch() { for (int i = 0; i < 20; ++i) detail::WaitForBackground(), Frames(1); }
    static Ref<CrosspromoIconDragger> Bubble() { return Node::FindFirst<CrosspromoIconDragger>(); }
};

TEST_F(OtherGames, FloatOverThePageForAsLongAsTheServiceSays) {
    Offer("true", "\"12.5\"");
    EXPECT_TRUE(Shows());
    EXPECT_EQ(
        asked.substr(0, asked.find('}')), R"({"method":"view","id":"foo","params":{"app":"flight","platform":"android","playerId":"")");
    Run(5);
    EXPECT_TRUE(Bubble());
    Run(10);
    Fetch();                                           // the next one, which waits
    EXPECT_FALSE(Bubble());
    CrosspromoController::get()->TryToShowIcon(place);
    EXPECT_TRUE(Bubble());                             // at once
}
TEST_F(OtherGames, AreLeftOutWhereSomethingIsWrong) {
    for (auto* nothing : {"", "<html>", R"({"error": {"code": 5}})", R"({"result": {}})"}) {
        reply = nothing;
        EXPECT_FALSE(Shows()) << nothing;
    }
    Offer("\"false\"", "30");
    EXPECT_FALSE(Shows());
    Offer("false", "30", "https://promos.test/nothing");
    EXPECT_FALSE(Shows());
    Offer("false", "30");                              // only the word turns it off
    EXPECT_TRUE(Shows());
}
TEST_F(OtherGames, OpenTheirWindowByATapAndDriftBackAfterADrag) {
    Offer("true", "100");
    ASSERT_TRUE(Shows());
    auto& bubble = *Bubble();
    auto window = [&] { return ui->IsContentVisible("CrosspromoWindow"); };
    PointerEvent finger;
    static_cast<IPointerDown&>(bubble).OnPointerDown(finger);
    Run(0.5f);
    finger.position = {300, 0};
    static_cast<IDrag&>(bubble).OnDrag(finger);
    Run(1);
    auto& touch = *bubble.node->Find("Touch")->Rectangle();
    EXPECT_NEAR(touch.AnchoredPosition().x, 300, 5);
    static_cast<IPointerUp&>(bubble).OnPointerUp(finger);
    Run(3);
    EXPECT_NEAR(touch.AnchoredPosition().x, 0, 5);
    EXPECT_FALSE(window());

    static_cast<IPointerDown&>(bubble).OnPointerDown(finger);
    static_cast<IPointerUp&>(bubble).OnPointerUp(finger);
    Run(2);
    EXPECT_TRUE(window());
    asked.clear();
    ui->FindVisibleContent<UIContent>()->node->FindBelow("Continue")->Get<Button>()->Click();
    Run(1);
    EXPECT_NE(asked.find(R"("method":"click")"), std::string::npos);
}
