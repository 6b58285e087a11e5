#include "../engine/world_test.h"
#include "app/master.h"
#include "career/player_data.h"
#include "engine/ui/blocks.h"
#include "features/world_map/hub_pins.h"
#include "flight/levels/level.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"
using namespace game;

// The game as a stranger meets it: what is on screen can be read and tapped, nothing else.
struct FirstEvening : WorldTest {
    FirstEvening() { Master::Init(); }

    bool Until(const std::function<bool()>& reached, int frames = 3000) {
        for (int i = 0; i < frames && !reached(); ++i) {
            Input::Events::NewFrame();
            Frames(1);
            if (i > 100) usleep(1000);                 // some work is done beside the game
        }
        return reached();
    }
    static Ref<Selectable> Find(const std::string& words) {              // the key that says so
        for (auto& key : Node::FindAll<Selectable>()) {
            if (!key->node->Active() || !key->Interactable()) continue;
            for (auto& label : key->node->GetAllBelow<Label>(Node::ActiveOnly)) if (label->Text().find(words) != label->Text().npos) return key;
        }
        return {};
    }
    void Touch(Vec2 at) {
        for (auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            Input::Events::NewFrame();
            Input::Events::Touch(0, phase, at);
            Frames(1);
        }
    }
    // As soon as it is there, and nothing moves any more.
    void Tap(const std::string& words) {
        ASSERT_TRUE(Until([&] { return bool(Find(words)); })) << "nothing says \"" << words << '"';
        Frames(40);
        auto key = Find(words);
        ASSERT_TRUE(key) << words;
        Vec3 corners[4];
        key->node->Rectangle()->WorldCorners(corners);
        Touch(Vec2(corners[0] + corners[2]) / 2.f);
    }
    static PlayerData& Player() { return *PlayerData::Current(); }
};

TEST_F(FirstEvening, LeadsFromTheFirstStartToTheSecondFlight) {
    Scenes::Load("First");
    Tap("Accept");                                     // the terms
    ASSERT_TRUE(Until([] { return bool(Find("Fly")); }));
    const int money = Player().Balance(CurrencyType::SC);

    Tap("Hangar");                                     // a second airplane
    Tap("ATR 42");
    Tap("520");
    EXPECT_TRUE(Until([] { return Player().IsAirplaneAvailable("AT42"); }));
    EXPECT_EQ(Player().Balance(CurrencyType::SC), money - 520);
}
