#pragma once

#include "core/events/FastAction.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Where errors, those that no code caught and what led to them can be handed on to a crash report, and where
// the device's prompt for the permission to track answers.
class PQVessaCore : public MonoSingleton<PQVessaCore> {
    REFLECTED
public:
    using LogErrorHandlers = FastAction<const std::string&, int32_t>; // text, code
    using LogExceptionHandlers =
        FastAction<const std::string&, const std::string&, int32_t>; // with its stack
    using BreadcrumbHandlers = FastAction<const std::string&>;
    using TrackingAuthorisationHandlers = FastAction<int32_t>;

    void LogError(const std::string& errorMessage, int32_t errorCode);
    void LogException(const std::string& errorMessage, const std::string& stackTrace, int32_t errorCode);
    void Breadcrumb(const std::string& message);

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
    void AddTrackingAuthorisationHandler(const TrackingAuthorisationHandlers::Listener& handler) {
        m_trackingAuthorisationHandler += handler;
    }
    void RemoveTrackingAuthorisationHandler(const TrackingAuthorisationHandlers::Listener& handler) {
        m_trackingAuthorisationHandler -= handler;
    }

    // This device has no such prompt.
    static bool CanDeviceRequestTrackingAuthorisation() { return false; }
    static void RequestTrackingAuthorisation();
    static int32_t RequestTrackingAuthorisationStatus() { return -1; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // From the device's own code.
    void Native_TrackingAuthorisationStatus(const std::string& response);
    void Native_ReceivedMemoryWarning(const std::string& data);

    LogErrorHandlers m_logErrorHandler;
    LogExceptionHandlers m_logExceptionHandler;
    BreadcrumbHandlers m_breadcrumbHandler;
    TrackingAuthorisationHandlers m_trackingAuthorisationHandler;
    int m_uncaughtErrors = 0; // the listener of the console
};

} // namespace Zephrun
