#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;
class PQPropertyList;

// Counts what the player does. The game reports events, and each event increases all statistics derived from
// it: per stage, run, session or lifetime, and for the running character.
//
// Profile totals are stored in the profile and device totals in the local save. The rest are not saved.
class PlayerStats : public MonoSingleton<PlayerStats> {
    REFLECTED
public:
    enum class GenericStat {
#define GENERIC_STAT(name) name,
#include "profile/PlayerStats.GenericStats.inc"
#undef GENERIC_STAT
    };
    enum class Stat {
#define STAT(name) name,
#include "profile/PlayerStats.Stats.inc"
#undef STAT
    };
    static constexpr std::size_t StatCount = 195;

    // Without an instance nothing is counted and every statistic is 0.
    static void IncreaseStatBy(GenericStat stat, int64_t increment);
    static int64_t GetStat(Stat stat);
    // Returns the per-character variant of a statistic, or 0 if there is no such variant. For example,
    // (DistanceRun_Run, Pella) reads Pella_DistanceRun_Run.
    static int64_t GetStatForCharacter(Stat stat, CharacterDefines::Type character);
    // The same for a "_TotalProfile" statistic, as the last transaction stored it.
    static int64_t GetStoredStatForCharacter(Stat stat, CharacterDefines::Type character);

    void ResetStat(Stat stat) { StatRef(stat) = 0; }
    void ResetStatsPerRun();
    void ResetStatsPerStage();
    void ResetStatsPerSession();
    void ResetStatsBetweenRevives();
    void OnUsedRevive();

    // Counts the revives in a run for the publisher's event log.
    void StartMarovoRevive() { m_RunRevice = 0; }
    void EndMarovoRevive() { m_RunRevice = 0; }
    void IncreaseMarovoRevive() { ++m_RunRevice; }
    int32_t RunMarovoRevice() const { return m_RunRevice; }

    // Copy the profile totals to and from the profile.
    void WriteValuesToPlayerState(PlayerStateWriter& writer) const;
    void GetValuesFromPlayerState();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnSuspend(bool suspended) override;

private:
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_StartRunning();
    void Event_ResetRunning();
    void Event_ExitTunnel();

    // Stores the publisher layer's order data, which is written with the next save.
    void SavePayOrder(const std::string& content) {
        m_UtilContent.reserve(64); // it also changes during a run
        m_UtilContent = content;
    }

    void Reset(const std::vector<uint8_t>& statIndices);
    int64_t& StatRef(Stat stat) { return m_trackedStats[static_cast<std::size_t>(stat)]; }

    std::array<int64_t, StatCount> m_trackedStats{};
    float m_pendingTime = 0; // seconds not yet added to TimeGameOpen
    int32_t m_RunRevice = 0;
    std::string m_UtilContent;
};

} // namespace Zephrun
