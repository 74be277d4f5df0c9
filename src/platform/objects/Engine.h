#pragma once

#include "platform/objects/CallList.h"
#include "platform/objects/RoutineScheduler.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"

#include <deque>
#include <mutex>
#include <random>

namespace platform {

// A part of the engine that does its work at fixed places of the frame.
class EngineModule {
public:
    virtual ~EngineModule() = default;
    virtual void ReadInput() {}
    // Before the first physics step of a frame that has some.
    virtual void BeginSteps() {}
    virtual void Step(float /*seconds*/) {}
    // In every frame. `part`: how much of the time from the last step to the next one has passed, 0 to 1.
    virtual void EndSteps(float /*fraction*/) {}
    virtual void Animate() {}
    virtual void Draw() {}
    virtual void Suspend(bool /*suspended*/) {}
};

// Owns the scenes and runs the frames. One at a time; a test makes its own and runs frames by hand.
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

    // One frame, so many real seconds after the last one:
    // clocks; requested scenes; messages and input; start hooks; physics steps, each with the step calls, the
    // modules' steps and the routines that wait for one; frame calls; routines that are due; animation; late
    // calls; destroyed objects go; drawing; routines that wait for the end of the frame; memory is freed.
    // While the application is suspended, and once it quits, only real time passes.
    void RunFrame(double realSeconds);

    // To the components of the object of this name, at the beginning of a later frame. An operation that
    // takes
    // a number or the like gets the text read as one. May be called on any thread.
    void PostMessage(std::string object, std::string operation, std::string text);

    // Only a change is told.
    void SetSuspended(bool suspended);
    bool IsSuspended() const { return m_isSuspended; }

    // Ends the loop after this frame. The notice comes once, whoever asks.
    void Quit();
    bool IsQuitting() const { return m_isQuitting; }

    // State of the whole program that ends with the engine, so that every test begins anew: made at the first
    // call, gone after the last hook has run.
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
    // Where templates stand: a scene that never comes alive.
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
        double StepAccumulator = 0; // scaled time that has not filled a physics step yet
        float UnscaledDelta = 0;
        float ScaledDelta = 0;
        float Scale = 1;
        float StepLength = 1.0f / 60;
        int TargetFrameRate = 60;
        bool IsInStep = false;
        std::uint64_t Frame = 0;
        std::optional<DateTime> Wall;
    };

    [[noreturn]] static void ThrowNoEngine();
    // Apart from State(), which is then small enough to stand in its callers.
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

    std::uint64_t m_id; // of this process's engines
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
    std::vector<std::unique_ptr<Entity>> m_destroyed; // their code may still be on the stack
    std::mutex m_postedMutex;
    std::vector<PostedMessage> m_posted;
    bool m_isSuspended = false;
    bool m_isQuitting = false;
    Scene m_templateScene{"Shelf"};
    Scenes m_scenes;
};

} // namespace platform
