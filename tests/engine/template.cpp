#include "engine/scene/template.h"
#include "world_test.h"
using namespace engine;

namespace {
struct Gadget : Component {
    Event<> clicked;                                      // bound in code
    std::vector<Action> click;                            // bound in the template
    void Click() { for (auto& a : std::vector(click)) a(); clicked(); }
    FIELDS(click)
};
COMPONENT(Gadget)
ENUM(SkillKind, Control, Failure = 5, Weather)
struct Badge { std::string text; float size = 1; std::vector<Ref<Node>> icons; FIELDS(text, size, icons) };
class ItemView : public Component {
public:
    int level = 1, clicks = 0;
    Gadget& button() { return *_button; }
protected:
    Ref<Gadget> _button;
    void OnClick() { ++clicks; }
    FIELDS(level, _button)
    METHODS(OnClick)
};
COMPONENT(ItemView)
class SkillView : public ItemView {
public:
    SkillKind kind = SkillKind::Control;
    std::map<std::string, Badge> badges;
    std::optional<Ref<Node>> mark;
    int chosen = -1;
private:
    void Choose(int i) { chosen = i; }
    FIELDS(kind, badges, mark)
    METHODS(Choose)
};
COMPONENT(SkillView, ItemView)

struct Rating { virtual ~Rating() = default; int stars = 0; };
class RatedSkillView : public Rating, public SkillView { FIELDS(stars) };                    // its base's fields lie elsewhere in it
COMPONENT(RatedSkillView, SkillView)

struct TemplateTest : WorldTest {
    Node* skill = LoadTemplate("UI/Skill", R"json({
        // a row of the skill page
        "name": "Skill",
        "layer": 5,
        "components": [{"type": "SkillView", "_button": "@Ok", "kind": "failure", "badges": {"a": {"text": "A", "icons": ["@Ok", "@"]}}, "mark": "@Ok"}],
        "children": [
            {"name": "Ok", "position": [1, 2], "components": [{"type": "Gadget", "click": ["ItemView.OnClick", "@:SkillView.Choose(3)"]}]},
        ],
    })json");
};
TEST_F(TemplateTest, WiresFieldsAndButtonsAndClonesLiveObjects) {
    auto& view = *Instantiate(*skill).Get<SkillView>();
    EXPECT_EQ(view.node->name, "Skill(Clone)");
    EXPECT_EQ(view.node->layer, 5);
    EXPECT_EQ(view.button().node->LocalPosition(), Vec3(1, 2, 0));
    view.button().Click();
    EXPECT_EQ(view.clicks, 1); EXPECT_EQ(view.chosen, 3); EXPECT_EQ(view.level, 1); EXPECT_EQ(Name(view.kind), "Failure");
    EXPECT_EQ(view.badges["a"].icons[1], view.node);

    view.level = 7;
    Node& outside = Node::Make("outside");
    view.badges["a"].icons.push_back(&outside);
    auto& copy = Instantiate(view);
    EXPECT_EQ(copy.level, 7); EXPECT_EQ(copy.clicks, 0);
    EXPECT_NE(&copy.button(), &view.button());
    EXPECT_EQ(copy.badges["a"].icons[0], copy.button().node);
    EXPECT_EQ(copy.badges["a"].icons[2], &outside);
    EXPECT_EQ(*copy.mark, copy.button().node);
    copy.button().Click();
    EXPECT_EQ(copy.clicks, 1); EXPECT_EQ(view.clicks, 1);
    EXPECT_TRUE(copy.node->Send("Choose", {9}));
    EXPECT_EQ(copy.chosen, 9);
}
TEST_F(TemplateTest, BuildsOnOtherTemplatesAndChangesThem) {
    LoadTemplate("UI/Page", R"json({"name": "Page", "children": [
        {"template": "UI/Skill", "name": "First", "components": [{"type": "SkillView", "level": 4}], "children": [{"name": "Ok", "active": false}, {"name": "New"}, {"name": "New"}]}]})json");
    LoadTemplate("UI/BigPage",
        R"json({"template": "UI/Page", "name": "Big", "children": [{"name": "First/Ok", "active": true, "components": [{"type": "Gadget"}, {"type": "Gadget"}]}]})json");
    auto& view = Instantiate<SkillView>("UI/Page");
    EXPECT_EQ(view.level, 4); EXPECT_EQ(view.kind, SkillKind::Failure); EXPECT_EQ(view.node->Children().size(), 3u);
    EXPECT_FALSE(view.button().node->ActiveSelf()); EXPECT_EQ(view.button().node->Parent(), view.node);
    view.button().Click();
    EXPECT_EQ(view.chosen, 3);

    Node& big = Instantiate("UI/BigPage");
    EXPECT_EQ(big.name, "Big(Clone)");
    EXPECT_TRUE(big.Find("First/Ok")->ActiveSelf());
    EXPECT_EQ(big.Find("First/Ok")->GetAll<Gadget>().size(), 2u);
}
TEST_F(TemplateTest, ADerivedClassTakesThePlaceOfTheCopysOwn) {
    LoadTemplate("UI/Row", R"json({"template": "UI/Skill", "components": [{"type": "RatedSkillView", "stars": 4}]})json");
    auto& view = Instantiate<RatedSkillView>("UI/Row");
    EXPECT_EQ(view.node->Components().size(), 1u);
    EXPECT_EQ(view.stars, 4);
    EXPECT_EQ(view.kind, SkillKind::Failure);             // as the copied template has it
    view.button().Click();                                // the button's bindings reach the new one
    EXPECT_EQ(view.clicks, 1);
    EXPECT_EQ(view.chosen, 3);
}
TEST_F(TemplateTest, ReportsEveryMistakeWithItsLineAndGoesOn) {
    struct Case { const char* text; const char* error; };
    for (auto [text, error] : {
        Case{R"({"components":[{"type":"SkillView",)" "\n" R"("levl":1}]})", "Bad:2: SkillView has no field \"levl\""},
        {R"({"components":[{"type":"SkillView","_button":"@No"}]})", "Bad:1: \"@No\" leads nowhere"},
        {R"({"components":[{"type":"SkillView","_button":"@"}]})", "\"@\" leads nowhere"},                     // there, but no Gadget
        {R"({"components":[{"type":"SkillView","kind":"Failed","level":2}]})", "unknown name Failed"},
        {R"({"components":[{"type":"SkillView","level":"high"}]})", "expected a number"},
        {R"({"components":[{"type":"Gadget","click":["Gadget.Push"]}]})", "\"Gadget.Push\" leads nowhere"},
        {R"({"components":[{"type":"Gadget","click":["Nothing","@:","@x"]}]})", "\"Nothing\" leads nowhere"},
        {R"({"components":[{"type":"Nope"}]})", "unknown component class \"Nope\""},
        {R"({"children":[{"template":"UI/Nope"}]})", "unknown template \"UI/Nope\""},
        {R"({"childs":[]})", "a node has no \"childs\""},
        {R"({"name":"x" "layer":1})", "Bad:1: a comma or } is missing"},
    }) {
        Node* made = LoadTemplate("Bad", text);
        EXPECT_TRUE(Logged(error)) << text;
        if (made) Instantiate(*made);
    }
    EXPECT_TRUE(Logged("\"@:\"") && Logged("\"@x\""));
    EXPECT_THROW(Instantiate("UI/Nope"), std::runtime_error);
}
TEST_F(TemplateTest, SurvivesEveryDamagedByte) {
    const std::string good =
        R"json({"template": "UI/Skill", "components": [{"type": "SkillView", "_button": "@Ok", "badges": {"a": {"icons": ["@Ok", "@"]}}}],
        "children": [{"name": "Ok", "components": [{"type": "Knob", "click": ["@:SkillView.Choose(3)"]}]}, {"template": "UI/Skill", "children": [{"name": "Ok"}]}]})json";
    for (size_t i = 0; i < good.size(); ++i)
        for (char c : {'"', ':', '[', '}', '0', '@'}) {
            std::string bad = good;
            bad[i] = c;
            if (Node* made = LoadTemplate("Bad", bad)) Instantiate(*made).Destroy();
        }
    Frames(1);
    while (Logged("Bad:")) {}
}
}  // namespace
