#pragma once

#include "analytics/TelemetryEvent.h"

namespace Zephrun {

// The game's connection to analytics services.
class PQPlugin {
public:
    // This edition uses no service: telemetry events are only logged, and the other reports are ignored.
    class Analytics {
    public:
        // Appends the event to "telemetry_events.log".
        static void SendTelemetryEvent(const TelemetryEvent& event);

        // Attributes the player's touches to this screen while `active` is true.
        static void SetTouchMetricsScreenAndActivity(bool /*active*/, std::string_view /*currentScreen*/) {}

        struct InitialSession {
            bool IsDistribution = true;
            std::string PlayerID, FacebookID, GamecenterID, VipTimeRemaining, SessionIndex, DeepLinkId;
        };
        static void InitialBXSessionInfo(const InitialSession& /*session*/) {}

        struct FinalSession {
            std::string PlayerID, FacebookID, GamecenterID, SessionLength, PlayTime, GraphicSettings,
                InboxVisits, Age, AgeRange;
        };
        static void FinalBXSessionInfo(const FinalSession& /*session*/) {}
    };
};

} // namespace Zephrun
