#include "core/device/PQVessaCore.h"

#include "core/log/PQOutput.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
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
    void OnText(const std::string& key, const std::string& value) { m_report += key + "=" + value + ";"; }
    void OnFlag(const std::string& key, bool value) { m_report += Format("{0}={1};", key, value); }

protected:
    void OnFrame() override { throw InvalidOperationError("uncaught"); }
};
DESCRIBE(CrashReport, Component)

class VessaCore : public EngineTest {};

TEST_F(VessaCore, ForwardsErrorsToHandlers) {
    PQOutput::LogError("too early");
    PQVessaCore& core = Object::Make("core").Add<PQVessaCore>();
    CrashReport& report = Object::Make("report").Add<CrashReport>();
    core.AddLogErrorHandler({&report, &CrashReport::OnError});
    core.AddLogExceptionHandler({&report, &CrashReport::OnException});
    PQOutput::LogError(true, "an error");
    PQOutput::LogError(false, "none");
    RunFrames(1);
    core.RemoveLogErrorHandler({&report, &CrashReport::OnError});
    PQOutput::LogError("unheard");
    EXPECT_TRUE(report.m_report.starts_with("an error 0;CrashReport.OnFrame")) << report.m_report;
    EXPECT_TRUE(report.m_report.ends_with("uncaught;")) << report.m_report;
    EXPECT_EQ(TakeErrors().size(), 4u);
}

TEST_F(VessaCore, ReportsTheTrackingAuthorisationStatus) {
    PQVessaCore& core = Object::Make("core").Add<PQVessaCore>();
    CrashReport& report = Object::Make("report").Add<CrashReport>();
    report.SetEnabled(false);
    core.AddTrackingAuthorisationHandler({&report, &CrashReport::OnStatus});
    m_engine.PostMessage("core", "Native_TrackingAuthorisationStatus", "3");
    m_engine.PostMessage("core", "Native_TrackingAuthorisationStatus", "yes");
    RunFrames(2);
    EXPECT_EQ(report.m_report, "3;0;");
}

TEST_F(VessaCore, ForwardsCustomKeysToHandlers) {
    PQVessaCore& core = Object::Make("core").Add<PQVessaCore>();
    CrashReport& report = Object::Make("report").Add<CrashReport>();
    core.AddCustomKeyStringHandler({&report, &CrashReport::OnText});
    core.AddCustomKeyBoolHandler({&report, &CrashReport::OnFlag});
    core.CustomKeyString("zone", "1");
    core.CustomKeyBool("running", true);
    core.CustomKeyInt("unheard", 5);
    core.RemoveCustomKeyBoolHandler({&report, &CrashReport::OnFlag});
    core.CustomKeyBool("running", false);
    EXPECT_EQ(report.m_report, "zone=1;running=True;");
}

TEST_F(VessaCore, ReportsNotchesAndScalesDistances) {
    EXPECT_FALSE(PQVessaCore::DoesThisDeviceHaveASafeArea());
    const glm::ivec2 size = Screen::Size();
    Screen::SetSafeAreaInsets({.Bottom = 80});
    Screen::Set({1080, 1080});
    EXPECT_TRUE(PQVessaCore::DoesThisDeviceHaveABottomNotch());
    EXPECT_TRUE(PQVessaCore::DoesThisDeviceHaveASafeArea());
    EXPECT_FALSE(PQVessaCore::DoesThisDeviceHaveATopNotch());
    EXPECT_EQ(PQVessaCore::GetPixelsFromNativeUnitDistance(50), 54);
    Screen::Set({1080, 1920});
    EXPECT_EQ(PQVessaCore::GetPixelsFromNativeUnitDistance(50), 96);
    Screen::SetSafeAreaInsets({});
    Screen::Set(size);
}

} // namespace
