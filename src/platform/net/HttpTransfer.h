#pragma once

#include <atomic>
#include <map>
#include <optional>
#include <string>

namespace platform {

// What a request and the thread that serves it share. Until it is handed over it belongs to the request, then
// to the thread, and once it is finished to the request again.
struct HttpTransfer {
    std::string Url;
    std::optional<std::string> RequestBody; // of a POST
    std::map<std::string, std::string> Headers;
    int Timeout = 0;
    std::string CaFile; // a file with certificates that are trusted beside the system's

    int StatusCode = 0;
    std::string ResponseBody;
    std::string Error;

    std::atomic<bool> IsFinished = false;
    std::atomic<bool> IsCancelled = false;
};

} // namespace platform
