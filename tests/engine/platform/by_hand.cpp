#include "../ui/ui_test.h"
#include "engine/input/input.h"
#include "engine/platform/by_hand.h"

#include <sstream>
using namespace engine;

struct ByHand : WorldTest {};

static std::vector<std::string> felt;
struct Feeler : Component {
    void OnUpdate() override {
        for (auto& touch : Input::Touches())
            if (touch.phase != Input::Phase::Moved)
                felt.push_back(Format("{0},{1}", touch.position.x, Screen::height - 1 - touch.position.y));
        for (const char* key : {"Space", "LeftArrow"}) if (Input::KeyDown(key)) felt.push_back(key);
        if (!Input::typed.empty()) felt.push_back(Input::typed);
    }
};
COMPONENT(Feeler)

TEST_F(ByHand, DoesEachLineAndAnswers) {
    Node::Make("Feeler").Add<Feeler>();
    std::istringstream lines("tap 10,20\ndrag 10,20 30,40 0.1\nkey Space\nkey Left\ntype Blue Heron\nwait 0.5\ntap here\njump\n");
    std::ostringstream answers;
    const double before = Time::now;
    PlayByHand(lines, answers);
    EXPECT_EQ(felt, (std::vector<std::string>{"10,20", "10,20", "10,20", "30,40", "Space", "LeftArrow", "Blue Heron"}));
    EXPECT_GT(Time::now - before, 0.5);
    EXPECT_EQ(answers.str(),
        "tapped no key\ndone: tap 10,20\ndone: drag 10,20 30,40 0.1\ndone: key Space\ndone: key Left\ndone: type Blue Heron\ndone: wait 0.5\n"
        "not understood: tap here\nnot understood: jump\n");
}

struct ByHandOnPages : CanvasTest {};

TEST_F(ByHandOnPages, ATapTellsWhichKeyItMet) {
    Add<Button>("Fly", {800, 500}, {200, 100});
    Frames(1);
    std::istringstream lines("tap 850,530\ntap 10,10\n");
    std::ostringstream answers;
    PlayByHand(lines, answers);
    EXPECT_EQ(answers.str(), "tapped Fly\ndone: tap 850,530\ntapped no key\ndone: tap 10,10\n");
}
