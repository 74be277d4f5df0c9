#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace platform {

// A thread pool for jobs that take longer than a frame, such as rasterising pictures and loading fonts.
class Workers {
public:
    static Workers& Get();

    void Run(std::function<void()> job);
    void Wait(); // blocks until all jobs are done

private:
    Workers();
    ~Workers(); // finishes the running jobs and drops the queued ones

    void Work();

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<std::function<void()>> m_jobs;
    int m_busy = 0;
    bool m_isStopping = false;
    std::vector<std::thread> m_threads;
};

} // namespace platform
