/*
 * Runs blocking jobs on threads that are started on demand and kept until exit. One mutex guards
 * the queue, the running list and the idle count, and one condition variable serves both the
 * workers and Wait, so notifications go to all.
 */
#include "platform/net/BlockingJobs.h"

#include <openssl/ssl.h>

namespace platform {

BlockingJobs& BlockingJobs::Get() {
    static BlockingJobs jobs;
    return jobs;
}

// OpenSSL is initialised first, so that it is shut down after the last job has ended.
BlockingJobs::BlockingJobs() { OPENSSL_init_ssl(0, nullptr); }

BlockingJobs::~BlockingJobs() {
    {
        const std::lock_guard lock(m_mutex);
        m_isStopping = true;
        m_queued.clear();
        // The lock keeps a worker from ending its job, which lives on that worker's stack, while
        // it is being cancelled.
        for (const Job* job : m_running) job->Cancel();
    }
    m_changed.notify_all();
    for (std::thread& thread : m_threads) thread.join();
}

void BlockingJobs::Run(Call job, Call cancel) {
    {
        const std::lock_guard lock(m_mutex);
        m_queued.push_back({std::move(job), std::move(cancel)});
        // Idle threads may already be needed for earlier jobs: with one idle and two queued,
        // another thread starts.
        if (m_idle < m_queued.size() && m_threads.size() < MaxThreads)
            m_threads.emplace_back(&BlockingJobs::Work, this);
    }
    m_changed.notify_all();
}

void BlockingJobs::Wait() {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_queued.empty() && m_running.empty(); });
}

void BlockingJobs::Work() {
    std::unique_lock lock(m_mutex);
    while (true) {
        ++m_idle;
        m_changed.wait(lock, [this] { return m_isStopping || !m_queued.empty(); });
        --m_idle;
        if (m_isStopping) return;
        const Job job = std::move(m_queued.front());
        m_queued.pop_front();
        m_running.push_back(&job);
        lock.unlock();
        job.Run();
        lock.lock();
        std::erase(m_running, &job);
        m_changed.notify_all();
    }
}

} // namespace platform
