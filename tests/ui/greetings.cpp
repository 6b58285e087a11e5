#include "ui_test.h"
#include "backend/client/game_initializer.h"
#include "ui/annoying_popups_manager.h"

namespace game {

using Turn = AnnoyingPopupsManager::Turn;
// Static because the manager makes the providers itself, so they can't be handed a fixture.
static std::string shown;
static int lootboxes = 0;

struct Boxes : AnnoyingPopupProviderBase {
    // Stays willing as long as there are boxes, unlike Mail and Offer, which come once for each
    // provider made.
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
        // Join returns the maker that had the turn. These turns get none, so nothing of theirs
        // comes between the others.
        for (Turn turn : {Turn::EventSummary, Turn::EventPlane, Turn::Ad}) real[turn] = AnnoyingPopupsManager::Join(turn, nullptr);
        real[Turn::OfferPack] = AnnoyingPopupsManager::Join<Offer>(Turn::OfferPack);
        real[Turn::Lootboxes] = AnnoyingPopupsManager::Join<Boxes>(Turn::Lootboxes);
        real[Turn::Inbox] = AnnoyingPopupsManager::Join<Mail>(Turn::Inbox);
    }
    ~Greetings() override { for (auto& [turn, maker] : real) AnnoyingPopupsManager::Join(turn, maker); }
    // A bare page under the name the manager looks for; the second lets it finish opening.
    void GoHome() {
        LoadTemplate("UI/HomeContent",
            R"({"name": "HomeContent", "components": [{"type": "RectTransform"}, {"type": "CanvasGroup"}, {"type": "UIContent"}]})");
        ui->PushNewPageFromTemplate("HomeContent");
        Run(1);
    }
};
TEST_F(Greetings, ComeOneByOneWhileHomeIsThere) {
    // One step: what was shown by this call alone.
    auto next = [] { shown.clear(); AnnoyingPopupsManager::DequeuePopup(); return shown; };
    bool rewards = false;
    // The function refers to a local variable, so the old one has to be back before the test ends.
    auto before = std::exchange(AnnoyingPopupsManager::IsRewardPopupVisible, [&] { return rewards; });
    lootboxes = 2;
    EXPECT_EQ(next(), "");                                               // no home page
    GoHome();
    // A tutorial holds the popups back without using up a turn: the box still comes afterwards.
    ApplicationContext::current()->IsTutorialInProgress = true;
    EXPECT_EQ(next(), "");
    ApplicationContext::current()->IsTutorialInProgress = false;
    EXPECT_EQ(next(), "box ");
    EXPECT_EQ(next(), "box ");                                           // again while there are some
    // With no boxes left the queue moves on, and it doesn't come back to them by itself.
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

// What the server refuses at the start never comes: the others must not wait for that. And whoever uses the page by then isn't disturbed.
TEST_F(Greetings, WaitForTheMailOnlyAsLongAsItMayCome) {
    // The real provider is needed here, since the waiting for mail is its part.
    AnnoyingPopupsManager::Join(Turn::Inbox, real[Turn::Inbox]);
    GoHome();
    for (bool touches : {true, false}) {
        // Begins the round anew, so the second pass isn't bound by the touch of the first.
        AnnoyingPopupsManager::Instance().GreetAgain();
        lootboxes = 0;
        shown.clear();
        InitialData::hasEnded = false;
        AnnoyingPopupsManager::DequeuePopup();
        for (auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            // Press and release come in frames of their own, as from a real finger.
            if (touches) Input::Events::Touch(0, phase, {5, 5});
            Frames(2);
            Input::Events::NewFrame();
        }
        EXPECT_EQ(shown, "");
        // From here nobody calls DequeuePopup: the waiting round has to go on by itself once the
        // start is over, or drop out if there was a touch.
        InitialData::hasEnded = true;
        Frames(2);
        EXPECT_EQ(shown, touches ? "" : "offer ");
    }
}

}  // namespace game
