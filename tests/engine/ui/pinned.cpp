#include "ui_test.h"

namespace engine {

// A camera at the origin looks along z. A pin keeps 100 units from the screen's edge, a tag may leave it.
struct Pins : CanvasTest {
    Pins() {
        Node::Make("Camera").Add<Camera>();
        for (Pinned* p : {&pin, &tag}) p->To(&plane);
        pin.margin = 100;
        tag.offset = {0, 50};
    }
    Vec2 At(const Pinned& p) { world.Step(0.02f); return Vec2(p.node->Position()); }
    Node& plane = Node::Make("Plane");
    Pinned &pin = Add<Pinned>("Pin", {0, 0}, {10, 10}), &tag = Add<Pinned>("Tag", {0, 0}, {10, 10});
};
TEST_F(Pins, FollowWhatTheyBelongTo) {
    plane.SetPosition({0, 0, 200});
    EXPECT_EQ(At(tag), Vec2(960, 590));
    EXPECT_FLOAT_EQ(tag.Metres(), 200);
    EXPECT_TRUE(tag.InSight());
    plane.SetPosition({40, 0, 100});
    EXPECT_GT(At(tag).x, 1200);
}
TEST_F(Pins, ShowTheWayToWhatIsOutOfSight) {
    struct Case { Vec3 place; Vec2 pin; };
    for (auto& c : {Case{{5000, 0, 10}, {1820, 540}}, Case{{0, -5000, 10}, {960, 100}}, Case{{-1, 0, -100}, {100, 540}},
             Case{{0, 30, -100}, {960, 980}}}) {
        plane.SetPosition(c.place);
        const Vec2 at = At(pin);
        EXPECT_NEAR(at.x, c.pin.x, 0.5f);
        EXPECT_NEAR(at.y, c.pin.y, 0.5f);
        EXPECT_FALSE(pin.InSight());
        EXPECT_FALSE((Rect{{0, 0}, {1920, 1080}}.Contains(At(tag))));
    }
}
TEST_F(Pins, StandBesideAPartOfAPage) {
    auto& key = Add("Key", {300, 200}, {100, 60});
    tag.To(key.node);
    EXPECT_EQ(At(tag), Vec2(350, 280));
}

}  // namespace engine
