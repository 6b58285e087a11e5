#include "foundation/feature_manager.h"
#include "app/main_menu_multi_controller.h"
#include "app/master.h"
#include "app/quality.h"
#include "app/static_conf.h"
#include "ui/screen/safe_area_conf.h"
#include "foundation/jobs/thread_runner.h"
#include "model/server.h"
#include "../engine/draw/picture.h"
#include "../engine/world_test.h"
using namespace game;

namespace {
struct Shell : WorldTest {};

// What a start decides about the graphics, and what it will do at the next one.
struct StartedQuality : AndroidQuality {
    StartedQuality() { Init(); CheckQualityLevel(); }
    int Level() const { return CurrentQualityLevel()->qualitySettingsIndex; }
};
}  // namespace

TEST_F(Shell, TabletsAreToldFromPhones) {
    struct {
        int width, height;
        float dpi;
        bool tablet;
    } devices[] = {{1920, 1080, 400, false}, {2048, 1536, 264, true}, {2560, 1600, 300, true}, {2340, 1080, 0, true}, {1000, 500, 0, false},
        {1920, 1080, 300, true}, {1920, 0, 300, true}};
    for (auto& d : devices)
        EXPECT_EQ(Master::calculateTablet(d.width, d.height, d.dpi), d.tablet) << d.width << " x " << d.height << " at " << d.dpi;
}

TEST_F(Shell, OnlyAChangeIsToldAndStored) {
    int told = 0;
    Master::PausedChanged.Add(nullptr, [&] { ++told; });
    Master::SetPaused(true); Master::SetPaused(true); Master::SetPaused(false);
    EXPECT_EQ(told, 2);
    Master::PausedChanged.RemoveAll();

    Preferences::SetInt("radio", 2);
    RPlayerSettings::Init();
    EXPECT_FALSE(RPlayerSettings::RadioEnabled);
    EXPECT_EQ(RPlayerSettings::MusicVolume, 0.5f);
    RPlayerSettings::MusicVolume = 0.5f;
    EXPECT_FALSE(Preferences::Has("music_volume"));
    RPlayerSettings::MusicVolume = 0.8f;
    RPlayerSettings::Sfx = false;
    RPlayerSettings::Clear();
    EXPECT_TRUE(RPlayerSettings::Sfx);
    EXPECT_EQ(RPlayerSettings::MusicVolume, 0.8f);
    Master::ResetPrefs();
    EXPECT_EQ(RPlayerSettings::MusicVolume, 0.5f) << "as on a new device";
}

TEST_F(Shell, EachCameraHasItsOwnShadowDistance) {
    Unseen window{64, 64};
    std::string seen;
    for (std::string metres : {"5", "70"}) {
        LoadTemplate("Camera",
            R"({"components": [{"type": "Camera", "depth": )" + metres + R"(}, {"type": "ShadowsQualityCamera", "value": )" + metres +
                "}]}");
        Instantiate<Camera>("Camera").drawing.Add(nullptr, [&] { seen += std::to_string(int(Graphics::shadowDistance)) + " "; });
    }
    Frames(1);
    EXPECT_EQ(seen, "5 70 ");
}

TEST_F(Shell, QualitySuitsTheDevice) {
    struct { int megabytes, cores, level; } devices[] = {{4096, 8, 2}, {8192, 8, 3}, {8192, 4, 2}, {6144, 3, 1}, {3071, 8, 1}};
    for (auto& d : devices) EXPECT_EQ(AndroidQuality::LevelFor(d.megabytes, d.cores), d.level) << d.megabytes << " MB, " << d.cores;
}

TEST_F(Shell, AQualityThatNeverFinishesAFlightFallsBackToTheLowest) {
    StartedQuality first;
    first.SetQualityLevelForNextExecution(*first.QualityLevels().back());
    EXPECT_EQ(StartedQuality().Level(), 3);               // quits before any flight
    EXPECT_EQ(StartedQuality().Level(), 3);               // and this start gives up on it
    StartedQuality lowest;
    EXPECT_EQ(lowest.Level(), 1);
    lowest.QualityLevelVerified();                        // a debrief: from here on it stays
    EXPECT_EQ(StartedQuality().Level(), 1);
    EXPECT_EQ(Preferences::GetString("QUALITY_CONTROL"), "Verified");
}

TEST_F(Shell, FeaturesFollowTheListExactly) {
    FeatureManager::UpdateFeatureConfig({"clubs", "TutorialSkipDisabled", "", "KeepDeviceLinkedDisabled"});
    EXPECT_FALSE(FeatureManager::HasClubs);
    EXPECT_TRUE(FeatureManager::TutorialSkip);
    EXPECT_FALSE(FeatureManager::GetFeatureValue(""));
    EXPECT_FALSE(FeatureManager::IsKeepDeviceLinkedEnabled());
    FeatureManager::UpdateFeatureConfig({});
    EXPECT_FALSE(FeatureManager::TutorialSkip);
    EXPECT_TRUE(FeatureManager::IsKeepDeviceLinkedEnabled());
}

TEST_F(Shell, TheHomeTilesFollowClubsAndTheVault) {
    LoadTemplate(
        "Tiles", R"({"components": [{"type": "MainMenuMultiController", "pilotVaultTile": "@Vault", "pilotVaultTileTiny": "@SmallVault",
        "upgradesTile": "@Upgrades", "clubsTile": "@Clubs", "clubsTileTiny": "@SmallClubs"}],
        "children": [{"name": "Vault"}, {"name": "SmallVault"}, {"name": "Upgrades"}, {"name": "Clubs"}, {"name": "SmallClubs"}]})");
    struct {
        bool clubs, vault;
        const char* tiles;
    } cases[] = {{false, false, "Upgrades "}, {false, true, "Vault "}, {true, false, "Clubs "}, {true, true, "SmallVault SmallClubs "}};
    for (auto& c : cases) {
        FeatureManager::UpdateFeatureConfig(c.clubs ? std::vector<std::string>{"Clubs"} : std::vector<std::string>());
        PilotVault::IsAvailable.SetValue(!c.vault);
        Node& home = Instantiate("Tiles");
        Frames(1);
        PilotVault::IsAvailable.SetValue(c.vault);                       // while the page is open
        std::string tiles;
        for (Node* tile : home.Children()) if (tile->Active()) tiles += tile->name + " ";
        EXPECT_EQ(tiles, c.tiles);
    }
    FeatureManager::UpdateFeatureConfig({});
    PilotVault::IsAvailable.SetValue(false);
}

TEST_F(Shell, AResultComesAtTheEndOfTheFrameAlsoAfterWorkThatFailed) {
    std::string told;
    ThreadRunner good([&] { told += "work "; }, [&] { told += "result "; }),
        bad([] { throw std::runtime_error("no memory"); }, [&] { told += "failed"; });
    good.Start();
    bad.Start();
    EXPECT_EQ(told, "work ");
    Frames(1);
    EXPECT_EQ(told, "work result failed");
    EXPECT_TRUE(Logged("no memory"));
}

TEST_F(Shell, WideScreensKeepTheirCornersFree) {
    auto size = [](int width, int height, float safeWidth) {
        Screen::width = width; Screen::height = height;
        Screen::safeArea = {{0, 0}, {safeWidth, float(height)}};
        return StaticConf::SafeAreaConf::GetSafeSize();
    };
    EXPECT_EQ(size(2400, 1080, 2400), Vec2(2280, 1080));
    EXPECT_EQ(size(2400, 1080, 2300), Vec2(2300, 1080));
    EXPECT_EQ(size(1920, 1080, 1920), Vec2(1920, 1080));
}
