#pragma once

#include "platform/objects/Component.h"
#include "platform/text/DateTime.h"

#include <optional>

namespace Zephrun {

class PQPropertyList;

// By how much the clock was wrong, as far as the server's answer can tell. After each reboot the clock falls
// behind by the time for which the machine was off. So times of an earlier boot were wrong by any part of the
// amount.
struct TimeCorrection {
    platform::DateTime Since;     // Times from here on were not confirmed. For a new player these are all.
    platform::DateTime SinceBoot; // Times from here on were wrong by the whole amount.
    platform::TimeSpan Amount{};
};

// The game's clock. It is set from the game server and goes on by the machine's uptime, also while the game
// is suspended or closed, so changing the device's clock has no effect. Only a new player's clock begins with
// the device's time.
//
// Until the server has confirmed the time, the clock can be wrong. The first answer then raises
// "GameTimeCorrected", so that the stamps taken from the wrong clock can be corrected too. A later answer
// that sets the clock back raises "GameTimeSetBack", because it leaves stamps in the future.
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
    // Whether the server has answered since the application was started or last suspended.
    static bool IsTrustedTime();
    // Whether the clock still follows an earlier answer of the server. This survives a suspension and a
    // restart of the game, but not of the machine.
    static bool IsConfirmed();
    static bool ServerContacted();

    static platform::DateTime Now();
    static platform::DateTime LocalNow() { return Now().ToLocal(); } // in the device's time zone
    static PQDateTime GetCurrentTime() { return {Now(), IsTrustedTime()}; }
    static int64_t GetUnixTimestampMilliseconds();
    // Sets the clock from a server response, in milliseconds since 1970. Pass `valid` as false if the
    // response lacks the time: in 1970, everything that the player has bought would count as over.
    static void UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid);

protected:
    void OnCreate() override;
    void OnSuspend(bool suspended) override;

private:
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
};

} // namespace Zephrun
