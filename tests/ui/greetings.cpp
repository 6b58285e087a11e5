#include "ui_test.h"
#include "ui/annoying_popups_manager.h"

namespace game {

using Turn = AnnoyingPopupsManager::Turn;
static std::string shown;
static int lootboxes = 0;

struct Boxes : AnnoyingPopupProviderBase {
    bool CanShowPopup() override { return lootboxes > 0; }
    void ShowPopup() override { shown += "box "; }
};
struct Mail : AnnoyingPopupProviderBase {
    bool read = false;
    bool CanShowPopup() override { return !read; }
    void ShowPopup() override { read = true; shown += "mail "; }
};
struct Offer : Mail { void ShowPopup() override { read = true; shown += "offer "; } };

struct Greetings : UITest {
    std::map<Turn, AnnoyingPopupsManager::Maker> real;
    Greetings() {
        for (Turn turn : {Turn::EventSummary, Turn::EventPlane, Turn::Ad}) real[turn] = AnnoyingPopupsManager::Join(turn, nullptr);
        real[Turn::OfferPack] = AnnoyingPopupsManager::Join<Offer>(Turn::OfferPack);
        real[Turn::Lootboxes] = AnnoyingPopupsManager::Join<Boxes>(Turn::Lootboxes);
        real[Turn::Inbox] = AnnoyingPopupsManager::Join<Mail>(Turn::Inbox);
    }
    ~Greetings() override { for (auto& [turn, maker] : real) AnnoyingPopupsManager::Join(turn, maker); }
};
TEST_F(Greetings, ComeOneByOneWhileHomeIsThere) {
    auto next = [] { shown.clear(); AnnoyingPopupsManager::DequeuePopup(); return shown; };
    bool rewards = false;
    auto before = std::exchange(AnnoyingPopupsManager::IsRewardPopupVisible, [&] { return rewards; });
    lootboxes = 2;
    EXPECT_EQ(next(), "");                                               // no home page
    LoadTemplate("UI/HomeContent",
        R"({"name": "HomeContent", "components": [{"type": "RectTransform"}, {"type": "CanvasGroup"}, {"type": "UIContent"}]})");
    ui->PushNewPageFromTemplate("HomeContent");
    Run(1);
    ApplicationContext::current()->IsTutorialInProgress = true;
    EXPECT_EQ(next(), "");
    ApplicationContext::current()->IsTutorialInProgress = false;
    EXPECT_EQ(next(), "box ");
    EXPECT_EQ(next(), "box ");                                           // again while there are some
    lootboxes = 0;
    EXPECT_EQ(next(), "mail ");
    rewards = true;
    EXPECT_EQ(next(), "");                                               // keeps its place
    rewards = false;
    EXPECT_EQ(next(), "offer ");
    EXPECT_EQ(next(), "");
    lootboxes = 1;
    EXPECT_EQ(next(), "");                                               // each had its turn
    AnnoyingPopupsManager::Instance().TakeAnotherTurn(Turn::Lootboxes);  // at once: nothing else is told
    EXPECT_EQ(shown, "box ");
    AnnoyingPopupsManager::IsRewardPopupVisible = before;
}

}  // namespace game
