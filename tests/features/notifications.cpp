/*
 * Checks the order in which toasts appear and when they have to wait. A feature queues News and
 * raises its event; the notification content then fills a WordToast, which writes the word into
 * the static list that the tests compare. Both fixtures replace the global table of sources with
 * their own and put the old one back at the end, because it outlives them.
 */
#include "../pages/stranger.h"
#include "../ui/ui_test.h"
#include "features/inbox/in_game_notification_manager.h"
using namespace game;

namespace {
// Two features that have something to tell, and whose toasts show a word.
struct News : BaseNotificationModel {
    News(NotificationType type, std::string word) : type(type), word(std::move(word)) {}
    NotificationType GetNotificationType() const override { return type; }
    NotificationType type;
    std::string word;
};
template<NotificationType type> struct Feature : NotificationsHolderSingleton<Feature<type>> {
    void Tell(std::initializer_list<const char*> words) {
        // The base class depends on the template parameter, so its queue is only found through
        // this. All words are queued before the event is raised once.
        for (auto* word : words) this->NotificationQueue.push_back(std::make_shared<News>(type, word));
        OnNotification();
    }
    bool IsActive() const { return isActive; }
    bool isActive = true;
    Event<> OnNotification;
};
using Goals = Feature<NotificationType::Mission>;
using Spendings = Feature<NotificationType::SpendingEvents>;

class WordToast : public BaseNotificationView {
public:
    static constexpr auto Template = R"({"template": "UI/News/Toast", "name": "WordToast", "components": [
        {"type": "WordToast", "showAnimation": "@Show", "hideAnimation": "@Hide"}]})";
    static inline std::vector<std::string> shown;
private:
    // Notes each filling of a toast, not whether it can be seen. The cast holds because both
    // features queue nothing but News.
    void UpdateViewData(const BaseNotificationModel& model) override { shown.push_back(static_cast<const News&>(model).word); }
};
COMPONENT(WordToast, BaseNotificationView)
}  // namespace

struct Toasts : UITest {
    Toasts() {
        WordToast::shown.clear();
        Notifications::Sources().clear();
        Notifications::Join<Goals>(NotificationType::Mission, "UI/WordToast", &Goals::OnNotification);
        Notifications::Join<Spendings>(NotificationType::SpendingEvents, "UI/WordToast", &Spendings::OnNotification);
        LoadTemplate("UI/WordToast", WordToast::Template);
        content = ui->LoadContentExtraFromTemplate<UINotificationContent>("NotificationContent");
        content->ToggleNotifications(true);
    }
    ~Toasts() override { Notifications::Sources() = features; }
    using Words = std::vector<std::string>;
    // Copied before the constructor's body clears the table, since members are initialized first;
    // the destructor needs this copy.
    std::map<NotificationType, Notifications::Source> features = Notifications::Sources();
    Ref<UINotificationContent> content;
};

// The words that start with goal come from Spendings, those with quest from Goals. Goal 1 is up
// before any quest is told and keeps its place; then both quests, of the Mission kind, overtake
// goal 2, which was queued before them.
TEST_F(Toasts, ComeOneAfterTheOtherTheMostImportantFirst) {
    Spendings::Instance().Tell({"goal 1", "goal 2"});
    Goals::Instance().Tell({"quest 1", "quest 2"});
    EXPECT_EQ(WordToast::shown, Words{"goal 1"});
    Run(1.2f);
    EXPECT_EQ(WordToast::shown, Words{"goal 1"});      // still there to be read
    Run(10);
    EXPECT_EQ(WordToast::shown, (Words{"goal 1", "quest 1", "quest 2", "goal 2"}));
    EXPECT_EQ(content->node->GetAllBelow<WordToast>().size(), 2u);       // each kind has one toast, which is used again
}
TEST_F(Toasts, WaitWhileThePlayerIsElsewhere) {
    Goals::Instance().Tell({"quest 1", "quest 2"});
    Run(0.5f);
    content->ToggleNotifications(false);
    // The ten seconds use up nothing: quest 2 is still queued and comes within half a second after
    // toasts are allowed again.
    Run(10);
    EXPECT_EQ(WordToast::shown, Words{"quest 1"});
    content->ToggleNotifications(true);
    Run(0.5f);
    EXPECT_EQ(WordToast::shown, (Words{"quest 1", "quest 2"}));
}
TEST_F(Toasts, WaitForTheEndOfTheLoadingPage) {
    ui->ShowLoading({});
    Run(0.5f);
    Goals::Instance().Tell({"quest"});
    Run(3);
    EXPECT_TRUE(WordToast::shown.empty());
    ui->HideLoading();
    Run(2);
    EXPECT_EQ(WordToast::shown, Words{"quest"});
}
TEST_F(Toasts, AFeatureThatIsSwitchedOffTellsNothing) {
    Goals::Instance().isActive = Spendings::Instance().isActive = false;
    // With both features off nothing is enabled; a single active one is enough to change that
    // below.
    EXPECT_FALSE(UINotificationContent::IsNotificationsEnabled());
    Goals::Instance().Tell({"quest"});
    Run(3);
    EXPECT_TRUE(WordToast::shown.empty());
    Goals::Instance().isActive = true;
    EXPECT_TRUE(UINotificationContent::IsNotificationsEnabled());
}

struct ToastsInTheGame : Stranger {
    static bool Shown() {
        auto toast = Node::FindFirst<WordToast>();
        return toast && toast->node->Active();
    }
    std::map<NotificationType, Notifications::Source> features = std::exchange(Notifications::Sources(), {});
    ~ToastsInTheGame() override { Notifications::Sources() = features; }
};
TEST_F(ToastsInTheGame, AppearOverAnyPageButNeverOverAFlight) {
    Notifications::Join<Goals>(NotificationType::Mission, "UI/WordToast", &Goals::OnNotification);
    LoadTemplate("UI/WordToast", WordToast::Template);
    ReachHome();
    Goals::Instance().Tell({"quest 1", "quest 2"});
    EXPECT_TRUE(Until(Shown));
    Scenes::Load("Hangar");                                              // it isn't the menu, as little as a flight
    Frames(2);
    EXPECT_FALSE(Shown());
    Scenes::Load("mainMenu");
    EXPECT_TRUE(Until(Shown));
    // This fixture doesn't clear the list, so only its last word is compared.
    EXPECT_EQ(WordToast::shown.back(), "quest 2");
}
