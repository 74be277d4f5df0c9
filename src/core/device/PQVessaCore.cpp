/*
 * Stands between the game and the device. Errors, breadcrumbs and custom keys are passed straight
 * to the handler for each kind, and uncaught exceptions join them through a console listener that
 * is registered from OnCreate to OnDestroy. Questions about the screen are answered from its
 * current size and safe area. The Native_ methods take a text message and turn it into a handler
 * call or a release of resources.
 */
#include "core/device/PQVessaCore.h"

#include "core/log/PQOutput.h"
#include "core/text/PQCRC32.h"
#include "core/values/Saturating.h"
#include "platform/data/Resources.h"
#include "platform/device/Device.h"
#include "platform/log/Console.h"
#include "platform/text/Parse.h"
#include "platform/window/Screen.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(PQVessaCore, MonoSingleton<PQVessaCore>, Native_TrackingAuthorisationStatus,
         Native_ReceivedMemoryWarning)

void PQVessaCore::OnCreate() {
    MonoSingleton::OnCreate();
    m_uncaughtErrors =
        Console::AddListener([](std::string_view text, std::string_view stack, Console::Kind kind) {
            // Other kinds of console message are ignored. NotNull is needed because the listener
            // holds no object of its own and is still registered while MonoSingleton::OnDestroy
            // runs.
            if (kind == Console::Kind::Exception && NotNull())
                Instance()->LogException(std::string(text), std::string(stack), 0);
        });
}

void PQVessaCore::OnDestroy() {
    MonoSingleton::OnDestroy();
    Console::RemoveListener(m_uncaughtErrors);
}

void PQVessaCore::LogError(const std::string& errorMessage, int32_t errorCode) {
    m_logErrorHandler.Invoke(errorMessage, errorCode);
}

void PQVessaCore::LogException(const std::string& errorMessage, const std::string& stackTrace,
                               int32_t errorCode) {
    m_logExceptionHandler.Invoke(errorMessage, stackTrace, errorCode);
}

void PQVessaCore::Breadcrumb(const std::string& message) { m_breadcrumbHandler.Invoke(message); }

void PQVessaCore::DevBreadcrumb(const std::string& message) { m_devBreadcrumbHandler.Invoke(message); }

void PQVessaCore::CustomKeyString(const std::string& key, const std::string& value) {
    m_customKeyStringHandler.Invoke(key, value);
}
void PQVessaCore::CustomKeyInt(const std::string& key, int32_t value) {
    m_customKeyIntHandler.Invoke(key, value);
}
void PQVessaCore::CustomKeyFloat(const std::string& key, float value) {
    m_customKeyFloatHandler.Invoke(key, value);
}
void PQVessaCore::CustomKeyBool(const std::string& key, bool value) {
    m_customKeyBoolHandler.Invoke(key, value);
}

void PQVessaCore::RequestTrackingAuthorisation() {
    // Only logs: m_trackingAuthorisationHandler is invoked from
    // Native_TrackingAuthorisationStatus, not from here.
    PQOutput::LogError("This device does not support tracking authorisation requests");
}

const std::string& PQVessaCore::GetDeviceOS() { return Device::OperatingSystem(); }

bool PQVessaCore::DoesThisDeviceHaveATopNotch() { return Screen::SafeAreaInsets().Top > 0; }
bool PQVessaCore::DoesThisDeviceHaveABottomNotch() { return Screen::SafeAreaInsets().Bottom > 0; }
bool PQVessaCore::DoesThisDeviceHaveALeftNotch() { return Screen::SafeAreaInsets().Left > 0; }
bool PQVessaCore::DoesThisDeviceHaveARightNotch() { return Screen::SafeAreaInsets().Right > 0; }
bool PQVessaCore::DoesThisDeviceHaveASafeArea() {
    return DoesThisDeviceHaveATopNotch() || DoesThisDeviceHaveABottomNotch() ||
           DoesThisDeviceHaveALeftNotch() || DoesThisDeviceHaveARightNotch();
}

// Scales with the screen's height alone; its width plays no part. A distance of 100 gives 192
// pixels on a screen 1920 high and 96 on one 960 high. The result is rounded to a whole pixel, and
// one too large for int32_t is held at the limit.
int32_t PQVessaCore::GetPixelsFromNativeUnitDistance(float distance) {
    constexpr float referenceHeight = 1920;
    constexpr float pixelsPerUnit = 1.92f; // at the reference height
    const float height = static_cast<float>(Screen::Size().y);
    return SaturatingCast<int32_t>(std::nearbyint(distance * pixelsPerUnit * (height / referenceHeight)));
}

int32_t PQVessaCore::CalculateApplicationChecksum(std::string_view buildIdentifier) {
    return PQCRC32::GenerateInt(buildIdentifier);
}

void PQVessaCore::Native_TrackingAuthorisationStatus(const std::string& response) {
    // Text that is not a number reaches the handler as 0, so it looks the same there as a real 0.
    m_trackingAuthorisationHandler.Invoke(ParseNumber<int32_t>(response).value_or(0));
}

void PQVessaCore::Native_ReceivedMemoryWarning(const std::string&) {
    // The breadcrumb goes first, so it is already left if the release does not finish.
    PQOutput::Breadcrumb("ReceivedMemoryWarning");
    Resources::ReleaseUnused();
}

} // namespace Zephrun
