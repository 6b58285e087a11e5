#include "../engine/world_test.h"
#include "ui/input_observable.h"

namespace game {

struct Drags : WorldTest {
    UIInputObservable& area = Node::Make("Area").Add<UIInputObservable>();
    std::string heard;

    void Hear(UIInputObservable::PointerHeard& event, const char* name) {
        event.Add(nullptr, [this, name](PointerEvent&) { heard += std::string(name) + " "; });
    }
    std::string Drag(std::initializer_list<Vec2> moves) {
        heard.clear();
        PointerEvent e;
        e.delta = *moves.begin();
        area.OnBeginDrag(e);
        for (Vec2 move : moves) e.delta = move, area.OnDrag(e);
        area.OnEndDrag(e);
        return heard;
    }
};

TEST_F(Drags, AreToldApartByTheirWay) {
    Hear(area.HorizontalDragStarted, "across"), Hear(area.HorizontalDragEnded, "/across"), Hear(area.VerticalDragEnded, "/up");
    EXPECT_EQ(Drag({{9, 4}}), "across /across ");
    EXPECT_EQ(Drag({{4, 9}}), "/up ") << "nobody follows those yet";

    Hear(area.VerticalDragStarted, "up"), Hear(area.DraggingVertically, "rises");
    EXPECT_EQ(Drag({{4, 9}}), "up rises /up ");
    EXPECT_EQ(Drag({{5, 5}, {0, -3}}), "across rises /across ") << "a tie is horizontal";

    area.SetDirectionalRatio(7);
    EXPECT_EQ(Drag({{0, 9}}), "across /across ");
    area.SetDirectionalRatio(0);
    EXPECT_EQ(Drag({{9, 1}}), "up rises /up ");
}

}  // namespace game
