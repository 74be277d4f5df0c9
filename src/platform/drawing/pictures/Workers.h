#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace platform {

// Threads for what takes longer than a frame may: drawing pictures, opening fonts.
class Workers {
public:
    static Workers& Get();

    void Run(std::function<void()> job);
    void Wait(); // until nothing is left to do

private:
    Workers();
    ~Workers(); // ends what has begun and forgets the rest

    void Work();

    std::mutex m_guard;
    std::condition_variable m_changed;
    std::deque<std::function<void()>> m_jobs;
    int m_busy = 0;
    bool m_ending = false;
    std::vector<std::thread> m_threads;
};

} // namespace platform
