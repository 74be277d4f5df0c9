// Dispatches one event with two arguments to four subscribers, compared with a plain list of functions.
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"

#include <benchmark/benchmark.h>

#include <functional>

namespace {

using namespace Zephrun;

// Both benchmarks end in this same method, so their difference is the cost of reaching it.
class Listener : public Component {
    REFLECTED
public:
    std::size_t m_receivedBytes = 0;
    // Not inlined, as if it were defined in another source file.
    [[gnu::noinline]] void Event_TwoParams(const std::string& one, const std::string& two) {
        // Gives each call a visible effect: "one" and "two" add 6 bytes per listener, so 24 per
        // event.
        m_receivedBytes += one.size() + two.size();
    }
};
DESCRIBE(Listener, Component, Event_TwoParams)

void RaiseEvent(benchmark::State& state) {
    Engine engine;
    // Each listener sits on an object of its own, so one event has to reach four separate
    // receivers.
    for (int i = 0; i < 4; ++i)
        PQEventDispatch::RegisterInterest(EventNames::TwoParams, &Object::Make("listener").Add<Listener>());
    // Created before the loop, so that no iteration pays for building strings.
    const std::string one = "one", two = "two";
    for (auto _ : state) PQEventDispatch::GenerateEvent(EventNames::TwoParams, one, two);
}
BENCHMARK(RaiseEvent);

void CallFunctionList(benchmark::State& state) {
    Engine engine;
    std::vector<std::function<void(const std::string&, const std::string&)>> functions;
    for (int i = 0; i < 4; ++i) {
        Listener* const listener = &Object::Make("listener").Add<Listener>();
        // Copies the pointer, because the loop's variable is gone by the time the function is
        // called.
        functions.emplace_back([listener](const std::string& one, const std::string& two) {
            listener->Event_TwoParams(one, two);
        });
    }
    const std::string one = "one", two = "two";
    for (auto _ : state) {
        for (const auto& function : functions) function(one, two);
        // Makes the compiler treat the listeners' counts as read, so it has to store them in each
        // iteration.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CallFunctionList);

} // namespace
