#pragma once
#include "engine/core/math.h"
#include "engine/core/object.h"

#include <vector>

namespace engine {

class Node;

// Physics takes 50 steps a second, and pictures are made at other moments. So whatever moves in steps is drawn between its last two places:
// else it would stutter. Nobody has to ask for it. From the late updates until the picture is made the nodes stand there; physics and the
// updates know only their true places.
class BetweenSteps {
public:
    void Begin() { stepping_ = this; }                // of a step
    void End();
    void Show(float part);                            // of the way from the last place but one: 0 to 1
    void Restore();

    static void WillMove(Node& node) { if (stepping_) stepping_->Note(node); }
    void Forget(Node& node);                          // it gets another parent: its places mean something else

private:
    struct Way {
        Ref<Node> node;
        Vec3 from{0}, to{0}, drawn{0}, pace{0};       // pace: how far it goes in a step, mostly
        Quat turnedFrom{1, 0, 0, 0}, turnedTo{1, 0, 0, 0}, turnedDrawn{1, 0, 0, 0};
        int rests = 0;                                // steps without a move
        bool noted = false, known = false, shown = false;
    };
    void Note(Node& node);
    void Restore(Way& way);

    std::vector<Way> ways_;
    static inline BetweenSteps* stepping_ = nullptr;  // within a step
};

}  // namespace engine
