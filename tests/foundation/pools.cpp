#include "../engine/world_test.h"
#include "foundation/collections/object_pooler_auto_resize.h"
#include "foundation/scene/scene_object_pool.h"
using namespace game;

namespace {

struct Pin : Component {};
COMPONENT(Pin)

struct Pools : WorldTest {
    Node& pin = Node::Make("Pin");
    Node& map = Node::Make("Map");
    Pools() { pin.Add<Pin>(); }
};
TEST_F(Pools, HandOutHiddenObjectsAndGrow) {
    struct Disposer : ISceneObjectDisposer { int calls = 0; void Dispose(Node&) override { ++calls; } };
    auto disposer = std::make_shared<Disposer>();
    SceneObjectPool pool(&pin, &map, 2, disposer);
    EXPECT_EQ(map.Children().size(), 2u); EXPECT_FALSE(map.Children()[0]->Active());
    auto a = pool.Get(), b = pool.Get();
    EXPECT_TRUE(a->Active()); EXPECT_TRUE(pool.IsSceneObjectBusy(*a));
    pool.Get(); EXPECT_EQ(map.Children().size(), 4u);
    pool.Free(*a); EXPECT_FALSE(pool.IsSceneObjectBusy(*a)); EXPECT_FALSE(a->Active()); EXPECT_EQ(disposer->calls, 1);
    EXPECT_EQ(pool.Get(), a);
    pool.Clear(); EXPECT_FALSE(b->Active()); EXPECT_EQ(disposer->calls, 1);
    while (pool.Get() != b) {}
}
TEST_F(Pools, GrowByTheirPolicy) {
    using enum SceneObjectPool::PoolResizePolicy;
    for (auto [policy, start, grown] : {std::tuple{CONST, 2, 34}, {QUADRATIC, 3, 9}, {QUADRATIC, 1, 1}, {LINEAR, 0, 0}}) {
        map.Clear();
        SceneObjectPool pool(&pin, &map, start, {}, policy);
        for (int i = 0; i < start; ++i) pool.Get();
        EXPECT_EQ(bool(pool.Get()), grown > start); EXPECT_EQ(int(map.Children().size()), grown);
        EXPECT_EQ(Logged("No Free SceneObject in pool"), grown == start);
    }
}
TEST_F(Pools, SkipObjectsThatSomebodyDestroyed) {
    SceneObjectPool pool(&pin, &map);
    map.Children()[1]->Destroy(); Frames(1);
    EXPECT_EQ(pool.Get(), map.Children()[0]); EXPECT_TRUE(Logged("destroyed"));
}
TEST_F(Pools, AutoResizingOnesTellTheirOwner) {
    ObjectPoolerAutoResize<Pin> pool(pin.Get<Pin>(), &map), none({}, &map);
    std::string log;
    pool.OnCreate.Add(nullptr, [&](Pin&) { log += 'c'; }); pool.OnTake.Add(nullptr, [&](Pin&) { log += 't'; });
    pool.OnRelease.Add(nullptr, [&](Pin&) { log += 'r'; });
    auto a = pool.TakeFromPool(), b = pool.TakeFromPool();
    pool.ReleaseToPool(*a); pool.ReleaseToPool(*b);
    EXPECT_EQ(pool.TakeFromPool(), a); EXPECT_EQ(log, "ctctrrt"); EXPECT_EQ(a->node->Parent(), &map);
    EXPECT_FALSE(none.TakeFromPool());
}

}  // namespace
