// Measures the engine's overhead: the frame loop, references and scene loading.
#include "platform/data/Resources.h"
#include "platform/objects/Engine.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

namespace {

using namespace platform;

// Serves three benchmarks: its OnFrame is counted in the frame loop, its count is read through
// references, and both fields are set by name from the scene's XML.
class Counter : public Component {
    REFLECTED
public:
    int m_count = 0;
    Ref<Counter> m_next;

protected:
    // Does next to nothing, so that the engine's own cost per call dominates.
    void OnFrame() override { ++m_count; }
};
DESCRIBE(Counter, Component, m_count, m_next)

class Idle : public Component {
    // Overrides nothing. Its 9,000 instances show whether objects without OnFrame slow the frame
    // down.
    REFLECTED
};
DESCRIBE(Idle, Component)

// 10,000 objects, of which 1,000 override OnFrame.
void FrameOfTenThousandObjects(benchmark::State& state) {
    Engine engine;
    for (int i = 0; i < 10'000; ++i) {
        Object& object = Object::Make("object");
        if (i % 10 == 0)
            object.Add<Counter>();
        else
            object.Add<Idle>();
    }
    // One frame outside the measurement takes the work that new objects cause only once.
    engine.RunFrame(0.01);
    for (auto _ : state) engine.RunFrame(0.01);
}
BENCHMARK(FrameOfTenThousandObjects);

// Baseline: the same 1,000 calls from a plain list.
void ThousandPlainCalls(benchmark::State& state) {
    struct Plain {
        virtual ~Plain() = default;
        // Virtual like the engine's method, and each increment is kept from being merged or
        // removed, so the two benchmarks compare like with like.
        virtual void OnFrame() { benchmark::DoNotOptimize(++m_count); }
        int m_count = 0;
    };
    std::vector<std::unique_ptr<Plain>> all;
    for (int i = 0; i < 1'000; ++i) all.push_back(std::make_unique<Plain>());
    for (auto _ : state) {
        for (const auto& one : all) one->OnFrame();
    }
}
BENCHMARK(ThousandPlainCalls);

// Runs the same loop for both kinds of pointer, so only the access differs. `make` creates one
// object per call and has to leave it owned elsewhere if the pointer does not own it.
template <class Pointer, class Make>
void FollowThousand(benchmark::State& state, const Make& make) {
    std::vector<Pointer> pointers;
    for (int i = 0; i < 1'000; ++i) pointers.push_back(make());
    for (auto _ : state) {
        int sum = 0;
        for (const Pointer& pointer : pointers) {
            // Chosen at compile time: std::weak_ptr has lock(), which makes a temporary owner for
            // each read, while Ref is followed directly. The result is not checked, so the objects
            // have to outlive the loop.
            if constexpr (requires { pointer.lock(); })
                sum += pointer.lock()->m_count;
            else
                sum += pointer->m_count;
        }
        benchmark::DoNotOptimize(sum);
    }
    // Reports single reads per second: an iteration of 2 microseconds shows as 500 million.
    state.SetItemsProcessed(state.iterations() * 1'000);
}

void ReadReference(benchmark::State& state) {
    Engine engine;
    FollowThousand<Ref<Counter>>(state, [] { return Ref<Counter>(&Object::Make("object").Add<Counter>()); });
}
BENCHMARK(ReadReference);

void ReadStandardWeakPointer(benchmark::State& state) {
    struct Plain {
        int m_count = 0;
    };
    // Keeps the objects alive. With weak pointers alone they would be freed at once and lock()
    // would return null.
    std::vector<std::shared_ptr<Plain>> owners;
    FollowThousand<std::weak_ptr<Plain>>(state,
                                         [&] { return owners.emplace_back(std::make_shared<Plain>()); });
}
BENCHMARK(ReadStandardWeakPointer);

void LoadSceneOfFiveThousandElements(benchmark::State& state) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "scenes");
    std::ofstream file(folder / "scenes/large.xml");
    file << "<scene>";
    // Each round writes two elements, an object and its Counter, which makes 5,000. The attribute
    // m_next='this' adds a reference to resolve for each object.
    for (int i = 0; i < 2'500; ++i) {
        file << "<object name='o" << i << "' position='1 2 3'><Counter m_count='5' m_next='this'/></object>";
    }
    file << "</scene>";
    // Writes out what is still buffered. Otherwise the scene could be read without its end.
    file.close();
    Resources::AddFolder(folder.Path());
    Engine engine;
    for (auto _ : state) {
        Scenes::Load("large");
        // Part of the measured time, so that work which new objects put off until their first
        // frame counts as loading.
        engine.RunFrame(0.01);
        state.PauseTiming();
        Scenes::Unload("large");
        // Lets the engine finish the removal while the timer is paused, so that the next load does
        // not pay for it.
        engine.RunFrame(0.01);
        state.ResumeTiming();
    }
    // The folder list is shared by the process, and the temporary folder should not stay in it for
    // later benchmarks.
    Resources::Reset();
}
BENCHMARK(LoadSceneOfFiveThousandElements)->Unit(benchmark::kMillisecond);

} // namespace
