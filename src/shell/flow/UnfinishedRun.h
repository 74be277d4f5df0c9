#pragma once

#include "profile/missions/MissionProgress.h"
#include "server/records/TransactionAttachments.h"

namespace Zephrun {

class Event;
class PlayerStateWriter;
class PQPropertyList;

// What the current run would bring if it ended now. Every save during a run contains it, because the system
// can kill a hidden game without notice. The next start of the game then books it.
struct UnfinishedRun : PQNetSerializableObject<UnfinishedRun> {
    REFLECTED_RECORD

    // Returns nullopt outside a run.
    static std::optional<UnfinishedRun> Current();
    static std::optional<UnfinishedRun> Load(const PQPropertyList& properties);
    void Save(PQPropertyList& properties) const;
    // `event` is the one with the id m_eventId, or null.
    void Book(PlayerStateWriter& writer, Event* event) const;

    int32_t m_rings = 0;
    std::optional<int32_t> m_heldRings; // those not yet banked; absent in older saves
    int32_t m_tutorialPhases = 0;       // completed in this run
    int32_t m_eventId = 0;              // of a live event's run
    int64_t m_eventScore = 0;
    std::optional<std::vector<MissionProgress>> m_missions; // absent in older saves
    std::optional<HiScoreReport> m_hiScore;                 // absent while the run is still loading
};

} // namespace Zephrun
