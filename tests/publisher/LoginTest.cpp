#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/window/SystemDialogs.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNSDKBehaviour.h"
#include "publisher/session/MarovoPlugin.h"
#include "standins/PublisherStandIn.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <filesystem>

namespace {

using namespace Zephrun;

// Fixture for the publisher layer on top of PublisherStandIn.
class PublisherLogin : public EngineTest {
protected:
    PublisherLogin() {
        Files::SetDataFolder(m_folder.Path());
        PublisherStandIn::Register();
        MarovoPlugin::Instance().Init([this] { m_told += "success "; }, [this] { m_told += "logout "; },
                                      [this] { m_told += "error "; });
    }
    ~PublisherLogin() override {
        SettingsFile::Override("publisher.login", "success");
        SettingsFile::Override("publisher.exit", "");
        Files::SetDataFolder("");
    }

    void Receive(std::string message, std::string text) {
        m_engine.PostMessage("ZNSdk", std::move(message), std::move(text));
        RunFrames(1);
    }

    // Logs in as if the game had been restarted, and returns the player's id.
    std::string LogInAfterRestart() {
        PublisherStandIn::Register();
        MarovoPlugin::Instance().ShowLogin();
        RunFrames(1);
        return MarovoSDKInit::Instance().Open_id;
    }

    const TestFolder m_folder;
    std::string m_told;
};

TEST_F(PublisherLogin, RepliesInALaterFrameAndKeepsTheIdentity) {
    MarovoPlugin::Instance().ShowLogin();
    EXPECT_EQ(m_told, "");
    RunFrames(1);
    EXPECT_EQ(m_told, "success ");
    const std::string identity = MarovoSDKInit::Instance().Open_id;
    EXPECT_EQ(identity.size(), 32u);
    EXPECT_TRUE(MarovoSDKInit::Instance().Sucess());
    EXPECT_EQ(MarovoSDKUtil::Instance().MarovoConfigData().store_name, "desktop");

    EXPECT_EQ(LogInAfterRestart(), identity);
    EXPECT_EQ(m_told, "success "); // the callback runs only once per process
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(m_folder / "publisher-identity").permissions(),
              perms::owner_read | perms::owner_write);
}

TEST_F(PublisherLogin, ReplacesTheIdentityOnlyIfItIsUnreadable) {
    const std::string identity = LogInAfterRestart();
    const std::string file = m_folder / "publisher-identity";
    for (const std::string& content : {*Files::ReadText(file) + "\n", identity}) {
        Files::WriteWhole(file, content);
        EXPECT_EQ(LogInAfterRestart(), identity) << content;
    }

    Files::WriteWhole(file, std::string(64, '/'));
    const std::string next = LogInAfterRestart();
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(next.find('/'), next.npos);
    EXPECT_EQ(LogInAfterRestart(), next);
}

TEST_F(PublisherLogin, DeliversTheAdvertConfigurationInALaterFrame) {
    std::optional<JsonTree> answer;
    ZNSDK::Instance().initAd("1", [&](const std::string& text) { answer = JsonTree::Parse(text); }, {});
    EXPECT_FALSE(answer);
    RunFrames(1);
    ASSERT_TRUE(answer);
    const auto positions = JsonTree::Parse(answer->Find("data")->Members().at(0).Value.Text("ad_position"));
    ASSERT_TRUE(positions);
    EXPECT_EQ(positions->Find("inter_1")->Text("ad_type"), "3");
}

TEST_F(PublisherLogin, AsksForConfirmationBeforeQuitting) {
    for (const std::string answer : {"no", "yes"}) {
        SettingsFile::Override("publisher.exit", answer);
        MarovoSDKUtil::Instance().DispayExit();
        EXPECT_FALSE(m_engine.IsQuitting());
        SystemDialogs::Get().Update();
        EXPECT_EQ(m_engine.IsQuitting(), answer == "yes");
    }
}

TEST_F(PublisherLogin, FailsOnceWhenConfiguredToFail) {
    SettingsFile::Override("publisher.login", "error");
    MarovoPlugin::Instance().ShowLogin();
    RunFrames(1);
    EXPECT_FALSE(MarovoSDKInit::Instance().Sucess());
    MarovoPlugin::Instance().ShowLogin();
    RunFrames(1);
    EXPECT_EQ(m_told, "error success ");
}

TEST_F(PublisherLogin, IdentityAndStatusFollowTheSdkMessages) {
    Receive("onLoginSuccess", R"({"open_id":"a","user_id":"b"})");
    Receive("onLoginSuccess", "no JSON");
    EXPECT_EQ(MarovoSDKInit::Instance().Open_id, "a");
    Receive("onLoginSuccess", "{}");
    EXPECT_EQ(MarovoSDKInit::Instance().Open_id, "");
    Receive("logoutSuccess", "");
    EXPECT_FALSE(MarovoSDKInit::Instance().Sucess());
    EXPECT_TRUE(MarovoPlugin::Instance().IsLoginSucess());
    EXPECT_EQ(m_told, "success logout ");
}

TEST_F(PublisherLogin, PostsLoggedErrorsAndSkipsImmediateRepeats) {
    std::vector<std::string> posted;
    JavaClass::Register("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall",
                        JavaObject([&](std::string_view method, std::span<const JavaValue> values) {
                            if (method == "postErrorLog") posted.push_back(std::get<std::string>(values[0]));
                            return JavaValue();
                        }));
    ZNSDK sdk;
    sdk.Init(); // looks up the Java side that was just registered
    ZNSDKBehaviour& behaviour = Object::Make("log").Add<ZNSDKBehaviour>();
    ZNSDK::Instance() = sdk;
    const auto log = [&](const char* text, Console::Kind kind) {
        behaviour.HandleMessage(text, "stack", kind);
    };
    log("a", Console::Kind::Error);
    log("a", Console::Kind::Error);
    log("b", Console::Kind::Warning);
    log("a", Console::Kind::Exception);
    EXPECT_EQ(posted, (std::vector<std::string>{"Error: a\nstack trace: stack",
                                                "nException: a\nstack trace: stack"}));
    posted.clear();
    behaviour.HandleMessage(std::string(20000, 'x'), "", Console::Kind::Error);
    EXPECT_EQ(posted.at(0).size(), 10240u);
}

} // namespace
