/*
 * Puts the flags and the ring multiplier of the last run back to their starting values whenever
 * StartRunning is dispatched. The constructor registers for that event, so only an object that
 * exists is reset.
 */
#include "screens/results/ResultsRunState.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE_ROWS(ResultsRunState, Event_StartRunning)
const platform::ClassInfo ResultsRunState::s_class("ResultsRunState", {}, nullptr, Described::rows);

ResultsRunState& ResultsRunState::Instance() { return Engine::State<ResultsRunState>(); }

ResultsRunState::ResultsRunState() { PQEventDispatch::RegisterInterest(EventNames::StartRunning, this); }

void ResultsRunState::Event_StartRunning() {
    m_refreshScores = true;
    m_watchedAdvertToDoubleRings = false;
    m_ringDisplayTotalMultiplier = 1;
}

} // namespace Zephrun
