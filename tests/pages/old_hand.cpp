#include "../backend/all_hubs.h"
#include "flying_stranger.h"
#include "backend/host/function.h"
#include "features/charter/charter_fleet_manager.h"
#include "pages/charter/charter_map_content.h"
#include "ui/screen/rect_transform_extensions.h"
using namespace game;

// Somebody who has played for a year: ten charter airplanes, all hubs, and ways from each of them.
struct OldHand : FlyingStranger {
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    static CharterFleetManager& Fleet() { return CharterFleetManager::Instance(); }

    static void EnlargeTheFleet(Titles& titles) {
        auto& fleet = titles.charterFleet.airplanes;
        for (auto* id : {"E170", "A320", "B737", "A330", "B777"}) {
            CharterAirplaneData another = fleet.at("A319_100");
            another.airplaneId = another.airplaneName = id;
            for (auto& option : another.purchaseOptions) {
                option.airplaneId = id;
                option.optionId = id + option.optionId;
            }
            for (auto& license : another.licenseData) {
                license.airplaneId = id;
                license.licenseId = id + license.licenseId;
            }
            fleet.emplace(id, another);
        }
    }
    static void GrowOld(HostPlayer& player) {
        for (auto& [id, airplane] : player.titles.charterFleet.airplanes) player.Give({RewardType::GetAirplaneCharterFleet, 1, id});
        for (auto& license : player.titles.licenseData)                  // he has passed all of them
            if (std::ranges::find(*player.Patents, license->LicenseID, &LicenseRecord::LicenseID) == player.Patents->end())
                player.Patents->push_back({license->LicenseID, license->AirplaneID, 0, LicenseExamStatus::Completed, player.now});
        OpenAllHubs(player);
    }
    void ReachHomeAsOne(const std::function<void(HostPlayer&)>& change = {}) {
        auto* host = new LocalBackend;
        Backend::Set(std::unique_ptr<Backend>(host));
        EnlargeTheFleet(const_cast<Titles&>(host->titles));
        MakePlayerPastTutorial(*host);
        HostPlayer player = host->Player();
        GrowOld(player);
        if (change) change(player);
        player.Save();
        Scenes::Load("First");
        Tap("Accept");
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
        PutNewsAside();
    }
};

TEST_F(OldHand, FindsHisNextCharterFlightInTwoTaps) {
    // He has flown all day: only one airplane has fuel left, and at the first airport everything is flown.
    ReachHomeAsOne([](HostPlayer& player) {
        for (auto& [id, airplane] : player.titles.charterFleet.airplanes) {
            auto& state = (*player.Charter)[id];
            state.FuelSince = player.now;
            state.Fuel = id == "A330" ? airplane.energyState.fuelCap : 0;
            state.Airports["SBSP"] = {1, 100, player.now, player.now + 3600, std::vector(3, CharterFlightStatus::Landed)};
        }
        (*player.Statistics)["Landing"] = 3;
        (*player.Statistics)["Crash"] = 2;
    });
    Picture("home");
    Tap("Charter");
    ASSERT_TRUE(Until([] { return ui()->IsContentVisible("CharterFleetWorldMapContent"); }));
    Frames(200);
    Picture("map");
    Tap("Fly");
    ASSERT_TRUE(Until([] { return ui()->IsContentVisible("CharterFleetBriefingContent"); }));
    EXPECT_EQ(Fleet().CurrentActivity->airplaneId, "A330");
    Frames(100);
    Picture("briefing");
    const Node& wind = *ui()->GetContentByName("CharterFleetBriefingContent")->node->Find("Info/Facts/Wind");
    EXPECT_FALSE(Says("KT "));
    Touch(GetWorldRect(*wind.Rectangle()).Center());
    EXPECT_TRUE(Says("KT ")) << "what the stations report";
    Frames(60);
    Picture("reports");

    for (int i = 0; i < 4 && !ui()->IsContentVisible("HomeContent"); ++i) Back();
    Tap("Chief Pilot");                                // his numbers are there, too
    Frames(150);
    Picture("profile");
    std::string numbers;
    const Node& profile = *ui()->GetContentByName("ProfileContent")->node;
    for (auto& label : profile.GetAllBelow<Label>(Node::ActiveOnly)) numbers += label->Text() + '\n';
    for (auto* number : {"35/35", "700", "60%"}) EXPECT_NE(numbers.find(number), numbers.npos) << number << " is not in " << numbers;
}

// What the page lets him choose begins, and leads back to it.
struct FreeFlights : OldHand {
    void Try(const std::function<void()>& fly);
};
TEST_F(FreeFlights, OfEachKindBegin) { Try([&] { Land(); }); }
TEST_F(FreeFlights, DISABLED_OfEachKindEndWell) { Try([&] { Fly(90); }); }               // some minutes

void FreeFlights::Try(const std::function<void()>& fly) {
    ReachHomeAsOne([](HostPlayer& player) {
        for (auto* licenses : {&player.titles.licenseZeroData, &player.titles.licenseData})
            for (auto& license : *licenses)
                player.Patents->push_back({license->LicenseID, license->AirplaneID, 0, LicenseExamStatus::Completed, player.now});
        player.PremiumAccount->End = player.now + 30 * 86400;
        player.Give(CurrencyType::PP, 1000);
    });
    Tap("Charter");
    Tap("Hangar");
    Frames(100);
    Picture("hangar");
    Touch(*ui()->GetContentByName("CharterFleetAirplaneContent")->node->Find("List/Airplanes/A319_100/Foot/Purchased/Free"));
    for (int kind = 0; kind < 5; ++kind) {
        ASSERT_TRUE(Until([] { return ui()->IsContentVisible("FreeFlightContent"); }, 20000));
        Frames(100);
        const Node& page = *ui()->GetContentByName("FreeFlightContent")->node;
        Picture("free-flight");
        const std::string words = page.Find("Choice/Kind/Label")->Get<Label>()->Text();
        Tap("Fly");
        ASSERT_TRUE(Until([] { return ui()->IsContentVisible("BriefingContentFreeFlight"); })) << words;
        Start();
        fly();
        Frames(300);
        Picture("debrief");
        Tap("Continue");
        ASSERT_TRUE(Until([] { return ui()->IsContentVisible("FreeFlightContent"); }, 20000)) << words;
        Frames(100);
        Touch(*ui()->GetContentByName("FreeFlightContent")->node->Find("Choice/Kind/Next"));
        Touch(*ui()->GetContentByName("FreeFlightContent")->node->Find("Sky/Next"));
        Touch(*ui()->GetContentByName("FreeFlightContent")->node->Find("Choice/To/Next"));
    }
}
