#include "app/helpshift_manager.h"
#include "app/texts/localization.h"
#include "ui/animators/ui_scene_animator.h"
#include "ui/application_context.h"
#include "../engine/world_test.h"
using namespace game;

namespace {
struct Support : WorldTest {
    struct Desk : SupportDesk {
        std::string& log;
        explicit Desk(std::string& l) : log(l) {}
        void Install(const std::string&, const std::string&, const Options& options) override { log += "installed " + ToJson(options); }
        void ShowConversation(const Options& options) override { log += "conversation " + ToJson(options); }
        void ShowFaqs(const Options&) override { log += "answers"; }
    };
    struct Server : IServer {
        bool isInitialized() const override { return true; }
        int64_t ServerTimeStamp() const override { return 0; }
        void Dispose() override {}
        Player CurrentPlayer() const override { return {"A1B2", "4711", "Ann", 12}; }
    };
    std::string log;
    Support() { SupportDesk::Set(std::make_unique<Desk>(log)); }
};

TEST_F(Support, IsOfferedWhenAStartTakesLongAndKnowsWhoAsks) {
    Preferences::SetString("SupportButtonDelay", "2");
    Node::Make("Support").Add<HelpshiftManager>();
    EXPECT_EQ(
        log, R"(installed {"enableInAppNotification":false,"enableLogging":true,"screenOrientation":0,"supportedFileFormats":["token"]})");
    ApplicationContext::SetCurrent(std::make_shared<ApplicationContext>(
        ApplicationContext::Managers{.animators = &Node::Make("Animators").Add<UISceneAnimatorManager>()}));
    ApplicationContext::current()->SetServerPlayFab(std::make_shared<Server>());

    Node& page = Instantiate("UI/Boot/LoadingPage");
    Node& key = *page.Find("Help");
    Frames(150);                                      // the delay alone is not enough
    PlayFabPlayerData::OnCreatePlayerData({});
    PlayFabLoginData::OnLoginTypeChange("DeviceID");
    EXPECT_FALSE(key.Active());
    Localization::Instance().InitializationSuccess();
    ASSERT_TRUE(key.Active());

    log.clear();
    key.Get<Button>()->Click();
    EXPECT_TRUE(log.starts_with(R"(conversation {"gotoConversationAfterContactUs":false,"requireEmail":true,)")) << log;
    for (auto* field : {R"("app_name":{"type":"singleline","value":"Velmora"})", R"("game_player_id":{"type":"singleline","value":"A1B2"})",
                        R"("player_id":{"type":"number","value":"4711"})", R"("player_level":{"type":"number","value":"12"})",
                        R"("game_language":{"type":"singleline","value":"english"})"})
        EXPECT_NE(log.find(field), log.npos) << field << "\n" << log;
}
}  // namespace
