#include "shell/flow/UnfinishedRun.h"

#include "content/scoring/Scoring.h"
#include "core/save/PQPropertyList.h"
#include "presentation/tutorial/FTUEManager.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"

namespace Zephrun {

DESCRIBE_RECORD(UnfinishedRun, m_rings, m_tutorialPhases, m_eventId, m_eventScore, m_hiScore)

namespace {

constexpr std::string_view UnfinishedRunKey = "UnfinishedRun";

} // namespace

std::optional<UnfinishedRun> UnfinishedRun::Current() {
    UnfinishedRun run;
    const Scoring* scoring = Scoring::Instance();
    const std::shared_ptr<Event>& event = EventsController::EnrolledEvent();
    if (event) run.m_eventId = event->EventId();
    if (!scoring || !scoring->IsRunning())
        return event && event->IsRunLoading() ? std::optional(run) : std::nullopt;

    run.m_rings = scoring->RingsOfRun();
    run.m_hiScore = scoring->HiScore();
    run.m_tutorialPhases = FTUEManager::PhasesCompletedInRun().ToInt();
    if (event) run.m_eventScore = event->RunScore();
    return run;
}

std::optional<UnfinishedRun> UnfinishedRun::Load(const PQPropertyList& properties) {
    const auto map = PQNetJSONSerializer::Decode(properties.AsString(UnfinishedRunKey));
    return map ? fromObject(*map) : std::nullopt;
}

void UnfinishedRun::Save(PQPropertyList& properties) const {
    properties.AddProperty(UnfinishedRunKey, PQNetJSONSerializer::Encode(toObject()));
}

void UnfinishedRun::Book(PlayerStateWriter& writer, Event* event) const {
    if (!m_hiScore) { // the player has paid for a run that never began
        if (event) TicketManager::Instance()->SpendTickets(writer, -event->Cost());
        return;
    }
    Scoring::Instance()->RecordRun(writer, m_rings, *m_hiScore);
    FTUEManager::CompletePhasesImmediately(m_tutorialPhases, writer);
    if (event) event->ReportRun(writer, m_eventScore, m_hiScore->m_snapshot);
}

} // namespace Zephrun
