#include "career/player_data.h"
#include "flight/levels/level.h"
#include "pages/menu/top_menu_content.h"
#include "regular.h"
#include <deque>
#include <regex>
using namespace game;

// Somebody who taps everything: each key of each page, popup and tab that he can reach from home. He begins each flight, and flies none.
// After each tap he asks what a player would. Did anything happen? Did it cost or bring what the key says, or what he was told before?
// Does the top bar show what the server has? And is a figure the same on each page that has it?
//     MORNING=FOLDER/8 build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='Explorer*'
// The morning is one that ThirtyDays has kept; without one he is new. What stands on each page, and where each key leads, is printed: read
// it, too. STEPS=1 goes no further from home than one tap.
struct Morning : Regular {
    explicit Morning(const std::string& kept) {
        if (kept.empty()) {
            ReachHome();
            return;
        }
        Files::SetHome(Files::Home() + "/morning");    // another folder is another player
        std::filesystem::copy(kept, Files::Home(), std::filesystem::copy_options::recursive);
        Scenes::Load("First");
    }
    ~Morning() override { Localization::Instance().ChangeToLanguage(SystemLanguage::English); }
    void TestBody() override {}
    static inline bool tells = false;
    static void Tell(const std::string& line) { if (tells) std::printf("%s\n", line.c_str()), std::fflush(stdout); }

    bool Begin() {
        if (!Until([] { return bool(Find("Fly")); }, 20000)) return false;
        for (int greetings = 0; greetings < 2; ++greetings) Look(), Frames(60);
        return GoHome();
    }
    bool GoHome() {
        for (int i = 0; i < 8 && !(IsHome() && !IsAsked()); ++i) Back(), Look();
        return IsHome();
    }

    // ---- What he sees -------------------------------------------------------------------------------------------------------------------

    static std::string PathOf(const Node& node, const Node* top) {
        std::string path;
        for (const Node* each = &node; each && each != top; each = each->Parent())
            path = Format("/{0}#{1}", each->name, each->SiblingIndex()) + path;
        return path;
    }
    static std::string WordsOf(const Node& node) {
        std::string all;
        for (auto& label : node.GetAllBelow<Label>(Node::ActiveOnly))
            if (!label->Text().empty()) all += (all.empty() ? "" : " | ") + label->Text();
        std::ranges::replace(all, '\n', ' ');
        return all;
    }
    // The page, or the popup that lies over it.
    static std::vector<Ref<UIContent>> OnTop() {
        auto pages = ui()->GetVisibleContents();
        const bool asked = IsAsked();
        std::erase_if(pages, [=](auto& page) { return page->contentName() == "TopMenuContent" || (asked && !IsPopup(page)); });
        return pages;
    }
    static std::string Words() {
        std::string all;
        for (auto& page : OnTop()) all += WordsOf(*page->node) + " | ";
        return all;
    }
    static std::string WithoutDigits(std::string words) {
        std::erase_if(words, [](char c) { return std::isdigit(c); });
        return words;
    }
    // Popups share a template: their title tells which one it is.
    static std::string Place() {
        std::set<std::string> names;
        for (auto& page : ui()->GetVisibleContents()) names.insert(page->contentName());
        for (auto* passing : {"TopMenuContent", "UIOverlayMessage", "ToastMessageContent", "LootboxPreviewTooltip"})
            names.erase(passing);
        std::string all;
        for (auto& name : names) all += name + ' ';
        for (auto& page : OnTop()) if (IsPopup(page)) return all + '"' + WithoutDigits(TitleOf(*page)) + '"';
        return all;
    }

    using Picture = std::map<const Node*, std::string>;
    static Picture See(const Ref<Node>& but = {}) {
        Picture seen;
        for (auto& part : Node::FindAll<Graphic>()) {
            auto page = part->node->GetAbove<UIContent>();
            if (page && page->transitionState() == UIContent::TransitionState::HIDDEN) continue;
            float alpha = part->Color().a;
            bool isIt = false;
            for (const Node* each = part->node; each; each = each->Parent()) {
                if (auto group = each->Get<CanvasGroup>()) alpha *= group->Alpha();
                isIt |= each == but.Get();
            }
            if (alpha < 0.05f || isIt) continue;
            auto label = part->node->Get<Label>();
            auto box = part->node->Get<Box>();
            auto icon = part->node->Get<Icon>();
            const std::string look = label ? label->Text() : box ? box->Look() : icon ? icon->Name() : "";
            const Vec2 place = MiddleOf(*part->node) / 8.f;              // less can't be seen
            seen[part->node] = Format("{0} {1} {2} {3}", int(place.x), int(place.y), int(alpha * 10), look);
        }
        return seen;
    }
    std::set<const Node*> restless;                    // clocks, and what flies by
    bool Differ(const Picture& before, const Picture& now) const {
        auto holds = [&](const Picture& all, auto& part) {
            auto it = all.find(part.first);
            return restless.contains(part.first) || (it != all.end() && it->second == part.second);
        };
        return !std::ranges::all_of(now, [&](auto& part) { return holds(before, part); }) ||
            !std::ranges::all_of(before, [&](auto& part) { return holds(now, part); });
    }
    void Watch() {
        constexpr size_t few = 60;                     // else the map still moves
        for (int tries = 0; tries < 5 && (!tries || restless.size() > few); ++tries) {
            restless.clear();
            Picture before = See();
            for (int looks = 0; looks < 6; ++looks) {
                Frames(4, 0.08f);
                Picture now = See();
                for (auto& [part, look] : now) if (!before.contains(part) || before[part] != look) restless.insert(part);
                for (auto& [part, look] : before) if (!now.contains(part)) restless.insert(part);
                before = std::move(now);
            }
        }
    }

    // ---- Keys ---------------------------------------------------------------------------------------------------------------------------

    struct Key {
        std::string path, words;                       // where it stands in its page, and what it says
        std::string Kind() const {                     // the same in each row of a list
            static const std::regex row("#[0-9]+|_[A-Z][A-Z0-9_]+");
            return WithoutDigits(std::regex_replace(path, row, ""));
        }
    };
    static Key KeyAt(const Node& node) {
        auto page = node.GetAbove<UIContent>();
        return {(page ? page->contentName() : "") + PathOf(node, page ? page->node : nullptr), WordsOf(node)};
    }
    static std::vector<Ref<Selectable>> Keys() {
        auto all = Node::FindAll<Selectable>();
        const bool asked = IsAsked();
        std::erase_if(all, [=](auto& key) {
            const Node& node = *key->node;
            auto hub = node.Get<PinAirport>();         // it may have nothing for his airplane
            if ((hub && !hub->IsClickable()) || !node.Rectangle() || node.name == "Scrim") return true;
            return (asked && !IsPopup(node.GetAbove<UIContent>())) || !CanTap(*key) || !key->IsInteractable() || !key->InReach();
        });
        return all;
    }
    static Ref<Selectable> Find(const Key& wanted) {
        for (auto& key : Keys()) {
            const Key each = KeyAt(*key->node);
            if (each.path == wanted.path && WithoutDigits(each.words) == WithoutDigits(wanted.words)) return key;
        }
        return {};
    }
    using Regular::Find;

    void Settle() {
        Until([] { return !IsVeiled() && ui()->state() == UIManager::State::IDLING && Answered(); }, 600);
        Frames(40);
    }
    void WatchFilm() {
        if (!Node::FindActive("Film(Clone)")) return;
        EXPECT_TRUE(Until([] { return Says("Thanks for watching!"); }));
        Back();
    }
    // Somebody speaks, or shows what is new there.
    void Heed() {
        for (int rest = 0; rest < 30; ++rest) {
            Frames(1);
            auto lesson = Node::FindFirst<TutorialContent>();
            const bool isShown = lesson && lesson->Area() && lesson->Area()->Active();
            if (!isShown && !Node::FindFirst<DialoguesContent>()) continue;
            Frames(40);
            if (!isShown) Tell("        hears: " + Heard());
            if (!isShown) Touch({float(Screen::width) / 2, float(Screen::height) * 0.75f});
            else if (lesson && lesson->Area()) Touch(*lesson->Area());
            Frames(60);
            rest = 0;
        }
    }
    // News and tiles say one thing after the other.
    bool WaitFor(const Key& wanted) {
        const int most = wanted.path.starts_with("HomeContent") ? 3000 : 60;
        for (int frames = 0; frames < most && !Find(wanted); frames += 10) Frames(10);
        return bool(Find(wanted));
    }
    void Follow(const std::vector<Key>& way) {
        for (auto& step : way) {
            Settle();
            WaitFor(step);
            if (auto key = Find(step)) ScrollTo(*key->node);
            if (auto key = Find(step)) Touch(*key->node);
            Settle();
            WatchFilm();
            Heed();
        }
    }

    // ---- What he expects ----------------------------------------------------------------------------------------------------------------

    struct Money { const char* name; CurrencyType type; const char* sprites; const char* inBar; };
    static constexpr Money Monies[] = {{"coins", CurrencyType::SC, "coin|SC", "Soft"}, {"diamonds", CurrencyType::HC, "diamond|HC", "Hard"},
                                       {"points", CurrencyType::PP, "star|PP", "Points"}};
    // "1,250 <sprite name="coin">" is a price, "+25 <sprite name=HC>" a reward.
    static std::set<int> Sums(const std::string& words, const Money& money, bool rewards) {
        const std::string sprite = Format("<sprite name=\"?({0})\"?>", money.sprites);
        std::set<int> all;
        const std::string number = "(\\+?)([0-9][0-9,]*)";
        for (auto& [form, plus] : {std::pair(number + " ?" + sprite, 1), {sprite + " ?" + number, 2}}) {
            const std::regex sum(form);
            for (std::sregex_iterator found(words.begin(), words.end(), sum), end; found != end; ++found)
                if ((found->length(plus) > 0) == rewards) all.insert(AmountIn(found->str(plus + 1)));
        }
        return all;
    }
    static int AmountIn(std::string words) {
        std::erase_if(words, [](char c) { return !std::isdigit(c); });
        return words.empty() ? 0 : std::stoi(words.substr(0, 9));
    }
    static bool Names(std::string words, int sum) {
        std::erase(words, ',');
        return std::regex_search(words, std::regex(Format("(^|[^0-9]){0}($|[^0-9])", std::abs(sum))));
    }

    struct Outcome {
        std::string place, answer;                     // where he is then, and what he has read since
        std::string faults;
        bool ends = false, changedMuch = false;        // a flight begins, or another language; the next tap has its morning anew
        bool Collects() const { return place.find("Collect") != std::string::npos; }
        void Object(const std::string& fault) { faults += (faults.empty() ? "" : ", ") + fault; }
    };
    // A tap changes nothing there, nor on the hub whose flights he sees, or a level that more routes bring.
    static bool MayStay(const Node& key) {
        auto isChosen = [](auto& box) { return box->Look().find("chosen") != std::string::npos || box->node->name == "Chosen"; };
        return key.Get<InputField>() || key.Get<Slider>() || key.name.starts_with("RouteObjective") ||
            (key.Get<PinAirport>() && ui()->IsContentVisible("FlightsContent")) ||
            std::ranges::any_of(key.GetAllBelow<Box>(Node::ActiveOnly), isChosen);
    }
    Outcome Tap(const Key& wish, const std::string& toldBefore) {
        ScrollTo(*Find(wish)->node);
        Watch();
        if (!WaitFor(wish)) return {.place = Place()};                   // it was there for a moment
        const Ref<Node> key(Find(wish)->node);
        std::vector<int> had;
        for (auto& money : Monies) had.push_back(Career().Balance(money.type));
        const std::string words = WordsOf(*key), from = Place(), told = toldBefore + Words();
        const Picture before = See(), beside = See(key);
        bool happened = MayStay(*key);

        Outcome outcome;
        Touch(*key);
        for (int looks = 0; looks < 30 && !happened; ++looks) Frames(8), happened = Differ(beside, See(key));
        outcome.answer = Words();                      // it may pass
        Settle();
        WatchFilm();
        outcome.answer += Words();
        outcome.place = Place();
        outcome.ends = !Master::IsInMenu() || Level::ActiveLevel || ui()->IsContentVisible("LoadingContent") ||
            Localization::Instance().CurrentLanguage() != "english";

        outcome.changedMuch = outcome.Collects() || words.starts_with("Leave");              // what is in it is his already; his club isn't
        if (!happened && !Differ(before, See())) outcome.Object("nothing happens");
        const bool isEmpty = std::ranges::none_of(Words(), [](char c) { return std::isalnum(c); });
        if (isEmpty && !outcome.ends) outcome.Object("an empty page");
        if (outcome.place != from) CompareRoute(words, outcome);
        for (size_t i = 0; i < had.size(); ++i) CompareMoney(Monies[i], had[i], words, told, outcome);
        if (!outcome.ends) Heed();
        return outcome;
    }
    static void CompareRoute(const std::string& onKey, Outcome& outcome) {
        static const std::regex route("([A-Z]{3}) (<[^>]*>)*<sprite name=\"?arrow-right\"?>(<[^>]*>)* ([A-Z]{3})");
        std::smatch ends;
        if (!std::regex_search(onKey, ends, route)) return;
        for (int end : {1, 4}) if (outcome.answer.find(ends.str(end)) == std::string::npos) outcome.Object("no word of " + ends.str(end));
    }
    void CompareMoney(const Money& money, int had, const std::string& onKey, const std::string& told, Outcome& outcome) {
        const int has = Career().Balance(money.type), change = has - had;
        if (change) {
            Tell(Format("        {0} {1}", change, money.name));
            outcome.changedMuch = true;
            const auto sums = Sums(onKey, money, change > 0);
            // "+25%" names no sum, nor does a price whose rest is paid with other money
            const bool isNamed = !sums.empty() ? sums.contains(std::abs(change))
                : !has || onKey.find('%') != onKey.npos || Names(told + (change > 0 ? outcome.answer : ""), change);
            if (!isNamed) outcome.Object(Format("{0} {1} without a word", change, money.name));
        } else if (!outcome.ends)
            for (int price : Sums(onKey, money, false))
                if (price <= has && !Names(outcome.answer, price)) outcome.Object(Format("no word of {0} {1}", price, money.name));

        if (outcome.ends || outcome.Collects()) return;                  // it is counted later
        const auto hosts = [&] { return Host().Player().Has(money.type); };                  // a quest brings its sum a moment later
        const bool isSame = Until([&] { return hosts() == Career().Balance(money.type); }, 300);
        if (!isSame && !Names(outcome.answer, hosts() - Career().Balance(money.type)))      // a prize, once he has read of it
            outcome.Object(Format("the server has {0} {1}, not {2}", hosts(), money.name, Career().Balance(money.type)));
        auto bar = TopMenuContent::Of(*ui()).node->Find(Format("Right/{0}", money.inBar));
        if (bar && bar->Active() && !Until([&] { return AmountIn(WordsOf(*bar)) == Career().Balance(money.type); }, 300))
            outcome.Object(Format("the bar shows {0} {1}, not {2}", WordsOf(*bar), money.name, Career().Balance(money.type)));
    }
};

struct Explorer : testing::Test {
    using Key = Morning::Key;
    struct Page { std::vector<Key> way, keys; std::string place; bool isChanged = false; };          // by what he did on the way
    std::string kept;
    std::unique_ptr<Morning> now;
    std::deque<Page> pages;                            // that he still has to look at
    std::set<std::string> known;
    std::map<std::string, int> tapped;
    std::map<std::string, std::string> figures;        // as he first read them

    bool Begin() {
        now = nullptr;                                 // the world before ends first
        now = std::make_unique<Morning>(kept);
        return now->Begin();
    }
    void Discover(const std::vector<Key>& way, bool isChanged = false) {
        Page page{way, {}, Morning::Place(), isChanged};
        std::set<std::string> kinds;
        for (auto& key : Morning::Keys()) {
            page.keys.push_back(Morning::KeyAt(*key->node));
            if (!page.keys.back().path.starts_with("TopMenuContent")) kinds.insert(page.keys.back().Kind());
        }
        std::string all = page.place;
        for (auto& kind : kinds) all += kind;
        if (known.insert(all).second) pages.push_back(std::move(page));
    }
    // A few of each kind are enough, and the top bar is the same everywhere.
    bool IsNew(const Page& page, const Key& key) {
        const std::string kind = key.Kind(), words = kind + Morning::WithoutDigits(key.words);
        if (kind.starts_with("TopMenuContent")) return !tapped[kind]++;
        if (key.words == "Delete" && page.place.find('"') != page.place.npos) return false;                // his account
        const bool isPopup = page.place.find('"') != page.place.npos;
        int& alike = tapped[isPopup ? page.place + words : words];
        return alike < 2 && (isPopup || tapped[kind] < 8) && (++alike, ++tapped[kind]);
    }
    bool IsAt(const Page& page, const Key& key) { return Morning::Place() == page.place && now->WaitFor(key); }
    bool Return(const Page& page, const Key& key) {
        if (now && IsAt(page, key)) return true;
        if (now) now->Back(), now->Settle();
        if (now && Morning::Place() != page.place) Morning::Tell("        back leads to " + Morning::Place());
        for (int tries = 0; tries < 4; ++tries) {
            if (now && IsAt(page, key)) return true;
            if (!now || tries == 2 ? !Begin() : !now->GoHome()) continue;
            now->Follow(page.way);
        }
        return IsAt(page, key);
    }

    // The same figure is the same on each page that has it.
    void CompareFigures(const std::string& way) {
        static const std::pair<const char*, const char*> tellings[] = {
            {"licences", "Licences \\| (?:[0-9]+ \\| )?([0-9]+) / "}, {"licences", "([0-9]+)/[0-9]+ \\| Licences"},
            {"licences", "Pass [0-9]+ exams[a-z ]* \\| ([0-9]+) of"},
            {"airplanes", "Hangar \\| (?:[0-9]+ \\| )?([0-9]+) / "}, {"airplanes", "([0-9]+)/[0-9]+ \\| Airplanes"},
            {"airplanes", "Own [0-9]+ airplanes[a-z ]* \\| ([0-9]+) of"},
            {"routes", "<sprite name=map> ([0-9]+)"}, {"routes", "Opened so far: ([0-9]+)"},
            {"routes", "Open [0-9]+ routes \\| ([0-9]+) of"},
            {"pilots", "<sprite name=account> ([0-9]+) \\|"}, {"pilots", "Hired pilots \\| ([0-9]+)"},
            {"hubs", "([0-9]+)/[0-9]+ \\| Airports"}, {"hubs", "Open [0-9]+ hubs \\| ([0-9]+) of"},
            {"take-offs", "Take-offs \\| ([0-9]+)"}, {"take-offs", "Take off [0-9]+ times \\| ([0-9]+) of"},
            {"landings", "Landings \\| ([0-9]+)"}, {"landings", "Land [0-9]+ times \\| ([0-9]+) of"},
            {"coins earned", "Earned \\| ([0-9,]+)"}, {"coins earned", "for your airline \\| ([0-9,]+) of"},
            {"points earned", "Points earned \\| ([0-9,]+)"}, {"points earned", "pilot points \\| ([0-9,]+) of"},
            {"place of the club", "Place: ([0-9]+)"}, {"place of the club", "\\| ([0-9]+) \\| Place \\|"}};
        const std::string words = Morning::Words();
        for (auto& [figure, telling] : tellings) {
            std::smatch told;
            if (!std::regex_search(words, told, std::regex(telling))) continue;
            auto [first, isFirst] = figures.try_emplace(figure, told[1]);
            EXPECT_EQ(first->second, told[1].str()) << figure << " at " << way;
        }
    }

    void Explore(const std::string& morning, size_t steps) {
        kept = morning;
        ASSERT_TRUE(Begin());
        for (Discover({}); !pages.empty(); pages.pop_front()) {
            const Page page = pages.front();
            std::string way = "home", told;
            for (auto& step : page.way) {
                way += " > " + Name(step);
                told += step.words + " | ";
            }
            bool isSeen = false;
            for (auto& key : page.keys) {
                if (!IsNew(page, key)) continue;
                if (!Return(page, key)) {
                    Morning::Tell("    " + Name(key) + " is out of reach");
                    continue;
                }
                if (!std::exchange(isSeen, true)) {
                    Morning::Tell(Format("\n{0}\n{1}\n    {2}", page.place, way, Morning::Words()));
                    if (!page.isChanged) CompareFigures(way);
                }
                const auto tap = now->Tap(key, told);
                Morning::Tell("    " + Name(key) + " -> " + (tap.place == page.place ? "" : tap.place));
                EXPECT_EQ(tap.faults, "") << way << " > " << Name(key);
                auto further = page.way;
                further.push_back(key);
                if (!tap.ends && further.size() <= steps) Discover(further, page.isChanged || tap.changedMuch);
                if (tap.ends || tap.changedMuch) now = nullptr;
            }
        }
    }
    static std::string Name(const Key& key) { return key.words.empty() ? key.path.substr(key.path.rfind('/') + 1) : '"' + key.words + '"'; }
};

TEST_F(Explorer, TapsAllOfHome) { Explore("", 0); }
TEST_F(Explorer, DISABLED_TapsAll) {
    const char *morning = std::getenv("MORNING"), *steps = std::getenv("STEPS");
    Morning::tells = true;
    Explore(morning ? morning : "", steps ? size_t(std::atoi(steps)) : 99);
}
