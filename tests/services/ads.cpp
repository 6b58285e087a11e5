#include "services/ad_network.h"
#include "../engine/ui/ui_test.h"

using namespace game;

namespace {
struct Ads : CanvasTest {
    std::string log;
    Ads() {
        auto& ads = AdNetwork::Get();
        ads.initialized.Add(nullptr, [this](const AdNetwork::Config& c) { log += c.success ? "ready " : "failed "; });
        for (auto& [name, unit] : {std::pair<std::string, AdNetwork::Unit&>{"R", ads.rewarded}, {"I", ads.interstitial}}) {
            auto say = [this, name](std::string what) { return [this, text = name + what + " "] { log += text; }; };
            unit.loaded.Add(nullptr, [say](const AdNetwork::Ad&) { say("loaded")(); });
            unit.revenuePaid.Add(nullptr, [say](const AdNetwork::Ad&) { say("paid")(); });
            unit.displayed.Add(nullptr, say("shown"));
            unit.displayFailed.Add(nullptr, say("refused"));
            unit.rewarded.Add(nullptr, say("reward"));
            unit.hidden.Add(nullptr, say("hidden"));
        }
    }
    void Close() { Node::FindActive("Close")->Get<Button>()->Click(); }
    std::string Log() { return std::exchange(log, {}); }
};

TEST_F(Ads, RewardThoseWhoStayToTheEnd) {
    auto& ads = AdNetwork::Get();
    ads.Initialize();
    ads.Load(ads.rewarded);
    EXPECT_EQ(log, "");
    Rest(1);
    EXPECT_EQ(Log(), "ready Rloaded ");
    Time::scale = 0;                                  // it goes on while the game is paused
    ads.Show(ads.rewarded, "MapAd");
    ads.Show(ads.interstitial, "Start");
    EXPECT_EQ(log, "");
    Rest(5);
    EXPECT_EQ(Log(), "Rshown Irefused ");
    Rest(2);
    EXPECT_EQ(Log(), "Rreward ");
    Close();
    EXPECT_EQ(Log(), "Rpaid Rhidden ");
    Rest(0.1f);
    EXPECT_FALSE(Node::FindActive("Film"));

    ads.Show(ads.rewarded, "MapAd");
    Rest(1);
    Key("Escape");
    Rest(9);
    EXPECT_EQ(Log(), "Rshown Rpaid Rhidden ");        // left too early
    ads.Show(ads.interstitial, "Start");
    Rest(7);
    Close();
    EXPECT_EQ(Log(), "Ishown Ipaid Ihidden ");
}
}  // namespace
