#pragma once

#include "platform/objects/Component.h"
#include "platform/text/DateTime.h"

namespace Zephrun {

// The game's own clock. It takes its time from the game server and runs on with the frames, so that setting
// the device's clock gains nothing. Until the server answers, and after every pause, it can only repeat the
// device's time and says so.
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
    // Milliseconds since 1970, from an answer of the game server.
    static void UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid);

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnSuspend(bool suspended) override;

private:
    bool m_shouldUpdate = false;
};

} // namespace Zephrun
