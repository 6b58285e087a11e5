#include "aircraft/systems/damages_manager.h"
#include "flight/controls/virtual_joystick.h"

#include "cockpit_test.h"

namespace game {
namespace {
struct Hands : CockpitTest {
    Hands() { Sit("A320"); }
};
}

TEST_F(Hands, ATiltedDeviceSteers) {
    struct { int width, height; Vec3 tilt; float pitch, yaw; } cases[] = {
        {1920, 1080, {0, 0, -1}, 0, 0},                                  // flat on a table
        {1080, 1920, {0.3f, -0.5f, -0.8f}, 20.556f, -45},
        {1920, 1080, {1, 0, -0.001f}, 0, -90},
    };
    for (auto& c : cases) {
        Screen::width = c.width;
        Screen::height = c.height;
        Input::Events::Tilt(c.tilt);
        input->OffsetPitch = -55;
        input->OffsetYaw = 0;
        input->CalculateControllerPosition();
        EXPECT_NEAR(input->realPitch, c.pitch, 0.01f);
        EXPECT_NEAR(input->realYaw, c.yaw, 0.01f);
        EXPECT_NEAR(input->Pitch, c.pitch + 55, 0.01f) << "at the middle sensitivity";
        EXPECT_EQ(a->input.PitchYaw, Vec3(input->Pitch, 0, input->Yaw));
        EXPECT_NEAR(input->YawNoSens, std::max(c.yaw, -89.f), 0.01f);
    }
    Input::Events::Tilt({0.2f, -0.82f, -0.57f});
    input->SetCalibration();
    EXPECT_EQ(input->OffsetYaw, -7) << "nobody sits that crooked";
    EXPECT_NEAR(Preferences::GetFloat("OffsetPitch"), -55.2f, 0.1f);
}

TEST_F(Hands, AFingerHoldsTheStick) {
    RPlayerSettings::ActiveControlSetting = ControlSetting::VIRTUAL_JOYSTICK;
    Frames(2);                                         // the first look at the stick makes it
    Tap({960, 540});
    EXPECT_EQ(input->realYaw, 0) << "the middle is for looking around";
    Touch(Input::Phase::Began, {300, 300});
    Touch(Input::Phase::Moved, {450, 300});            // half a ring
    Touch(Input::Phase::Began, {1700, 300}, 2);
    Touch(Input::Phase::Ended, {1700, 300}, 2);        // another finger changes nothing
    EXPECT_NEAR(input->realYaw, -90, 0.01f);
    EXPECT_NEAR(input->Yaw, -90 * 1.2f, 0.01f);
    EXPECT_EQ(input->OffsetPitch, 0);
    Touch(Input::Phase::Moved, {300, 900});
    EXPECT_NEAR(input->realPitch, 90, 0.01f);
    EXPECT_EQ(EventSystem::dragThreshold, 0);
    VirtualJoystick::Instance()->node->SetActive(false);                 // the scene ends under the finger
    EXPECT_EQ(EventSystem::dragThreshold, 12);
    VirtualJoystick::Destroy();
}

TEST_F(Hands, TheStickOnHisDeskSteersAlsoWhenTheOneOnTheScreenDoes) {
    RPlayerSettings::ActiveControlSetting = ControlSetting::VIRTUAL_JOYSTICK;
    Input::Events::Plug(
        {.id = 5, .name = "Stick", .guid = "05", .axes = std::vector<float>(4), .buttons = std::vector<bool>(12), .pressed = {}});
    Frames(2);
    Input::Events::Axis(5, 0, 1), Input::Events::Axis(5, 1, -1);         // to the right, and pushed away
    Frames(1);
    EXPECT_EQ(input->realYaw, -90);
    EXPECT_EQ(input->realPitch, 90);
    RPlayerSettings::IsJoystickInverted = true;
    Frames(1);
    EXPECT_EQ(input->realPitch, -90);

    // The switch for it has gone from the settings.
    RPlayerSettings::ActiveControlSetting = ControlSetting::ACCELEROMETER;
    Frames(1);
    EXPECT_EQ(level->ActiveAircraft->input.vertical, 1);
    RPlayerSettings::IsJoystickInverted = false;
    Input::Events::Unplug(5), Frames(1);
    VirtualJoystick::Destroy();
}

TEST_F(Hands, FlapsMoveByThemselves) {
    input->SetFlapTo(40);
    Fly(6);
    EXPECT_EQ(input->Flaps(), 40);
    level->AutoFlapsTakeOff = true;
    input->AnimLandingGearUp();
    Fly(2);
    EXPECT_EQ(input->Flaps(), 40) << "too slow without them";
    level->AutoFlapsTakeOff = false;
    Fly(6);
    EXPECT_EQ(input->Flaps(), 0);
}

TEST_F(Hands, WhatHasFailedIsKeptButDoesNothing) {
    auto& d = a->damageManager;
    d.flaps.isCurrentyDamaged = d.rudder.isCurrentyDamaged = d.airBrake.isCurrentyDamaged = d.inversor.isCurrentyDamaged = true;
    input->SetFlaps(25), input->setRudder(1), input->SetAirbrake(1), input->SetInversori(1);
    EXPECT_EQ(std::tuple(input->Flaps(), input->RudderValue(), input->Airbrake(), input->Inversori()), std::tuple(25.f, 1.f, 1.f, 1.f));
    EXPECT_EQ(std::tuple(a->Flaps, a->RudderValue, a->AirBrake, a->inversori), std::tuple(0.f, 0.f, 0.f, 0.f));
    EXPECT_EQ(a->GearBrake, 1) << "the wheels still brake";
}

TEST_F(Hands, ThrustIsTheMeanOfTheEngines) {
    input->SetEngineRequestPower(0, 1);
    input->SetEngineRequestPower(3, 1);                // it has only two
    EXPECT_EQ(input->Potenza(), 0.5f);
    input->SetPotenza(0.25f);
    EXPECT_EQ((*a->goEngineManager)[1].requestPower, 0.25f);
    input->setCurrentSelectedStartEngine(1);
    input->setEngineManualStarter(-1, true);
    EXPECT_TRUE(input->getEngineManualStarter(1));
    level->ActiveAircraft = nullptr;
    input->SetPotenza(1);
    EXPECT_EQ(input->Potenza(), 0);
}

TEST_F(Hands, TheViewWidensAndNarrows) {
    level->views.CameraGroup = &Node::Make("Cameras");
    Camera& outside = Node::Make("Main", level->views.CameraGroup.Get()).Add<Camera>();
    level->views.InnerCockpitCameraComponent = &Node::Make("Cockpit").Add<Camera>();
    input->BaseZoom = 34;
    input->SetZoom(-1);
    EXPECT_EQ(outside.fieldOfView, 3);
    EXPECT_EQ(level->views.InnerCockpitCameraComponent->fieldOfView, 40);
}

}  // namespace game
