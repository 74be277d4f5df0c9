/*
 * Runs whole HTTP round trips against a test server that answers with prepared text. RoundTrip
 * keeps the raw request in m_request and steps frames until a callback has written to m_received,
 * so callbacks passed to it must leave something there. Post and PostForBody build on it to send
 * two events and return the status and decoded body as one string. The later tests run tables over
 * the callback formats and the kinds of request body.
 */
#include "core/net/HTTPRequestBehaviour.h"

#include "platform/text/Format.h"
#include "tests/TestServer.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Status = HTTPRequestBehaviour::Status;

class HTTPRequests : public EngineTest {
protected:
    using Send = std::function<void(const std::string& address)>;

    // Sends a request to a server that responds with `response`, and returns what the callback received.
    std::string RoundTrip(const std::string& response, const Send& send) {
        const TestServer server([&](const std::string& request) {
            m_request = request;
            return response;
        });
        // The loop below ends as soon as this string is non-empty, so a result from an earlier
        // trip must go first.
        m_received.clear();
        send(server.Address());
        // Gives up after 5000 frames with a sleep of 1 ms in each, so a missing callback yields an
        // empty string and a failed comparison instead of a hang.
        for (int frame = 0; frame < 5000 && m_received.empty(); ++frame) {
            RunFrames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Leaves time for a second callback. Since Record appends, a repeated report would
        // lengthen the string and fail the comparison.
        RunFrames(2);
        EXPECT_EQ(HTTPRequestBehaviour::LastUri(), server.Address());
        return m_received;
    }
    static std::string ResponseWith(std::string_view body, std::string_view code = "200 OK") {
        // The length counts the bytes of the body, and the blank line separates it from the
        // headers.
        return Format("HTTP/1.1 {0}\r\nContent-Length: {1}\r\n\r\n{2}", code, body.size(), body);
    }
    void Record(Status status, std::string_view data) {
        m_received += Format("{0} {1}", static_cast<int32_t>(status), data);
    }
    std::string Post(const std::string& response) {
        std::vector<JSONPtr<JSONHashtable>> events;
        // Creates a table in the vector and fills it through the returned reference, giving
        // {"event":1} and {"event":2}.
        for (int i = 1; i <= 2; ++i) events.emplace_back(JSONHashtable::Create())->Add("event", i);
        return RoundTrip(response, [&](const std::string& address) {
            // The callback's parameter type selects the decoding, here a JSON object. Failures
            // arrive as a null pointer and are recorded as "none".
            HTTPRequestBehaviour::post(address, events, [this](Status status, const JSONHashtable* data) {
                Record(status, data ? JSONSerializer::Encode(*data) : "none");
            });
        });
    }
    std::string PostForBody(std::string_view body, std::string_view code = "200 OK") {
        return Post(ResponseWith(body, code));
    }
    bool HasSent(std::string_view header) const {
        // The line breaks on both sides make this match a complete header line, not a part of a
        // longer one.
        return m_request.find(Format("\r\n{0}\r\n", header)) != m_request.npos;
    }

    std::string m_request;
    std::string m_received;
};

TEST_F(HTTPRequests, PostAnArrayAndReceiveAnObject) {
    EXPECT_EQ(PostForBody(R"({"accepted":2})"), R"(200 {"accepted":2})");
    EXPECT_TRUE(m_request.starts_with("POST / ")) << m_request;
    EXPECT_TRUE(m_request.ends_with("\r\n\r\n[{\"event\":1}, {\"event\":2}]")) << m_request;
    EXPECT_TRUE(HasSent("Content-Type: application/json"));
    EXPECT_TRUE(HasSent("Accept: application/json"));
}

TEST_F(HTTPRequests, ReportEachFailureOnce) {
    // With status 200, four bodies fail as a JSON object: an empty one, an array, a cut-off object
    // and one with a duplicate key. All give 998.
    for (const char* body : {"", "[1]", "{\"a\":", R"({"a":1, "a":2})"})
        EXPECT_EQ(PostForBody(body), "998 none") << body;
    const std::vector<std::string> errors = TakeErrors();
    // Four failures log three errors. The one at index 1 is for the cut-off object, whose 5 bytes
    // end where a value should start, so just one of the first two bodies logged anything.
    ASSERT_EQ(errors.size(), 3u);
    EXPECT_EQ(errors[1], "The server's response is not valid JSON: unexpected end of input at byte 5");
    // 401 and 440 reach the callback as they are, while 503 and even 201 become 520. The valid
    // body "{}" is withheld in these cases.
    EXPECT_EQ(PostForBody("{}", "401 Unauthorized"), "401 none");
    EXPECT_EQ(PostForBody("{}", "440 Login Time-out"), "440 none");
    EXPECT_EQ(PostForBody("{}", "503 Service Unavailable"), "520 none");
    EXPECT_EQ(PostForBody("{}", "201 Created"), "520 none");
    // A response without so much as a status line gives status 0.
    EXPECT_EQ(Post(""), "0 none");
}

TEST_F(HTTPRequests, DeliverTheResponseInTheCallbacksFormat) {
    // Raw bytes come as a span, which has no null state, so the size is recorded. Unlike the text
    // callback, this one also receives the body of a 401.
    const auto bytes = [this](Status status, std::span<const std::byte> data) {
        Record(status, std::to_string(data.size()));
    };
    const auto text = [this](Status status, const std::string* data) {
        Record(status, data ? *data : "none");
    };
    const auto list = [this](Status status, const JSONArray* data) {
        Record(status, data ? std::to_string(data->Count()) : "none");
    };
    // The lambda's signature decides which alternative of the callback variant it becomes.
    struct Case {
        HTTPRequestBehaviour::ResponseCallback Callback;
        std::string Response;
        std::string_view Expected;
    };
    // An empty body counts as a failure even for raw bytes ("998 0"), and an object does not pass
    // for an array ("998 none").
    const Case cases[] = {
        {bytes, ResponseWith("[1, 2]"), "200 6"},
        {bytes, ResponseWith(""), "998 0"},
        {bytes, ResponseWith("why", "401 Unauthorized"), "401 3"},
        {text, ResponseWith("[1, 2]"), "200 [1, 2]"},
        {text, ResponseWith("why", "401 Unauthorized"), "401 none"},
        {list, ResponseWith("[1, 2]"), "200 2"},
        {list, ResponseWith("{}"), "998 none"},
    };
    for (const Case& one : cases) {
        const std::string received = RoundTrip(one.Response, [&](const std::string& address) {
            HTTPRequestBehaviour::get(address, one.Callback, "a token");
        });
        EXPECT_EQ(received, one.Expected);
        EXPECT_TRUE(m_request.starts_with("GET / ")) << m_request;
        EXPECT_TRUE(HasSent("Authorization: a token")) << m_request;
        // The raw and text formats have the indices below 2 and do not ask for JSON; the array
        // format lies at 2 or above and does.
        EXPECT_EQ(HasSent("Accept: application/json"), one.Callback.index() >= 2) << m_request;
    }
}

TEST_F(HTTPRequests, PostEachBodyWithItsContentType) {
    // Kept in a named variable because the span and the expected content in the table merely view
    // its bytes.
    const std::string bytes("\1\2", 2);
    const JSONPtr<JSONArray> node = JSONArray::Create(std::vector{1, 2});
    struct Case {
        HTTPRequestBehaviour::Body Body;
        std::string_view Type, Content;
    };
    // std::map sorts by key, so the form starts with a. The space becomes %20, the & becomes %26,
    // and é becomes its two UTF-8 bytes, %C3%A9. An empty vector is sent as "[]", not as an empty
    // body.
    const Case cases[] = {
        {{}, "application/text", ""},
        {"a text", "application/text", "a text"},
        {std::as_bytes(std::span(bytes)), "application/octet-stream", bytes},
        {std::map<std::string, std::string>{{"a", "b c&d"}, {"e", "\u00e9"}},
         "application/x-www-form-urlencoded", "a=b%20c%26d&e=%C3%A9"},
        {*node, "application/json", "[1, 2]"},
        {std::vector{0.5f, 2.0f}, "application/json", "[0.5, 2]"},
        {std::vector<JSONPtr<JSONArray>>(), "application/json", "[]"},
    };
    for (const Case& one : cases) {
        RoundTrip(ResponseWith("done"), [&](const std::string& address) {
            // The callback writes a fixed mark whatever it receives, because RoundTrip waits for a
            // non-empty string. What matters here is the request, so the result is dropped.
            HTTPRequestBehaviour::post(address, one.Body,
                                       [this](Status, const std::string*) { m_received = "x"; });
        });
        EXPECT_TRUE(HasSent(Format("Content-Type: {0}", one.Type))) << m_request;
        EXPECT_TRUE(m_request.ends_with(Format("\r\n\r\n{0}", one.Content))) << m_request;
    }
}

} // namespace
