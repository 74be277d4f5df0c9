#include "core/time/PQTime.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/objects/ClockReading.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Guarded.h"

namespace Zephrun {

DESCRIBE(PQTime, platform::Component, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
DESCRIBE_RECORD(PQTime::PQDateTime, CurrentTime, IsTrustedTime)

namespace {

using platform::ClockReading;

constexpr std::string_view readingKey = "PQTime_Reading";
constexpr std::string_view unconfirmedSinceKey = "PQTime_UnconfirmedSince";
constexpr std::string_view unconfirmedSinceBootKey = "PQTime_UnconfirmedSinceBoot";

struct Clock {
    platform::Ref<PQTime> Component;
    // The time of the machine's boot. The machine's uptime since then makes the current time.
    DateTime Boot = Time::UtcNow() - Time::Uptime();
    // Not set while the clock follows an answer of the server.
    std::optional<TimeCorrection> Unconfirmed = TimeCorrection();
    bool IsTrusted = false;
    bool ServerContacted = false;

    DateTime Now() const { return Boot + Time::Uptime(); }
};

Clock& ClockState() { return platform::Engine::State<Clock>(); }

} // namespace

PQTime* PQTime::Instance() { return ClockState().Component.Get(); }
bool PQTime::IsTrustedTime() { return ClockState().IsTrusted; }
bool PQTime::IsConfirmed() { return !ClockState().Unconfirmed; }
bool PQTime::ServerContacted() { return ClockState().ServerContacted; }

void PQTime::OnCreate() {
    Component::OnCreate();
    ClockState().Component = this;
    // The profile, which loads with the same event, already needs the time.
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this,
                                      PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
}

void PQTime::OnSuspend(bool suspended) {
    if (suspended) ClockState().IsTrusted = false;
}

DateTime PQTime::Now() { return ClockState().Now(); }

int64_t PQTime::GetUnixTimestampMilliseconds() {
    return Now().SinceYearOne().count() / 10000 - EpochOffsetMS;
}

void PQTime::UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid) {
    Clock& clock = ClockState();
    clock.ServerContacted = true;
    if (!valid) return;
    const DateTime before = clock.Now();
    const DateTime now = DateTime::FromUnixMilliseconds(milliseconds);
    clock.Boot = now - Time::Uptime();
    clock.IsTrusted = true;
    std::optional<TimeCorrection> correction = std::exchange(clock.Unconfirmed, {});
    // An error in a listener must not stop the caller from reading the rest of the server's answer.
    platform::RunGuarded("PQTime.UpdateTimeFromTrustedSource", [&] {
        if (correction) {
            correction->Amount = now - before;
            // A reboot only makes the clock fall behind. So if it is ahead, it already was before the reboot.
            if (now < before) correction->SinceBoot = correction->Since;
            PQEventDispatch::GenerateEvent(EventNames::GameTimeCorrected, *correction);
        } else if (now < before) {
            PQEventDispatch::GenerateEvent(EventNames::GameTimeSetBack);
        }
    });
}

// --- Saving ---

void PQTime::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    const Clock& clock = ClockState();
    const ClockReading reading{clock.Now(), Time::Uptime(), ClockReading::CurrentBoot()};
    propertyList.AddProperty(readingKey, reading.ToText());
    if (!clock.Unconfirmed) return;
    propertyList.AddProperty(unconfirmedSinceKey, clock.Unconfirmed->Since.SinceYearOne().count());
    propertyList.AddProperty(unconfirmedSinceBootKey, clock.Unconfirmed->SinceBoot.SinceYearOne().count());
}

void PQTime::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    Clock& clock = ClockState();
    // After a reset of the save, and once the server has answered, the clock already knows better.
    if (propertyList.Properties().empty() || IsConfirmed()) return;
    const auto saved = ClockReading::FromText(propertyList.AsString(readingKey));
    if (saved) clock.Boot = saved->At(Time::Uptime()) - Time::Uptime();
    const bool isSameBoot = saved && saved->IsOfThisBoot(Time::Uptime());
    const bool wasConfirmed = !propertyList.PropertyValid(unconfirmedSinceKey);
    clock.Unconfirmed.reset();
    if (isSameBoot && wasConfirmed) return;
    const auto savedDate = [&](std::string_view key) { return DateTime(TimeSpan(propertyList.AsLong(key))); };
    clock.Unconfirmed = {.Since = wasConfirmed ? clock.Now() : savedDate(unconfirmedSinceKey),
                         .SinceBoot = isSameBoot ? savedDate(unconfirmedSinceBootKey) : clock.Now()};
}

} // namespace Zephrun
