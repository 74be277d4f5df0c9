#include "publisher/legal/LegalModule.h"

#include "core/routines/CoroutineUtils.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"
#include "publisher/legal/VersionChecker.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"
#include "tests/platform/EngineTest.h"

#include <thread>

namespace {

using namespace Corvane;
using Zephrun::CoroutineUtils;

// Runs the module against a local web server.
class LegalModuleTest : public EngineTest, public ILegalPlugin {
protected:
    LegalModuleTest() {
        Files::SetDataFolder(m_folder.Path());
        Object::Make("routines").Add<CoroutineUtils>();
    }
    ~LegalModuleTest() override { Files::SetDataFolder(""); }

    std::unique_ptr<LegalModule> Create() {
        auto module = LegalModule::CreateAndInitialise(
            {.m_cacheFileName = "cache.json",
             .m_versionFileURL = m_server.Address() + "version",
             .m_countryRegulationIndexFileURL = m_server.Address() + "countries",
             .m_packagedVersionJSON = R"({"L":1,"C":1})",
             .m_packageCountryRegulationIndexJSON = R"({"countries":[{"id":"gb","age":13,"type":"none"}]})",
             .m_appVersion = "3.2.0",
             .m_isoCountryCode = "GB"},
            {});
        module->RegisterPlugin(this);
        return module;
    }
    void Run(const std::function<bool()>& until) {
        for (int i = 0; i < 5000 && !until(); ++i) {
            RunFrames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the server takes real time
        }
        ASSERT_TRUE(until());
    }
    void RequestAccess(LegalModule& module) {
        m_isGranted = false;
        module.RequestAccess(m_record, false, true, false);
        Run([this] { return m_isGranted; });
    }

    void RequestPlayerAge(std::function<void(int32_t)>) override { ADD_FAILURE(); }
    void RequestConsent(bool, std::function<void()>) override { ADD_FAILURE(); }
    void RequestConsent(bool, std::function<void()>, std::function<void()>) override { ADD_FAILURE(); }
    void OnDataChange(const RequestAccessData& data) override { m_record = data; }
    void OnAccessGranted(bool) override { m_isGranted = true; }
    void OnAccessRevoked(bool) override {}
    std::string GetLegalDocumentsFileURL() const override { return m_server.Address() + "documents"; }

    const TestFolder m_folder;
    std::map<std::string, std::string> m_files; // by name; only changed between requests
    TestServer m_server{[this](const std::string& request) -> std::optional<std::string> {
        const auto file = std::ranges::find_if(
            m_files, [&](const auto& entry) { return request.starts_with("GET /" + entry.first + " "); });
        const std::string body = file == m_files.end() ? "<p>not found</p>" : file->second;
        return "HTTP/1.1 200 OK\r\nContent-Length: " + ToText(body.size()) + "\r\n\r\n" + body;
    }};
    RequestAccessData m_record;
    bool m_isGranted = false;
};

TEST_F(LegalModuleTest, NewRulesAndTextsApplyAndRenewTheConsent) {
    m_files = {{"version", R"({"L":1,"C":2})"},
               {"countries", R"({"countries":[{"id":"gb","age":16,"type":"consent"}]})"}};
    auto module = Create();
    RequestAccess(*module);
    EXPECT_EQ(module->State(), LegalModule::UpdateState::UpToDate);
    EXPECT_EQ(m_record.m_lastConsentedTargetAge, 16);
    EXPECT_EQ(m_record.m_lastConsentedCountryVersion, 2);

    m_files["version"] = R"({"L":3,"C":2})";
    module = Create();
    RequestAccess(*module);
    EXPECT_EQ(m_record.m_lastConsentedLegalVersion, 3);

    // Without an answer, the downloaded rules stay in force.
    m_files.clear();
    module = Create();
    RequestAccess(*module);
    EXPECT_EQ(module->State(), LegalModule::UpdateState::UpdateFailed);
    EXPECT_TRUE(module->IsCountryGDPR());
    EXPECT_EQ(m_record.m_lastConsentedLegalVersion, 3);
}

TEST_F(LegalModuleTest, FindsTheAddressesOfTheLegalDocuments) {
    const auto module = Create();
    std::string answer;
    const auto request = [&](LegalModule::LegalDocumentType type) {
        answer.clear();
        module->RetrieveLegalDocumentURL(
            type, [&](bool isOk, const std::string& url) { answer = isOk ? url : "failed"; });
        Run([&] { return !answer.empty(); });
        return answer;
    };
    EXPECT_EQ(request(LegalModule::LegalDocumentType::PrivacyPolicy), "failed");
    m_files["documents"] = R"({"PP":"https://a.test/privacy","TOU":"https://a.test/terms"})";
    EXPECT_EQ(request(LegalModule::LegalDocumentType::PrivacyPolicy), "https://a.test/privacy");
    EXPECT_EQ(request(LegalModule::LegalDocumentType::TermsOfUse), "https://a.test/terms");
}

TEST(VersionChecker, ComparesComponentByComponent) {
    const std::tuple<const char*, const char*, int32_t> cases[] = {
        {"1.2", "1.2.1", 3}, {"2.0", "1.9.9", 0}, {"1.2.3", "1.3", 2}, {"1.10", "1.9", 0}, {"", "1", 1}};
    for (const auto& [current, expected, outdated] : cases) {
        int32_t component = -1;
        EXPECT_EQ(VersionChecker::IsVersionUpToDate(current, expected, component), outdated == 0) << current;
        EXPECT_EQ(component, outdated) << current;
    }
}

} // namespace
