#include "career/player_data.h"
#include "features/events/live_ops_event_manager.h"
#include "features/vault/vault_manager.h"
#include "model/server_time.h"
#include "pages/hub/home_keys.h"
#include "regular.h"
using namespace game;

// Something ends or begins while a page is open: the page goes on telling the truth.
struct OpenPages : Regular {
    static constexpr int hour = 3600;
    template<class Part> static std::string On() {     // all that can be read on it
        std::string all;
        for (auto& part : Node::FindAll<Part>())
            for (auto& label : part->node->template GetAllBelow<Label>(Node::ActiveOnly)) if (part->node->Active()) all += label->Text() + " | ";
        return all;
    }
};

TEST_F(OpenPages, HomeOffersNoFlightForOthersThatHasLeft) {
    ReachHome([](HostPlayer& player) {                 // he can open no more routes
        for (std::string other : {"SBGL", "SBCT", "SBBR", "SBPA"}) {
            player.AirRoutes->push_back({"S340SBSP" + other, "S340", "SBSP", other, player.now});
            ++(*player.Statistics)["Route"];
        }
        player.Charge(CurrencyType::SC, player.Has(CurrencyType::SC));
    });
    PutNewsAside();
    Pass(2 * hour);
    Frames(100);
    Tap("Fly");
    ASSERT_TRUE(Until([] { return bool(Find("Start")); })) << Read();
    Frames(100);
    EXPECT_FALSE(Says("The time for this flight is over")) << Read();
}

TEST_F(OpenPages, HomeTellsOfTheNextEventAsSoonAsOneEnds) {
    ReachHome([](HostPlayer& player) { (*player.Statistics)["Level"] = 3; });
    PutNewsAside();
    auto& events = LiveOpsEventManager::Instance();
    const auto first = std::ranges::min(events.Events(), {}, &EventModel::EndTimestamp);
    Pass(int(first->EndTimestamp - ServerNow()) - 2);
    events.UpdateAllLiveOpsEvents();
    EXPECT_TRUE(Until([&] { return !events.GetEventModel(first->Id); }, 600));
    EXPECT_GE(events.Events().size(), 2u) << "two always run";
}

TEST_F(OpenPages, HomeHasNoKeyToAVaultThatHasClosed) {
    ReachHome([](HostPlayer& player) { ++(*player.Statistics)["Route"]; });
    PutNewsAside();
    auto& vaults = VaultManager::Instance();
    ASSERT_TRUE(vaults.GetServerData());
    EXPECT_NE(On<PilotVaultTile>(), "");
    Pass(vaults.GetServerData()->EndsIn() - 2);
    vaults.TryRefreshStates();
    EXPECT_TRUE(Until([] { return On<PilotVaultTile>().empty(); }, 600)) << On<PilotVaultTile>();
}
