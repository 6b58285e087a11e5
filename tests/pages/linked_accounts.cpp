#include "backend/login/login_manager.h"
#include "stranger.h"
#include "ui/widgets/tabs.h"
using namespace game;

struct LinkedAccounts : Stranger {};

// On a phone there are two services. Neither answers here: then all stays as it is, and the switch says so.
TEST_F(LinkedAccounts, AreSwitchedInTheSettings) {
    LoginManager::Instance().Init("Android");
    ReachHome();
    auto settings = ui()->GetOrLoadContentForCurrentPageFromTemplate("SettingsContent");
    settings->ShowImmediately();
    settings->node->Get<TabManager>()->SelectTabByIndex(2);
    Frames(40);
    auto toggle = settings->node->Find("Account/Links/Facebook/Control")->Get<Toggle>();
    ASSERT_TRUE(toggle->node->Active());
    toggle->SetOn(true);
    EXPECT_TRUE(Until([&] { return !toggle->IsOn(); }));
    EXPECT_EQ(LoginManager::CurrentLoginType(), LoginType::DeviceID);
}
