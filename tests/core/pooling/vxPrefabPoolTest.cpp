/*
 * Tests a component that keeps named pools of instances copied from a template object. A pool is
 * added and looked up by name, Spawn hands out an instance through the pool's identifier, and
 * Despawn takes it back, at once or after a delay. Other tests cover culling, deletion and reset
 * of pools, and loading them from a scene. Delays are stepped through with fixed frame lengths,
 * and checks on destroyed instances run a frame first.
 */
#include "core/pooling/vxPrefabPool.h"

#include "platform/data/Resources.h"
#include "platform/objects/Time.h"
#include "tests/AllocationCount.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <filesystem>
#include <fstream>

namespace {

using namespace Zephrun;
using Behaviour = vxPrefabPool::PoolProperties::Behaviour;
using enum vxPrefabPool::SpawnState;

// Called whenever an instance with a CreationHook is created.
std::function<void()> s_onCreate;
class CreationHook : public Component {
    REFLECTED
protected:
    void OnCreate() override {
        // Calling an empty std::function would throw, and the hook is added to the template before
        // a function is set.
        if (s_onCreate) s_onCreate();
    }
};
DESCRIBE(CreationHook, Component)

class Pools : public EngineTest {
protected:
    vxPrefabPool::PoolIdentifier Add(const std::string& name, int initial, Behaviour behaviour = {},
                                     int maximum = 0) {
        vxPrefabPool::PoolProperties properties;
        properties.m_poolName = name;
        properties.m_prefab = &m_template;
        properties.m_initialSize = initial;
        properties.m_maximumSize = maximum;
        properties.m_behaviour = behaviour;
        properties.m_cullSize = 1;
        m_pools.AddPool(properties);
        // Fetches the identifier by name, so tests that use this helper also cover the lookup.
        return m_pools.GetPool(name);
    }

    Object& m_template = Object::Make("template");
    vxPrefabPool& m_pools = Object::Make("pools").Add<vxPrefabPool>();
};

TEST_F(Pools, SpawnFreeInstancesAndGrowOnlyIfAllowed) {
    const auto bees = Add("Bees", 2);
    Object* first = m_pools.Spawn(bees);
    Object* second = m_pools.Spawn(bees);
    EXPECT_EQ(first->Name(), "Bees (via 'pools')");
    EXPECT_TRUE(first->IsActive());
    // Both instances are in use and the pool may not grow, so the result is null.
    EXPECT_EQ(m_pools.Spawn(bees), nullptr);

    Object& user = Object::Make("user");
    second->SetParent(&user);
    EXPECT_TRUE(m_pools.Despawn(second));
    EXPECT_TRUE(m_pools.Despawn(first));
    EXPECT_TRUE(m_pools.Despawn(first)); // a second despawn must not free it twice
    EXPECT_FALSE(second->IsActive());
    // Despawning also takes the instance back from the parent that its user gave it.
    EXPECT_EQ(second->Parent(), &m_pools.Owner());
    // The instance that was despawned last is handed out first.
    EXPECT_EQ(m_pools.Spawn(bees), first);
    EXPECT_EQ(m_pools.Spawn(bees), second);
    EXPECT_EQ(m_pools.Spawn(bees), nullptr);

    const auto crabs = Add("crabs", 0, Behaviour::ExpandIfFull);
    EXPECT_NE(m_pools.Spawn(crabs), m_pools.Spawn(crabs));
    // A maximum of 1 lets an empty pool grow to one instance even without ExpandIfFull.
    const auto springs = Add("springs", 0, {}, 1);
    EXPECT_TRUE(m_pools.Spawn(springs));
    EXPECT_FALSE(m_pools.Spawn(springs));
    // Refused because the instance belongs to another pool. Objects from no pool and null are
    // refused as well.
    EXPECT_FALSE(m_pools.Despawn(crabs, first));
    EXPECT_FALSE(m_pools.Despawn(&user));
    EXPECT_FALSE(m_pools.Despawn(nullptr));
    // The whole name must match, but its case does not matter.
    EXPECT_FALSE(m_pools.GetPool("bee"));
    EXPECT_EQ(m_pools.GetPool("BEES").Index(), 0);
}

TEST_F(Pools, ReuseTheOldestInstanceWithCycleUsed) {
    const auto pool = Add("sparks", 3, Behaviour::CycleUsed);
    Object* a = m_pools.Spawn(pool);
    Object* b = m_pools.Spawn(pool);
    Object* c = m_pools.Spawn(pool);
    m_pools.Despawn(a);
    // The free a goes first and becomes the newest in use. With none free, the oldest is reused,
    // which is b. The order of use is then c, a, b.
    EXPECT_EQ(m_pools.Spawn(pool), a);
    EXPECT_EQ(m_pools.Spawn(pool), b);
    m_pools.Despawn(c);
    // c is free and goes first; then a, b and c follow, each as the oldest in use.
    for (Object* next : {c, a, b, c}) EXPECT_EQ(m_pools.Spawn(pool), next);
    m_pools.DespawnPool();
    for (Object* instance : {a, b, c}) EXPECT_EQ(m_pools.GetState(instance), Despawned);
}

TEST_F(Pools, CanBeAddedFromInstanceHooksAndBeforeOnCreate) {
    m_template.Add<CreationHook>();
    // Adds a pool while the outer one is still creating its instances, which must not disturb the
    // outer pool or its index.
    s_onCreate = [this] { m_pools.AddPool({.m_poolName = "inner"}); };
    const auto outer = Add("outer", 3);
    // Cleared because the function captures this fixture but is stored in a variable that outlives
    // it.
    s_onCreate = {};
    EXPECT_EQ(outer.Index(), 0);
    EXPECT_EQ(m_pools.Spawn(outer)->Name(), "outer (via 'pools')");

    Object& inactive = Object::Make("asleep");
    // Keeps the component from starting up, so the pool below is added before OnCreate.
    inactive.SetActive(false);
    vxPrefabPool& others = inactive.Add<vxPrefabPool>();
    const auto early = others.AddPool({.m_poolName = "early", .m_prefab = &m_template, .m_initialSize = 1});
    inactive.SetActive(true);
    EXPECT_TRUE(others.AreAllPrefabPoolsPrepared());
    EXPECT_FALSE(others.Spawn(outer)) << "it names a pool of another component";
    EXPECT_TRUE(others.Spawn(early));
}

TEST_F(Pools, CancelADelayedDespawnOnRespawn) {
    const auto pool = Add("sparks", 1, Behaviour::CycleUsed);
    Object* spark = m_pools.Spawn(pool);
    m_pools.Despawn(spark, 1.0f);
    RunFrames(3, 0.25);
    // The sole instance is in use, so CycleUsed hands out spark again, and its pending despawn
    // must lapse.
    m_pools.Spawn(pool);
    m_pools.Despawn(spark, 1.0f);
    RunFrames(3, 0.25);
    // 1.5 s after the first Despawn, whose delay of 1 s would have ended by now, but 0.75 s after
    // the second. One more frame completes that second delay.
    EXPECT_EQ(m_pools.GetState(spark), Spawned);
    RunFrames(1, 0.25);
    EXPECT_EQ(m_pools.GetState(spark), Despawned);
}

TEST_F(Pools, CountDelaysInGameTimeOrRealTime) {
    Object* scaled = m_pools.Spawn(Add("scaled", 1));
    Object* real = m_pools.Spawn(Add("real", 1, Behaviour::IgnoreTimeScale));
    Time::SetScale(0);
    m_pools.Despawn(scaled, 0.5f);
    m_pools.Despawn(real, 0.5f);
    // 0.75 s of real time pass, more than the delay of 0.5 s, while game time stands still.
    RunFrames(3, 0.25);
    EXPECT_EQ(m_pools.GetState(scaled), Spawned);
    EXPECT_EQ(m_pools.GetState(real), Despawned);
}

TEST_F(Pools, CullFreeInstancesAndStillFindTheRest) {
    const auto pool = Add("bees", 4);
    Object* first = m_pools.Spawn(pool);
    Object* second = m_pools.Spawn(pool);
    Object* third = m_pools.Spawn(pool);
    m_pools.CullPool(pool); // no effect: more instances are spawned than the cull size
    EXPECT_EQ(m_pools.Owner().Children().size(), 4u);
    m_pools.Despawn(first);
    m_pools.Despawn(second);
    // One instance is in use and three are free, so culling to a size of 1 removes the free ones.
    m_pools.CullPool(pool);
    RunFrames(1);
    ASSERT_EQ(m_pools.Owner().Children().size(), 1u);
    EXPECT_EQ(m_pools.GetState(pool, third), Spawned);
    // The pool must still recognise this instance after others have been removed around it.
    EXPECT_TRUE(m_pools.Despawn(third));
    EXPECT_EQ(m_pools.Spawn(pool), third);
}

TEST_F(Pools, RetryADelayedCullAfterTheNextDespawn) {
    vxPrefabPool::PoolProperties properties;
    properties.m_poolName = "bees";
    properties.m_prefab = &m_template;
    properties.m_behaviour = Behaviour::AutomaticCulling | Behaviour::ExpandIfFull;
    properties.m_cullDelay = 0.5f;
    m_pools.AddPool(properties);
    const auto pool = m_pools.GetPool("bees");
    // This despawn starts the cull delay of 0.5 s. The instance is spawned again 0.25 s later,
    // before the delay ends.
    m_pools.Despawn(m_pools.Spawn(pool));
    RunFrames(1, 0.25);
    // A Ref rather than a pointer, because it turns empty when the object is destroyed, which is
    // what the last line tests.
    const Ref<Object> bee = m_pools.Spawn(pool); // still spawned when the delayed cull runs
    RunFrames(2, 0.25);
    EXPECT_EQ(m_pools.GetState(bee.Get()), Spawned);
    m_pools.Despawn(bee.Get());
    RunFrames(3, 0.25);
    EXPECT_FALSE(bee);
}

TEST_F(Pools, KeepOtherHandlesValidWhenAPoolIsDeleted) {
    Add("first", 1);
    const auto second = Add("second", 1);
    const auto third = Add("third", 2);
    Object* inUse = m_pools.Spawn(third);
    m_pools.Spawn(second);
    m_pools.DeletePool(second);
    RunFrames(1);
    // The pools held 1 + 1 + 2 instances, and deleting the second one also removed its instance
    // that was in use.
    EXPECT_EQ(m_pools.Owner().Children().size(), 3u);
    EXPECT_FALSE(second);
    EXPECT_EQ(m_pools.Spawn(second), nullptr);
    // The third pool has moved from index 2 to 1, and the identifier obtained earlier follows it.
    EXPECT_EQ(third.Index(), 1);
    EXPECT_TRUE(m_pools.Despawn(third, inUse));
    m_pools.ResetPool(third);
    EXPECT_EQ(m_pools.Spawn(third), nullptr);
    m_pools.InitialisePool(third);
    EXPECT_TRUE(m_pools.Spawn(third));
    m_pools.ResetPool(third);
    EXPECT_TRUE(m_pools.Spawn(third));
}

TEST_F(Pools, ReplaceAnInstanceDestroyedWithItsParent) {
    const auto pool = Add("sparks", 1, Behaviour::ExternalOwnership);
    Object& user = Object::Make("user");
    Object* spark = m_pools.Spawn(pool);
    spark->SetParent(&user);
    // With ExternalOwnership the instance stays with its user when despawned, so it goes down with
    // that parent and the next Spawn must supply a new one.
    m_pools.Despawn(spark);
    Object::DestroyNow(&user);
    EXPECT_TRUE(m_pools.Spawn(pool));
}

TEST_F(Pools, KeepInstancesSpawnedInTheFirstFrameActive) {
    const auto pool = Add("scenery", 2, Behaviour::ActiveForOneFrame);
    // Instances of this pool start out active and are switched off after a frame, unless they have
    // been spawned by then.
    EXPECT_TRUE(m_pools.Owner().Children()[1]->IsActive());
    Object* spawned = m_pools.Spawn(pool);
    RunFrames(1);
    EXPECT_TRUE(spawned->IsActive());
    EXPECT_FALSE(m_pools.Owner().Children()[1]->IsActive());
}

TEST_F(Pools, SpawnAndDespawnWithoutAllocating) {
    const auto pool = Add("bees", 100);
    const auto cycle = [&] {
        // A fixed array, so that the test itself allocates nothing.
        std::array<Object*, 100> bees{};
        for (Object*& bee : bees) bee = m_pools.Spawn(pool);
        for (Object* bee : bees) m_pools.Despawn(bee);
    };
    // The first round is left out of the count, so what it allocates once does not matter.
    cycle();
    const AllocationCount allocations;
    cycle();
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(Pools, LoadFromASceneFile) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "scenes");
    std::ofstream(folder / "bee.xml") << "<object name='bee'/>";
    // Bee comes from a resource file and may grow, Crab names an object in the same scene but
    // neither a size nor ExpandIfFull, and None has no source. Hence just the first can spawn
    // below.
    std::ofstream(folder / "scenes/pools.xml") << R"xml(
        <object name="described">
          <vxPrefabPool m_initialisationPoint="OnFirstUse">
            <m_poolProperties>
              <item m_poolName="Bee" m_poolSource="Resource" m_resourceName="bee"
                    m_behaviour="ExpandIfFull IgnoreTimeScale"/>
              <item m_poolName="Crab" m_prefab="crab"/>
              <item m_poolName="None"/>
            </m_poolProperties>
          </vxPrefabPool>
          <object name="crab" active="false"/>
        </object>)xml";
    Resources::AddFolder(folder.Path());
    Scenes::Load("pools");
    RunFrames(1);
    auto& pools = *Scenes::FindObject("described")->Get<vxPrefabPool>();
    // The pools read from the file belong to the loaded component, so the fixture's own one stays
    // empty.
    EXPECT_EQ(m_pools.Owner().Children().size(), 0u);
    EXPECT_TRUE(pools.Spawn(pools.GetPool("bee")));
    EXPECT_FALSE(pools.Spawn(pools.GetPool("crab")));
    EXPECT_FALSE(pools.Spawn(pools.GetPool("none")));
    EXPECT_FALSE(pools.AreAllPrefabPoolsPrepared());
    EXPECT_TRUE(m_pools.AreAllPrefabPoolsPrepared());
    // Resources is shared state, so the folder added above is dropped before the next test.
    Resources::Reset();
}

} // namespace
