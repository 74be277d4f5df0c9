#pragma once

#include <coroutine>
#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

namespace platform {

class Component;
class Entity;
class Routine;
class RoutineScheduler;

// The things a routine can await. They can be stored and awaited again; each wait starts from the beginning.
struct NextFrame {};
struct EndOfFrame {};
struct NextStep {};
// Waits in scaled game time. Zero seconds still waits for the next frame. The wait never ends while the time
// scale is 0.
struct Seconds {
    float Duration;
};

// A handle to a started routine. Safe to use after the routine has ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;
    // Stops the routine, and the nested routine that it awaits. A routine that stops itself runs on to its
    // next co_await and is not resumed.
    // Routines that await this one resume together with the next due routines.
    void Stop() const;

    struct Slot;

private:
    friend class RoutineScheduler;
    friend class Routine;

    Slot* m_slot = nullptr;
    std::uint32_t m_generation = 0;
};

// A C++20 coroutine that belongs to a component, for work that spans several frames.
//
//     Routine Results::Show(std::string reason) {
//         co_await Seconds(0.25f);
//         while (!m_isReady) co_await NextFrame();
//         Routine counting = CountUp();
//         co_await counting;
//     }
//     StartRoutine(Show("Completed"));
//
// Pass parameters by value, with Ref<T> instead of T*, because the target may be destroyed during a wait.
// Only waits and routines stored in a variable can be awaited: g++ 12 miscompiles temporaries with
// destructors in awaited expressions.
class [[nodiscard]] Routine {
public:
    class promise_type;

    Routine(Routine&& other) noexcept : m_frame(std::exchange(other.m_frame, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (m_frame) m_frame.destroy(); // never started
    }

private:
    friend class RoutineScheduler;
    explicit Routine(std::coroutine_handle<promise_type> frame) : m_frame(frame) {}

    std::coroutine_handle<promise_type> m_frame;
};

// The state of a running routine, and the interface that the compiler calls.
class Routine::promise_type {
public:
    promise_type();
    ~promise_type();
    // Coroutine frames are created often, so their memory is pooled.
    static void* operator new(std::size_t size);
    static void operator delete(void* frame, std::size_t size);

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception();

    std::suspend_always await_transform(NextFrame);
    std::suspend_always await_transform(EndOfFrame);
    std::suspend_always await_transform(NextStep);
    std::suspend_always await_transform(Seconds seconds);
    struct Join {
        bool IsReady;
        bool await_ready() const { return IsReady; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const {}
    };
    Join await_transform(Routine& routine); // starts it on the same component
    Join await_transform(RoutineHandle routine);
    template <class T>
    void await_transform(T&&) = delete;

private:
    friend class RoutineScheduler;
    friend class RoutineHandle;

    RoutineHandle Handle() const;
    void ReleaseSlot();

    RoutineHandle::Slot* m_slot;
    Component* m_host = nullptr;
    // Links in the list of the host's routines.
    promise_type* m_next = nullptr;
    promise_type* m_previous = nullptr;
    // The routines that await this one. Usually there is only one, which needs no allocation.
    RoutineHandle m_firstWaiting;
    std::vector<RoutineHandle> m_othersWaiting;
    RoutineHandle m_inner; // the nested routine that this one awaits
    bool m_isOnStack = false;
};

template <class T>
inline constexpr bool isValidRoutineParameter = !std::is_reference_v<T>;
template <class T>
inline constexpr bool isValidRoutineParameter<T*> = !std::is_base_of_v<Entity, T>;

} // namespace platform

// The first argument is not checked, because it may be the `this` of a member function.
template <class First, class... Rest>
struct std::coroutine_traits<platform::Routine, First, Rest...> {
    static_assert((platform::isValidRoutineParameter<Rest> && ...),
                  "a routine takes its parameters by value, and Ref<T> in place of T*");
    using promise_type = platform::Routine::promise_type;
};
