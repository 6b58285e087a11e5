// The places that the world is judged by: content/Scenes/Study. Each has to look as it did, and to run on a phone.
#include "../../engine/draw/picture.h"
#include "../database.h"
#include "app/quality.h"

using namespace game;

struct Places3D : Database, testing::WithParamInterface<const char*> { Unseen window{480, 270}; };

TEST_P(Places3D, LookAsTheyShould) {
    QualityController::Init();
    Graphics::preset = 3;
    Random::Shared() = Random(7);                      // clouds stand where chance puts them
    Scenes::Load(std::string("Study/") + GetParam());
    Frames(3);
    EXPECT_TRUE(LooksLike(GetParam()));
    EXPECT_LT(Renderer::Get()->counts.drawCalls, 200);
    EXPECT_LT(Renderer::Get()->counts.vertices / 3, 150000);
}
INSTANTIATE_TEST_SUITE_P(
    Of, Places3D, testing::Values("1-approach", "2-taxi", "3-alps", "4-sunrise", "5-rain", "6-coast", "7-city", "8-takeoff"));
