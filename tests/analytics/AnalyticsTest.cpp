#include "analytics/pipeline/Analytics.h"
#include "platform/files/Files.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "tests/ErrorLog.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"

#include <gtest/gtest.h>

#include <mutex>

namespace Zephrun {
namespace {

struct SampleEvent : AnalyticsEvent<SampleEvent> {
    std::string Name;
    void FillData(JSONHashtable& data) const override { data.Add("name", Name); }
};

// The pipeline with a server that each test controls.
class AnalyticsPipeline : public testing::Test {
protected:
    struct Settings : AnalyticsSettings {
        explicit Settings(const AnalyticsPipeline& test) : Test(test) {
            ServerBaseURL = Test.m_hasServer ? Test.m_server.Address() : "";
            MaxQueueLength = Test.m_batchLength;
        }
        bool IsAnalyticsEventsSendingAllowed() const override { return Test.m_isAllowed; }
        bool IsAnalyticsEventToManualQueueCollectionEnabled(int32_t category) const override {
            return category == 7;
        }
        const AnalyticsPipeline& Test;
    };

    ~AnalyticsPipeline() override {
        m_engine.reset();
        Files::SetDataFolder({});
        for (const std::string& error : m_errors.Take()) ADD_FAILURE() << "unexpected in the log: " << error;
    }

    void Start() {
        Files::SetDataFolder(m_folder.Path());
        m_engine.reset();
        m_engine.emplace();
        Analytics::Initialise(std::make_unique<Settings>(*this));
    }
    void Restart() {
        Analytics::Shutdown();
        Start();
    }

    static AnalyticsEventPtr<SampleEvent> Named(std::string name, std::function<bool()> isReady = {}) {
        auto event = SampleEvent::Create(std::move(isReady),
                                         [](SampleEvent& completed) { completed.Name += " completed"; });
        event->Name = std::move(name);
        return event;
    }
    static void Push(std::string name) {
        auto event = SampleEvent::Create();
        event->Name = std::move(name);
        Analytics::PushAnalyticsEventToAutomaticQueue(std::move(event));
    }

    // Runs frames until the server has received these bodies since the last call, and a little longer.
    void ExpectPosts(const std::vector<std::string>& bodies) {
        std::vector<std::string> received;
        int quietFrames = 0;
        for (int frame = 0; frame < 5000 && quietFrames < 50; ++frame) {
            m_engine->RunFrame(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            const std::lock_guard lock(m_lock);
            std::ranges::move(std::exchange(m_posts, {}), std::back_inserter(received));
            if (received.size() >= bodies.size()) ++quietFrames;
        }
        EXPECT_EQ(received, bodies);
    }
    std::string FileText(const std::string& name) const {
        return Files::ReadWhole(m_folder / name).value_or("no file");
    }

    const TestFolder m_folder;
    ErrorLog m_errors;
    std::optional<Engine> m_engine;
    bool m_hasServer = true;
    bool m_isAllowed = true;
    int32_t m_batchLength = 1;
    std::atomic<int> m_status = 200; // 0 for no answer

private:
    std::mutex m_lock;
    std::vector<std::string> m_posts;
    const TestServer m_server{[this](const std::string& request) -> std::optional<std::string> {
        const std::lock_guard lock(m_lock);
        m_posts.push_back(request.substr(request.find("\r\n\r\n") + 4));
        if (m_status == 0) return {};
        return Format("HTTP/1.1 {0} Answer\r\nContent-Length: 2\r\nConnection: close\r\n\r\n{{}}",
                      m_status.load());
    }};
};

TEST_F(AnalyticsPipeline, PostsEventsInBatches) {
    m_batchLength = 2;
    Start();
    Push("a");
    Push("b \"quoted\"");
    Push("c");
    ExpectPosts({R"([{"name":"b \"quoted\""}, {"name":"a"}])"});
    Restart();
    Push("d");
    ExpectPosts({R"([{"name":"d"}, {"name":"c"}])"});
    Restart();
    ExpectPosts({});
}

TEST_F(AnalyticsPipeline, RefusedEventsAreParkedAndOfferedOnceMore) {
    m_status = 500;
    Start();
    Push("a");
    const std::string post = R"([{"name":"a"}])";
    ExpectPosts({post, post, post, post});
    EXPECT_EQ(FileText("failed_events.log"), "{\"data\":{\"name\":\"a\"}, \"event_attempts\":4}\n");
    Restart();
    ExpectPosts({post});
    Restart();
    ExpectPosts({});
    EXPECT_EQ(FileText("failed_events.log"), "no file");
}

TEST_F(AnalyticsPipeline, QueuedEventsSurviveAPauseAndARestart) {
    m_status = 0;
    Start();
    for (const char* name : {"being posted", "a", "b"}) Push(name);
    Analytics::ApplicationPause(true);
    EXPECT_EQ(FileText("pending_events.log"), "{\"data\":{\"name\":\"b\"}, \"event_attempts\":0}\n"
                                              "{\"data\":{\"name\":\"a\"}, \"event_attempts\":0}\n");
    Analytics::ApplicationPause(false);
    EXPECT_EQ(FileText("pending_events.log"), "no file");
    ExpectPosts({R"([{"name":"being posted"}])"});

    Analytics::Shutdown();
    Files::Append(m_folder / "pending_events.log",
                  "{\"data\":{\"na\n[]\n{\"data\":1}\n{\"data\":{\"x\":1, \"x\":2}}\n"
                  "{\"data\":{\"name\":\"c\"}, \"event_attempts\":\"many\"}\n");
    m_status = 200;
    Start();
    Push("d");
    ExpectPosts({R"([{"name":"d"}])", R"([{"name":"c"}])", R"([{"name":"b"}])", R"([{"name":"a"}])"});
}

TEST_F(AnalyticsPipeline, WaitsForThePermissionToSend) {
    m_hasServer = m_isAllowed = false;
    Start();
    Push("a");
    Push("b");
    m_engine->RunFrame(1);
    EXPECT_EQ(FileText("telemetry_events.log"), "no file");
    m_isAllowed = true;
    m_engine->RunFrame(1);
    EXPECT_EQ(FileText("telemetry_events.log"), "{\"data\":{\"name\":\"a\"}, \"event_attempts\":0}\n"
                                                "{\"data\":{\"name\":\"b\"}, \"event_attempts\":0}\n");
}

TEST_F(AnalyticsPipeline, AtMostTenEventsWaitForLateData) {
    m_hasServer = false;
    Start();
    bool isReady = false;
    std::string expected;
    for (int i = 0; i < 11; ++i) {
        const std::string name = ToText(i);
        Analytics::PushAnalyticsEventToAutomaticQueue(Named(name, [&] { return isReady; }));
        if (i > 0) expected += "{\"data\":{\"name\":\"" + name + " completed\"}, \"event_attempts\":0}\n";
    }
    m_engine->RunFrame(1);
    EXPECT_EQ(FileText("telemetry_events.log"), "no file");
    isReady = true;
    m_engine->RunFrame(1);
    EXPECT_EQ(FileText("telemetry_events.log"), expected);
}

TEST_F(AnalyticsPipeline, ManualQueuesWaitForTheCaller) {
    Start();
    Analytics::PushAnalyticsEventToManualQueue(Named("a"), 7);
    Analytics::PushAnalyticsEventToManualQueue(Named("b"), 7);
    Analytics::GetEventIndex();
    Analytics::PushAnalyticsEventToManualQueue(Named("disabled"), 8);
    EXPECT_EQ(Analytics::GetEventIndex(), 0) << "the disabled event returns its index";
    Analytics::PushAnalyticsEventToManualQueue(Named("reserved"), 0);
    EXPECT_EQ(m_errors.Take().size(), 1u);
    Analytics::ProcessAnalyticsEventImmediately(Named("c"));
    ExpectPosts({R"([{"name":"c completed"}])"});
    Analytics::ProcessManualQueue();
    Analytics::ProcessManualQueue(7);
    ExpectPosts({R"([{"name":"a completed"}, {"name":"b completed"}])"});
}

TEST_F(AnalyticsPipeline, TheEventIndexContinuesAfterARestart) {
    Start();
    EXPECT_EQ(Analytics::GetEventIndex(), 0);
    EXPECT_EQ(Analytics::GetEventIndex(), 1);
    Restart();
    EXPECT_EQ(Analytics::GetEventIndex(), 2);
    for (const char* damaged : {"{\"EventIndexKey\":\"two\"}\n", "{\"EventInd", ""}) {
        Files::WriteWhole(m_folder / "persistent_data.log", damaged);
        Start();
        EXPECT_EQ(m_errors.Take().size(), 1u) << damaged;
        EXPECT_EQ(Analytics::GetEventIndex(), 0) << damaged;
    }
}

TEST_F(AnalyticsPipeline, AnUnusableFileCostsOneErrorLine) {
    Files::MakeFolder(m_folder / "pending_events.log");
    Start();
    EXPECT_EQ(m_errors.Take().size(), 1u);
    m_status = 0;
    Push("being posted");
    Push("lost");
    Analytics::ApplicationPause(true);
    EXPECT_EQ(m_errors.Take().size(), 1u);
}

} // namespace
} // namespace Zephrun
