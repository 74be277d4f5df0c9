#pragma once

#include "core/events/FastAction.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Forwards errors, uncaught exceptions and breadcrumbs to crash reporters. Also delivers the result of the
// tracking permission prompt and provides information about the device.
class PQVessaCore : public MonoSingleton<PQVessaCore> {
    REFLECTED
public:
    // Handlers receive the message, the stack trace (for exceptions only) and an error code.
    using LogErrorHandlers = FastAction<const std::string&, int32_t>;
    using LogExceptionHandlers = FastAction<const std::string&, const std::string&, int32_t>;
    using BreadcrumbHandlers = FastAction<const std::string&>;
    template <class T>
    using CustomKeyHandlers = FastAction<const std::string&, T>; // name, value
    using TrackingAuthorisationHandlers = FastAction<int32_t>;

    void LogError(const std::string& errorMessage, int32_t errorCode);
    void LogException(const std::string& errorMessage, const std::string& stackTrace, int32_t errorCode);
    void Breadcrumb(const std::string& message);
    void DevBreadcrumb(const std::string& message);
    // Key-value pairs that are attached to a crash report.
    void CustomKeyString(const std::string& key, const std::string& value);
    void CustomKeyInt(const std::string& key, int32_t value);
    void CustomKeyFloat(const std::string& key, float value);
    void CustomKeyBool(const std::string& key, bool value);

    void AddLogErrorHandler(const LogErrorHandlers::Listener& handler) { m_logErrorHandler += handler; }
    void RemoveLogErrorHandler(const LogErrorHandlers::Listener& handler) { m_logErrorHandler -= handler; }
    void AddLogExceptionHandler(const LogExceptionHandlers::Listener& handler) {
        m_logExceptionHandler += handler;
    }
    void RemoveLogExceptionHandler(const LogExceptionHandlers::Listener& handler) {
        m_logExceptionHandler -= handler;
    }
    void AddBreadcrumbHandler(const BreadcrumbHandlers::Listener& handler) { m_breadcrumbHandler += handler; }
    void RemoveBreadcrumbHandler(const BreadcrumbHandlers::Listener& handler) {
        m_breadcrumbHandler -= handler;
    }
    void AddDevBreadcrumbHandler(const BreadcrumbHandlers::Listener& handler) {
        m_devBreadcrumbHandler += handler;
    }
    void RemoveDevBreadcrumbHandler(const BreadcrumbHandlers::Listener& handler) {
        m_devBreadcrumbHandler -= handler;
    }
    void AddCustomKeyStringHandler(const CustomKeyHandlers<const std::string&>::Listener& handler) {
        m_customKeyStringHandler += handler;
    }
    void RemoveCustomKeyStringHandler(const CustomKeyHandlers<const std::string&>::Listener& handler) {
        m_customKeyStringHandler -= handler;
    }
    void AddCustomKeyIntHandler(const CustomKeyHandlers<int32_t>::Listener& handler) {
        m_customKeyIntHandler += handler;
    }
    void RemoveCustomKeyIntHandler(const CustomKeyHandlers<int32_t>::Listener& handler) {
        m_customKeyIntHandler -= handler;
    }
    void AddCustomKeyFloatHandler(const CustomKeyHandlers<float>::Listener& handler) {
        m_customKeyFloatHandler += handler;
    }
    void RemoveCustomKeyFloatHandler(const CustomKeyHandlers<float>::Listener& handler) {
        m_customKeyFloatHandler -= handler;
    }
    void AddCustomKeyBoolHandler(const CustomKeyHandlers<bool>::Listener& handler) {
        m_customKeyBoolHandler += handler;
    }
    void RemoveCustomKeyBoolHandler(const CustomKeyHandlers<bool>::Listener& handler) {
        m_customKeyBoolHandler -= handler;
    }
    void AddTrackingAuthorisationHandler(const TrackingAuthorisationHandlers::Listener& handler) {
        m_trackingAuthorisationHandler += handler;
    }
    void RemoveTrackingAuthorisationHandler(const TrackingAuthorisationHandlers::Listener& handler) {
        m_trackingAuthorisationHandler -= handler;
    }

    // This device has no tracking permission prompt.
    static bool CanDeviceRequestTrackingAuthorisation() { return false; }
    static void RequestTrackingAuthorisation();
    static int32_t RequestTrackingAuthorisationStatus() { return -1; }

    // This edition reports a fixed locale and an empty device id, regardless of the actual device.
    static std::string_view GetDeviceLocale() { return "en_gb"; }
    static std::string_view GetDeviceRawLocale() { return "en_US"; }
    static std::string_view GetDeviceLanguageCode() { return "en"; }
    static std::string_view GetDeviceISO2CountryCode() { return "gb"; }
    static std::string_view GetDeviceID() { return {}; }
    static const std::string& GetDeviceOS();
    // These do not query the device either.
    static int32_t GetClientCode(uint32_t& clientCode) {
        clientCode = 0;
        return -1;
    }
    static int32_t GetScreenUnusableHeaderHeightInPixels() { return 0; }
    static int32_t GetScreenUnusableFooterHeightInPixels() { return 0; }
    static bool DoesThisDeviceHaveANotch() { return false; }
    static void LogToDeviceConsole(std::string_view /*message*/) {}

    // These use the screen's safe-area insets.
    static bool DoesThisDeviceHaveATopNotch();
    static bool DoesThisDeviceHaveABottomNotch();
    static bool DoesThisDeviceHaveALeftNotch();
    static bool DoesThisDeviceHaveARightNotch();
    // Returns true if any edge has an inset.
    static bool DoesThisDeviceHaveASafeArea();
    // Scales the distance with the screen height, so that it looks the same on every screen.
    static int32_t GetPixelsFromNativeUnitDistance(float distance);
    static int32_t CalculateApplicationChecksum(std::string_view buildIdentifier);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // Messages from the device's native code.
    void Native_TrackingAuthorisationStatus(const std::string& response);
    void Native_ReceivedMemoryWarning(const std::string& data);

    LogErrorHandlers m_logErrorHandler;
    LogExceptionHandlers m_logExceptionHandler;
    BreadcrumbHandlers m_breadcrumbHandler;
    BreadcrumbHandlers m_devBreadcrumbHandler;
    CustomKeyHandlers<const std::string&> m_customKeyStringHandler;
    CustomKeyHandlers<int32_t> m_customKeyIntHandler;
    CustomKeyHandlers<float> m_customKeyFloatHandler;
    CustomKeyHandlers<bool> m_customKeyBoolHandler;
    TrackingAuthorisationHandlers m_trackingAuthorisationHandler;
    int m_uncaughtErrors = 0; // id of the console listener
};

} // namespace Zephrun
