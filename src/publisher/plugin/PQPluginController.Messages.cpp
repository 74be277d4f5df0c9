#include "publisher/plugin/PQPluginController.h"
#include "core/events/PQEventDispatch.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "store/PaymentErrorCode.h"
#include "store/ProvideContentSource.h"
#include "store/notifications/NotificationManager.h"

namespace Zephrun {
namespace {

// The values of a message, one per line. They may be receipts, so errors do not quote them.
class MessageValues {
public:
    MessageValues(std::string_view message, std::size_t count) {
        while (m_lines.size() < count) {
            const std::size_t end = std::min(message.find('\n'), message.size());
            m_lines.emplace_back(message.substr(0, end));
            if (end == message.size()) break;
            message.remove_prefix(end + 1);
        }
        if (m_lines.size() < count)
            throw InvalidArgumentError(Format("{0} lines were expected, not {1}", count, m_lines.size()));
    }

    const std::string& Text(std::size_t line) const { return m_lines[line]; }
    template <class T>
    T Number(std::size_t line) const {
        const std::optional<T> number = ParseNumber<T>(m_lines[line]);
        if (!number) throw InvalidArgumentError(Format("Line {0} must be a number", line + 1));
        return *number;
    }

private:
    std::vector<std::string> m_lines;
};

} // namespace

void PQPluginController::ProductStateChanged(const std::string& productId) {
    PQEventDispatch::GenerateEvent(EventNames::ProductStateChanged, productId);
}

void PQPluginController::PurchasesUpdated(const std::string&) {
    PQEventDispatch::GenerateEvent(EventNames::PurchasesUpdated);
}

void PQPluginController::ProvideContent(const std::string& message) {
    const MessageValues values(message, 10);
    const auto source = static_cast<ProvideContentSource>(values.Number<int32_t>(2));
    PQEventDispatch::GenerateEvent(EventNames::ProvideContent, values.Text(0), values.Number<int32_t>(1),
                                   source, values.Text(3), values.Text(4), values.Text(5), values.Text(6),
                                   values.Text(7), values.Number<int64_t>(8), values.Text(9));
}

void PQPluginController::FileIAPPurchase(const std::string& message) {
    const MessageValues values(message, 5);
    PQEventDispatch::GenerateEvent(EventNames::OnFileIAPPurchase, values.Text(0), values.Text(1),
                                   values.Text(2), values.Text(3), values.Text(4));
}

void PQPluginController::StoreTransactionFailed(const std::string& message) {
    const MessageValues values(message, 2);
    PQEventDispatch::GenerateEvent(EventNames::PaymentFailed, values.Text(0),
                                   static_cast<PaymentErrorCode>(values.Number<int32_t>(1)));
}

void PQPluginController::StoreRestoreComplete(const std::string& message) {
    const MessageValues values(message, 2);
    if (values.Number<int32_t>(0) == 1)
        PQEventDispatch::GenerateEvent(EventNames::RestorePurchasesComplete, values.Number<int32_t>(1));
    else
        PQEventDispatch::GenerateEvent(EventNames::RestorePurchasesFailed);
}

void PQPluginController::OfferDisplayed(const std::string& slotName) {
    PQEventDispatch::GenerateEvent(EventNames::OfferDisplayed, slotName);
}

void PQPluginController::OfferNoContent(const std::string& slotName) {
    PQEventDispatch::GenerateEvent(EventNames::OfferNoContent, slotName);
}

void PQPluginController::UserRegisteredNotificationSettings(const std::string& message) {
    const int32_t answer = MessageValues(message, 1).Number<int32_t>(0);
    if (NotificationManager* notifications = NotificationManager::Instance())
        notifications->UserRegisteredNotificationSettings(answer > 0);
}

void PQPluginController::ReceivedMemoryWarning(const std::string&) { Resources::ReleaseUnused(); }

std::string PQPluginController::GetExceptionLogFileAsWholeString() {
    const std::string path = Files::DataFolder() + "/exception_log.txt";
    std::optional<std::string> log = Files::ReadText(path);
    if (!log) throw FileError("cannot read " + path + ": the file is missing");
    return *std::move(log);
}

} // namespace Zephrun
