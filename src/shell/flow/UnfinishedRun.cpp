#include "shell/flow/UnfinishedRun.h"

#include "content/scoring/Scoring.h"
#include "core/save/PQPropertyList.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "profile/missions/MissionManager.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"

namespace Zephrun {

DESCRIBE_RECORD(UnfinishedRun, m_rings, m_heldRings, m_tutorialPhases, m_eventId, m_eventScore, m_missions,
                m_hiScore)

namespace {

constexpr std::string_view UnfinishedRunKey = "UnfinishedRun";

} // namespace

std::optional<UnfinishedRun> UnfinishedRun::Current() {
    UnfinishedRun run;
    const Scoring* scoring = Scoring::Instance();
    const std::shared_ptr<Event>& event = EventsController::EnrolledEvent();
    if (event) run.m_eventId = event->EventId();
    if (!scoring || !scoring->HasUnrecordedRun())
        return event && event->IsRunLoading() ? std::optional(run) : std::nullopt;

    run.m_rings = scoring->RingsOfRun();
    run.m_hiScore = scoring->HiScore();
    run.m_tutorialPhases = FTUEManager::PhasesCompletedInRun().ToInt();

    // The end of the run would first bank the held rings, which missions and events may count.
    using enum PlayerStats::GenericStat;
    const int32_t heldRings = scoring->CurrentHeldRings();
    PlayerStats::IncreaseStatBy(RingsBanked, heldRings);
    run.m_missions = MissionManager::Instance()->ProgressOfRun();
    if (event) run.m_eventScore = event->RunScore();
    PlayerStats::IncreaseStatBy(RingsBanked, -heldRings);
    run.m_heldRings = heldRings;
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
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsBanked, m_heldRings.value_or(0));
    Scoring::Instance()->RecordRun(writer, m_rings, *m_hiScore);
    if (m_missions) MissionManager::Instance()->EndMissionsOfLastRun(writer, *m_missions);
    FTUEManager::CompletePhasesImmediately(m_tutorialPhases, writer);
    if (event) event->ReportRun(writer, m_eventScore, m_hiScore->m_snapshot);
}

} // namespace Zephrun
