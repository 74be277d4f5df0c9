#include "shell/flow/GameFlow.h"

#include "content/placeables/PowerUpManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "store/Vendor.h"
#include "store/events/EventsController.h"

// What happens to a run when the player leaves the game.
namespace Zephrun {

void GameFlow::EndRunBeforeQuit() {
    if (RunInProgress()) EndRun("End of Run", EndReason::Completed);
}

// The run may go on, so only what it cannot lose any more is booked. Its UnfinishedRun is part of the same
// save.
void GameFlow::OnSuspend(bool suspended) {
    MonoSingleton::OnSuspend(suspended);
    if (!suspended || !m_runInProgress || PlayerStateWriter::TransationActive()) return;
    PlayerStateWriter writer("Suspended Run");
    MissionManager::Instance()->StoreCompletedMissionProgress(&writer);
    PowerUpManager::Instance()->BankNewKorrinRings(writer);
    writer.Dispose();
}

void GameFlow::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    if (const auto run = m_lastRun ? m_lastRun : UnfinishedRun::Current()) run->Save(properties);
}

void GameFlow::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    m_lastRun = UnfinishedRun::Load(properties);
    m_booking.Stop();
    if (m_lastRun) m_booking = StartRoutine(BookLastRun(EventsController::FindEvent(m_lastRun->m_eventId)));
}

// The run leaves the save in the same transaction that books it.
Routine GameFlow::BookLastRun(std::shared_ptr<Event> event) {
    while (Vendor::IsNull() || !Vendor::Instance()->IsLoaded() || PlayerStateWriter::TransationActive())
        co_await NextFrame();
    PlayerStateWriter writer("End of Run");
    const UnfinishedRun run = *std::exchange(m_lastRun, std::nullopt);
    run.Book(writer, event.get());
    writer.Dispose();
}

} // namespace Zephrun
