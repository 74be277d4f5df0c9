/*
 * Runs coroutines across frames for the components that host them. Start() links a routine to its
 * host and resumes it at once; a co_await files its handle in a wait list or with the routine it
 * awaits, and Resume() later continues it. The lists hold handles, not frames, so a routine that
 * was stopped meanwhile is skipped. BeginFrame() has to come before RunDue() in a frame, because
 * next-frame and timed waits end only in a later frame than they began.
 */
#include "platform/objects/RoutineScheduler.h"

#include "platform/Errors.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Guarded.h"

#include <algorithm>
#include <deque>
#include <sanitizer/asan_interface.h>

namespace platform {

// The indirection that a handle points to, like Entity::Slot.
struct RoutineHandle::Slot {
    Routine::promise_type* Occupant = nullptr;
    // Goes up when a routine gives the slot back, so older handles stop matching. A handle made at
    // 1 reports an ended routine once this is 2.
    std::uint32_t Generation = 1;
};

namespace {

std::vector<RoutineHandle::Slot*>& FreeRoutineSlots() {
    static auto* slots = new std::vector<RoutineHandle::Slot*>(); // never freed: handles are read during exit
    return *slots;
}

RoutineHandle::Slot* TakeSlot() {
    // A deque, because emplace_back() leaves existing slots in place and handles keep pointers to
    // them.
    static auto* slots = new std::deque<RoutineHandle::Slot>();
    std::vector<RoutineHandle::Slot*>& free = FreeRoutineSlots();
    if (free.empty()) return &slots->emplace_back();
    RoutineHandle::Slot* slot = free.back();
    free.pop_back();
    return slot;
}

// Pools of free coroutine frames, one per multiple of this size.
constexpr std::size_t sizeStep = 64;
std::vector<void*>& FreeFrames(std::size_t size) {
    static auto* frames = new std::vector<std::vector<void*>>();
    // Rounds up, so 100 bytes use pool 2, whose blocks hold 128.
    const std::size_t steps = (size + sizeStep - 1) / sizeStep;
    if (steps >= frames->size()) frames->resize(steps + 1);
    return (*frames)[steps];
}

} // namespace

// --- Handles ---

bool RoutineHandle::IsRunning() const { return m_slot && m_slot->Generation == m_generation; }

void RoutineHandle::Stop() const {
    if (!IsRunning()) return;
    Routine::promise_type& routine = *m_slot->Occupant;
    // Detaching comes first. The nested routine's own Stop() then finds this waiter already ended
    // and does not release it to run again.
    RoutineScheduler::Detach(routine);
    routine.m_inner.Stop();
    RoutineScheduler& scheduler = Engine::Get().Routines();
    scheduler.Release(routine.m_firstWaiting);
    for (const RoutineHandle& waiting : routine.m_othersWaiting) scheduler.Release(waiting);
    // A routine that is executing runs on to its next wait; Resume() then destroys the frame.
    if (routine.m_isOnStack) return;
    std::coroutine_handle<Routine::promise_type>::from_promise(routine).destroy();
}

// --- The promise ---

void* Routine::promise_type::operator new(std::size_t size) {
    std::vector<void*>& free = FreeFrames(size);
    if (free.empty()) return ::operator new((size + sizeStep - 1) / sizeStep * sizeStep);
    void* frame = free.back();
    free.pop_back();
    ASAN_UNPOISON_MEMORY_REGION(frame, size);
    return frame;
}

void Routine::promise_type::operator delete(void* frame, std::size_t size) {
    // The block stays in its pool. Poisoning lets AddressSanitizer report a use of the dead frame
    // until operator new hands it out again.
    ASAN_POISON_MEMORY_REGION(frame, size);
    FreeFrames(size).push_back(frame);
}

Routine::promise_type::promise_type() : m_slot(TakeSlot()) { m_slot->Occupant = this; }

Routine::promise_type::~promise_type() { ReleaseSlot(); }

void Routine::promise_type::ReleaseSlot() {
    if (!m_slot) return;
    ++m_slot->Generation;
    m_slot->Occupant = nullptr;
    FreeRoutineSlots().push_back(std::exchange(m_slot, nullptr));
}

// Empty once the routine is stopped. Resume() ignores a wait that is registered with an empty
// handle.
RoutineHandle Routine::promise_type::Handle() const {
    RoutineHandle handle;
    if (m_slot) {
        handle.m_slot = m_slot;
        handle.m_generation = m_slot->Generation;
    }
    return handle;
}

void Routine::promise_type::unhandled_exception() {
    // Rethrows the current exception inside the guard. When this returns, the coroutine goes on to
    // its final suspend point, so its waiters resume as after a normal end.
    RunGuarded(*m_host, "routine", [] { throw; });
}

std::suspend_always Routine::promise_type::await_transform(NextFrame) {
    Engine::Get().Routines().WaitForFrame(Handle());
    return {};
}

std::suspend_always Routine::promise_type::await_transform(EndOfFrame) {
    Engine::Get().Routines().WaitForEndOfFrame(Handle());
    return {};
}

std::suspend_always Routine::promise_type::await_transform(NextStep) {
    Engine::Get().Routines().WaitForStep(Handle());
    return {};
}

std::suspend_always Routine::promise_type::await_transform(Seconds seconds) {
    Engine::Get().Routines().WaitSeconds(Handle(), seconds.Duration);
    return {};
}

Routine::promise_type::Join Routine::promise_type::await_transform(Routine& routine) {
    if (!m_slot) return {false};
    // Start() runs the nested routine up to its first wait. If it has ended by then, or could not
    // start, its handle is not running and this routine goes on without suspending.
    m_inner = Engine::Get().Routines().Start(*m_host, std::move(routine));
    if (!m_slot) m_inner.Stop(); // the nested routine has stopped this one
    return await_transform(m_inner);
}

Routine::promise_type::Join Routine::promise_type::await_transform(RoutineHandle routine) {
    if (!m_slot) return {false}; // already stopped, so suspend for good
    if (!routine.IsRunning()) return {true};
    promise_type& awaited = *routine.m_slot->Occupant;
    if (awaited.m_firstWaiting.IsRunning())
        awaited.m_othersWaiting.push_back(Handle());
    else
        awaited.m_firstWaiting = Handle();
    return {false};
}

// --- The scheduler ---

RoutineHandle RoutineScheduler::Start(Component& host, Routine routine) {
    if (!routine.m_frame) throw InvalidOperationError("a routine can only be started once");
    if (!host.Owner().IsActiveInHierarchy() || host.IsMarkedForDestruction()) {
        Console::LogError("A routine of " + std::string(host.Class().Name()) + " cannot start: \"" +
                          host.Owner().Name() + "\" is not active");
        return {};
    }
    Routine::promise_type& started = std::exchange(routine.m_frame, nullptr).promise();
    started.m_host = &host;
    started.m_next = host.m_routines;
    if (started.m_next) started.m_next->m_previous = &started;
    host.m_routines = &started;
    // Taken before Resume(), which may run the routine to its end and free the promise.
    const RoutineHandle handle = started.Handle();
    Resume(handle);
    return handle;
}

void RoutineScheduler::StopAll(Component& host) {
    while (host.m_routines) host.m_routines->Handle().Stop();
}

// Unlinks the routine from its host. Its handles then report that it has ended.
void RoutineScheduler::Detach(Routine::promise_type& routine) {
    if (routine.m_next) routine.m_next->m_previous = routine.m_previous;
    (routine.m_previous ? routine.m_previous->m_next : routine.m_host->m_routines) = routine.m_next;
    routine.ReleaseSlot();
}

void RoutineScheduler::Resume(const RoutineHandle& handle) {
    if (!handle.IsRunning()) return;
    Routine::promise_type& routine = *handle.m_slot->Occupant;
    const auto frame = std::coroutine_handle<Routine::promise_type>::from_promise(routine);
    // While this is set, Stop() leaves the frame alone, so `routine` is still valid after resume()
    // even if the routine stopped itself.
    routine.m_isOnStack = true;
    frame.resume();
    routine.m_isOnStack = false;
    const bool isStopped = !handle.IsRunning();
    if (!isStopped && !frame.done()) return;

    if (isStopped) return frame.destroy();
    // The waiters are stored in the frame, so they are taken out before it is destroyed. They
    // resume right here, so a chain of nested routines can unwind in one call.
    const RoutineHandle firstWaiting = routine.m_firstWaiting;
    const std::vector<RoutineHandle> othersWaiting = std::move(routine.m_othersWaiting);
    Detach(routine);
    frame.destroy();
    Resume(firstWaiting);
    for (const RoutineHandle& next : othersWaiting) Resume(next);
}

void RoutineScheduler::Release(const RoutineHandle& waiting) {
    if (waiting.IsRunning()) m_released.push_back(waiting);
}

void RoutineScheduler::WaitSeconds(const RoutineHandle& routine, float seconds) {
    m_timed.push_back({m_scaledTime + seconds, ++m_waits, m_frame, routine});
    std::ranges::push_heap(m_timed, std::greater());
}

void RoutineScheduler::BeginFrame(float scaledDelta) {
    ++m_frame;
    m_scaledTime += scaledDelta;
    // With a delta of 0, RunDue() leaves even timed waits that are due alone, while next-frame
    // waits still end.
    m_isTimeAdvancing = scaledDelta > 0;
}

void RoutineScheduler::RunDue() {
    m_due.clear();
    const auto isNew = [this](const FrameWait& wait) { return wait.Since == m_frame; };
    // In frame 8, waits since 7, 7 and 8 give two due routines; the third stays for frame 9.
    const auto firstNew = std::ranges::find_if(m_nextFrame, isNew); // sorted by start frame
    for (auto wait = m_nextFrame.begin(); wait != firstNew; ++wait) m_due.push_back(wait->Routine);
    m_nextFrame.erase(m_nextFrame.begin(), firstNew);
    if (m_isTimeAdvancing) CollectTimed();
    for (std::size_t i = 0; i < m_due.size(); ++i) Resume(m_due[i]);
    while (!m_released.empty()) RunAll(m_released);
}

void RoutineScheduler::CollectTimed() {
    while (!m_timed.empty() && m_timed.front().Due <= m_scaledTime) {
        std::ranges::pop_heap(m_timed, std::greater());
        // A wait begun in this frame, such as Seconds(0), is set aside until the loop is over.
        // Pushed back at once, it would return to the front and the loop would not end.
        if (m_timed.back().Since == m_frame)
            m_early.push_back(m_timed.back());
        else
            m_due.push_back(m_timed.back().Routine);
        m_timed.pop_back();
    }
    for (const TimeWait& wait : m_early) {
        m_timed.push_back(wait);
        std::ranges::push_heap(m_timed, std::greater());
    }
    m_early.clear();
}

void RoutineScheduler::RunAll(std::vector<RoutineHandle>& waiting) {
    m_due.clear();
    // Leaves `waiting` empty, so waits that begin while these routines run are kept for the next
    // call.
    m_due.swap(waiting);
    for (std::size_t i = 0; i < m_due.size(); ++i) Resume(m_due[i]);
}

} // namespace platform
