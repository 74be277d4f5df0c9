/*
 * Runs queued jobs on a few background threads, in the order in which they are taken from the
 * queue's front. One mutex guards the queue, the busy count and the stop flag.
 */
#include "platform/drawing/pictures/Workers.h"

namespace platform {

Workers& Workers::Get() {
    static Workers s_workers;
    return s_workers;
}

Workers::Workers() {
    // An unknown core count is reported as 0 and still gives one thread; 6 gives 3.
    const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
    for (unsigned i = 0; i < count; ++i) m_threads.emplace_back(&Workers::Work, this);
}

Workers::~Workers() {
    {
        const std::lock_guard lock(m_mutex);
        m_isStopping = true;
        // Waiting jobs are dropped, but join lets running ones finish.
        m_jobs.clear();
    }
    m_changed.notify_all();
    for (std::thread& thread : m_threads) thread.join();
}

void Workers::Run(std::function<void()> job) {
    {
        const std::lock_guard lock(m_mutex);
        m_jobs.push_back(std::move(job));
    }
    m_changed.notify_one();
}

void Workers::Wait() {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_jobs.empty() && m_busy == 0; });
}

void Workers::Work() {
    std::unique_lock lock(m_mutex);
    while (!m_isStopping) {
        if (m_jobs.empty()) {
            m_changed.wait(lock);
            continue;
        }
        std::function<void()> job = std::move(m_jobs.front());
        m_jobs.pop_front();
        // Counted under the same lock as the removal, so Wait cannot miss a job in between.
        ++m_busy;
        lock.unlock();
        job();
        job = nullptr; // destroying the captures can be slow, so do it outside the lock
        lock.lock();
        --m_busy;
        if (m_jobs.empty() && m_busy == 0) m_changed.notify_all();
    }
}

} // namespace platform
