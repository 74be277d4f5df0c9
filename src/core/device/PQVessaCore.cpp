#include "core/device/PQVessaCore.h"

#include "core/log/PQOutput.h"
#include "platform/data/Resources.h"
#include "platform/log/Console.h"
#include "platform/text/Parse.h"

namespace Zephrun {

DESCRIBE(PQVessaCore, MonoSingleton<PQVessaCore>, Native_TrackingAuthorisationStatus,
         Native_ReceivedMemoryWarning)

void PQVessaCore::OnCreate() {
    MonoSingleton::OnCreate();
    m_uncaughtErrors =
        Console::AddListener([](std::string_view text, std::string_view stack, Console::Kind kind) {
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

void PQVessaCore::RequestTrackingAuthorisation() {
    PQOutput::LogError("This device does not support tracking authorisation requests");
}

void PQVessaCore::Native_TrackingAuthorisationStatus(const std::string& response) {
    m_trackingAuthorisationHandler.Invoke(ParseNumber<int32_t>(response).value_or(0));
}

void PQVessaCore::Native_ReceivedMemoryWarning(const std::string&) {
    PQOutput::Breadcrumb("ReceivedMemoryWarning");
    Resources::ForgetUnused();
}

} // namespace Zephrun
