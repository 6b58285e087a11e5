#include "stranger.h"
using namespace game;

struct OwnName : Stranger {};

// He chooses it only once: it must be what he wrote, wherever he tapped before.
TEST_F(OwnName, IsWhatHeWrites) {
    ReachHome();
    Tap("Trainee");
    Tap("My airline");
    Frames(60);
    Touch(*ui()->GetContentByName("AirlineSettingsContent")->node->Find("Paint/Name/Edit"));
    ASSERT_TRUE(Until([] { return bool(Find("Save")); }));
    Frames(60);
    Picture("before");
    Touch(*ui()->GetContentByName("EditNameContent")->node->Find("Panel/Name"));
    Input::Events::NewFrame();
    Input::Events::Text("Blue Heron");
    Frames(1);
    Input::Events::NewFrame();
    Picture("written");
    Tap("Save");
    EXPECT_TRUE(Until([] { return Career().prettyDisplayName == "Blue Heron"; })) << Career().prettyDisplayName;
}
