#pragma once

#include "core/json/JSONSerializer.h"

#include <functional>

namespace Zephrun {

// Posts JSON and hands the answer's JSON to a callback, in a later frame.
class HTTPRequestBehaviour {
public:
    enum class Status : int32_t {
        Timeout = 0,
        Success = 200,
        Unauthorized = 401,
        Forbidden = 403,
        NotFound = 404,
        LoginTimeOut = 440,
        ServerError = 500,
        UnknownError = 520,
        MalformedResponse = 998,
        ConnectionFailure = 999
    };
    // Called once. The object is there only on success, and only during the call.
    using JSONResponseCallback = std::function<void(Status status, const JSONHashtable* responseData)>;

    static constexpr int DefaultTimeout = 10; // seconds

    // Posts the nodes as one JSON array.
    template <class T>
    static void post(std::string uri, const std::vector<JSONPtr<T>>& body, JSONResponseCallback callback,
                     int timeout = DefaultTimeout) {
        post(std::move(uri), JSONSerializer::Encode(body), std::move(callback), timeout);
    }

private:
    static void post(std::string uri, std::string json, JSONResponseCallback callback, int timeout);
};

} // namespace Zephrun
