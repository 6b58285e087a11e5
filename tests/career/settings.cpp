#include "../engine/patience.h"
#include "../ui/ui_test.h"
#include "app/texts/localization.h"
#include "backend/client/gift_codes.h"
#include "backend/client/server_playfab_game.h"
#include "backend/host/local_backend.h"
#include "features/economy/resource_popup_manager.h"
#include "features/economy/reward_views.h"
#include "foundation/feature_manager.h"
#include "pages/menu/top_menu_content.h"
#include "pages/settings/settings_content.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/popups/ui_popup_content.h"

namespace game {

struct SettingsPage : UITest {
    std::shared_ptr<ServerPlayFabGame> server = std::make_shared<ServerPlayFabGame>();
    Ref<SettingsContent> page;
    SettingsPage() {
        auto* backend = new LocalBackend;
        Backend::Set(std::unique_ptr<Backend>(backend));
        ApplicationContext::current()->SetServerPlayFab(server);
        server->RefreshLoginData(
            backend->LogIn({.identity = {IdentityKind::Custom, "me"}, .createAccount = true, .titleDataKeys = Datasets::Keys()}));
        server->Initialize();
        for (int i = 0; i < 200 && !server->isInitialized(); ++i) Frames(1);
        page = ui->GetOrLoadContentForCurrentPageFromTemplate<SettingsContent>();
        page->Show();
        Run(1);
    }
    ~SettingsPage() override { ApplicationContext::current()->SetServerPlayFab(nullptr); }
    Ref<InputField> Code() { return page->node->GetBelow<InputField>(); }
};

TEST_F(SettingsPage, AGiftIsUnwrappedAndAWrongCodeIsRefused) {
    const int before = server->playerState()->Balance(CurrencyType::HC);
    GiftCodeManager::CodeFromDeeplink = " TAILWIND ";                    // as it came with the link
    page->OpenGiftCodePanel();
    Code()->submitted(Code()->Text());
    Run(1);
    auto gifts = ui->FindVisibleContent<GenericResourceCollectContent>();
    ASSERT_TRUE(gifts);
    EXPECT_EQ(gifts->node->GetAllBelow<RewardItemView>().size(), 1u);
    gifts->ContentBackNavigation();
    Run(1);
    EXPECT_EQ(server->playerState()->Balance(CurrencyType::HC), before + 20);
    EXPECT_EQ(Code()->Text(), "");

    Code()->SetText("NOSUCHCODE");
    Code()->submitted(Code()->Text());
    Run(1);
    EXPECT_TRUE(ui->FindVisibleContent<UIPopupContent>());
}

TEST_F(SettingsPage, ItsTitleFollowsTheLanguageToo) {
    auto speak = [this](SystemLanguage language) {
        Localization::Instance().ChangeToLanguage(language);
        Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1); });
    };
    speak(SystemLanguage::German);
    EXPECT_EQ(TopMenuContent::Of(*ui).node->Find("Left/Title/Label")->Get<Label>()->Text(), "Einstellungen");
    speak(SystemLanguage::English);
}

TEST_F(SettingsPage, WhoDeletesHisAccountIsAskedOnceMore) {
    page->node->Find("Account/Delete/Control")->Get<Button>()->Click();
    Run(1);
    EXPECT_EQ(page->currentTargetState(), UIContent::TargetState::HIDDEN);
    EXPECT_TRUE(ui->FindVisibleContent<UIGenericPopup>());
}

}  // namespace game
