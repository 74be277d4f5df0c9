#pragma once

#include "analytics/pipeline/AnalyticsEvent.h"
#include "analytics/pipeline/AnalyticsSettings.h"

namespace Zephrun {

// Posts analytics events to a server, as JSON and in batches. An event that the server does not accept is
// retried, and then offered once more at the next start. Nothing is sent before the player has agreed to the
// legal terms. Without a server address, the batches only go to the telemetry log.
//
// Before Initialise, events are ignored.
class Analytics {
public:
    // Also offers the events again that the last start could not deliver.
    static void Initialise(std::unique_ptr<AnalyticsSettings> analyticsSettings);
    static bool IsInitialised() { return GetAnalyticsSettings(); }
    static const AnalyticsSettings* GetAnalyticsSettings(); // null before Initialise

    // Sends the event as soon as its late data has arrived and enough events are waiting.
    static void PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event);
    // The same, but in a batch of its own.
    static void ProcessAnalyticsEventImmediately(AnalyticsEventPtr<> event);
    // Keeps the event until its category is processed. The settings must enable the category. Category 0 is
    // reserved.
    static void PushAnalyticsEventToManualQueue(AnalyticsEventPtr<> event, int32_t category);
    static void ProcessManualQueue(int32_t category);
    static void ProcessManualQueue();

    // Every event takes the next index. The count continues after a restart.
    static int32_t GetEventIndex();
    static void ResetEventIndex();

    // These write the queued events and the index to files. Resuming reads the events again.
    static void ApplicationPause(bool paused);
    static void Shutdown();
};

} // namespace Zephrun
