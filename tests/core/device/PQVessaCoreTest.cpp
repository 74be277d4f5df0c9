#include "core/device/PQVessaCore.h"

#include "core/log/PQOutput.h"
#include "platform/text/Format.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class CrashReport : public Component {
    REFLECTED
public:
    std::string m_report;
    void OnError(const std::string& text, int32_t code) { m_report += Format("{0} {1};", text, code); }
    void OnException(const std::string& text, const std::string&, int32_t) { m_report += text + ";"; }
    void OnStatus(int32_t status) { m_report += Format("{0};", status); }

protected:
    void OnFrame() override { throw InvalidOperationError("uncaught"); }
};
DESCRIBE(CrashReport, Component)

class VessaCore : public EngineTest {};

TEST_F(VessaCore, HandsErrorsOn) {
    PQOutput::LogError("too early");
    PQVessaCore& core = Object::Make("core").Add<PQVessaCore>();
    CrashReport& report = Object::Make("report").Add<CrashReport>();
    core.AddLogErrorHandler({&report, &CrashReport::OnError});
    core.AddLogExceptionHandler({&report, &CrashReport::OnException});
    PQOutput::LogError("an error");
    RunFrames(1);
    core.RemoveLogErrorHandler({&report, &CrashReport::OnError});
    PQOutput::LogError("unheard");
    EXPECT_TRUE(report.m_report.starts_with("an error 0;CrashReport.OnFrame")) << report.m_report;
    EXPECT_TRUE(report.m_report.ends_with("uncaught;")) << report.m_report;
    EXPECT_EQ(TakeErrors().size(), 4u);
}

TEST_F(VessaCore, TellsTheAnswerOfTheTrackingPrompt) {
    PQVessaCore& core = Object::Make("core").Add<PQVessaCore>();
    CrashReport& report = Object::Make("report").Add<CrashReport>();
    report.SetEnabled(false);
    core.AddTrackingAuthorisationHandler({&report, &CrashReport::OnStatus});
    m_engine.PostMessage("core", "Native_TrackingAuthorisationStatus", "3");
    m_engine.PostMessage("core", "Native_TrackingAuthorisationStatus", "yes");
    RunFrames(2);
    EXPECT_EQ(report.m_report, "3;0;");
}

} // namespace
