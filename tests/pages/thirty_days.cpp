/*
 * Plays a whole career through the interface, day after day, and checks it against a planned one.
 * Live runs the days: it keeps a copy of the morning, reads the greetings, lets Manage go down the
 * table of wishes, lets Play follow the key on the home page until the minutes or flights of the
 * day are used up, then compares and moves the clock on. The diary is the shared state: flights,
 * deeds, books and hopes add up in it from the first day and it is written to disk each morning.
 * Its books fill by themselves, because the constructor wraps the server's functions and measures
 * the purse around each call. Most actions begin from Home and say by their result whether
 * anything came of them.
 */
#include "career/player_data.h"
#include "flight/levels/level_live_base.h"
#include "regular.h"
#include "backend/host/event_calendar.h"
#include "backend/host/function.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/clubs/clubs_manager.h"
#include "features/economy/resource_popup_manager.h"
#include "features/economy/shop_manager.h"
#include "features/flight_pass/flight_pass_manager.h"
#include "features/quests/mission_manager.h"
#include "features/skills/skill_tree_manager.h"
#include "features/skins/skin_views.h"
#include "features/upgrades/airplane_upgrades_manager.h"
#include "features/upgrades/upgrade_views.h"
#include "features/vault/vault_manager.h"
#include "pages/clubs/clubs_chat.h"
#include "pages/clubs/clubs_popup.h"
#include "pages/clubs/clubs_search.h"
#include "pages/clubs/clubs_tile.h"
#include "pages/events/event_lobby.h"
#include "pages/flights/flight_views.h"
#include "pages/hub/home_keys.h"
#include "pages/hub/home_news.h"
#include "pages/hub/home_tiles.h"
#include "pages/hub/home_wish.h"
#include "pages/hub/news_view.h"
#include "pages/hub/quick_flight_manager.h"
#include "pages/menu/achievements_content.h"
#include "pages/menu/top_menu_content.h"
#include "pages/skills/skill_tree_content.h"
#include "pages/tutorial/tutorial_content.h"
#include "ui/annoying_popups_manager.h"
#include <ranges>
using namespace game;

// Thirty days of somebody who plays for 25 minutes, at noon and in the evening, by taps alone. He follows the yellow key, and takes part in
// whatever else there is. What greets him, what he does and what he has is printed, each evening with a table of what he has earned and
// spent, and for what, beside what content/backend/simulate.py means him to.
//     DAYS=10 PICTURES=FOLDER build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='ThirtyDays*'
// MONTH=FOLDER keeps what the game has stored each morning; with FROM=7 as well he goes on from the seventh.
// Beside him lives somebody who flies three times an evening. Home reminds him each day of something that he can reach, and he goes for it.
struct ThirtyDays : Regular {
    static int Coins() { return Career().Balance(CurrencyType::SC); }
    static int Diamonds() { return Career().Balance(CurrencyType::HC); }
    static std::string Read() { std::string all; Find({}, &all); return all; }
    // The output is flushed with each line, so a run that hangs or dies still shows how far he
    // came.
    void Note(const std::string& what) {
        std::printf("%2d. %02d min  %s\n", day, int(minutes), what.c_str());
        std::fflush(stdout);
    }

    // ---- His books ----------------------------------------------------------------------------------------------------------------------

    struct Money {
        // Callers choose a currency by passing a pointer to one of these members, which lets Book,
        // Sum and Print treat coins, diamonds and points with the same code.
        int coins = 0, diamonds = 0, points = 0;
        FIELDS(coins, diamonds, points)
    };
    // Amounts are positive on both sides. The sign of a change decides which map it goes to.
    struct Books {                                     // by what it was for
        OrderedMap<std::string, Money> earned, spent;
        FIELDS(earned, spent)
    };
    // Each function of the server is looked at for what it does to his purse. Most say themselves what for.
    const std::map<std::string, ServerFunction::Run, std::less<>> functions = ServerFunction::All();
    // The member functions is initialised before this body runs, so it holds the unwrapped
    // functions, and the destructor puts them back. Each wrapper copies name and run, since both
    // refer to the very map entry that is being overwritten. The wrappers also hold this, so they
    // must not outlive the test.
    ThirtyDays() {
        for (auto& [name, run] : ServerFunction::All())
            run = [this, name = name, run = run](HostPlayer& player, const Json& parameters) {
                // Without a purse there is nothing to measure, so the call goes through and isn't
                // booked.
                if (!player.Purse.Exists()) return run(player, parameters);
                const Money before = PurseOf(player);
                Json answer = run(player, parameters);
                Book(name, before, PurseOf(player));
                return answer;
            };
    }
    ~ThirtyDays() override { ServerFunction::All() = functions; }
    static Money PurseOf(HostPlayer& player) {
        return {player.Has(CurrencyType::SC), player.Has(CurrencyType::HC), player.Has(CurrencyType::PP)};
    }
    // Only the net change of one call is seen. If AcceptContract takes the purse from 500 coins to
    // 380 and from 10 points to 14, then 120 coins are added to what was spent on contracts and 4
    // points to what was earned with them. A currency that hasn't changed makes no entry.
    void Book(const std::string& function, const Money& before, const Money& now) {
        static const std::map<std::string, std::string> names{{"AcceptContract", "contracts"}, {"CollectContract", "contracts"},
            {"EndFlightActivity", "flights"}, {"CollectWorkerActivity", "hired pilots"}, {"Vault.Claim", "vault"},
            {"CharterFleet.Flights.End", "charter"}, {"MissionsClaimRewards", "quests"}, {"FlightPassClaimRewards", "flight pass"},
            {"LootBoxes.ClaimRewards", "boxes"}, {"UnlockAchievement", "achievements"}, {"ClaimAdReward", "ads"},
            {"Messages.ClaimRewards", "letters"}, {"PlayerProgression.ClaimRewards", "hangar road"}, {"CollectChallenge", "challenges"},
            {"BuyAircraft", "airplanes"}, {"StartUnlockLicense", "licences"}, {"Airplanes.Upgrades.Upgrade", "upgrades"},
            {"FinishUnlockLicense", "waits"}, {"Shop.BuyItem", "shop"}, {"FreeFlightStart", "free flights"}};
        // All functions of events share one row. A function without an entry in the table is
        // booked under its own name, so nothing is lost from the sums.
        auto named = names.find(function);
        const std::string what = function.starts_with("Events.") ? "events" : named == names.end() ? function : named->second;
        for (auto currency : {&Money::coins, &Money::diamonds, &Money::points})
            if (const int change = now.*currency - before.*currency)
                (change > 0 ? diary.books.earned : diary.books.spent)[what].*currency += std::abs(change);
    }
    static int Sum(const OrderedMap<std::string, Money>& book, int Money::*currency) {
        int sum = 0;
        for (auto& [what, money] : book) sum += money.*currency;
        return sum;
    }
    // Since his first day, and planned. What was never planned stands there, too.
    static void Print(const char* title, int Money::*currency, OrderedMap<std::string, Money> has, OrderedMap<std::string, Money> planned) {
        std::string all;
        // Gives a row of zeros to what was planned but hasn't happened, so that the next loop
        // comes across it. Both maps are taken by value because looking up a missing purpose adds
        // it. A purpose with 120 coins where 90 were planned is printed as contracts 120 (90), and
        // one with zero on both sides is left out.
        for (auto& [what, money] : planned) has[what];
        for (auto& [what, money] : has)
            if (const int meant = planned[what].*currency; money.*currency || meant)
                all += Format("{0} {1} ({2}), ", what, money.*currency, meant);
        std::printf("        %s %d (%d): %s\n", title, Sum(has, currency), Sum(planned, currency), all.c_str());
    }

    // What the first hour teaches: tests/pages/first_hour.cpp looks at it closely. He touches what is lit.
    void LearnToFly() {
        // Goes on from whatever the lesson shows, instead of following a fixed script: each step
        // waits for a flight, a lit node or a dialogue, and answers that.
        Scenes::Load("First");
        Tap("Accept");
        ASSERT_TRUE(Until([] { return bool(Node::FindFirst<TutorialContent>()); }, 20000));
        Ref<Level> flown;
        auto learns = [] { return ServerPlayFab::current()->isTutorial; };
        // A level that was already won may stay active for a while. Comparing with flown keeps the
        // loop from ending the same flight twice.
        auto flies = [&] {
            auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
            return level && level->Started && Level::ActiveLevel != flown;
        };
        // Gives an empty reference when there is no lesson, no area, or an area that isn't active,
        // so the result can be used as a condition as well as a target.
        auto lit = [] {
            auto lesson = Node::FindFirst<TutorialContent>();
            return lesson && lesson->Area() && lesson->Area()->Active() ? lesson->Area() : Ref<Node>();
        };
        auto asked = [] { return Node::FindFirst<DialoguesContent>() || Node::FindFirst<GenericResourceCollectContent>(); };
        // The bound ends a lesson that no longer gets anywhere. The assertion after the loop then
        // reports it with the text on the screen.
        for (int steps = 0; steps < 100 && learns(); ++steps) {
            ASSERT_TRUE(Until([&] { return !learns() || flies() || lit() || asked(); }, 20000)) << Read();
            // What was seen may change during these frames, so the branches ask again. A flight is
            // dealt with before a lit node, and that before a dialogue.
            Frames(40);
            if (flies()) Frames(200), flown = Level::ActiveLevel, flown->ShowWinSummary();
            else if (lit()) Touch(*lit());
            else Look();
        }
        ASSERT_TRUE(Until([] { return Career().IsTutorialCompleted() && !Node::FindFirst<TutorialContent>(); })) << Read();
        // The lesson's time counts toward the first day. That day has 54 minutes, so of the 27
        // before the evening 13 are left.
        minutes = 14;
    }

    // ---- Flights ------------------------------------------------------------------------------------------------------------------------

    // With all menus, as in simulate.py.
    static float MinutesOf(RW_FlightActivityType kind) {
        // The index is the kind of flight: kind 1 takes 5.5 minutes. The cast to an unsigned type
        // turns a negative kind into a huge one, so that it gets the 5 minutes of the unknown
        // kinds, too.
        constexpr float minutes[] = {3.2f, 5.5f, 8, 3.7f, 6};
        return size_t(kind) < std::size(minutes) ? minutes[size_t(kind)] : 5;
    }
    // Expects the key that begins the flight to be on the screen. The flight is started and won at
    // once, and the time it would have taken is passed on the clock around that. A duration of 0
    // means that the kind of activity decides.
    void Fly(const char* key, const char* what, float lasts = 0) {
        const int64_t begun = Host().Now();
        Start(key);
        // A failed ASSERT leaves only the function it stands in. That is why the callers ask for
        // fatal failures themselves before they go on, here and further down.
        if (HasFatalFailure()) return;
        if (!lasts) lasts = MinutesOf(RW_Main::Activity ? RW_Main::Activity->Type : RW_FlightActivityType::UNKNOWN);
        if (RW_Main::Activity && RW_Main::Activity->isGrindActivity()) what = "for other airlines";          // these can't be flown again
        Frames(200);
        // With 19 contracts counted, 19 % 20 is 19, so the twentieth goes wrong, and then the
        // fortieth. The count rises only at the end of Fly, so a flight that was repeated counts
        // once, though it takes twice the minutes. The name must be settled before this, as other
        // names don't fail.
        if (FailsToday(what)) {
            FlyAgain();
            if (HasFatalFailure()) return;
            lasts *= 2;
        }
        // A flight of 5.5 minutes lasts 330 seconds, of which 264 pass here.
        Pass(int(lasts * 60 * 0.8f));                  // the rest are menus
        auto& marks = Level::ActiveLevel->marks;       // he flies well, not perfectly
        marks.FlightPath = marks.Comfort = marks.Landing = Mark(0.8f);
        Level::ActiveLevel->ShowWinSummary();
        Tap("Continue");
        Until([] { return Master::IsInMenu() && !ui()->GetVisibleContents().empty(); }, 2000);
        Look();
        minutes += lasts;
        // Fills up what is missing to the full duration since begun, measured on the server's
        // clock. If the menus have taken longer than that, nothing is added.
        Pass(std::max(0, int(begun + int(lasts * 60) - Host().Now())));                      // however long the machine took
        ++diary.flown[what];
    }
    // One contract's flight in twenty goes wrong, as in simulate.py.
    bool FailsToday(const std::string& what) { return what == "contracts" && diary.flown[what] % 20 == 19; }
    // The repeated flight is kept under done and not under flown, so it doesn't use up one of the
    // flights he has for the day.
    void FlyAgain() {
        Level::ActiveLevel->GameOver();
        Tap("Fly again");
        // The lost flight has to be gone first. Otherwise the next wait would be content with it
        // and end at once.
        ASSERT_TRUE(Until([] { return !Flies(); }));
        ASSERT_TRUE(Until(Flies, 20000));
        Frames(200);
        ++diary.done["flights again"];
    }
    // One tap on the yellow key, and what follows from it. False: there is nothing to do.
    bool FollowTheKey() {
        // Goes home, taps Fly and acts on what appears: an airplane's page, a briefing, or a
        // question about points. The false results are what Play counts to find out that he is
        // stuck.
        Home();
        if (HasFatalFailure()) return false;
        if (hopes && BuyAirplane()) return true;       // as soon as he can
        // BuyAirplane may have left him on another page when it came to nothing.
        Home();
        Tap("Fly");
        // The tap may lead to a briefing, to another page or to a popup. Whichever comes first
        // ends the wait, and the branches below tell them apart.
        Until([] { return Find("Start") || !IsHome() || IsAsked(); }, 300);
        Frames(60);
        if (Find("To the hangar")) {
            Tap("To the hangar");
            Frames(120);
            // Without an exam to take, the page can still offer something for coins. If he can't
            // pay for that either, this step counts as idle.
            if (!Find("Take the exam")) return Buy();
            Tap("Take the exam");
            Frames(60);
            Fly("Take the exam", "exams", 5);
        } else if (Find("Start")) Fly("Start", "contracts");
        else if (IsAsked()) return FindPoints();
        else if (IsHome()) return false;               // what was offered has changed meanwhile: he sees it first
        else return Note("nothing but " + Read()), false;
        return !HasFatalFailure();
    }
    // What a key of the page or popup costs, in "coin" or "diamond".
    static std::optional<int> PriceOn(const Selectable& key, const std::string& money) {
        for (auto& label : key.node->GetAllBelow<Label>(Node::ActiveOnly)) {
            const std::string words = label->Text();
            // The quotation marks belong to the name of the sprite, so a longer name that merely
            // begins alike doesn't match. A label that shows the sprite without a number is passed
            // over, and a key without a price gives an empty result instead of 0.
            if (words.find('"' + money + '"') != words.npos) if (const int price = AmountIn(words)) return price;
        }
        return {};
    }
    // Joins the digits before the first angle bracket, dropping signs and commas: the words in the
    // example give 1250. Only one number may stand there, since two would run together. Without
    // digits the result is 0.
    static int AmountIn(const std::string& words) {    // "+1,250 <sprite name="coin">"
        std::string digits;
        for (char c : words.substr(0, words.find('<'))) if (std::isdigit(c)) digits += c;
        return digits.empty() ? 0 : std::stoi(digits);
    }
    // A contract costs more points than he has. He pays the rest with a few diamonds, else other airlines give him some.
    bool FindPoints() {
        // Tries a popup's key with a price in diamonds first. If there is none that he would pay,
        // or paying led to no briefing, he flies for another airline.
        for (auto& key : Node::FindAll<Selectable>()) {
            const auto price = key->node->Active() && IsPopup(key->node->GetAbove<UIContent>()) ? PriceOn(*key, "diamond") : std::nullopt;
            // He pays 6 diamonds at most, and never more than he has. Keys without a price in
            // diamonds drop out here, too.
            if (!price || *price > 6 || *price > Diamonds()) continue;
            Touch(*key->node);
            Until([] { return Find("Start") || IsHome(); }, 600);
            Frames(60);
            if (Find("Start")) return Fly("Start", "contracts"), !HasFatalFailure();
            // After the touch the page may have changed, so the remaining keys in the list are no
            // longer tried.
            break;
        }
        Note(Format("has too few points, {0}", Career().Balance(CurrencyType::PP)));
        Home();
        if (PayPilots()) Home();                       // else the map would begin with them
        if (!OpenMap()) return false;
        Tap("Other airlines");                         // their map
        Tap("See flights");
        Frames(60);
        if (!NextFlight()) return Note("no flight, but " + Read()), Picture("no flight"), false;
        TapNextFlight();
        // If the activity turns out to be one of the other airlines' own, Fly replaces this name
        // by theirs.
        Fly("Start", "pilot points");
        return !HasFatalFailure();
    }

    // What greets him once a run greets him again.
    void Later(int seconds) {
        // The greetings are released before the time passes, so ComeAt, which goes through here,
        // finds them ready at the new hour.
        AnnoyingPopupsManager::Instance().GreetAgain();
        Regular::Later(seconds);
    }

    // Somebody may have led him elsewhere from there: then he comes again.
    bool OpenMap() {
        // Each try begins at home again. After the third the caller gets false and gives up what
        // it wanted on the map for now.
        for (int tries = 0; tries < 3; ++tries) {
            Home();
            Tap("Routes");
            Look();
            if (ui()->IsContentVisible("FlightsContent")) Back(), Look();          // something waits at a hub
            if (ui()->IsContentVisible("WorldMapContent")) return true;
        }
        return false;
    }

    // ---- What he gets, and what he spends it on -----------------------------------------------------------------------------------------

    // The first thing on an airplane's page that costs coins, and not more than he has.
    bool Buy() {
        // Works on the airplane's page that is already open and takes the first key there that he
        // can afford, without looking for a cheaper one. Keys that belong to another page are left
        // alone.
        for (auto& key : Node::FindAll<Selectable>()) {
            auto page = key->node->GetAbove<UIContent>();
            if (!key->node->Active() || !key->Interactable() || !page || page->contentName() != "LicensesContent") continue;
            const auto price = PriceOn(*key, "coin");
            if (!price || *price > Coins()) continue;
            const int before = Coins();
            // Has to be read before the touch, because the page no longer shows this key once the
            // exam has been paid for.
            const bool studies = bool(Find("Start studying"));
            Touch(*key->node);
            Frames(120);
            Look();
            // An answer from the server isn't enough: if the coins are the same as before, nothing
            // was bought.
            if (!Until(Answered) || Coins() == before) return false;
            EXPECT_EQ(before - Coins(), *price) << "on day " << day;
            Note(Format("{0} for {1} coins", studies ? "studies" : "buys an airplane", *price));
            return true;
        }
        return false;
    }
    // What stands on the card's key is what he pays.
    bool BuyCard(const std::function<bool(Node& card)>& isIt, const std::function<bool()>& hasIt) {
        // The card is picked by isIt, and hasIt tells when the purchase has arrived. The balance
        // is taken before the touch, so that the difference can be held against the price on the
        // card.
        const int before = Diamonds();
        int price = 0;
        const bool found = TouchPrice([&](Node& card) {
            if (!isIt(card)) return false;
            // Read while the card is still there, for the comparison at the end. A card without a
            // price in diamonds counts as 0, so then his diamonds must stay the same.
            price = PriceOn(*card.Find("Price")->Get<Selectable>(), "diamond").value_or(0);
            return true;
        });
        if (!found) return false;
        AgreeToPrice();
        Look();
        if (!Until(hasIt, 600)) return false;
        EXPECT_EQ(before - Diamonds(), price) << "on day " << day;
        return true;
    }
    void OpenAirplane(const AirplaneData& airplane, const char* tab = "") {
        Tap("Hangar");
        Look();                                        // somebody may have something to say, and lead him on
        Frames(30);
        // The hangar may open as a list or straight on some airplane's page. In the second case he
        // goes back to the list, since the page could be that of another airplane.
        Until([&] { return ui()->IsContentVisible("LicensesContent") || Find(airplane.AirplaneName); });
        if (ui()->IsContentVisible("LicensesContent")) Back();
        Tap(airplane.AirplaneName);
        Look();
        if (*tab) Tap(tab);
        Frames(120);
    }
    bool BuyAirplane() {
        for (auto& airplane : Career().GetNextAvailableAircrafts()) {
            // What he saves for stays untouched. With 5000 coins and 2500 kept for a licence, an
            // airplane for 3000 is passed over, because 5500 is more than he has. If the airplane
            // is itself what he hopes for, nothing is kept.
            if (airplane->SofCurrencyCost() + SavedForOthersThan(*airplane) > Coins()) continue;
            OpenAirplane(*airplane->Airplane);
            return Buy();
        }
        return false;
    }
    // Money that he keeps beside an exam: for an airplane that he may buy, unless he needs routes.
    int KeptBeside(const LicenseData& exam) {
        // For the exam that he hopes for today he may spend everything.
        if (hopes && !diary.hopes.empty() && diary.hopes.back().id == "licence " + exam.LicenseID) return 0;
        int kept = SavedForOthersThan(exam);
        // Holds back another exam for an airplane that already flies routes, as long as there are
        // routes to open anyway. The smallest amount above zero wins: with 4000 saved and
        // airplanes for 6000 and 3000, he keeps 3000. Without a route to open only the savings
        // count, as he needs the exam to get on.
        if (Career().FliesRoutes(exam.AirplaneID) && Career().HasAnyRouteToOpen())
            for (auto& airplane : Career().GetNextAvailableAircrafts())
                if (!kept || airplane->SofCurrencyCost() < kept) kept = airplane->SofCurrencyCost();
        return kept;
    }
    // The cheapest exam, while he flies other airplanes; first one for an airplane that can't fly yet.
    bool Study() {
        // One exam is studied at a time. Exams for airplanes with a contract under way, and those
        // he can't pay for beside his savings, are taken out of the list before the choice.
        if (Career().GetInProgressLicense("")) return false;
        auto exams = Career().GetNextAvailableLicenses();
        std::erase_if(exams, [](auto& exam) { return Career().IsContractInProgress(exam->AirplaneID); });
        std::erase_if(exams, [&](auto& exam) { return exam->SofCurrencyCost() + KeptBeside(*exam) > Coins(); });
        if (exams.empty()) return false;
        // Pairs compare their first part first, and false comes before true. So an exam for 900
        // coins on an airplane without routes goes before one for 200 on an airplane that has
        // them, and the price decides only among equals.
        auto order = [](auto& exam) { return std::pair(Career().FliesRoutes(exam->AirplaneID), exam->SofCurrencyCost()); };
        OpenAirplane(*(*std::ranges::min_element(exams, {}, order))->Airplane);
        if (!Buy()) return false;
        const bool hasTickets = Career().ConsumableCount("reduce_license_time.600");
        // The tickets are an extra. The result is true in any case, since the exam has been bought
        // by now.
        if (hasTickets && Find("Reduce time")) Tap("Reduce time"), Tap("Use tickets"), Until(Answered);
        return true;
    }
    bool UpgradeAirplane() {
        for (auto& airplane : Career().GetUnlockedAirplanes()) {
            auto& upgrades = AirplaneUpgradesManager::Instance();
            const int level = upgrades.GetCurrentLevel(airplane->AirplaneID);
            auto* next = upgrades.GetLevel(airplane->AirplaneID, level + 1);
            // Coins are spent on upgrades only when four times the cost is there beyond his
            // savings: 200 coins need 800. A cost of another type is looked up among the
            // consumables, of which the exact number is enough.
            auto has = [this](const Reward& cost) {
                const bool money = cost.clientRewardType == RewardType::SC;
                return money ? Coins() - SavedForOthersThan({}) >= 4 * cost.value : Career().ConsumableCount(cost.itemId) >= cost.value;
            };
            // At the highest level there is no next one. The first airplane whose costs can all be
            // met is upgraded, and the rest have to wait for another call.
            if (!next || !std::ranges::all_of(next->costs, has)) continue;
            OpenAirplane(*airplane, "Upgrades");
            Touch<AirplaneUpgradesLayoutView>("Upgrade");
            return Until([&] { return upgrades.GetCurrentLevel(airplane->AirplaneID) > level; }, 600);
        }
        return false;
    }
    // Needs 40 diamonds before he looks at paints at all, then takes the first card with a skin
    // for the last airplane he has unlocked. It has worked when the airplane reports a skin.
    bool PaintAirplane() {
        if (Diamonds() < 40) return false;
        const std::string id = Career().GetUnlockedAirplanes().back()->AirplaneID;
        OpenAirplane(*Career().GetUnlockedAirplanes().back(), "Paint");
        return BuyCard([](Node& card) { return bool(card.Get<SkinPreviewItem>()); },
                       [&] { return !Career().GetCurrentSkinForAirplane(id).empty(); });
    }
    // True only when opening it brought up something that Look could report.
    bool OpenBox() {
        auto box = Node::FindFirst<BoxTile>();
        if (!box || !box->node->Active()) return false;
        Touch(*box->node);
        Frames(120);
        return !Look().empty();
    }
    // More pay for each flight of his newest airplane.
    bool BuyCabin() {
        const std::string id = "vip_" + Lower(Career().GetUnlockedAirplanes().back()->AirplaneID);
        // Looked up anew at each use, because the same question decides before the purchase
        // whether it is for sale and afterwards whether it has been bought.
        auto cabin = [&] { return ShopManager::GetItemById(id).first; };
        // He keeps 15 diamonds in reserve: a cabin for 60 is bought from 75 on. BuyPremium leaves
        // him the same.
        if (!cabin() || !ShopManager::IsPurchasable(*cabin()) || Diamonds() < cabin()->Cost.Price + 15) return false;
        Tap("Shop");
        Tap("VIP cabins");
        return BuyCard([&](Node& card) { return card.name == id; }, [&] { return !ShopManager::IsPurchasable(*cabin()); });
    }
    bool Learn() {
        if (!SkillTreeManager::CanBeginOne()) return false;
        Tap("Skills");
        // The part before the comma waits until the skills are there, and only then are they
        // collected for the loop.
        for (auto& skill : (Until([] { return bool(Node::FindFirst<SkillItemView>()); }), Node::FindAll<SkillItemView>())) {
            Frames(40);
            Touch(*skill->node->Find("Key"));
            Frames(40);
            // A skill that can't be learned shows no such key, so he opens the next one.
            if (!Find("Learn")) continue;
            Tap("Learn");
            if (Until([] { return bool(SkillTreeManager::GetSkillInProgress()); }, 120)) return true;
            // he has too few tokens for this one
        }
        return false;
    }
    // He saves for it as soon as his newest airplane has its cabin, or when it costs less today.
    bool BuyPremium() {
        if (Career().HasPacc()) return false;
        const int64_t now = ShopManager::Now();
        const auto cabin = ShopManager::GetItemById("vip_" + Lower(Career().GetUnlockedAirplanes().back()->AirplaneID)).first;
        for (auto& shelf : ShopManager::OrderedShopCategories())
            for (auto& item : shelf->ShopItems) {
                if (item.Content.clientRewardType != RewardType::PremiumAccount || !ShopManager::IsPurchasable(item)) continue;
                if (item.GetCurrentCost(now).Price + 15 > Diamonds()) continue;
                // At its full price the premium account waits until the cabin for his newest
                // airplane is bought or not to be had. With an offer today it goes first.
                if (!item.HasOffer(now) && cabin && ShopManager::IsPurchasable(*cabin)) continue;
                Tap("Shop");
                Tap(shelf->CategoryName.GetLocalizedText());
                const int before = Diamonds();
                return BuyCard([&](Node& card) { return card.name == item.Id; }, [&] { return Diamonds() < before; });
            }
        return false;
    }
    // One more, for coins that nothing else needs.
    bool BuyBox() {
        // Adds up every exam and airplane that he could get next. With exams for 500 and 700 and
        // an airplane for 3000, a box for 400 is bought only from 4600 coins on.
        int needed = 0;
        for (auto& exam : Career().GetNextAvailableLicenses()) needed += exam->SofCurrencyCost();
        for (auto& airplane : Career().GetNextAvailableAircrafts()) needed += airplane->SofCurrencyCost();
        // Gold is tried before silver. BuyCard can't be used here, as it checks the price against
        // his diamonds.
        for (auto* id : {"gold_box_daily", "silver_box_daily"}) {
            const auto* box = ShopManager::GetItemById(id).first;
            if (!box || !ShopManager::IsPurchasable(*box) || Coins() < box->Cost.Price + needed) continue;
            Tap("Shop");
            Tap("Boxes");
            const int before = Coins(), price = box->Cost.Price;
            if (!TouchPrice([&](Node& card) { return card.name == id; })) return false;
            AgreeToPrice();
            if (!Until([&] { return Coins() < before; }, 600)) return false;
            EXPECT_EQ(before - Coins(), price) << "on day " << day;
            Look();
            return true;
        }
        return false;
    }
    bool CollectSeason() {
        auto* now = FlightPassManager::Instance().FlightPassModel();
        if (!now || !now->UnclaimedLevelsAmount || !OpenMap()) return false;                 // the key there tells how many
        Tap("Pass");
        return TakeFromSeason();
    }
    // Expects the page of the season to be open. CollectSeason gets there by way of the map, while
    // Greet calls this when the page has come up by itself.
    bool TakeFromSeason() {
        Frames(120);
        if (!Find("Collect")) return false;
        Tap(Find("Collect all") ? "Collect all" : "Collect");
        Frames(120);
        Look();
        auto* season = FlightPassManager::Instance().FlightPassModel();
        // Looks at the levels already claimed, so once he has one paid level each later collection
        // counts as well. The number in the diary is that of collections, not of levels.
        const bool paid = season && std::ranges::any_of(season->Levels, [](auto& level) { return level.isPremium && level.isClaimed; });
        if (paid) ++diary.done["levels of the pass"];
        return true;
    }
    bool CollectAchievements() {
        auto waits = [](auto& achievement) { return achievement.hasToCollect && !achievement.IsCompleted(); };
        // Asks the data first, so he doesn't open the page for nothing.
        if (std::ranges::none_of(Career().userAchievements, waits)) return false;
        Touch<TopMenuContent>("Left/Pilot/Achievements");   // its key tells how many
        Frames(60);
        // A row's key is touched for as long as it stays active, and it is asked again after each
        // touch.
        for (auto& row : Node::FindAll<AchievementRow>())
            for (auto key = row->node->Find("Collect"); key && key->Active();) ScrollTo(*key), Touch(*key), Frames(40);
        return Until(Answered);
    }
    bool EmptyVault() {
        if (!VaultManager::Instance().ClaimableCount()) return false;
        Touch<PilotVaultTile>();
        Tap("of the vault");                           // the free part comes first
        if (!Until([] { return bool(Find("Everything")); })) return false;                   // is he sure?
        Frames(40);
        // The label itself isn't the key, so the search goes up to its parent and down again to
        // what can be touched.
        Touch(*Find("Everything")->node->Parent()->GetBelow<Selectable>()->node);
        return Until([] { return !VaultManager::Instance().ClaimableCount(); }, 600);
    }

    // ---- What the yellow key never leads to ---------------------------------------------------------------------------------------------

    bool TapNews(const std::string& words) {
        const auto all = HomeNews::All();
        // The list is asked before he starts to leaf through the news, because waiting for words
        // that never come would cost all eighty turns.
        if (std::ranges::none_of(all, [&](auto& news) { return news.text.find(words) != news.text.npos; })) return false;
        auto next = Node::FindFirst<NewsView>()->node->Find("Next");
        for (int i = 0; i < 80; ++i) {                 // there is much weather, too
            if (auto key = Find(words)) {
                Frames(20);
                Touch(*key->node);
                // The touch has worked when the words disappear. If they stay, he turns to the
                // next news and gets another chance when these come round again.
                if (Until([&] { return !Find(words); }, 60)) return true;
            }
            Frames(10);
            Touch(*next);
        }
        return false;
    }
    // They bring what he was told.
    bool PayPilots() {
        // The news has one wording for a single pilot and another for several. The first that can
        // be tapped ends the call, and Manage comes back for the other, as this wish may be
        // repeated.
        for (auto* words : {"Your pilot is back", "Pilots who are back"}) {
            // The amount is read from the plus sign onward, so numbers before it don't get in.
            // News that begins with these words must therefore contain a plus.
            int told = 0;
            for (auto& news : HomeNews::All())
                if (news.text.starts_with(words)) told = AmountIn(news.text.substr(news.text.find('+')));
            // The balance is read before the tap, so that what arrives can be held against what
            // the news promised, to the coin.
            const int before = Coins();
            if (!TapNews(words)) continue;
            const bool answered = Until(Answered);
            EXPECT_EQ(Coins() - before, told) << "on day " << day;
            return answered;
        }
        return false;
    }
    // Success is measured by the number of pilots who are away, not by the pages that were passed,
    // because a lesson may already have sent one on the way.
    bool SendPilot() {
        auto away = [] { return std::ranges::count_if(Career().userWorkers, [](auto& pilot) { return pilot->IsActive(); }); };
        const auto before = away();
        if (!TapNews("Free pilots")) return false;
        Until([] { return bool(Find("A pilot flies it")); }, 600);
        Look();
        if (away() > before) return true;              // the first time a lesson has led him
        if (!Find("A pilot flies it")) return Note("no route for a pilot, but " + Read()), Picture("no pilot"), false;
        Tap("A pilot flies it");                       // the first brings most
        Frames(40);
        Touch(*Node::FindFirst<FlightPanel>()->Main()->node);            // its words stand on the map, too
        return Until([&] { return away() > before; }, 600);
    }
    bool FlyCharter() {
        auto& fleet = CharterFleetManager::Instance();
        if (!Find("Charter")) return false;
        // The first visit gets him the free airplane, then he returns home so that both cases go
        // on from the same page.
        if (!fleet.GetFirstAirplaneBought()) {
            Tap("Charter");
            Look();
            Tap("Saab 340B");
            Tap("Free");
            if (!Until([&] { return bool(fleet.GetFirstAirplaneBought()); })) return false;
            Frames(60);
            Touch({float(Screen::width) / 3, float(Screen::height) / 2});                    // a moment to remember ends
            Home();
        }
        Tap("Charter");
        if (!Until([] { return bool(Find("Fly")); }, 600)) return false;                     // the tank is empty
        Tap("Fly");
        Frames(60);
        Fly("Start", "charter", 4.5f);
        return !HasFatalFailure();
    }
    // Goes through the tiles in the lobby until one leads to a briefing, and flies that one.
    // Events whose key is inactive are skipped.
    bool FlyEvent() {
        TapTile<LiveOpsEventHomeTile>();
        Look();
        // The tiles are fetched again on each round, after some frames, because he may have left
        // the lobby and come back since. That is also why the loop counts by index and keeps no
        // node.
        for (size_t i = 0; i < (Frames(60), Node::FindAll<LiveOpsEventTile>()).size(); ++i) {
            auto key = Node::FindAll<LiveOpsEventTile>()[i]->node->Find("Key")->Children().at(0);
            if (!key->Active()) continue;
            Touch(*key);
            Until([] { return !ui()->IsContentVisible("EventLobby"); }, 300);
            Frames(60);
            Look();
            auto briefed = [] { return ui()->IsContentVisible("BriefingContentLiveOps"); };
            // Taking the airplane can leave him on the event's page, so the key to fly needs
            // another tap. Three tries cover that without hanging on an event that won't start.
            for (int tries = 0; tries < 3 && !briefed() && ui()->IsContentVisible("LiveOpsEventContent") && Find("Fly"); ++tries) {
                Tap(Find("Take it") ? "Take it" : "Fly");                  // an airplane for nothing
                Until(briefed, 200);
            }
            if (briefed()) return Fly("Start", "events"), !HasFatalFailure();
            // No briefing came of it, so he returns to the lobby, by four steps at most, before
            // the next tile is tried.
            for (int back = 0; back < 4 && !ui()->IsContentVisible("EventLobby"); ++back) Back(), Look();
        }
        return false;
    }
    bool FlyChallenge() {
        // While he is already entered in a challenge there is nothing to begin.
        if (Career().userTournamentSubscriptionData->isSubscribed() || !OpenMap()) return false;
        Tap("Challenge");
        Tap("Fly");                                    // that is who leads, then comes the briefing
        Frames(60);
        Fly("Start", "challenges", 3);
        return !HasFatalFailure();
    }
    bool ChooseColours() {
        if (!TapNews("own colours")) return false;
        Frames(60);
        Touch(*Node::FindFirst<Slider>()->node);
        return true;
    }
    bool FlyFree() {
        if (!OpenMap()) return false;
        Tap("Pass");
        if (!Until([] { return bool(Find("Free flight")); }, 300)) return false;
        Tap("Free flight");
        Frames(60);
        // The key may lead somewhere else than to the free flight. Then he gives up, and since
        // this wish is done only once it succeeds, Manage tries it again on a later round.
        if (!ui()->IsContentVisible("FreeFlightContent")) return false;
        Tap("Fly");
        if (!Until([] { return ui()->IsContentVisible("BriefingContentFreeFlight"); }, 300)) return false;
        Fly("Start", "free");
        return !HasFatalFailure();
    }
    bool JoinClub() {
        TapTile<ClubsTile>();
        if (!Until([] { return !ClubsManager::Searches().empty(); })) return false;
        // Takes a club that anybody can join and that has fewer than 18 members.
        const auto open = std::ranges::find_if(ClubsManager::Searches(), [](auto& found) {
            return found.club.status == ClubStatus::OPEN && found.club.members.size() < 18;
        });
        if (open == ClubsManager::Searches().end()) return false;
        // A copy, because the search that follows replaces the list that open points into.
        const std::string name = open->club.name;
        Type<ClubsSearch>("Find/Field", name);
        Touch<ClubsSearch>("Find/Go");
        Until([&] { return ClubsManager::Searches().front().club.name == name; });
        // The rows may be rebuilt while the results come in, so the row is looked up and touched
        // again until the key to join shows.
        Until([&] {
            if (auto row = Node::FindFirst<ClubsSearchRow>()) Touch(*row->node);
            Frames(20);
            return bool(Find("Join"));
        }, 40);
        Tap("Join");
        Touch<ClubsPopup>("Panel/Keys/Confirm");
        // Only a member can write in the chat, so he checks that he has been taken in first.
        if (!ClubsManager::GetClub()) return false;
        Tap("Chat");
        Type<ClubsChat>("Talk/Write/Field", "Hello everybody!");
        Touch<ClubsChat>("Talk/Write/Send");
        return true;
    }

    // ---- What he hopes for --------------------------------------------------------------------------------------------------------------

    struct Hope {
        int day = 0;
        std::string id;                                // as home has it
        int cameOn = 0;                                // 0: not yet
        FIELDS(day, id, cameOn)
    };
    // Splits an id at its first space into a kind and the rest, which is an airplane, a licence or
    // a number. It is what SeeWhatCameTrue asks each evening about the hopes still open.
    static bool Has(const std::string& id) {
        const std::string kind = id.substr(0, id.find(' ')), what = id.substr(id.find(' ') + 1);
        if (kind == "airplane") return Career().IsAirplaneAvailable(what);
        if (kind == "licence") { auto exam = Career().FindLicense(what); return exam && exam->Passed(); }
        const int number = std::atoi(what.c_str());
        // A quest that can no longer be found counts as fulfilled, as does a level of a season
        // that is over.
        if (kind == "quest") { auto* quest = MissionManager::Instance().GetMissionById(number); return !quest || quest->completed; }
        // The skill that he is still learning counts already.
        if (kind == "skill") return SkillTreeManager::GetSkillsUnlocked() + bool(SkillTreeManager::GetSkillInProgress()) >= number;
        // Kinds that have no line of their own are measured in routes, which leaves the season for
        // the lines below.
        if (kind != "season") return Career().Routes() >= number;
        auto* season = FlightPassManager::Instance().FlightPassModel();
        // The number holds both season and level: 3012 is level 12 of season 3.
        auto* level = season && season->SeasonNumber == number / 1000 ? season->FindLevel(number % 1000) : nullptr;
        return !level || level->isCompleted;
    }
    // Stores the wish that home shows, so that SavedForOthersThan can keep money for it during the
    // day. It must differ from the last one, and having no wish at all ends the run.
    void HopeForSomething() {
        if (!hopes) return;
        const auto wish = HomeWish::Today();
        ASSERT_TRUE(wish) << "nothing is near on day " << day;
        Note("hopes for " + wish->id + ": " + wish->text);
        if (!diary.hopes.empty()) EXPECT_NE(diary.hopes.back().id, wish->id) << "as yesterday, on day " << day;
        diary.hopes.push_back({.day = day, .id = wish->id});
    }
    void SeeWhatCameTrue() {
        // Older hopes are asked as well, so one can come true days later, and cameOn then tells
        // how late it was. It is set once and not changed again.
        for (auto& hope : diary.hopes) if (!hope.cameOn && Has(hope.id)) hope.cameOn = day, Note("has " + hope.id);
    }
    static bool AnExamWaits() {
        auto exam = Career().GetInProgressLicense("");
        return exam && Career().GetRemainingTime(*exam) <= 0;
    }
    // True while the latest hope is one that only more routes can fulfil. Manage then leaves out
    // the other flights, so that those of the day go to the yellow key.
    bool HopesForRoutes() const {
        if (!hopes || diary.hopes.empty() || diary.hopes.back().cameOn) return false;
        const std::string kind = HomeWish{.id = diary.hopes.back().id}.Kind();
        return kind == "level" || kind == "hub" || kind == "pilot";
    }
    // Money that he keeps for what he hopes for, also since yesterday.
    int SavedForOthersThan(const LicenseData& offer) {
        if (!hopes) return 0;
        // Airplanes and licences are put in one list, as both share a type. IsZero tells them
        // apart further down, where the id is built in the form that the hopes have.
        auto wishes = Career().GetNextAvailableLicenses();
        for (auto& airplane : Career().GetNextAvailableAircrafts()) wishes.push_back(airplane);
        for (auto& hope : std::views::reverse(diary.hopes)) {
            // Goes backwards from the newest hope and stops at the first that is too old: on day 5
            // those of days 5 and 4 count, that of day 3 doesn't.
            if (hope.day + 1 < day) break;
            for (auto& wish : wishes) {
                const std::string id = wish->IsZero() ? "airplane " + wish->AirplaneID : "licence " + wish->LicenseID;
                // The newest open hope that is on offer decides alone. If it is the offer itself
                // nothing is kept, otherwise its whole price is.
                if (!hope.cameOn && id == hope.id) return wish->LicenseID == offer.LicenseID ? 0 : wish->SofCurrencyCost();
            }
        }
        return 0;
    }

    // ---- His days -----------------------------------------------------------------------------------------------------------------------

    struct Wish {
        const char* name;
        bool (ThirtyDays::*fulfil)();
        int from, every;                               // days; 0: once is enough, -1: as often as it goes
        // Marks wishes that use up one of the flights of the day, which Manage holds back when
        // there are none left.
        bool flies;
    };
    // Manage goes through these from top to bottom, so the order is one of precedence: returned
    // pilots are paid off before one is sent, and airplanes and exams get the coins before
    // upgrades and boxes do. The names are also the keys in the diary, and a full month must have
    // fulfilled each of them.
    static constexpr Wish Wishes[] = {
        {"a box", &ThirtyDays::OpenBox, 1, 1},
        {"pilots paid off", &ThirtyDays::PayPilots, 1, -1},
        {"a pilot sent", &ThirtyDays::SendPilot, 1, -1},
        {"an airplane", &ThirtyDays::BuyAirplane, 1, -1},
        {"an exam", &ThirtyDays::Study, 1, -1},
        {"a skill", &ThirtyDays::Learn, 1, 1},
        {"the vault", &ThirtyDays::EmptyVault, 1, 1},
        {"the season", &ThirtyDays::CollectSeason, 1, 1},
        {"achievements", &ThirtyDays::CollectAchievements, 1, 1},
        {"a club", &ThirtyDays::JoinClub, 2, 0},
        {"a premium account", &ThirtyDays::BuyPremium, 2, 1},
        {"an event", &ThirtyDays::FlyEvent, 2, 2, true},
        {"a charter flight", &ThirtyDays::FlyCharter, 3, 2, true},
        {"a free flight", &ThirtyDays::FlyFree, 4, 0, true},
        {"a challenge", &ThirtyDays::FlyChallenge, 5, 2, true},
        {"own colours", &ThirtyDays::ChooseColours, 6, 0},
        {"an upgrade", &ThirtyDays::UpgradeAirplane, 3, 1},
        {"a paint", &ThirtyDays::PaintAirplane, 10, 0},
        {"a cabin", &ThirtyDays::BuyCabin, 4, 1},
        {"a box for coins", &ThirtyDays::BuyBox, 5, 1},
    };
    void Manage() {
        for (auto& wish : Wishes) {
            // An event comes on days 2, 4 and 6, but with hopes on days 2, 6 and 10. Doubling
            // leaves 0 as it is and a negative value negative, so their meanings stay.
            const int every = wish.every * (hopes && wish.flies ? 2 : 1);        // three flights a day leave less time for others
            // Leaves out what comes too early, what isn't due today, and what was to be done once
            // and has been. Only a success is counted, so a wish of the last kind is tried on each
            // round until it works.
            if (day < wish.from || (every > 0 && (day - wish.from) % every) || (!every && diary.done[wish.name])) continue;
            if (wish.flies && (FlownToday() >= most || HopesForRoutes() || AnExamWaits())) continue;
            // A wish without limit is still tried four times at most in one round, and the first
            // that comes to nothing ends it.
            for (int times = 0; times < (wish.every < 0 ? 4 : 1); ++times) {
                // Wishes leave him wherever they end, so each one begins from home.
                Home();
                if (HasFatalFailure()) return Note(std::string("never came home before ") + wish.name), Picture("lost");
                if (!(this->*wish.fulfil)()) break;
                ++diary.done[wish.name];
                if (!wish.every) Note(wish.name), Picture(wish.name);
            }
            if (HasFatalFailure()) return;
        }
        Home();
    }
    // Gathers popups, waiting news and today's wish, and asks that at least one of them wasn't
    // there yesterday.
    void Greet() {
        auto greeted = Look();
        Frames(120);                                   // one comes after the other
        for (auto& more : Look()) greeted.push_back(more);
        if (ui()->IsContentVisible("FlightPassMainScreen")) greeted.push_back("the season"), TakeFromSeason();
        Home();
        for (auto& news : HomeNews::All()) if (news.waits) greeted.push_back(news.text);
        if (auto wish = HomeWish::Today(); wish && hopes) greeted.push_back(wish->text);
        std::string all;
        for (auto& words : greeted) all += (all.empty() ? "" : " | ") + words;
        Note("is greeted by: " + all);
        // Must come after the note, which prints the numbers. The texts are stored without digits
        // as well, so tomorrow's are compared in the same form.
        for (auto& words : greeted) std::erase_if(words, [](char c) { return std::isdigit(c); });         // other numbers are no news
        const bool isNew = std::ranges::any_of(greeted, [&](auto& words) { return std::ranges::count(diary.greetings, words) == 0; });
        EXPECT_TRUE(isNew) << "nothing new on day " << day;
        diary.greetings = greeted;
        Picture(Format("day {0}", day));
        EXPECT_TRUE(QuickFlightManager::Preview()) << "nothing is next on day " << day;
    }
    int Flown() {
        int all = 0;
        for (auto& [what, count] : diary.flown) all += count;
        return all;
    }
    // The diary counts since the first day, so today is the difference to the sum that Live took
    // in the morning.
    int FlownToday() { return Flown() - flownBefore; }
    // For less than two minutes he begins no flight.
    void Play(float until) {
        // The limit is for beginning: with 25 minutes he starts nothing from minute 23 on, but a
        // flight that has begun may go beyond. Five steps in a row without result end the session,
        // and each success starts that count again.
        for (int idle = 0; minutes + 2 < until && FlownToday() < most && idle < 5 && !HasFatalFailure();)
            idle = FollowTheKey() ? 0 : idle + 1;
        // One completed quest is enough to mark its set, and the mark stays 1 however many there
        // are. Live asks for these three names at the end of the month.
        for (auto set : {MissionDurationType::Daily, MissionDurationType::Weekly, MissionDurationType::Monthly})
            for (int id : MissionManager::Instance().GetMissionsByDuration(set))
                if (MissionManager::Instance().GetMissionById(id)->completed) diary.done[Format("{0} quests", Name(set))] = 1;
    }

    // What simulate.py means him to have by an evening.
    struct Evening {
        int level = 0, routes = 0;
        Books books;
        FIELDS(level, routes, books)
    };
    // The parameter hides the member of the same name. Here it is the number of days to plan, not
    // that of flights.
    void Compare(int most) {
        // The plan is made once for the whole run, by the first evening that asks for it, and
        // holds one entry for each day.
        if (plan.empty()) {
            FILE* told = popen(Format("python3 -B content/backend/simulate.py {0} --evenings {1}", most, kind).c_str(), "r");
            std::string all;
            for (int c; (c = fgetc(told)) != EOF;) all += char(c);
            pclose(told);
            plan = ParseJson<std::vector<Evening>>(all);
        }
        ASSERT_LE(size_t(day), plan.size());
        // The plan begins with day 1 at index 0.
        const auto& planned = plan[size_t(day - 1)];
        const int earned = Sum(diary.books.earned, &Money::coins), meant = Sum(planned.books.earned, &Money::coins);
        Note(Format("level {0} ({1}), routes {2} ({3}), coins earned {4} ({5})", Career().Level(), planned.level, Career().Routes(),
                    planned.routes, earned, meant));
        Print("coins earned", &Money::coins, diary.books.earned, planned.books.earned);
        Print("coins spent", &Money::coins, diary.books.spent, planned.books.spent);
        Print("diamonds earned", &Money::diamonds, diary.books.earned, planned.books.earned);
        Print("diamonds spent", &Money::diamonds, diary.books.spent, planned.books.spent);
        Print("points earned", &Money::points, diary.books.earned, planned.books.earned);
        Print("points spent", &Money::points, diary.books.spent, planned.books.spent);
        // The tables are printed each evening, but only every tenth day is judged. A planned level
        // of 20 then allows 16 to 24.
        if (day % 10) return;
        EXPECT_NEAR(Career().Level(), planned.level, planned.level / 5.f) << "on day " << day;
        EXPECT_NEAR(Career().Routes(), planned.routes, planned.routes / 5.f) << "on day " << day;
        constexpr float contract = 800;                // one more or less is luck
        // The margin is a fifth plus one contract: of 10000 planned coins he may be 2800 off in
        // either direction.
        EXPECT_NEAR(earned, meant, meant / 5.f + contract) << "on day " << day;
    }

    // All that must outlast a restart is in here, as Keep writes it and Begin reads it. A new
    // member has to go into FIELDS, too. Live also copies it each morning, to see what the day has
    // added.
    struct Diary {
        OrderedMap<std::string, int> flown, done;
        std::vector<std::string> greetings;            // of yesterday
        std::string evening;                           // what he did then
        Books books;
        std::vector<Hope> hopes;
        int64_t keptAt = 0;                            // Unix seconds of the device
        FIELDS(flown, done, greetings, evening, books, hopes, keptAt)
    };
    // Another folder is another player, so he goes on in a copy. The game writes on meanwhile, and a file may get its final name.
    static void Copy(const std::string& from, const std::string& to) {
        std::error_code error;
        // A file that vanishes during the copying makes the whole copy begin again from an empty
        // folder. It gives up only when the source itself is gone, or for another error, and then
        // the assertion reports it.
        do {
            std::filesystem::remove_all(to);
            std::filesystem::create_directories(to);
            std::filesystem::copy(from, to, std::filesystem::copy_options::recursive, error);
        } while (error == std::errc::no_such_file_or_directory && std::filesystem::exists(from));
        ASSERT_FALSE(error) << from << ": " << error.message();
    }
    // On the first day of a season and of the calendar of events, as in simulate.py.
    static void BeginTheSeason() {
        LocalBackend host;
        const auto& events = EventCalendar::Of(host.titles);
        const int64_t turn = events.every * Day;
        // Skips the rest of the current turn and twelve hours more. If a turn had 14 days and 3 of
        // them had passed, that would be 11 and a half days. Exactly at a turn the next whole one
        // is skipped.
        host.SkipTime(turn - (host.Now() - events.from) % turn + 12 * 3600);
    }
    // He comes at this hour, however long the machine took for his last flights.
    void ComeAt(int hour) {
        // Seconds until that hour comes next on the server's clock: at 13 o'clock there are six
        // hours left until 19. At the hour itself it is a whole day, not 0.
        auto left = [=] { return int(Day - (Host().Now() - hour * 3600) % Day); };
        Later(left());
        // Just after the hour almost a full day is left. Less than half a day means that the clock
        // was set during the wait, so he waits once more.
        if (left() < Day / 2) Later(left());           // a month that goes on sets its clock right in its first night
    }
    void Begin() {
        const char *month = std::getenv("MONTH"), *from = std::getenv("FROM");
        // Going on needs both variables. With only one of them, or none, he starts from the
        // beginning and goes through the lesson.
        if (!month || !from) return BeginTheSeason(), LearnToFly();
        day = std::atoi(from);
        // He plays in a folder of his own, so the morning that was kept stays as it was and can be
        // used again.
        Copy(Format("{0}/{1}", month, day), std::string(month) + "/now");
        Files::SetHome(std::string(month) + "/now");
        // Can be read only after the home folder has been set. Without a diary he starts with an
        // empty one.
        FromJson(Files::ReadText(Files::Path("diary.json")).value_or("{}"), diary);
        // The game's clock is put back to the moment of the copy before the first scene loads, so
        // that to the game no time seems to have passed.
        Time::utc = DateTime::FromUnix(double(diary.keptAt));
        Scenes::Load("First");
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    }
    // Called before anything happens on a day, so FROM with that number finds the morning
    // untouched. The diary and preferences are written first, as the copy takes what is on disk.
    void Keep() {
        diary.keptAt = DeviceTime();
        Files::Write(Files::Path("diary.json"), ToJson(diary));
        Preferences::Save();
        const char* month = std::getenv("MONTH");
        if (!month) return;

        const std::string home = Files::Home(), kept = Format("{0}/{1}", month, day);
        Copy(home, kept);
        Files::SetHome(kept);                          // who plays there by hand finds this very morning: his clock isn't that of the tests
        // Moves the clock of the copy by the time that the game is ahead of the device. This is
        // done in the copy's folder, so the game that is running keeps its own time.
        LocalBackend().SkipTime(int64_t(DateTime::UtcNow().Unix()) - diary.keptAt);
        // Without this the game would write on into the copy of the morning.
        Files::SetHome(home);
    }
    static int64_t DeviceTime() {
        return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
    }

    static constexpr int Day = 86400;                  // seconds
    const char* kind = "regular";                      // of the plan's players
    int most = 99;                                     // flights a day
    bool hopes = false;                                // he goes for what home reminds him of
    // The sum of flights up to this morning, which FlownToday subtracts.
    int day = 1, flownBefore = 0;                      // today
    float minutes = 0;                                 // of today
    Diary diary;
    std::vector<Evening> plan;

    void Live() {
        const int days = std::getenv("DAYS") ? std::atoi(std::getenv("DAYS")) : 30;
        // After a full run day is one more than the number of days, and the test with three
        // flights counts on that.
        for (Begin(); day <= days && !HasFatalFailure(); ++day) {
            Keep();
            Greet();
            HopeForSomething();
            if (HasFatalFailure()) return;
            const float minutesToday = day == 1 ? 54 : 25;                   // the first evening is a long one
            flownBefore = Flown();
            // A copy, since the diary changes all day and DoneSince needs both states.
            const Diary morning = diary;
            if (hopes && AnExamWaits()) FollowTheKey();                      // then there is time for other flights, too
            // Wishes come before the yellow key, so flights for them take their minutes from what
            // Play has left.
            Manage();
            if (!hopes) {                              // he comes at noon, too
                // The minutes aren't set back at noon. This goes up to 12.5 of 25, and the later
                // call from there to the full time.
                Play(minutesToday / 2);
                if (HasFatalFailure()) return Picture("stuck");
                ComeAt(19), Look();
                Manage();
            }
            Play(minutesToday);
            if (HasFatalFailure()) return Picture("stuck");
            // By now his flights are mostly used up, but what they have brought can still be
            // collected and spent.
            if (hopes) Look(), Manage();
            Home();
            // Comes after the last purchases and before the summary, so that a hope fulfilled
            // today is dated today.
            SeeWhatCameTrue();
            CompareWithYesterday(DoneSince(morning));
            TellOfTheEvening();
            Compare(days);
            ComeAt(12);
            minutes = 0;
        }
        if (days < 30 || hopes || HasFatalFailure()) return;                 // nobody does everything in three flights a day
        for (auto& wish : Wishes) EXPECT_TRUE(diary.done[wish.name]) << wish.name;
        for (auto* more : {"levels of the pass", "Daily quests", "Weekly quests", "Monthly quests"}) EXPECT_TRUE(diary.done[more]) << more;
    }
    // Whatever has come to him by itself counts as well.
    std::string DoneSince(Diary morning) {
        // The morning is taken by value, because looking up a name that it lacks adds it with 0.
        // With 12 contracts in the morning and 15 now, this tells of 3.
        std::string all;
        for (auto counts : {&Diary::flown, &Diary::done})
            for (auto& [what, count] : diary.*counts)
                if (const int times = count - (morning.*counts)[what]) all += Format("{0} {1}, ", times, what);
        return all;
    }
    // The text of the evening is stored in the diary, so the comparison also works on the first
    // evening after a restart. Only the player with hopes must not have two alike.
    void CompareWithYesterday(const std::string& done) {
        if (hopes) EXPECT_NE(done, diary.evening) << "two evenings are alike, on day " << day;
        diary.evening = done;
    }
    void TellOfTheEvening() {
        Picture(Format("evening {0}", day));
        std::string flights, things;
        // These are totals since the first day, other than those in DoneSince.
        for (auto& [what, count] : diary.flown) flights += Format("{0} {1}, ", count, what);
        for (auto& [what, count] : diary.done) things += Format("{0} {1}, ", count, what);
        const auto goal = Career().GetNextObjective();
        Note(Format("level {0}, {1} airplanes, {2} routes, {3} coins, {4} diamonds, {5} points; {6} in {7} routes", Career().Level(),
                    Career().GetUnlockedAirplanes().size(), Career().Routes(), Coins(), Diamonds(), Career().Balance(CurrencyType::PP),
                    goal.label, goal.routes - Career().Routes()));
        Note(flights + things);
    }
};

TEST_F(ThirtyDays, DISABLED_ByTaps) { Live(); }

TEST_F(ThirtyDays, DISABLED_OfThreeFlights) {
    // The plan and the limits depend on these three, so they are set before Live begins.
    kind = "casual";
    most = 3;
    hopes = true;
    Live();
    std::string late;
    int soon = 0, all = 0;
    for (auto& hope : diary.hopes) {
        // After thirty days day is 31, so the hope of the last day is left out: it had one
        // evening, and the others had at least two.
        if (hope.day + 1 >= day) continue;
        ++all;
        // A hope of day 4 is in time if it came true on day 4 or 5. One that came later or not at
        // all is named in the message.
        if (hope.cameOn && hope.cameOn <= hope.day + 1) ++soon; else late += Format("{0} on day {1}, ", hope.id, hope.day);
    }
    // Of 29 hopes 27 must have come true in time, as nine tenths are 26.1.
    EXPECT_GE(soon, all * 0.9) << "hopes that came true within two days, of " << all << "; not " << late;
}
