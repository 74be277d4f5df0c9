#pragma once

#include <atomic>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// The state shared by a request and the worker thread. The worker has exclusive access from the time it is
// queued until IsFinished is set; before and after that, the request does.
struct HttpTransfer {
    std::string Url;
    std::optional<std::string> RequestBody; // set for a POST
    std::map<std::string, std::string> Headers;
    int Timeout = 0;
    std::size_t MaxResponse = 0; // in bytes
    std::vector<std::string> AuthorityFiles;

    int StatusCode = 0;
    std::string ResponseBody;
    std::string Error;

    std::atomic<bool> IsFinished = false;
    std::atomic<bool> IsCancelled = false;
};

} // namespace platform
