// Measures prefab pools and state machine updates.
#include "core/motion/StateMachine.h"
#include "core/pooling/vxPrefabPool.h"
#include "platform/objects/Engine.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <unordered_map>

namespace {

enum class Gait : int32_t { Standing, Walking, Running, Jumping, Rolling, Falling };

} // namespace

DESCRIBE_STATES(Gait, Standing, Walking, Running, Jumping, Rolling, Falling)

namespace {

using namespace Zephrun;

// A pool whose instances are all spawned.
struct FullPool {
    FullPool(int64_t size, vxPrefabPool::PoolProperties::Behaviour behaviour)
        : Pool(Pools.AddPool({.m_prefab = &Object::Make("template"),
                              .m_initialSize = static_cast<int32_t>(size),
                              .m_behaviour = behaviour})) {
        for (int64_t i = 0; i < size; ++i) Used.push_back(Pools.Spawn(Pool));
    }

    Engine World;
    vxPrefabPool& Pools = Object::Make("pools").Add<vxPrefabPool>();
    vxPrefabPool::PoolIdentifier Pool;
    std::vector<Object*> Used;
};

// Despawns and spawns while most instances are in use, as the track does. The pool does not scan for a free
// instance, so its size should hardly matter.
void SpawnFromPool(benchmark::State& state) {
    FullPool full(state.range(0), {});
    std::size_t next = 0;
    for (auto _ : state) {
        Object*& object = full.Used[next = (next + 617) % full.Used.size()];
        full.Pools.Despawn(object);
        object = full.Pools.Spawn(full.Pool);
    }
}
BENCHMARK(SpawnFromPool)->Arg(10)->Arg(1'000);

void SpawnOldestFromPool(benchmark::State& state) {
    FullPool full(state.range(0), vxPrefabPool::PoolProperties::Behaviour::CycleUsed);
    for (auto _ : state) benchmark::DoNotOptimize(full.Pools.Spawn(full.Pool));
}
BENCHMARK(SpawnOldestFromPool)->Arg(10)->Arg(1'000);

// Baseline: a typical hand-written pool, which scans for the first inactive object.
void SpawnByScanning(benchmark::State& state) {
    FullPool full(state.range(0), {});
    std::size_t next = 0;
    for (auto _ : state) {
        full.Used[next = (next + 617) % full.Used.size()]->SetActive(false);
        (*std::ranges::find(full.Used, false, &Object::IsActive))->SetActive(true);
    }
}
BENCHMARK(SpawnByScanning)->Arg(10)->Arg(1'000);

// Baseline: no pool.
void CopyAndDestroy(benchmark::State& state) {
    Engine engine;
    Object& original = Object::Make("template");
    Object& parent = Object::Make("parent");
    int copies = 0;
    for (auto _ : state) {
        Object::DestroyNow(&original.Copy(&parent));
        if (++copies % 1'000 == 0) engine.RunFrame(0); // frees the destroyed copies
    }
}
BENCHMARK(CopyAndDestroy);

struct Walker {
    REFLECTED_RECORD
    void Update_Walking() { benchmark::DoNotOptimize(++m_steps); }
    int m_steps = 0;
};
DESCRIBE_RECORD(Walker, Update_Walking)

void StepStateMachine(benchmark::State& state) {
    Engine engine;
    Walker walker;
    StateMachine<Gait> machine(walker);
    machine.SetState(Gait::Walking);
    for (auto _ : state) {
        machine.UpdateStateChanges();
        machine.Update();
    }
}
BENCHMARK(StepStateMachine);

// Baseline: a typical hand-written state table.
void StepTableOfFunctions(benchmark::State& state) {
    Walker walker;
    std::unordered_map<int, std::function<void()>> updates;
    for (int i = 0; i < 6; ++i) updates[i] = [&walker] { walker.Update_Walking(); };
    int current = 1;
    benchmark::DoNotOptimize(current);
    for (auto _ : state) updates.at(current)();
}
BENCHMARK(StepTableOfFunctions);

} // namespace
