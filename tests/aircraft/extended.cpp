#include "../engine/draw/picture.h"
#include "../engine/world_test.h"
#include "engine/draw/sky.h"
#include "flight/cameras/looking.h"
#include "test_airfield.h"
#include "world/rw_main.h"

namespace game {

// How all that moves looks from near: pictures in the folder PICTURES, of the types in AIRPLANES, or of all.
struct Extended : WorldTest, TestAirfield {};

TEST_F(Extended, DISABLED_FromNear) {
    Unseen window(800, 500);
    RW_Main::Init();
    Instantiate("World/Scene");
    LoadTemplate("Eye",
        R"({"name": "Eye", "components": [{"type": "Camera", "fieldOfView": 40, "nearClip": 0.3, "farClip": 40000, "sky": "Materials/World/Sky"}]})");
    auto& eye = Instantiate<Camera>("Eye");
    Renderer::unseen = true;
    RW_Main::TimeUtc = DateTime::Of(2024, 6, 20, 15, 0, 0, DateTime::Utc);
    const std::string wanted = std::getenv("AIRPLANES") ? std::getenv("AIRPLANES") : "",
                      folder = std::getenv("PICTURES") ? std::getenv("PICTURES") : ".";
    for (auto& type : RW_Main::AircraftStaticData->AircraftList) {
        if (!wanted.empty() && (' ' + wanted + ' ').find(' ' + type->ID + ' ') == wanted.npos) continue;
        auto take = [&](const char* name, Vec3 from, Vec3 at) {
            Renderer::unseen = false;
            Sky::Current()->latitude = 45;
            for (int i = 0; i < 2; ++i)
                eye.node->SetPosition(a->node->Position() + from), LookAt(*eye.node, a->node->Position() + at), Frames(1);
            Renderer::unseen = true;
            Files::Write(folder + "/" + type->ID + "-" + name + ".png", Renderer::Get()->Picture()->EncodePng());
        };
        Place(type->ID, {0, 0, 300});
        a->LandingGearState = eGearState::DOWN;
        a->Stato = eAereoState::ATERRA;
        a->SetFlaps(40), a->SetInversori(1);
        a->input.flaps = 40;
        a->input.inversori = 1;
        a->input.airbrake = 1;
        a->AirBrake = 1;
        a->RigidBody->kinematic = true;
        Fly(8);
        const float size = a->CameraDistance / 40;
        const auto& engines = a->goEngineManager->engines;
        const Vec3 engine = engines.back()->node->Position() - a->node->Position();
        take("back", Vec3(14, 5, -24) * size, Vec3(5, 0, -2) * size);
        take("tail", Vec3(9, 3, -30) * size, Vec3(0, 1, -20) * size);
        take("engine", engine + Vec3(5.5f, -0.5f, -8) * size, engine);
        take("front", Vec3(11, -1, 24) * size, Vec3(2, 0, 4) * size);
        a->input = {};
        a->SetInversori(0);
        a->SetFlaps(0);
        a->AirBrake = 0;
        a->Stato = eAereoState::PARCHEGGIATO;
        a->OptionA = a->OptionB = true;
        Fly(8);
        take("doors", Vec3(-22, 4, 10) * size, Vec3(0, 0, 2) * size);
    }
}

}  // namespace game
