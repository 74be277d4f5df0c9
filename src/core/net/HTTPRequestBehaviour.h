#pragma once

#include "core/json/JSONSerializer.h"

#include <functional>
#include <map>
#include <span>
#include <variant>

namespace Zephrun {

// Asks a server and hands its answer to a callback, in a later frame:
//
//     HTTPRequestBehaviour::post(address, events, [](Status status, const JSONHashtable* answer) { ... });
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

    // The callback is called once, with the answer in the form that it takes. The data lives only during the
    // call, and is there only on success; the bytes are handed over with every status.
    using BinaryResponseCallback =
        std::function<void(Status status, std::span<const std::byte> responseData)>;
    using StringResponseCallback = std::function<void(Status status, const std::string* responseData)>;
    using JSONResponseCallback = std::function<void(Status status, const JSONHashtable* responseData)>;
    using JSONArrayResponseCallback = std::function<void(Status status, const JSONArray* responseData)>;
    using ResponseCallback = std::variant<BinaryResponseCallback, StringResponseCallback,
                                          JSONResponseCallback, JSONArrayResponseCallback>;

    // What is posted: nothing, a text, bytes, the fields of a form, or JSON: a node, or a list of nodes or
    // plain values.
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

    // The access token, if there is one, is sent as it is.
    static void get(std::string uri, ResponseCallback callback, std::string accessToken = {});
    static void post(std::string uri, Body body, ResponseCallback callback, int timeout = DefaultTimeout,
                     std::string accessToken = {});

    // The address whose answer came last; set before its callback is called.
    static const std::string& LastUri();
};

} // namespace Zephrun
