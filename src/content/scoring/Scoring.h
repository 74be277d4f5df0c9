#pragma once

#include "core/events/FastAction.h"
#include "core/systems/MonoSingleton.h"
#include "shell/CharacterDefines.h"
#include "store/events/TeamSnapshot.h"

namespace Zephrun {

class Character;
class PlayerStateWriter;

// Keeps the score of a run, for each character and criterion. It also counts distance and time, holds the
// collected rings, and pays them and records the best score when the run ends. The results stay readable
// until the next run starts.
class Scoring : public MonoSingleton<Scoring> {
    REFLECTED
public:
    enum class ScoreCriteria : int32_t {
        DistanceCovered = 0,
        RingsCollected = 1,
        OrbsCollected = 2,
        EnemiesDestroyed = 3,
        ObstacleDestroyed = 4,
        DashPadHit = 5,
        SpringHit = 6,
        NearMiss = 7,
        Combo = 8,
        Hoop = 9,
        Touchdown = 10,
        Smash = 11, // booked as ObstacleDestroyed
        Mine = 12,  // booked as ObstacleDestroyed
        BossMine = 13,
    };
    static constexpr std::size_t CriteriaCount = 14;

    // One character's share of the score. Points keep their fractions and are rounded down only when read.
    class CharacterScore {
    public:
        void Book(ScoreCriteria criteria, float quantity, float points);
        void ResetScore(ScoreCriteria criteria);
        int64_t GetScore(ScoreCriteria criteria) const;
        int64_t GetTotalScore() const;
        int32_t GetScoringEventsAmount(ScoreCriteria criteria) const;

    private:
        std::array<float, CriteriaCount> m_scoringEventsAmount{};
        std::array<float, CriteriaCount> m_scoringEventsValues{};
    };

    // --- Booking ---

    // Books an event for the running character with the current multipliers. Does nothing without an
    // instance.
    static void AddScore(ScoreCriteria criteria, float quantity);
    // The same with the caller's value in place of the base value. Returns the points gained.
    int32_t AddSpecificScoreBeforeMultipliers(ScoreCriteria criteria, float quantity,
                                              float scorePerQuantityUnit);
    // Invoked after every booking with the criterion, the quantity and the points gained. A listener may
    // book.
    FastAction<ScoreCriteria, float, int32_t> OnScoreAdded;

    // --- The score ---

    int64_t GetTotalScore() const { return m_currentScore; }
    int64_t GetTotalScoreFromCriteria(ScoreCriteria criteria) const;
    // Both return 0 for a character that did not run.
    int64_t GetCharacterScore(CharacterDefines::Type type) const;
    int64_t GetCharacterScoreComponent(CharacterDefines::Type type, ScoreCriteria criteria) const;
    int64_t BestScore() const;
    bool CurrentScoreIsBestScore() const { return m_currentScore == BestScore(); }
    bool NewBestScore() const { return m_newBestScore; }
    int64_t PreviousBestScore() const { return m_previousBestScore; }

    // --- The result of a run ---

    // True until the run's result has been recorded, which is one of the first things in "EndRunning".
    bool HasUnrecordedRun() const { return m_running; }
    // The gold rings that the run would pay if it ended now.
    int32_t RingsOfRun() const;
    HiScoreReport HiScore() const {
        return {.m_score = m_currentScore, .m_snapshot = m_startingTeamSnapshot.toServerSnapshot()};
    }
    // Pays the rings, reports the score to the server and keeps it if it is the best.
    void RecordRun(PlayerStateWriter& writer, int32_t rings, const HiScoreReport& report);

    const TeamSnapshot& GetStartingTeamSnapshot() const { return m_startingTeamSnapshot; }
    float GetBaseScoreValue(ScoreCriteria criteria) const;
    float TeamScoreMultiplier() const { return 1; }
    // The turbo charger's extra multiplier at the start of the run.
    float TurboBoostScoreForThisRunOnly() const { return m_turboBoostScoreForThisRunOnly; }

    // --- Rings that are collected but not banked; a hit loses them ---

    int32_t CurrentHeldRings() const { return m_currentHeldRings; }
    void SetCurrentHeldRings(int32_t rings) { m_currentHeldRings = rings; }
    void ResetCurrentHeldRings() { m_currentHeldRings = 0; }
    // Banks this amount and drops the held rings.
    void BankRingsAmount(int32_t amount);
    void BankRings() { BankRingsAmount(m_currentHeldRings); }

    // Data files set the points for one event of each kind by name: "RingsCollected 10, NearMiss 50". The
    // other kinds have none.
    void SetBaseScores(const std::string& points);

    int32_t m_maxRingsBankingMultiplier = 5;

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;

private:
    using CharacterScores = std::array<std::optional<CharacterScore>, CharacterDefines::TypeCount>;

    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_StartTeamSwap() { m_swapping = true; }
    void Event_EndTeamSwap();
    void Event_StartBankRings();
    void Event_ExitTunnel();
    void Event_PlayerStateCreated(PlayerStateWriter& writer);

    CharacterScore& RunningCharacterScore();
    float RunMultiplier() const;
    int32_t Book(ScoreCriteria reportedAs, ScoreCriteria bookedAs, float quantity, float points);
    void CountTime();
    void CountDistance(const Character& character);

    std::vector<float> m_baseScoreValues = std::vector<float>(CriteriaCount);

    CharacterScores m_characterScores;
    CharacterScores m_preRunCharacterScores;
    int64_t m_currentScore = 0;
    float m_pendingTime = 0;     // seconds not yet counted
    float m_pendingDistance = 0; // distance not yet scored
    float m_pendingRings = 0;    // the fraction that a companion's multiplier has left over
    bool m_running = false;
    bool m_swapping = false;
    TeamSnapshot m_startingTeamSnapshot;
    float m_turboBoostScoreForThisRunOnly = 0;
    bool m_newBestScore = false;
    int64_t m_previousBestScore = 0;
    int32_t m_currentHeldRings = 0;
};

} // namespace Zephrun
