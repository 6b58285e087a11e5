/*
 * Taps buttons and toggles by calling their handlers directly and checks what they report, sound
 * and show. The fixture counts click sounds in one number and gathers the callbacks' words in one
 * string, so the order of the calls is tested along with their number.
 */
#include "ui_test.h"
#include "ui/ui_sounds.h"
#include "ui/widgets/localized_buttons.h"
#include "ui/widgets/ui_base_button.h"
#include "ui/widgets/ui_base_toggle.h"

namespace game {

struct Buttons : UITest {
    Buttons() { UISounds::Click.Add(nullptr, [this] { ++clicks; }); }
    // The click event is static and its listener holds this fixture, so it must not outlive it.
    ~Buttons() override { UISounds::Click.RemoveAll(); }
    void Tap(IPointerClick& widget) { PointerEvent e; widget.OnPointerClick(e); }
    template<class T> T& Make() { Node& n = Node::Make("Button"); n.Add<RectTransform>(); return n.Add<T>(); }
    int clicks = 0;
    std::string heard;
};
TEST_F(Buttons, HasOneListenerAndASound) {
    auto& b = Make<UIBaseButton>();
    b.Init({nullptr, [&] { heard += "old "; }});
    // A second Init replaces the listener of the first: "old" is never heard.
    b.Init({nullptr, [&] { heard += "new "; }});
    Tap(b);
    // Submitting by key counts like a tap, with its sound; the tap after disabling does neither.
    b.OnSubmit();
    b.SetInteractable(false);
    Tap(b);
    EXPECT_EQ(heard, "new new ");
    EXPECT_EQ(clicks, 2);
}
// The behaviour sits on the key but scales the child. Pressed, the lamp goes to 0.95 itself, not
// to 0.95 of its own 2, and then finds its way back to 2.
TEST_F(Buttons, ButtonsAndTogglesShowTheirStateOnOtherThings) {
    for (const std::string type : {"UIBaseButton", "UIBaseToggle"}) {
        LoadTemplate(type, R"({"components": [{"type": ")" + type + R"(", "transitions": ["@"]},
            {"type": "ScaleTransitionBehaviour", "targets": ["@Lamp"]}], "children": [{"name": "Lamp", "scale": [2, 2, 1]}]})");
        Node& key = Instantiate(type);
        auto lamp = key.Find("Lamp");
        PointerEvent e;
        auto button = key.Get<Selectable>();
        button->OnPointerEnter(e);
        button->OnPointerDown(e);
        Run(0.5f);
        EXPECT_NEAR(lamp->LocalScale().x, 0.95f, 0.001f) << type;
        button->OnPointerUp(e);
        button->OnPointerExit(e);
        // A key that is still selected isn't at rest, so the focus is taken away as well.
        EventSystem::Select({});
        Run(0.5f);
        EXPECT_NEAR(lamp->LocalScale().x, 2, 0.001f) << type;
    }
}
TEST_F(Buttons, AnIndexedOneSaysWhichItIsOnce) {
    auto& b = Make<UIIndexedButton>();
    // The index is fixed here and handed to the listener: "33" is twice the index 3.
    b.Init({nullptr, [&](int i) { heard += std::to_string(i); }}, 3);
    Tap(b);
    b.OnSubmit();
    b.SetInteractable(false);
    Tap(b);
    EXPECT_EQ(heard, "33");
    EXPECT_EQ(clicks, 3);
}
TEST_F(Buttons, AFilledOneShowsWhatItsModelHas) {
    auto note = [this](const char* text) { return Callback<>(nullptr, [this, text] { heard += text; }); };
    auto& view = Instantiate<UIPopupIconedButtonView>("UI/Blocks/IconedButton", MakeCanvas("Page")->node);
    view.InitContent({.LocalizedButtonModel = {note("skip "), "Skip"}, .CounterText = "-1"}, note("close "));
    view.node->Get<Button>()->Click();
    // The model's own listener runs before the one that closes the popup.
    EXPECT_EQ(heard, "skip close ");
    EXPECT_EQ(view.node->Find("Label")->Get<Label>()->Text(), "Skip");
    EXPECT_TRUE(view.node->Find("Counter")->Active());
    EXPECT_FALSE(view.node->Find("Picture")->Active());
    // Filling the view again starts from the new model alone: the counter of the first must not
    // stay.
    view.InitContent({.isDisabled = true});
    EXPECT_FALSE(view.node->Find("Counter")->Active());
    EXPECT_FALSE(view.node->Get<Button>()->IsInteractable());
}
TEST_F(Buttons, OneToggleOfAGroupIsOn) {
    auto& group = Node::Make("Group").Add<UIToggleGroup>();
    auto& a = Make<UIBaseToggle>(), &b = Make<UIBaseToggle>();
    // The name is copied into the callback, which is called long after this function has returned.
    auto note = [&](std::string name) { return Callback<bool>(nullptr, [this, name](bool on) { heard += name + (on ? "+ " : "- "); }); };
    // Init reports a toggle that starts on; b starts off and says nothing.
    a.Init(note("a"), true, &group);
    b.Init(note("b"), false, &group);
    EXPECT_EQ(heard, "a+ ");
    Tap(b);
    // The old one reports going off before the new one reports going on.
    EXPECT_EQ(heard, "a+ a- b+ ");
    Tap(b);                                                              // one has to stay on
    EXPECT_TRUE(b.isSelected());
    // Afterwards no toggle of the group is on: the rule that one stays on binds taps only.
    b.SetInteractable(false);                                            // off, but silently
    EXPECT_FALSE(b.isSelected());
    EXPECT_EQ(heard, "a+ a- b+ ");
}
TEST_F(Buttons, ALoneToggleFlips) {
    auto& t = Make<UIBaseToggle>();
    t.Init({nullptr, [&](bool on) { heard += on ? "on " : "off "; }}, true);
    Tap(t);
    // Sets it on without a word, so the next tap turns it off a second time. Neither this nor Init
    // makes a click.
    t.SetIsOnWithoutNotify(true);
    Tap(t);
    EXPECT_EQ(heard, "on off off ");
    EXPECT_EQ(clicks, 2);
}

}  // namespace game
