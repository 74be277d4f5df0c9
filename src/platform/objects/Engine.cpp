/*
 * Runs the game frame by frame. RunFrame() fixes the order: clocks, scene loading, messages,
 * input, start hooks, fixed-length steps, frame hooks, routines, late hooks, destruction and
 * drawing. Components take part through the call lists and m_toStart, which they enter themselves
 * when they become active. Marked entities are destroyed in DestroyMarked(), outside the passes
 * over the lists, and posted messages wait in a queue guarded by a mutex until a frame delivers
 * them.
 */
#include "platform/objects/Engine.h"

#include "platform/Errors.h"
#include "platform/objects/Guarded.h"

#include <algorithm>
#include <tuple>

namespace platform {
namespace {

std::uint64_t s_engines = 0;

// Longer frames are clamped to this length, so that nothing jumps after a hitch.
constexpr float maxDelta = 0.3f;

// Absorbs rounding errors, so that sixty frames of 1/60 s run exactly sixty steps.
constexpr double tolerance = 1e-6;

} // namespace

Engine::Engine() : m_id(++s_engines), m_random(std::random_device()()) {
    if (s_engine) throw InvalidOperationError("an engine already exists");
    s_engine = this;
    m_scenes.AddPersistentScene();
}

Engine::~Engine() {
    // Scenes go before the modules, which their components may still use. s_engine is reset last,
    // since code that runs during the teardown may still reach the engine through it.
    m_scenes.Clear();
    m_templateScene.Clear();
    m_destroyed.clear();
    m_modules.clear();
    while (!m_state.empty()) m_state.pop_back();
    s_engine = nullptr;
}

void Engine::ThrowNoEngine() { throw InvalidOperationError("there is no engine"); }

void Engine::RunFrame(double realSeconds) {
    // Real time goes on while the engine is suspended or quitting; the other clocks stand still.
    m_clocks.Real += realSeconds;
    if (m_isSuspended || m_isQuitting) return;
    AdvanceClocks(realSeconds);
    m_scenes.LoadRequested();
    DeliverMessages();
    for (const auto& module : m_modules) module->ReadInput();
    RunStartHooks();
    RunSteps();
    // Starts what the steps have activated, so that its OnStart() comes before its first
    // OnFrame().
    RunStartHooks();
    m_frameList.ForEach(
        [](Component& component) { RunGuarded(component, "OnFrame", [&] { component.OnFrame(); }); });
    m_routines.RunDue();
    for (const auto& module : m_modules) module->Animate();
    m_lateList.ForEach(
        [](Component& component) { RunGuarded(component, "OnLate", [&] { component.OnLate(); }); });
    DestroyMarked();
    RunStartHooks(); // what this frame has activated would otherwise be drawn with the values of its layout
    for (const auto& module : m_modules) module->Draw();
    m_routines.RunAtEndOfFrame();
    DestroyMarked();
    m_destroyed.clear();
}

void Engine::AdvanceClocks(double realSeconds) {
    Clocks& clocks = m_clocks;
    ++clocks.Frame;
    clocks.UnscaledDelta = static_cast<float>(realSeconds);
    // Clamped after scaling: 0.2 s at scale 2 gives 0.3 s, not 0.4 s. UnscaledDelta keeps the full
    // length.
    clocks.ScaledDelta = std::min(clocks.UnscaledDelta * clocks.Scale, maxDelta);
    clocks.Scaled += clocks.ScaledDelta;
    m_routines.BeginFrame(clocks.ScaledDelta);
}

void Engine::RunSteps() {
    // With steps of 0.02 s, an empty accumulator and a frame of 0.05 s, two steps run and 0.01 s
    // stays for the next frame; the fraction below is then 0.5.
    m_clocks.StepAccumulator += m_clocks.ScaledDelta;
    // A touch in this frame may have paused the game. The steps that are due then follow when it resumes.
    const auto isDue = [this] {
        return m_clocks.Scale > 0 && m_clocks.StepAccumulator + tolerance >= m_clocks.StepLength;
    };
    if (isDue()) {
        for (const auto& module : m_modules) module->BeginSteps();
    }
    // The scale is tested before each step, so a step that pauses the game is the last one.
    while (isDue()) {
        m_clocks.StepAccumulator -= m_clocks.StepLength;
        m_clocks.IsInStep = true;
        m_stepList.ForEach(
            [](Component& component) { RunGuarded(component, "OnStep", [&] { component.OnStep(); }); });
        for (const auto& module : m_modules) module->Step(m_clocks.StepLength);
        m_routines.RunAfterStep();
        m_clocks.IsInStep = false;
    }
    const auto fraction = static_cast<float>(m_clocks.StepAccumulator / m_clocks.StepLength);
    // The tolerance can leave the accumulator slightly below zero, and a pause can leave more than
    // one step in it; hence the clamp.
    for (const auto& module : m_modules) module->EndSteps(std::clamp(fraction, 0.0f, 1.0f));
}

// Loops because a start hook may create components that must be started too.
void Engine::RunStartHooks() {
    while (!m_toStart.empty()) {
        // Takes the whole queue, because hooks may append to m_toStart while this batch runs. Dead
        // references must go before the sort, which dereferences them.
        std::vector<Ref<Component>> due = std::exchange(m_toStart, {});
        std::erase_if(due, [](const Ref<Component>& component) { return !component; });
        std::ranges::sort(due, {}, [](const Ref<Component>& component) {
            return std::tuple(component->Class().Hooks().StartOrder, component->CreationIndex());
        });
        for (const Ref<Component>& component : due) {
            // An earlier hook of the batch may have destroyed this component.
            if (component) component->RunStartHook();
        }
        due.clear();
        if (m_toStart.empty()) m_toStart.swap(due); // reuse the allocation
    }
}

void Engine::DestroyMarked() {
    std::erase_if(m_delayedDestructions, [this](const DelayedDestruction& delayed) {
        // Due is in scaled time, so a paused game also holds the delay.
        if (delayed.Due > m_clocks.Scaled) return false;
        Object::Destroy(delayed.Target.Get());
        return true;
    });
    // Going by index and reading the size anew lets destroy hooks append further entities, which
    // are then handled in the same pass.
    for (std::size_t i = 0; i < m_marked.size(); ++i) {
        Entity* entity = m_marked[i].Get();
        if (!entity) continue;
        if (&entity->Class() == &Object::s_class)
            Object::DestroyNow(static_cast<Object*>(entity));
        else
            Object::RemoveNow(static_cast<Component*>(entity));
    }
    m_marked.clear();
}

void Engine::PostMessage(std::string object, std::string operation, std::string text) {
    const std::lock_guard lock(m_postedMutex);
    m_posted.push_back({std::move(object), std::move(operation), std::move(text)});
}

void Engine::DeliverMessages() {
    std::vector<PostedMessage> messages;
    {
        const std::lock_guard lock(m_postedMutex);
        // Only the swap happens under the lock, so a receiver can post again without blocking
        // itself; that message waits for the next frame.
        messages.swap(m_posted);
    }
    for (const PostedMessage& message : messages)
        RunGuarded("message " + message.Operation, [&] { DeliverMessage(message); });
}

// The message text may be a secret, so it is never logged.
void Engine::DeliverMessage(const PostedMessage& message) {
    const auto reject = [&](std::string_view reason) {
        Console::LogError(
            ("The message " + message.Operation + " to \"" + message.Object + "\" ").append(reason));
    };
    const Member* operation = nullptr;
    Object* receiver = Scenes::FindObject(message.Object);
    if (receiver && receiver->IsActiveInHierarchy()) {
        for (const auto& component : receiver->Components()) {
            // The first component with a matching operation decides the type into which the text
            // is parsed.
            if (!operation) operation = component->Class().FindOperation(message.Operation, 1);
        }
    }
    const ValueType* type = operation ? operation->Operation->Parameters[0].Type : nullptr;
    if (!type || !type->Parse) return reject("has no receiver");
    Value value;
    value.Make(*type);
    if (!type->Parse(message.Text, value.Address())) return reject("has an argument that cannot be parsed");
    const Argument argument = value.AsArgument();
    receiver->SendArguments(message.Operation, {&argument, 1});
}

// Iterates over a snapshot, because the hooks may create objects and unload scenes.
template <class Call>
void Engine::NotifyAll(std::string_view hook, Call call) {
    for (Component* component : Scenes::FindAll<Component>()) {
        // Tested just before each call, because an earlier hook may have deactivated the object.
        if (component->m_isCreated && component->Owner().IsActiveInHierarchy())
            RunGuarded(*component, hook, [&] { call(*component); });
    }
}

void Engine::SetSuspended(bool suspended) {
    if (suspended == m_isSuspended) return;
    m_isSuspended = suspended;
    for (const auto& module : m_modules) module->Suspend(suspended);
    NotifyAll("OnSuspend", [&](Component& component) { component.OnSuspend(suspended); });
}

void Engine::Quit() {
    // Only the first call notifies; from then on RunFrame() advances nothing but the real clock.
    if (std::exchange(m_isQuitting, true)) return;
    NotifyAll("OnQuitting", [](Component& component) { component.OnQuitting(); });
}

} // namespace platform
