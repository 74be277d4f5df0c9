#pragma once

#include "platform/net/HttpTransfer.h"

#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include <curl/curl.h>

namespace platform {

// The thread that runs all HTTP transfers. It starts with the first transfer and is joined at program exit.
class HttpWorker {
public:
    static HttpWorker& Get();
    ~HttpWorker();
    HttpWorker(const HttpWorker&) = delete;

    void Add(std::shared_ptr<HttpTransfer> transfer);

private:
    struct Running;

    HttpWorker();
    void Run();
    void TakeNew();
    void DropCancelled();
    void FinishDone();

    CURLM* m_transfers;
    std::vector<std::unique_ptr<Running>> m_running;
    std::mutex m_addedMutex;
    std::vector<std::shared_ptr<HttpTransfer>> m_added;
    std::atomic<bool> m_isStopping = false;
    std::thread m_thread;
};

} // namespace platform
