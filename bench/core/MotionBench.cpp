// What the runner's steps and the track's pools cost.
#include "core/motion/StateMachine.h"
#include "core/pooling/vxPrefabPool.h"
#include "platform/objects/Engine.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <unordered_map>

namespace {

enum class Gait : int32_t { Standing, Walking, Running, Jumping, Rolling, Falling };

} // namespace

DESCRIBE_ENUM(Gait, Standing, Walking, Running, Jumping, Rolling, Falling)

namespace {

using namespace Zephrun;

// As on the track: others are spawned and given back while most of the pool is in use.
void SpawnFromPoolOfThousand(benchmark::State& state) {
    Engine engine;
    vxPrefabPool& pools = Object::Make("pools").Add<vxPrefabPool>();
    vxPrefabPool::PoolProperties properties;
    properties.m_prefab = &Object::Make("template");
    properties.m_initialSize = 1'000;
    pools.AddPool(properties);
    const auto pool = pools.GetPool("");
    std::vector<Object*> used;
    for (int i = 0; i < 1'000; ++i) used.push_back(pools.Spawn(pool));
    std::size_t next = 0;
    for (auto _ : state) {
        Object*& object = used[next = (next + 617) % 1'000];
        pools.Despawn(object);
        object = pools.Spawn(pool);
    }
}
BENCHMARK(SpawnFromPoolOfThousand);

// What one would do without a pool.
void CopyAndDestroy(benchmark::State& state) {
    Engine engine;
    Object& original = Object::Make("template");
    Object& parent = Object::Make("parent");
    int copies = 0;
    for (auto _ : state) {
        Object::DestroyNow(&original.Copy(&parent));
        if (++copies % 1'000 == 0) engine.RunFrame(0); // frees their memory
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

// The usual way by hand.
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
