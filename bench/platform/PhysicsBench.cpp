// Measures one physics step of the runner's collision detection.
#include "platform/objects/Engine.h"
#include "platform/physics/Body.h"
#include "platform/physics/BoxCollider.h"
#include "platform/physics/CapsuleCollider.h"
#include "platform/physics/Physics.h"

#include <benchmark/benchmark.h>

#include <BulletCollision/btBulletCollisionCommon.h>

namespace {

using namespace platform;

// Moves a capsule along the middle of three lanes of boxes and times one collision step per
// iteration, once through the platform's Physics and once through a bare Bullet world. Both use
// the same number of obstacles, the same lane layout and the same path, which starts again at zero
// after passing the last obstacle. Only the platform variant reports contacts, counted by a
// component on the moving object.
constexpr int colliders = 300;

class Runner : public Component {
    REFLECTED
public:
    int m_contacts = 0;

private:
    void OnContactBegin(Collider&) { ++m_contacts; }
};
// Names OnContactBegin for reflection. The method is private and nothing here calls it directly.
DESCRIBE(Runner, Component, OnContactBegin)

// The runner repeatedly passes obstacles in three lanes, moving a third of a unit per step.
void StepAmongColliders(benchmark::State& state) {
    Engine engine;
    Physics physics;
    for (int i = 0; i < colliders; ++i) {
        Object& obstacle = Object::Make("obstacle");
        // i % 3 - 1 runs through -1, 0 and 1, so the lanes lie at x = -2, 0 and 2, and obstacles
        // in the same lane are three units apart.
        obstacle.SetPosition({2 * (i % 3 - 1), 0, i});
        obstacle.Add<BoxCollider>();
    }
    Object& object = Object::Make("runner");
    Body& body = object.Add<Body>();
    Runner& runner = object.Add<Runner>();
    object.Add<CapsuleCollider>();
    engine.RunFrame(0);
    float way = 0;
    for (auto _ : state) {
        // One pass over 300 units in steps of 0.33 takes about 910 iterations.
        way = way < colliders ? way + 0.33f : 0;
        body.MovePosition({0, 0, way});
        physics.Step(1.0f / 60);
    }
    // kAvgIterations divides the total by the number of iterations, which gives contacts per step.
    state.counters["contacts"] = benchmark::Counter(runner.m_contacts, benchmark::Counter::kAvgIterations);
}
BENCHMARK(StepAmongColliders);

// Baseline: Bullet's own collision world with the same scene, but without sweeping between steps.
void StepBulletWorld(benchmark::State& state) {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    // Bullet takes half extents, so this is a cube with sides of one unit.
    btBoxShape box({0.5f, 0.5f, 0.5f});
    btCapsuleShape capsule(0.5f, 1);
    // Sized once and never grown, because the world keeps pointers to the elements.
    std::vector<btCollisionObject> objects(colliders + 1);
    for (int i = 0; i < colliders; ++i) {
        objects[i].setCollisionShape(&box);
        objects[i].getWorldTransform().setOrigin({btScalar(2 * (i % 3 - 1)), 0, btScalar(i)});
        // The obstacles are in the static group and accept only the default group, so they are
        // never paired with each other, only with the runner.
        world.addCollisionObject(&objects[i], btBroadphaseProxy::StaticFilter,
                                 btBroadphaseProxy::DefaultFilter);
    }
    btCollisionObject& runner = objects.back();
    runner.setCollisionShape(&capsule);
    world.addCollisionObject(&runner);
    float way = 0;
    for (auto _ : state) {
        way = way < colliders ? way + 0.33f : 0;
        runner.getWorldTransform().setOrigin({0, 0, way});
        world.performDiscreteCollisionDetection();
    }
    // The vector is destroyed before the world, which would otherwise be left with pointers to
    // dead objects.
    for (btCollisionObject& object : objects) world.removeCollisionObject(&object);
}
BENCHMARK(StepBulletWorld);

} // namespace
