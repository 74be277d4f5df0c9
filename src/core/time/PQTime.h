#pragma once

#include "platform/objects/Component.h"
#include "platform/text/DateTime.h"

namespace Zephrun {

// The game's trusted clock. It is set from the game server and advances with the frames, so changing the
// device clock has no effect. Until the server responds, and again after the application is suspended, it
// returns the device time and marks it as untrusted.
class PQTime : public platform::Component {
    REFLECTED
public:
    struct PQDateTime {
        REFLECTED_RECORD
        platform::DateTime CurrentTime;
        bool IsTrustedTime = false;
    };

    static constexpr int64_t EpochOffsetMS = 62135596800000;
    static constexpr std::string_view PQDateTimeStringFormat = "dd/MM/yyyy HH:mm";
    static constexpr std::string_view PQDateStringFormat = "dd/MM/yyyy";

    static PQTime* Instance();
    static bool IsTrustedTime();
    static bool ServerContacted();

    static PQDateTime GetCurrentTime();
    static int64_t GetUnixTimestampMilliseconds();
    // Sets the clock from a server response, in milliseconds since 1970.
    static void UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid);

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnSuspend(bool suspended) override;

private:
    bool m_shouldUpdate = false;
};

} // namespace Zephrun
