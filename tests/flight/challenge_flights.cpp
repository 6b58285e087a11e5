#include "../engine/draw/picture.h"
#include "landing_pilot.h"

#include "app/texts/localization.h"
#include "flight/challenges/challenge_scene.h"
#include "flight/challenges/level_challenge_base.h"
#include "flight/levels/level_live_base.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"

namespace game {

// FLIGHT_PICTURES=FOLDER keeps what a player sees, every six seconds.
struct ChallengeFlights : LiveFlight, testing::WithParamInterface<const char*> {
    const char* pictures = std::getenv("FLIGHT_PICTURES");
    int steps = 0;
    void Step() {
        if (pictures) Renderer::unseen = ++steps % 300 != 100;
        Frames(1);
        if (pictures && steps % 300 == 100)
            Files::Write(Format("{0}/{1}-{2:000}.png", pictures, GetParam(), steps / 50), Renderer::Get()->Picture()->EncodePng());
    }
    // Full thrust, and up as soon as it carries: for those that don't land.
    void Climb(float pitch) {
        Aircraft& a = *level()->ActiveAircraft;
        auto& hands = *InputManager::ActiveInputManager;
        Input::Events::Plug({.id = 7, .name = "Stick", .guid = "", .axes = std::vector<float>(6), .buttons = std::vector<bool>(15)});
        for (int i = 0; i < 200 * 50 && Master::GameState == eGameState::PLAYING; ++i) {
            const bool flies = a.Flies();
            const float wanted = a.Velocita < 1.25f * a.StallSpeed ? (flies ? -2.f : 0) : pitch, now = -WrapAngle(a.node->LocalEuler().x);
            hands.SetPotenza(1);
            if (i == 0 && !flies) hands.SetFlaps(15);
            if (flies && a.Altitude > 30 && a.LandingGearState == eGearState::DOWN) hands.AnimLandingGearUp();
            if (flies && a.Altitude > 200 && a.Velocita > 1.3f * a.VR) hands.SetFlaps(0);
            Input::Events::Axis(7, 0, glm::clamp(WrapAngle(a.node->LocalEuler().z) * 0.1f, -1.f, 1.f));
            Input::Events::Axis(7, 1, flies || a.Velocita > a.VR ? glm::clamp((wanted - now) * 0.3f, -1.f, 1.f) : 0);
            Step();
        }
        Input::Events::Unplug(7);
    }
};

// It is flown as a simulation, and begins half a minute before the runway.
struct ChallengeHelp : LiveFlight {
    bool Hears(const char* key, float seconds) {
        const auto& strip = Manager::instance->GUIMessage;
        for (int i = 0; i < int(seconds * 50); ++i, Frames(1))
            if (strip->CurrentMessage() && strip->CurrentMessage()->key == key) return true;
        return false;
    }
    // At that height above the runway, so many metres behind its beginning, as fast as one lands.
    static void Put(Aircraft& plane, float height, float behind, float climbs) {
        const Node& runway = *Live()->LandingRunway()->node;
        plane.SetPosition(runway.ToWorld() * Vec4(0, plane.HeightFromTerrainAtStart + height, behind, 1));
        plane.node->SetRotation(runway.Rotation());
        plane.RigidBody->velocity = plane.Velocity = runway.Forward() * plane.VRef + Vec3(0, climbs, 0);
    }
};

// There is no time to look for the flaps.
TEST_F(ChallengeHelp, WhoLandsOnlyNeedsTheWheelsAndIsAskedForThem) {
    const Aircraft& a = Start("EGLL LFPG A320 clear soft-landing");
    EXPECT_GT(a.Flaps, 30);
    EXPECT_TRUE(Hears("com_support_la_gear", 10));
}

// Nobody takes it away for him: he floated over the whole runway.
TEST_F(ChallengeHelp, WhoLandsIsAskedForTheThrustBeforeHeFlares) {
    Aircraft& a = Start("EGLL LFPG A320 clear soft-landing");
    a.LandingGearState = eGearState::DOWN;
    Frames(2 * 50);
    Put(a, 35, -250, -4);
    EXPECT_TRUE(Hears("msg_mss_00_poweroff_sol_a", 4));
    InputManager::ActiveInputManager->SetPotenza(0);
    EXPECT_TRUE(Hears("com_support_la_flare_keys", 10));
    EXPECT_LT(a.Altitude, 20) << "nobody lowers a nose that he has raised too early";

    bool isTold = false;
    for (int i = 0; i < 3 * 50 && !isTold; ++i) {
        Put(a, 5, 600, 0.3f);                          // he pulls on, and doesn't come down
        isTold = Hears("com_support_la_let_sink", 0.02f);
    }
    EXPECT_TRUE(isTold);
}

TEST_F(ChallengeHelp, WhoHasToStopInAZoneBrakesWhenItIsTime) {
    for (bool hasLearnt : {false, true}) {
        Aircraft& a = Start("EGLL LFPG AT72 clear stop-here");
        level()->AutoGearBreak = !hasLearnt;           // then he has no brakes of his own
        InputManager::ActiveInputManager->AnimLandingGearDown();
        Frames(14 * 50);
        InputManager::ActiveInputManager->SetPotenza(0);
        Put(a, 0.5f, 400, -0.5f);
        if (hasLearnt) {
            EXPECT_FALSE(Hears("com_support_la_brake", 6)) << "it would stand long before the zone";
            EXPECT_TRUE(Hears("com_support_la_brake", 20));
        }
        for (int i = 0; i < 90 * 50 && Master::GameState == eGameState::PLAYING; ++i) {
            if (hasLearnt) InputManager::ActiveInputManager->SetAirbrake(1);
            Frames(1);
        }
        EXPECT_EQ(Master::GameState, eGameState::WIN) << level()->EndMessage;
    }
}

TEST_F(ChallengeHelp, WhoTouchesAnythingElseReadsWhereThatWas) {
    Aircraft& a = Start("EGLL LFPG A320 clear fast-landing");
    Frames(2 * 50);
    a.SetEnabled(false);                               // it stays where it is put
    const float length = Live()->LandingRunway()->Length();
    struct { float aside, behind; bool hasLanded; const char* reads; } touches[] = {
        {60, 800, false, "mission_end_challenge_failed_runway_exited"},
        {0, -50, false, "mission_fail_runway_missed"},
        {0, length + 100, false, "mission_fail_runway_behind"},
        {0, length + 10, true, "mission_fail_runway_landing"},
    };
    for (auto& touch : touches) {
        Master::GameState = eGameState::PLAYING;
        Master::SetPaused(false);
        a.SetPosition(Live()->LandingRunway()->node->ToWorld() * Vec4(touch.aside, 3, touch.behind, 1));
        a.Altitude = 3;
        a.AtterratoIn = touch.hasLanded ? "LFPG" : "";
        Frames(2);
        a.missionFailed("mission_end_challenge_failed_runway_exited");
        EXPECT_EQ(level()->EndMessage, Localization::Get(touch.reads)) << touch.aside << ", " << touch.behind;
    }
}

TEST_F(ChallengeHelp, WhoStandsInTheLastSecondHasMadeIt) {
    Aircraft& a = Start("EGLL LFPG A320 clear short-landing");
    auto& flight = dynamic_cast<Level_ChallengeBase&>(*level());
    Frames(50);
    a.SetEnabled(false);
    a.RigidBody->kinematic = true;                     // it stays where it is put
    Put(a, 0.5f, 900, 0);
    a.Stato = eAereoState::ATTERRATOFERMO;
    flight.ChallengeTimeLimit = flight.LevelTime + 0.5f;
    for (int i = 0; i < 10 * 50 && Master::GameState == eGameState::PLAYING; ++i) Frames(1);
    EXPECT_EQ(Master::GameState, eGameState::WIN) << flight.EndMessage;
}

// Takes a minute: build/dev/tests --gtest_also_run_disabled_tests --gtest_filter=*ChallengeFlights*
TEST_P(ChallengeFlights, DISABLED_CanBeWon) {
    const std::string kind = GetParam();
    std::optional<Unseen> window;
    if (pictures) window.emplace(1280, 720);
    Start("EGLL LFPG A320 clear " + kind);
    if (kind == "fast-takeoff" || kind == "high-point") Climb(12);
    else if (kind == "high-speed") Climb(0);
    else if (kind == "glide") Climb(-3);
    else {
        LandingPilot pilot({});
        if (kind == "hit-point") pilot.aim = 0;        // the flare takes him on to the stripe
        if (kind == "stop-here") pilot.StopAt(Node::FindFirst<StopZoneDetector>()->node->Position());
        while (pilot.Fly()) Step();
    }
    auto& flight = dynamic_cast<Level_ChallengeBase&>(*level());
    EXPECT_EQ(Master::GameState, eGameState::WIN) << flight.EndMessage;
    printf("%-14s %s\n", kind.c_str(), flight.GetChallengeResultFormatted().c_str());
}
INSTANTIATE_TEST_SUITE_P(All, ChallengeFlights,
    testing::Values(
        "hit-point", "short-landing", "fast-landing", "soft-landing", "stop-here", "fast-takeoff", "high-point", "high-speed", "glide"));

}  // namespace game
