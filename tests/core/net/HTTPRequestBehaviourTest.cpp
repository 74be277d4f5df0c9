#include "core/net/HTTPRequestBehaviour.h"

#include "platform/text/Format.h"
#include "tests/TestServer.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Status = HTTPRequestBehaviour::Status;

class HTTPRequests : public EngineTest {
protected:
    // What the callback is told: the status and the object.
    std::string Post(const std::string& answer) {
        const TestServer server([&](const std::string& request) {
            m_request = request;
            return answer;
        });
        std::vector<JSONPtr<JSONHashtable>> events;
        for (int i = 1; i <= 2; ++i) events.emplace_back(JSONHashtable::Create())->Add("event", i);
        std::string told;
        HTTPRequestBehaviour::post(server.Address(), events, [&](Status status, const JSONHashtable* data) {
            told += Format("{0} {1}", static_cast<int32_t>(status),
                           data ? JSONSerializer::Encode(*data) : "none");
        });
        for (int frame = 0; frame < 5000 && told.empty(); ++frame) {
            RunFrames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        RunFrames(2);
        return told;
    }
    std::string PostForBody(const std::string& body, std::string_view code = "200 OK") {
        return Post(Format("HTTP/1.1 {0}\r\nContent-Length: {1}\r\n\r\n{2}", code, body.size(), body));
    }

    std::string m_request;
};

TEST_F(HTTPRequests, PostAnArrayAndHandOverAnObject) {
    EXPECT_EQ(PostForBody(R"({"accepted":2})"), R"(200 {"accepted":2})");
    EXPECT_TRUE(m_request.starts_with("POST / ")) << m_request;
    EXPECT_TRUE(m_request.ends_with("\r\n\r\n[{\"event\":1}, {\"event\":2}]")) << m_request;
    EXPECT_NE(m_request.find("\r\nContent-Type: application/json\r\n"), m_request.npos);
    EXPECT_NE(m_request.find("\r\nAccept: application/json\r\n"), m_request.npos);
}

TEST_F(HTTPRequests, TellEveryFailureOnce) {
    for (const char* body : {"", "[1]", "{\"a\":", R"({"a":1, "a":2})"})
        EXPECT_EQ(PostForBody(body), "998 none") << body;
    EXPECT_EQ(PostForBody("{}", "401 Unauthorized"), "401 none");
    EXPECT_EQ(PostForBody("{}", "440 Login Time-out"), "440 none");
    EXPECT_EQ(PostForBody("{}", "503 Service Unavailable"), "520 none");
    EXPECT_EQ(PostForBody("{}", "201 Created"), "520 none");
    EXPECT_EQ(Post(""), "0 none");
}

} // namespace
