#pragma once
#include "flying_stranger.h"
#include "foundation/date_time_extensions.h"
#include "pages/hub/rank_up_animation_content.h"
#include "pages/menu/celebration.h"
#include "pages/tutorial/tutorial_content.h"
#include "ui/widgets/ui_activity_indicator.h"

namespace game {

// He comes back each day: he knows his way home, takes what waits for him there, and finds keys that bear no words.
struct Regular : FlyingStranger {
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    static bool Answered() { return !ServerPlayFab::current()->HasPendingRequests(); }
    static bool IsHome() { return ui()->IsContentVisible("HomeContent"); }
    static bool IsPopup(const Ref<UIContent>& page) {
        return page && (page->category() == UIContent::Category::POPUP || page->node->Get<RankUpAnimationContent>());
    }
    static bool IsAsked() { return std::ranges::any_of(ui()->GetVisibleContents(), IsPopup); }

    static bool Celebrates() {
        return std::ranges::any_of(Node::FindAll<Celebration>(), [](auto& moment) { return moment->node->Active(); });
    }

    // A veil lies over all until an airport is built, and takes each tap.
    static bool IsVeiled() {
        const Ref<UIActivityIndicator> veil = ui()->fullscreenActivityIndicator();
        return veil && veil->transitionState() != UIContent::TransitionState::HIDDEN;
    }

    // Whatever has come is read and collected. Answers what stood at the top of each.
    std::vector<std::string> Look() {
        std::vector<std::string> seen;
        for (int rest = 0; rest < 90 && seen.size() < 40; ++rest) {
            Frames(1);
            if (IsVeiled()) Until([] { return !IsVeiled(); });
            if (Celebrates()) {                        // he enjoys it: it ends by itself, and more may follow
                rest = 0;
                continue;
            }
            if (auto lesson = Node::FindFirst<TutorialContent>(); lesson && lesson->Area() && lesson->Area()->Active()) {
                Frames(40);
                if (lesson && lesson->Area()) Touch(*lesson->Area());    // he does what it shows
                rest = 0;
                continue;
            }
            if (Node::FindFirst<DialoguesContent>()) {
                Frames(40);
                seen.push_back(Heard());
                Touch({float(Screen::width) / 2, float(Screen::height) * 0.75f});
                Frames(60);                            // until it is gone
                rest = 0;
                continue;
            }
            for (auto* words : {"Collect", "Continue", "Got it", "Great", "Not now"}) {
                auto key = Find(words);
                if (!key || !IsPopup(key->node->GetAbove<UIContent>())) continue;
                Frames(60);
                if (!key) break;
                seen.push_back(TitleOf(*key->node->GetAbove<UIContent>()));
                Touch(*key->node);
                rest = 0;
                break;
            }
        }
        return seen;
    }
    static std::string TitleOf(const UIContent& page) {
        auto labels = page.node->GetAllBelow<Label>(Node::ActiveOnly);
        std::erase_if(labels, [](auto& label) { return label->Text().empty(); });
        return labels.empty() ? "" : (*std::ranges::max_element(labels, {}, &Label::FontSize))->Text();
    }
    void Home() {
        for (int i = 0; i < 8 && !(IsHome() && !IsAsked()); ++i) Back(), Look();
        std::string there;
        for (auto& page : ui()->GetVisibleContents()) there += page->contentName() + ' ';
        ASSERT_TRUE(IsHome()) << "he can't leave " << there;
    }
    // While he plays.
    static void Pass(int seconds) {
        Host().SkipTime(seconds);
        ServerPlayFab::current()->AddFixRealTimeSinceStartupOffset(seconds);
        RW_Main::TimeUtc = RW_Main::TimeUtc.AddSeconds(seconds);
    }
    // The game is closed, and started so many seconds later.
    void Later(int seconds) {
        ASSERT_TRUE(Until(Answered));
        StoreTimeStamp("end_session_ts", Host().Now());                  // as the game does when it closes
        Host().SkipTime(seconds);
        ApplicationContext::current()->Restart();
        ASSERT_TRUE(Until([] { return !Find("Fly"); }));
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    }

    // A key that its list has out of sight.
    void ScrollTo(const Node& key) {
        auto list = key.GetAbove<ScrollRect>();
        const Vec2 screen(Screen::width, Screen::height);
        constexpr float drags = 80;                    // pixels: less would be a tap on what lies there
        for (Vec2 before(-1); list && MiddleOf(key) != before;) {        // or the list ends
            before = MiddleOf(key);
            const Vec2 by = (glm::clamp(before, screen * 0.05f, screen * 0.95f) - before) * Vec2(list->horizontal, list->vertical);
            if (length(by) < 1) return;
            const Vec2 far = by * std::max(1.2f, drags / length(by));
            Drag(MiddleOf(*list->node), glm::clamp(far, -screen * 0.4f, screen * 0.4f));
        }
    }
    static Vec2 MiddleOf(const Node& key) {
        Vec3 corners[4];
        key.Rectangle()->WorldCorners(corners);
        return Vec2(corners[0] + corners[2]) / 2.f;
    }
    void Tap(const std::string& words) {
        if (Until([&] { return bool(Find(words)); })) Frames(40);
        if (auto key = Find(words)) ScrollTo(*key->node);
        if (auto key = Find(words)) Touch(*key->node);
        else FlyingStranger::Tap(words);               // which tells what there is
    }

    using FlyingStranger::Touch;
    // A moment to remember may have begun, and would take the touch.
    void Touch(const Node& key) {
        Until([] { return !Celebrates(); });
        FlyingStranger::Touch(key);
    }
    template<class Part> void Touch(const char* key = "") {
        ASSERT_TRUE(Until([] { return bool(Node::FindFirst<Part>()); })) << key;
        Frames(60);
        const Node& part = *Node::FindFirst<Part>()->node;
        ASSERT_TRUE(!*key || part.Find(key)) << key;
        Touch(*key ? *part.Find(key) : part);
        Frames(10);
    }
    template<class Part> void Type(const char* field, const std::string& text) {
        Touch<Part>(field);
        Input::Events::NewFrame();
        Input::Events::Text(text);
        Frames(1);
        Input::Events::NewFrame();
    }
    // The price of the first card that is the right one.
    bool TouchPrice(const std::function<bool(Node& card)>& isIt) {
        Frames(60);
        for (auto& key : Node::FindAll<Selectable>())
            if (key->node->Active() && key->node->name == "Price" && isIt(*key->node->Parent()))
                return ScrollTo(*key->node), Touch(*key->node), true;
        return false;
    }
};

}  // namespace game
