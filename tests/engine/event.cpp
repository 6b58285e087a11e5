/*
 * Raises events at components that write what they hear into a string, so one comparison shows
 * which handlers ran, how often and in what order. Destruction works in two steps, Destroy and
 * then the end of the frame, and the tests look on both sides of it. The last part holds destroyed
 * objects through Ref, also by an interface and as a key in maps.
 */
#include "engine/core/event.h"
#include "world_test.h"
using namespace engine;

namespace {
struct Ear : Component {
    std::string heard;
    Event<std::string>* event = nullptr;
    void Hear(std::string s) { heard += s; }
    void HearTwice(const std::string& s) { heard += s + s; }
    // Changes the list while it is being raised: Hear moves to the back and HearTwice joins, so a
    // raise over the live list would give another text than one over a snapshot.
    void Swap(std::string) { event->Remove(this, &Ear::Hear); event->Add(this, &Ear::Hear); event->Add(this, &Ear::HearTwice); }
    void Throw(std::string) { throw std::runtime_error("deaf"); }
};
COMPONENT(Ear)
struct Speaker : Component { Event<> said; void Say() {} };
COMPONENT(Speaker)

struct EventTest : WorldTest {
    Ear& a = Node::Make("a").Add<Ear>();
    Ear& b = Node::Make("b").Add<Ear>();
    Event<std::string> event;
};
TEST_F(EventTest, CallsInOrderOncePerMethodAndSkipsTheDead) {
    // The second Hear of a is a duplicate and adds no call: x from Hear and xx from HearTwice make
    // xxx.
    event.Add(&a, &Ear::Hear); event.Add(&a, &Ear::HearTwice); event.Add(&a, &Ear::Hear); event.Add(&b, &Ear::Hear);
    event("x");
    EXPECT_EQ(a.heard, "xxx"); EXPECT_EQ(b.heard, "x");
    event.Remove(&a, &Ear::HearTwice);
    b.node->Destroy();
    event("y");
    EXPECT_EQ(b.heard, "xy");                             // still there until the end of the frame
    Frames(1);
    event("z");
    EXPECT_EQ(a.heard, "xxxyz");
}
TEST_F(EventTest, RaisesOverASnapshot) {
    a.event = &event;
    event.Add(&a, &Ear::Swap); event.Add(&a, &Ear::Hear);
    event("1");
    EXPECT_EQ(a.heard, "1");
    // The first raise ran the old list, Swap and Hear. Now HearTwice is in it too, so 2 and 22
    // follow the 1.
    event("2");
    EXPECT_EQ(a.heard, "1222");
}
TEST_F(EventTest, OnceRunsForADestroyedOwnerAndKeepsItsMemory) {
    event.Once(&a, &Ear::Hear);
    event.Once(&a, [this](std::string s) { a.heard += "L" + s; });
    a.node->Destroy();
    Frames(1);
    EXPECT_FALSE(a.Alive());
    // The waiting one-shots keep the memory of a, which is why a.heard may still be read after the
    // frame.
    EXPECT_EQ(world.Corpses(), 1u);
    event("2"); event("3");
    EXPECT_EQ(a.heard, "2L2");
    Frames(1);
    EXPECT_EQ(world.Corpses(), 0u);

    auto& speaker = Node::Make("speaker").Add<Speaker>();  // a one-shot on its own event must not keep it for ever
    speaker.said.Once(&speaker, &Speaker::Say);
    speaker.node->Destroy();
    Frames(1);
    EXPECT_EQ(world.Corpses(), 0u);
}
TEST_F(EventTest, AnErrorReachesTheRaiserOrEndsOnlyItsHandler) {
    event.Add(&a, &Ear::Throw); event.Add(&b, &Ear::Hear);
    // A plain raise stops at the first error, so b hears nothing; Safely goes on to b and logs the
    // error under the given name.
    EXPECT_THROW(event("x"), std::runtime_error);
    EXPECT_EQ(b.heard, "");
    event.Safely("Radio", "y");
    EXPECT_EQ(b.heard, "y");
    EXPECT_TRUE(Logged("Radio: deaf"));
}
struct Manager : Object { int calls = 0; void On() { ++calls; } };       // an owner that is no component
TEST_F(EventTest, AnOwnerOnTheStackTakesItsHandlersAlong) {
    // Once for a method that is already added makes no second call. When m goes out of scope a
    // fresh Once is waiting, and the last raise must not reach it.
    Event<> e;
    { Manager m; e.Add(&m, &Manager::On); e.Once(&m, &Manager::On); e(); EXPECT_EQ(m.calls, 1); e.Once(&m, &Manager::On); }
    e();
}

struct Listener { virtual ~Listener() = default; virtual int Answer() = 0; };
struct Talker : Component, Listener { int Answer() override { return 42; } };
COMPONENT(Talker)
struct RefTest : WorldTest {};
TEST_F(RefTest, ReadsNullAfterDestructionEvenThroughAnInterface) {
    Node& n = Node::Make("n");
    Ref<Talker> talker = &n.Add<Talker>();
    Ref<Listener> listener = talker;
    EXPECT_EQ(listener->Answer(), 42);
    EXPECT_TRUE(listener == n.Get<Listener>());
    // The keys go in while the talker lives. Their hash and order must not change when it dies, or
    // the lookups below would miss them.
    std::unordered_map<Ref<Talker>, int> map{{talker, 1}};
    std::map<Ref<Talker>, int> ordered{{talker, 1}};
    n.Destroy();
    EXPECT_TRUE(talker);
    Frames(1);
    EXPECT_FALSE(talker); EXPECT_TRUE(listener == nullptr); EXPECT_TRUE(talker == Ref<Talker>());
    EXPECT_EQ(map.count(talker), 1u); EXPECT_EQ(ordered.erase(talker), 1u);        // a dead key can still be cleared away
    try {
        talker->Answer();
        FAIL();
    } catch (const std::exception& e) { EXPECT_STREQ(e.what(), "Talker was used, but it is destroyed or was never set"); }
}
}  // namespace
