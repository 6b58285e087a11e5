#include "flying_stranger.h"
#include "backend/client/server_api.h"
using namespace game;

// Thirty days of somebody who plays for 25 minutes each evening, by taps alone: he follows the yellow key, takes what waits for him, and buys
// the airplanes that he can pay. What he does and has is printed, to be held against content/backend/simulate.py.
//     DAYS=10 PICTURES=FOLDER build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='ThirtyDays*'
struct ThirtyDays : FlyingStranger {
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    static bool IsHome() { return ui()->IsContentVisible("HomeContent"); }
    static bool IsAsked() { return std::ranges::any_of(ui()->GetVisibleContents(), [](auto& page) { return page->category() == UIContent::Category::POPUP; }); }
    static bool IsPopup(const Selectable& key) { auto page = key.node->GetAbove<UIContent>(); return page && page->category() == UIContent::Category::POPUP; }
    static int Coins() { return Career().Balance(CurrencyType::SC); }
    static std::string Read() { std::string all; Find({}, &all); return all; }
    bool Answered() { return Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }); }
    void Note(const std::string& what) {
        std::printf("%2d. %02d min  %s\n", day, int(minutes), what.c_str());
        std::fflush(stdout);
    }

    // Whatever has come is read and collected.
    void Look() {
        for (int rest = 0, taps = 0; rest < 60 && taps < 40; ++rest) {
            Frames(1);
            if (Node::FindFirst<DialoguesContent>()) Frames(40), Touch({float(Screen::width) / 2, float(Screen::height) * 0.75f}), Frames(40), rest = 0, ++taps;
            for (auto* words : {"Collect", "Continue", "Got it", "Not now"}) {
                auto key = Find(words);
                if (!key || !IsPopup(*key)) continue;
                Frames(40);
                if (key) Touch(*key->node);
                rest = 0, ++taps;
                break;
            }
        }
    }
    void Home() {
        for (int i = 0; i < 8 && !(IsHome() && !IsAsked()); ++i) Look(), Back();
        ASSERT_TRUE(IsHome()) << Read();
    }
    // The first thing on an airplane's page that costs coins, and not more than he has.
    bool Buy() {
        for (auto& key : Node::FindAll<Selectable>()) {
            auto page = key->node->GetAbove<UIContent>();
            if (!key->node->Active() || !key->Interactable() || !page || page->contentName() != "LicensesContent") continue;
            for (auto& label : key->node->GetAllBelow<Label>(Node::ActiveOnly)) {
                const std::string words = label->Text();
                std::string price;
                for (char c : words.substr(0, words.find('<'))) if (std::isdigit(c)) price += c;
                if (words.find("\"coin\"") == words.npos || price.empty() || std::stoi(price) > Coins()) continue;
                const int before = Coins();
                Touch(*key->node);
                Frames(120);
                Look();
                if (!Answered() || Coins() == before) return false;
                Note(Format("{0} for {1} coins", words.starts_with("Start") ? "studies" : "buys an airplane", price));
                return true;
            }
        }
        return false;
    }
    void Flight(const char* key) {
        Start(key);
        if (HasFatalFailure()) return;
        Frames(200);
        auto& marks = Level::ActiveLevel->marks;       // he flies well, not perfectly
        marks.FlightPath = marks.Comfort = marks.Landing = Mark(0.8f);
        Level::ActiveLevel->ShowWinSummary();
        Tap("Continue");
        Until([] { return IsHome() || Find("Hangar"); }, 2000);
        Look();
        Pass(4.5f);
        ++flights;
    }
    void Pass(float some) { minutes += some, Host().SkipTime(int(some * 60)); }

    void Morning() {
        Look();
        Home();
        if (Find("Free")) Tap("Free"), Frames(120), Look();                  // a box
        for (auto& airplane : Career().GetNextAvailableAircrafts()) {
            if (airplane->SofCurrencyCost() > Coins()) continue;
            Home();
            Tap("Hangar");
            Tap(airplane->Airplane->AirplaneName);
            Frames(120);
            Buy();
        }
        if (day % 3) return;
        Home();
        Tap("Routes");
        Tap("Pass");
        Frames(120);
        if (Find("Collect all")) Tap("Collect all"), Frames(120), Look();
    }
    // One tap on the yellow key, and what follows from it. False: there is nothing to do.
    bool FollowTheKey() {
        Home();
        if (HasFatalFailure()) return false;
        Tap("Fly");
        Until([] { return Find("Start") || !IsHome() || IsAsked(); }, 300);
        Frames(60);
        if (Find("To the hangar")) {
            Tap("To the hangar");
            Frames(120);
            if (!Find("Take the exam")) return Buy();
            Tap("Take the exam");
            Frames(60);
            Flight("Take the exam");
        } else if (Find("Start")) Flight("Start");
        else if (IsAsked()) return EarnPoints();
        else if (IsHome()) return false;               // what was offered has changed meanwhile: he sees it first
        else return Note("nothing but " + Read()), false;
        return !HasFatalFailure();
    }
    // A contract costs more points than he has: other airlines pay some.
    bool EarnPoints() {
        Note(Format("has too few points, {0}", Career().Balance(CurrencyType::PP)));
        Home();
        Tap("Routes");
        Tap("Other airlines");                         // their map
        Tap("See flights");
        Frames(60);
        if (!Find("Briefing")) return Note("no flight, but " + Read()), Picture("no flight"), false;
        Tap("Briefing");
        Flight("Start");
        return !HasFatalFailure();
    }

    int day = 0, flights = 0;
    float minutes = 0;                                 // of today
};

TEST_F(ThirtyDays, DISABLED_ByTaps) {
    const int days = std::getenv("DAYS") ? std::atoi(std::getenv("DAYS")) : 30;
    ReachHome();
    for (day = 1; day <= days && !HasFatalFailure(); ++day) {
        Morning();
        Home();
        Picture(Format("day {0}", day));
        for (int idle = 0; minutes < 25 && idle < 3 && !HasFatalFailure();) if (!FollowTheKey()) ++idle;
        Note(Format("{0} flights, level {1}, {2} airplanes, {3} routes, {4} coins, {5} diamonds, {6} points", flights, Career().Level(), Career().GetUnlockedAirplanes().size(),
                    Career().Routes(), Coins(), Career().Balance(CurrencyType::HC), Career().Balance(CurrencyType::PP)));
        ASSERT_TRUE(Answered());
        Host().SkipTime(int(86400 - std::exchange(minutes, 0.f) * 60));
        ApplicationContext::current()->Restart();
        ASSERT_TRUE(Until([] { return !Find("Fly"); }));
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    }
}
