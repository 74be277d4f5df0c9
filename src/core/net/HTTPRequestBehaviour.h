#pragma once

#include "core/json/JSONSerializer.h"

#include <functional>
#include <map>
#include <span>
#include <variant>

namespace Zephrun {

// Sends an HTTP request and passes the response to a callback in a later frame:
//
//     HTTPRequestBehaviour::post(address, events, [](Status status, const JSONHashtable* body) { ... });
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

    // The callback is called once, and its signature selects the response format. The data is valid only
    // during the call. It is null unless the request succeeded, except that the binary callback always
    // gets the body.
    using BinaryResponseCallback =
        std::function<void(Status status, std::span<const std::byte> responseData)>;
    using StringResponseCallback = std::function<void(Status status, const std::string* responseData)>;
    using JSONResponseCallback = std::function<void(Status status, const JSONHashtable* responseData)>;
    using JSONArrayResponseCallback = std::function<void(Status status, const JSONArray* responseData)>;
    using ResponseCallback = std::variant<BinaryResponseCallback, StringResponseCallback,
                                          JSONResponseCallback, JSONArrayResponseCallback>;

    // The body of a POST: empty, a string, bytes, form fields, or JSON (a node, or a list of nodes or
    // of plain values).
    struct Body {
        Body() = default;
        Body(const std::convertible_to<std::string_view> auto& text) : Content(text) {}
        Body(std::span<const std::byte> bytes);
        Body(const std::map<std::string, std::string>& form);
        Body(const IJsonObject& node) : Type("application/json"), Content(JSONSerializer::Encode(node)) {}
        Body(const std::vector<std::byte>& bytes) : Body(std::span(bytes)) {}
        template <class T>
        Body(const std::vector<T>& list) : Type("application/json"), Content(JSONSerializer::Encode(list)) {}

        std::string Type = "application/text";
        std::string Content;
    };

    static constexpr int DefaultTimeout = 10; // seconds

    // A non-empty access token is sent unchanged as the Authorization header.
    static void get(std::string uri, ResponseCallback callback, std::string accessToken = {});
    static void post(std::string uri, Body body, ResponseCallback callback, int timeout = DefaultTimeout,
                     std::string accessToken = {});

    // The URI of the most recently completed request. It is set before that request's callback is called.
    static const std::string& LastUri();
};

} // namespace Zephrun
