#pragma once

#include "platform/objects/CallList.h"
#include "platform/objects/RoutineScheduler.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"

#include <deque>
#include <mutex>
#include <random>

namespace platform {

// An engine subsystem that is called at fixed points in the frame.
class EngineModule {
public:
    virtual ~EngineModule() = default;
    virtual void ReadInput() {}
    // Called before the first physics step of a frame, if the frame has any.
    virtual void BeginSteps() {}
    virtual void Step(float /*seconds*/) {}
    // Called every frame.
    // `fraction` is the elapsed part of the time between the last step and the next, 0 to 1.
    virtual void EndSteps(float /*fraction*/) {}
    virtual void Animate() {}
    virtual void Draw() {}
    virtual void Suspend(bool /*suspended*/) {}
};

// Owns the scenes and runs the frames. Only one engine exists at a time; a test creates its own and runs
// frames manually.
class Engine {
public:
    Engine();
    ~Engine();
    Engine(const Engine&) = delete;

    static Engine& Get() {
        if (!s_engine) ThrowNoEngine();
        return *s_engine;
    }
    static bool Exists() { return s_engine != nullptr; }

    template <class M, class... A>
    M& AddModule(A&&... arguments) {
        auto module = std::make_unique<M>(std::forward<A>(arguments)...);
        M& added = *module;
        m_modules.push_back(std::move(module));
        return added;
    }

    // Runs one frame, `realSeconds` after the previous one. The order is:
    // clocks; requested scenes; messages and input; start hooks; physics steps (each runs OnStep(), the
    // modules and the routines that wait for a step); OnFrame(); due routines; animation; OnLate();
    // destruction of marked objects; start hooks of what this frame has activated; drawing; routines that
    // wait for the end of the frame; freeing of memory. While the application is suspended, and after Quit(),
    // only real time advances.
    void RunFrame(double realSeconds);

    // Queues a message for the components of the named object; it is delivered at the start of a later frame.
    // The text is parsed as the type of the operation's parameter. Thread-safe.
    void PostMessage(std::string object, std::string operation, std::string text);

    // Notifies modules and components only if the state changes.
    void SetSuspended(bool suspended);
    bool IsSuspended() const { return m_isSuspended; }

    // Ends the main loop after this frame. OnQuitting() runs once, even if this is called again.
    void Quit();
    bool IsQuitting() const { return m_isQuitting; }

    // Global state that lives as long as the engine, so that every test starts fresh. It is created on first
    // use and destroyed after the last hook has run.
    template <class T>
    static T& State() {
        static T* state = nullptr;
        static std::uint64_t owner = 0;
        if (owner != Get().m_id) {
            state = &s_engine->MakeState<T>();
            owner = s_engine->m_id;
        }
        return *state;
    }

    RoutineScheduler& Routines() { return m_routines; }
    // The scene that holds template objects. It is never activated.
    Scene& TemplateScene() { return m_templateScene; }

private:
    friend class Component;
    friend class Object;
    friend class Random;
    friend class Scenes;
    friend class Time;

    struct PostedMessage {
        std::string Object;
        std::string Operation;
        std::string Text;
    };
    struct DelayedDestruction {
        double Due;
        Ref<Object> Target;
    };
    struct Clocks {
        double Real = 0;
        double Scaled = 0;
        double StepAccumulator = 0; // scaled time not yet consumed by a physics step
        float UnscaledDelta = 0;
        float ScaledDelta = 0;
        float Scale = 1;
        float StepLength = 1.0f / 60;
        int TargetFrameRate = 60;
        bool IsInStep = false;
        std::uint64_t Frame = 0;
        std::optional<DateTime> Wall;
        std::optional<TimeSpan> Uptime;
    };

    [[noreturn]] static void ThrowNoEngine();
    // Kept out of line so that State() is small enough to be inlined.
    template <class T>
    [[gnu::noinline]] T& MakeState() {
        auto created = std::make_shared<T>();
        T& state = *created;
        m_state.push_back(std::move(created));
        return state;
    }
    void AdvanceClocks(double realSeconds);
    void DeliverMessages();
    void DeliverMessage(const PostedMessage& message);
    void RunStartHooks();
    void RunSteps();
    void DestroyMarked();
    template <class Call>
    void NotifyAll(std::string_view hook, Call call);

    static inline Engine* s_engine = nullptr;

    std::uint64_t m_id; // unique within the process
    std::vector<std::shared_ptr<void>> m_state;
    std::vector<std::unique_ptr<EngineModule>> m_modules;
    Clocks m_clocks;
    std::mt19937_64 m_random;
    std::deque<float> m_queuedDraws;
    RoutineScheduler m_routines;
    CallList m_stepList;
    CallList m_frameList;
    CallList m_lateList;
    std::vector<Ref<Component>> m_toStart;
    std::vector<Ref<Entity>> m_marked;
    std::vector<DelayedDestruction> m_delayedDestructions;
    // Freed at the end of the frame; their code may still be running.
    std::vector<std::unique_ptr<Entity>> m_destroyed;
    std::mutex m_postedMutex;
    std::vector<PostedMessage> m_posted;
    bool m_isSuspended = false;
    bool m_isQuitting = false;
    Scene m_templateScene{"Templates"};
    Scenes m_scenes;
};

} // namespace platform
