#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace platform {

// A thread pool for jobs that mostly wait, such as a request to a server. Jobs that compute belong to
// Workers, because a frame may have to wait for those.
class BlockingJobs {
public:
    using Call = std::function<void()>;

    static BlockingJobs& Get();

    // `cancel` must make the running job return soon. It is called on another thread if the program exits
    // first. Neither may throw.
    void Run(Call job, Call cancel);
    // Blocks until all jobs are done. For tests.
    void Wait();

private:
    static constexpr std::size_t MaxThreads = 16;

    struct Job {
        Call Run;
        Call Cancel;
    };

    BlockingJobs();
    ~BlockingJobs(); // cancels the running jobs and drops the queued ones

    void Work();

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<Job> m_queued;
    std::vector<const Job*> m_running;
    std::size_t m_idle = 0;
    bool m_isStopping = false;
    std::vector<std::thread> m_threads;
};

} // namespace platform
