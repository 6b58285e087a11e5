#include "../../pages/stranger.h"
#include "career/player_data.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/consumable_cheats.h"
#include "devtools/cheats/player_cheats.h"
#include "devtools/cheats/playfab_cheats.h"
#include "features/lootboxes/lootbox_collect_content.h"

namespace game {

using CheatPage = Stranger;

TEST_F(CheatPage, ADeveloperGetsWhatHeWants) {
    ReachHome();
    ui()->PushNewPageFromTemplate("CheatPanelContent");
    Tap("Consumable");
    const int tickets = Career().ConsumableCount("skip_full_activity");
    ConsumableCheats::SkipFullActivityAmount = 4;
    Tap("Add Full Skip Coupons");
    EXPECT_TRUE(Until([&] { return Career().ConsumableCount("skip_full_activity") == tickets + 4; }));

    Tap("Player");
    PlayerCheats::HardCurrency = 1234;
    PlayerCheats::SetLevel(150);
    EXPECT_EQ(PlayerCheats::Level(), 100);
    PlayerCheats::SetLevel(7);
    PlayerCheats::SetRoutes(0);
    const int fewest = PlayerCheats::Routes();
    PlayerCheats::SetRoutes(100'000);
    EXPECT_GT(PlayerCheats::Routes(), fewest);
    Tap("RecreatePlayer");
    EXPECT_TRUE(Until([&] { return PlayerData::Current() && Career().Level() == 7 && Career().Balance(CurrencyType::HC) == 1234; }));
    PlayerCheats::SetLevel(0);
    EXPECT_EQ(PlayerCheats::Routes(), 0);

    ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    Frames(60);
    const auto server = ServerPlayFab::current();
    PlayFabCheats::SetRevisionNumber(57);
    PlayFabCheats::ReloadServer();
    PlayFabCheats::chosenNumber.reset();
    EXPECT_EQ(PlayFabCheats::RevisionNumber(), 57) << "it is kept for the next start";
    EXPECT_FALSE(ServerPlayFab::current());
    EXPECT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    EXPECT_FALSE(server) << "another one has taken its place";
}

// A developer who only presses the key gets what stands beside it.
TEST_F(CheatPage, BeginsWithWhatThereIs) {
    ReachHome();
    CheatPanelContext cheats;
    CheatPanelService::InitAttributedCheats({{"Game"}}, &cheats);
    int choices = 0;
    for (auto& entry : cheats.Entries()) {
        auto choice = std::dynamic_pointer_cast<CheatEntrySelectValue>(entry);
        if (!choice) continue;
        ++choices;
        const Boxed first = choice->SelectedValue()->Value;
        EXPECT_TRUE(std::ranges::any_of(choice->Values(), [&](auto& element) { return element.Value == first; }))
            << choice->Options.Name << " begins with " << first.Text() << ", which nobody can choose";
    }
    EXPECT_GT(choices, 4);

    ConsumableCheats::AddBoxes();
    EXPECT_TRUE(Until([] { return bool(ui()->FindVisibleContent<LootboxCollectContent>()); }));
}

struct CheatOpener : WorldTest {
    ~CheatOpener() override { CheatManager::wanted = false; }
    void Fingers(float x, Input::Phase phase) {
        Input::Events::NewFrame();
        for (int finger : {0, 1, 2}) Input::Events::Touch(finger, phase, {x, 300});
        Frames(1);
    }
};
TEST_F(CheatOpener, IsThereOnlyForWhoAsksForIt) {
    Ref<CheatManager> nobody = &Instantiate<CheatManager>("UI/CheatManager");
    Frames(1);
    EXPECT_FALSE(nobody);

    CheatManager::wanted = true;
    auto& cheats = Instantiate<CheatManager>("UI/CheatManager");
    Fingers(100, Input::Phase::Began);
    Fingers(200, Input::Phase::Moved);
    EXPECT_FALSE(cheats.IsOpen());
    Fingers(250, Input::Phase::Moved);
    EXPECT_FALSE(cheats.IsOpen());                                       // 150 pixels are not enough
    Fingers(251, Input::Phase::Moved);
    EXPECT_TRUE(cheats.IsOpen());
    Fingers(251, Input::Phase::Ended);
    Input::Events::NewFrame();
    Input::Events::Key("LeftControl", true);
    Frames(1);
    EXPECT_FALSE(cheats.IsOpen());
    Input::Events::Key("LeftControl", false);
}

}  // namespace game
