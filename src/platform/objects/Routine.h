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

// What a routine may wait for. All of these can be kept and waited for again; each wait counts from its own
// start.
struct NextFrame {};
struct EndOfFrame {};
struct NextStep {};
// Scaled game time. Zero seconds still wait for the next frame; while the game stands still no such wait
// ends.
struct Seconds {
    float Duration;
};

// A started routine, from outside. Safe to ask after its end.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;
    // Ends it wherever it waits, and with it the named routine that it waits for. A routine may stop itself:
    // the stretch that runs is finished, none follows. Who waits for it goes on with the routines that are
    // due.
    void Stop() const;

    struct Slot;

private:
    friend class RoutineScheduler;
    friend class Routine;

    Slot* m_slot = nullptr;
    std::uint32_t m_generation = 0;
};

// Work that goes on over several frames: a C++20 coroutine that belongs to a component.
//
//     Routine Results::Show(std::string reason) {
//         co_await Seconds(0.25f);
//         while (!m_isReady) co_await NextFrame();
//         Routine counting = CountUp();
//         co_await counting;
//     }
//     StartRoutine(Show("Completed"));
//
// Parameters are values, and Ref<T> in place of T*: what they name may be gone after a wait. Only waits and
// named routines can be awaited, since g++ 12 miscompiles temporaries with destructors in awaited
// expressions.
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

class Routine::promise_type {
public:
    promise_type();
    ~promise_type();
    // Frames come and go all the time: their memory is kept for the next ones.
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
    // The host's other routines.
    promise_type* m_next = nullptr;
    promise_type* m_previous = nullptr;
    // For this one to end: mostly there is only one.
    RoutineHandle m_firstWaiting;
    std::vector<RoutineHandle> m_othersWaiting;
    RoutineHandle m_inner; // the named routine that this one waits for
    bool m_isOnStack = false;
};

template <class T>
inline constexpr bool isValidRoutineParameter = !std::is_reference_v<T>;
template <class T>
inline constexpr bool isValidRoutineParameter<T*> = !std::is_base_of_v<Entity, T>;

} // namespace platform

// The first argument may be the object whose operation the routine is.
template <class First, class... Rest>
struct std::coroutine_traits<platform::Routine, First, Rest...> {
    static_assert((platform::isValidRoutineParameter<Rest> && ...),
                  "a routine takes its parameters by value, and Ref<T> in place of T*");
    using promise_type = platform::Routine::promise_type;
};
