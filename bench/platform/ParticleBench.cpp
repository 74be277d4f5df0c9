// The processor's work for 2,000 live particles in one frame: emission, movement and the instances to draw.
#include "platform/data/Resources.h"
#include "platform/drawing/driver/WorldQueue.h"
#include "platform/objects/Engine.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/world/MeshRenderer.h"
#include "tests/AllocationCount.h"

#include <benchmark/benchmark.h>

#include <limits>

namespace {

using namespace platform;

// Compares two ways of animating 2,000 small models: 20 particle systems of 100 particles each,
// and 2,000 separate objects with a renderer. Both run an engine frame, collect one list of draw
// items and pass it to a WorldQueue, so the measured time covers simulation and queue filling but
// no rendering. The particle variant first runs until its population is steady, then also counts
// allocations. Both keep the list and the queue across frames, so their memory can be reused.
constexpr int SystemCount = 20;
constexpr int ParticlesPerSystem = 100;
constexpr float FrameSeconds = 1.0f / 60;

std::shared_ptr<Model> LoadStar() {
    Resources::AddFolder(SOURCE_FOLDER "/data");
    const std::shared_ptr<Model> star = Resources::Load<Model>("models/particles/star");
    // The caller's shared pointer keeps the model alive, whatever the reset lets go of.
    Resources::Reset();
    return star;
}

// Every feature is in use, and the systems face in all four ways.
void AddFountain(int index, const std::shared_ptr<Model>& model) {
    ParticleSystem& system = Object::Make("fountain").Add<ParticleSystem>();
    system.Owner().SetPosition({0, 0, 10 + index});
    system.model = model;
    // With 20 systems, index % 4 gives each of the four facings to five systems.
    system.facing = static_cast<ParticleSystem::Facing>(index % 4);
    system.loop = true;
    system.maxParticles = ParticlesPerSystem;
    // At 200 new particles a second and lives of 0.6 to 1 second, even the shortest life would
    // leave 120 alive. The limit of 100 is therefore what decides, and the systems stay full.
    system.rate = 2 * ParticlesPerSystem;
    system.shape = ParticleSystem::Shape::Sphere;
    system.spread = 40;
    system.speed = {2, 5};
    system.lifetime = {0.6f, 1};
    system.spin = {-200, 200};
    system.acceleration = {0, -9, 0};
    system.drag = 1;
    system.sizeOverLife = Curve({{0, 0}, {0.2f, 1}, {1, 0}});
    system.alphaOverLife = Curve({{0, 1}, {0.7f, 1}, {1, 0}});
    system.Play();
}

void FrameOfParticles(benchmark::State& state) {
    Engine engine;
    const std::shared_ptr<Model> star = LoadStar();
    for (int i = 0; i < SystemCount; ++i) AddFountain(i, star);
    WorldQueue queue;
    std::vector<DrawItem> items;
    const auto frame = [&] {
        engine.RunFrame(FrameSeconds);
        items.clear();
        for (ParticleSystem* system : ParticleSystem::AllEnabled()) items.push_back(system->MakeItem({}));
        queue.Fill({}, 1, {}, std::numeric_limits<float>::max(), items);
    };
    // 120 frames are two seconds, twice the longest life, so by then particles are dying and being
    // replaced as they will be during the measurement.
    for (int i = 0; i < 120; ++i) frame();

    int allocations = 0;
    for (auto _ : state) {
        // Created anew in each iteration, so it covers this one frame and leaves out the setup and
        // the warm-up.
        const AllocationCount count;
        frame();
        allocations += count.SinceStart();
    }
    state.counters["particles"] = static_cast<double>(queue.Instances().size());
    // This is the sum over all iterations, not an average, so zero means that no measured frame
    // allocated.
    state.counters["allocations"] = allocations;
}
BENCHMARK(FrameOfParticles)->Unit(benchmark::kMicrosecond);

// The alternative: one object with a renderer for each particle, which only moves and turns.
void FrameOfObjectsAsParticles(benchmark::State& state) {
    Engine engine;
    const std::shared_ptr<Model> star = LoadStar();
    std::vector<MeshRenderer*> renderers;
    for (int i = 0; i < SystemCount * ParticlesPerSystem; ++i) {
        renderers.push_back(&Object::Make("particle").Add<MeshRenderer>());
        renderers.back()->model = star;
        renderers.back()->isTransparent = true;
    }
    WorldQueue queue;
    std::vector<DrawItem> items;
    for (auto _ : state) {
        engine.RunFrame(FrameSeconds);
        items.clear();
        for (MeshRenderer* renderer : renderers) {
            // The list grows by one per object, so its size serves as the object's index and
            // shifts each phase by one radian. The sine then moves the objects between depths 19
            // and 21, out of step with each other.
            const auto phase = static_cast<float>(Time::Scaled()) + static_cast<float>(items.size());
            renderer->Owner().SetPose({0, 0, 20 + std::sin(phase)},
                                      glm::angleAxis(phase, glm::vec3(0, 0, 1)));
            items.push_back(renderer->MakeItem());
        }
        queue.Fill({}, 1, {}, std::numeric_limits<float>::max(), items);
    }
}
BENCHMARK(FrameOfObjectsAsParticles)->Unit(benchmark::kMicrosecond);

} // namespace
