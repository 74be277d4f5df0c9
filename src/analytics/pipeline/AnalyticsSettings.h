#pragma once

#include <cstdint>
#include <string>

namespace Zephrun {

// How the analytics pipeline sends events. The defaults are the game's.
class AnalyticsSettings {
public:
    AnalyticsSettings();
    virtual ~AnalyticsSettings() = default;

    // Whether the player has agreed to the legal terms.
    virtual bool IsAnalyticsEventsSendingAllowed() const;
    // Whether events of this category may wait in a manual queue.
    virtual bool IsAnalyticsEventToManualQueueCollectionEnabled(int32_t /*category*/) const { return false; }

    std::string GameID = "1234567890";
    std::string Environment = "prod";
    std::string ServerBaseURL;   // the setting analytics.serverAddress; without one, batches are only logged
    int32_t MaxQueueLength = 1;  // the number of events in a batch
    int32_t MaxSendAttempts = 3; // retries of a failed post
    bool PersistentEventIndex = true;
};

} // namespace Zephrun
