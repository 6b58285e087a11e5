/*
 * Tests the event bus and the logger. An EventHandler puts added and removed listeners aside until
 * the next Handle, while clearing acts on those already taken over; the bus tests build on this
 * difference. EventsManager keeps a channel per value type. The logger tests catch lines through
 * the global logSink.
 */
#include "../engine/world_test.h"
#include "foundation/events_manager.h"
#include "foundation/logger.h"
using namespace game;

namespace {

// ---- the event bus ------------------------------------------------------------------------------------------------
struct Radio : Object {
    std::string heard;
    std::function<void()> also;                       // while hearing it
    // The hook is emptied before it is called, so it runs once, and a nested Handle that gets back
    // here doesn't start it again.
    void Hear(const std::string& s) { heard += s; if (also) std::exchange(also, {})(); }
    void Echo(const std::string& s) { heard += "(" + s + ")"; }
};
struct EventBus : testing::Test {
    Radio a, b;
    EventHandler<std::string> news;
};
TEST_F(EventBus, ChangesCountFromTheNextHandleOn) {
    news.AddListener({&a, &Radio::Hear}); news.AddListener({&a, &Radio::Hear}); news.AddListener({&b, &Radio::Hear});
    news.RemoveListener({&b, &Radio::Hear});
    // Both changes wait: a still hears 1 a second time, and Count stays 2. At the next Handle one
    // of a's two registrations goes and b's echo comes in.
    a.also = [&] { news.AddListener({&b, &Radio::Echo}); news.RemoveListener({&a, &Radio::Hear}); };
    news.Handle(std::string("1")); EXPECT_EQ(a.heard, "11"); EXPECT_EQ(b.heard, "");
    EXPECT_EQ(news.Count(), 2);
    news.Handle(std::string("2")); EXPECT_EQ(a.heard, "112"); EXPECT_EQ(b.heard, "(2)");
    EXPECT_EQ(news.Recent(), "2");
}
TEST_F(EventBus, SetListenerTakesThePlaceOfTheOnesAlreadyThere) {
    news.AddListener({&a, &Radio::Hear}); news.Handle(std::string("1"));
    news.AddListener({&a, &Radio::Echo});             // still waiting, so it stays
    news.SetListener({&b, &Radio::Hear});
    news.Handle(std::string("2"));
    EXPECT_EQ(a.heard, "1(2)"); EXPECT_EQ(b.heard, "2");
    // The new Hear is still waiting, so clearing takes Echo and b's listener, and a hears 3.
    news.AddListener({&a, &Radio::Hear}); news.RemoveAllListeners(); news.Handle(std::string("3"));
    EXPECT_EQ(a.heard, "1(2)3"); EXPECT_EQ(b.heard, "2");
}
TEST_F(EventBus, AFailingOrChangedDeliveryIsNotRecent) {
    news.AddListener({&a, &Radio::Hear}); news.AddListener({&b, &Radio::Hear});
    a.also = [] { throw std::runtime_error("deaf"); };
    EXPECT_THROW(news.Handle(std::string("1")), std::runtime_error);
    a.also = [&] { news.RemoveAllListeners(); };
    // The listeners were cleared during the delivery, which Handle reports with logic_error
    // instead of going on to b.
    EXPECT_THROW(news.Handle(std::string("2")), std::logic_error);
    EXPECT_EQ(b.heard, ""); EXPECT_EQ(news.Recent(), "");
    news.AddListener({&a, &Radio::Hear}); news.AddListener({&b, &Radio::Hear});
    // The inner Handle finishes within a's turn, so b hears "in" before 3. The outer one finishes
    // last and sets Recent.
    a.also = [&] { news.Handle(std::string("in")); };                    // changes nothing, so both finish
    news.Handle(std::string("3"));
    EXPECT_EQ(a.heard, "123in"); EXPECT_EQ(b.heard, "in3"); EXPECT_EQ(news.Recent(), "3");
}
TEST_F(EventBus, ManagerKeepsAChannelForEachType) {
    EventsManager events;
    events.AddListener<std::string>({&a, &Radio::Hear});
    int sum = 0;
    events.AddListener<int>({&a, [&](int n) { sum += n; }});
    events.Handle(std::string("x")); events.Handle(4); events.Handle(typeid(int), 5);
    EXPECT_EQ(a.heard, "x"); EXPECT_EQ(sum, 9); EXPECT_EQ(events.GetRecentValue<int>(), 5); EXPECT_EQ(events.GetRecentValue<float>(), 0);
    // 5.0 is a double; the value must have exactly the channel's type and isn't converted.
    EXPECT_THROW(events.Handle(typeid(int), 5.0), std::bad_any_cast);
    a.also = [&] { events.RemoveAllListeners(); };                       // from inside: the channel lives to the end of the call
    EXPECT_THROW(events.Handle(std::string("y")), std::logic_error);
    // The channels went along with their listeners, so there is none left for int.
    EXPECT_THROW(events.Handle(typeid(int), 5), std::out_of_range);
}
TEST(Callbacks, InvokeSafeSkipsWhatIsNone) {
    std::function<void(int)> none, add;
    int sum = 0;
    InvokeSafe(none, 1);
    add = [&](int n) { sum += n; };
    InvokeSafe(add, 2);
    Event<int> event; InvokeSafe(event, 3);
    EXPECT_EQ(sum, 2);
}

// ---- the logger ---------------------------------------------------------------------------------------------------
struct IContractLike { virtual ~IContractLike() = default; };
struct SkillTree : Object { void Say() { LogInfo(this, "hi"); } };
// Has both a tagged base class and a tagged interface; the base class wins.
struct Branch : SkillTree, IContractLike {};
struct Deal : Object, IContractLike {};
// Its own blank tag beats the interface's and leaves the line without a tag.
struct Silent : Deal {};
struct Helpers {};
LOG_SETTINGS(SkillTree, "SkillTree")
LOG_SETTINGS(IContractLike, "Analytics", "#f7ff87")
LOG_SETTINGS(Silent, " ")

struct Log : testing::Test {
    std::vector<std::pair<Severity, std::string>> lines;
    Log() { Logger::Level = Logs::Level::Verbose; logSink = [this](Severity s, const std::string& line) { lines.emplace_back(s, line); }; }
    // Sink and level are global, and the sink points to this fixture, so both are put back before
    // it is gone.
    ~Log() override { logSink = {}; Logger::Level = Logs::Level::Verbose; }
};
TEST_F(Log, TagComesFromTheRealClassItsBasesOrItsInterfaces) {
    Branch branch; Deal deal; Silent silent; Radio radio;
    branch.Say();
    LogWarning(&deal, "a"); LogError(&silent, "b"); LogInfo(&radio, "c"); LogVerbose(typeid(Helpers), "d");
    // Verbose lines reach the sink as Info.
    EXPECT_EQ(lines, (decltype(lines){{Severity::Info, "[SkillTree] → hi"}, {Severity::Warning, "[Analytics] → a"},
                                      {Severity::Error, "b"}, {Severity::Info, "[Generic] → c"}, {Severity::Info, "[Generic] → d"}}));
}
TEST_F(Log, DropsWhatIsBelowTheLevel) {
    Logger::Level = Logs::Level::Warning;
    LogInfo(typeid(Helpers), "no"); LogError(typeid(Helpers), "yes");
    EXPECT_EQ(lines.size(), 1u);
    // An unknown level throws rather than being written or dropped.
    EXPECT_THROW(Logger::Log(typeid(Helpers), Logs::Level(9), "?"), std::out_of_range);
}

}  // namespace
