/*
 * Renews status texts at an interval and shows the device ids once. The derived texts pass the
 * time of each frame to the shared countdown and write only when it reports that they are due. The
 * frame rate counts game time, the clock real time.
 */
#include "debug/menu/status/StatusTexts.h"

#include "core/time/PQTime.h"
#include "platform/data/StyleSheet.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "publisher/plugin/Utils.h"

namespace Zephrun {

DESCRIBE(TimedStatusText, Component, updateInterval)
DESCRIBE(FPSText, TimedStatusText)
DESCRIBE(PQTimeText, TimedStatusText)
DESCRIBE(DisplayIDDebug, Component, advertiserId, deviceID, backupID)

void TimedStatusText::OnStart() {
    Component::OnStart();
    m_text = Get<Text>();
    if (!m_text) SetEnabled(false);
    m_timeleft = updateInterval;
}

// The countdown restarts from the full interval and drops any overshoot. With 0.5 s and frames of
// 0.2 s, the third frame reaches -0.1 and is due, and the next wait is again 0.5, not 0.4.
bool TimedStatusText::IsDue(float passedSeconds) {
    m_timeleft -= passedSeconds;
    if (m_timeleft > 0) return false;
    m_timeleft = updateInterval;
    return true;
}

void FPSText::OnFrame() {
    const float delta = Time::Delta();
    if (delta <= 0) return; // game time stands still, so the frame has no rate
    // Delta is in game time, so the scale cancels out. At half speed a frame of 1/60 s has a delta
    // of 1/120, and 0.5 / (1/120) is still 60.
    m_accum += Time::Scale() / delta;
    ++m_frames;
    if (!IsDue(delta)) return;
    // Rounded like the text, or a steady 30 would count as less.
    const float rate = std::round(m_accum / static_cast<float>(m_frames) * 100) / 100;
    m_text->text = Format("{0:F2} FPS", rate);
    m_text->color = StyleSheet::GetColor(rate < 10 ? "coral" : rate < 30 ? "gold" : "white");
    m_accum = 0;
    m_frames = 0;
}

void PQTimeText::OnFrame() {
    // Unscaled time keeps the clock running while game time stands still.
    if (!IsDue(Time::UnscaledDelta())) return;
    const PQTime::PQDateTime now = PQTime::GetCurrentTime();
    m_text->text = "PQTime: " + now.CurrentTime.ToText("MM/dd/yy H:mm:ss");
    m_text->color = StyleSheet::GetColor(now.IsTrustedTime ? "mint" : "coral");
}

void DisplayIDDebug::OnCreate() {
    Component::OnCreate();
    const auto show = [](const Ref<Object>& object, std::string_view id) {
        if (auto* text = object ? object->Get<Text>() : nullptr) text->text = id;
    };
    show(advertiserId, "");
    show(deviceID, Utils::Masked(Utils::GetDeviceId()));
    show(backupID, Utils::Masked(Utils::GetDeviceIdBackup()));
}

} // namespace Zephrun
