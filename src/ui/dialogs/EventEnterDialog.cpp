#include "ui/dialogs/EventEnterDialog.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "server/records/EventRecords.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(EventEnterDialog, DialogPage, UserCancelled, Event_EnterEventResponse)

namespace {

void ShowEventNotOpen() {
    using enum LanguageStringIdentifier;
    DialogGeneralInformation::DisplayProperties message;
    message.m_titleID = EVENT_ENTER_NOT_OPEN_TITLE;
    message.m_informationLabelID = EVENT_ENTER_NOT_OPEN_BODY;
    message.m_positiveButtonLabelID = message.m_negativeButtonLabelID = ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, true);
}

} // namespace

void EventEnterDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    PQEventDispatch::RegisterInterest(EventNames::EnterEventResponse, this);
}

void EventEnterDialog::Hide() {
    DialogPage::Hide();
    PQEventDispatch::UnregisterInterest(EventNames::EnterEventResponse, this);
}

void EventEnterDialog::Event_EnterEventResponse(int32_t enterStatus) {
    if (!m_myEvent()) return;
    Close();
    if (enterStatus == EventEnterResponse::Entered)
        EventCommence(m_myEvent());
    else
        ShowEventNotOpen();
}

void EventEnterDialog::UserCancelled() {
    m_myEvent() = nullptr;
    Close();
}

void EventEnterDialog::EventCommence(std::shared_ptr<Event> currentEvent) {
    // A second tap must not pay again.
    if (GameFlow::RunInitingOrInProgress()) return;
    // The event may have ended since the page was opened, and a finished event ignores its runs.
    if (currentEvent->HasFinished() || !TicketManager::CanRunEvent(*currentEvent)) return ShowEventNotOpen();

    PlayerStateWriter writer("StartEvent");
    EventsController::StartEventRun(currentEvent);
    if (const TicketManager* tickets = TicketManager::Instance())
        tickets->SpendTickets(writer, currentEvent->Cost());
    Telemetry::SetRunEvent(currentEvent);
    GameFlow::Instance()->GameStartSelected(RunType::Event, currentEvent);
    writer.Dispose();
    m_myEvent() = nullptr;
}

} // namespace Zephrun
