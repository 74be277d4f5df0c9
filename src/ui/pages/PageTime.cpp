/*
 * Keeps one deadline for skipping in the engine's state. A tap sets it in real time, and Speed,
 * Delta and Wait all follow it.
 */
#include "ui/pages/PageTime.h"

#include "platform/interface/PointerEvent.h"
#include "platform/objects/Engine.h"
#include "shell/time/TimeDelta.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(PageTime, Component, OnPointerClick)

namespace {

// Together they skip nine seconds, which is longer than any page waits.
constexpr double realSecondsToSkip = 0.3;
constexpr float skippingSpeed = 30;

struct PageTimeSkip {
    double End = 0; // in real time
};

} // namespace

void PageTime::OnPointerClick(const PointerEvent&) {
    Engine::State<PageTimeSkip>().End = Time::Real() + realSecondsToSkip;
}

float PageTime::Speed() {
    // A dialog, or the lack of an open menu, stops the skip even before its deadline.
    const bool isSkipping = Time::Real() < Engine::State<PageTimeSkip>().End &&
                            MenuSystem::Instance()->IsOpen() && DialogSystem::Instance()->Empty();
    return isSkipping ? skippingSpeed : 1;
}

float PageTime::Delta() { return TimeDelta::Independent() * Speed(); }

// Reads Delta anew each frame, so a tap also shortens a wait that has begun.
Routine PageTime::Wait(float seconds) {
    while (seconds > 0) {
        co_await NextFrame();
        seconds -= Delta();
    }
}

} // namespace Zephrun
