/*
 * Keeps a record of the run in progress and builds the EndRun, RunStageEnd and RunRevive events
 * from it and from the player statistics. The start of a run stores characters, sprites and
 * balances in one shared RunContext, setters add the run type, the live event and the last hazard,
 * and the event builders read it all later. A builder fills a TelemetryEvent in order through
 * shared helpers and then gives it away for sending. The start handler must therefore run before
 * the builders, and the tunnel handler before a stage end that is not a death.
 */
#include "analytics/Telemetry.h"

#include "content/scoring/Combo.h"
#include "content/scoring/StageScoreMultiplier.h"
#include "platform/objects/Random.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Team.h"
#include "server/ServerDispatchEvents.h"
#include "shell/flow/GameFlow.h"
#include "store/events/Event.h"
#include "store/tickets/TicketManager.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TrackSection.h"

namespace Zephrun {
namespace {

using RunCharacter = CharacterDefines::Type;

// What the events say about the current run. The characters and sprites are in metrics order: the one in the
// middle slot comes first, and there are no gaps. The sprites are kept as texts, because a run uses up
// consumable sprites and a downloaded profile replaces all of them.
struct RunContext {
    // A new value at the start of a run. It ties the events of one run together, as all three
    // builders send it as "RunID".
    std::string m_currentRunGuid;
    RunType m_currentRunType = RunType::FreeRun;
    // Shared ownership keeps the event's title and ID readable at the end of the run, even if the
    // event has been dropped elsewhere by then.
    std::shared_ptr<Event> m_currentRunEvent;
    std::string m_lastCollidedHazard; // also of an earlier run
    // Holds None where there is no character. JoinCharacters writes its lists in this order and
    // SlotIndexOf counts places in it, so a change of order changes the meaning of the sent data.
    std::array<RunCharacter, Team::Slots> m_chars{};
    RunCharacter m_characterWhenEnteringTunnel = RunCharacter::None;
    // Three parallel lists: the same index in each describes the same sprite. Entries after the
    // last sprite are empty texts.
    std::array<std::string, SpriteDefines::MaxLoadedSprites> m_sprites, m_spritesLevels, m_spritesTypes;
    // These three are copies from before the run, because Profile() gives the current values by
    // the time an event is built.
    int32_t m_startOfRunXP = 0;
    int32_t m_startOfRunGoldRings = 0;
    int32_t m_startOfRunKRR = 0;
    // The total score at the last stage end, from which the next stage's own score is worked out.
    // Totals of 500 and then 1200 give stage scores of 500 and 700.
    int64_t m_scorePreviousStage = 0;

    void SetStartingCharactersInMetricsOrder();
    // Returns true if one of the sprites is durable.
    bool SetStartingSpritesInMetricsOrder();
};

RunContext& CurrentRun() { return Engine::State<RunContext>(); }

// Calls a manager's getter. Without that manager the value is 0.
template <class Manager, class Value>
Value ValueOrZero(Value (Manager::*getter)() const) {
    // The fallback has the getter's own return type, so a numeric getter gives 0 and one with an
    // optional result gives an empty one.
    const Manager* manager = Manager::Instance();
    return manager ? (manager->*getter)() : Value();
}

// Asks the team at the time of the call, so the answer can differ from m_chars, which is fixed
// when the run starts.
RunCharacter CharacterInSlot(TrackPiece::Lane slot) {
    return Team::NotNull() ? Team::Instance()->GetCharacterType(slot) : RunCharacter::None;
}

void RunContext::SetStartingCharactersInMetricsOrder() {
    using enum TrackPiece::Lane;
    // The order of this list is the metrics order: middle, left, right.
    m_chars = {CharacterInSlot(Middle), CharacterInSlot(Left), CharacterInSlot(Right)};
    // Closes the one gap that can lie between two characters: {A, None, B} becomes {A, B, None}.
    // An empty middle slot is not filled up, so the first place can still be None.
    if (m_chars[1] == RunCharacter::None) std::swap(m_chars[1], m_chars[2]);
}

bool RunContext::SetStartingSpritesInMetricsOrder() {
    using enum SpriteDefines::SpriteType;
    // The loop below writes entries for occupied slots and leaves the others alone. Without this
    // reset, a run with fewer sprites would still report those of the run before.
    m_sprites = m_spritesLevels = m_spritesTypes = {};
    bool hasDurable = false;
    std::size_t entry = 0;
    // Slot 1 is the middle one. The entry index moves on only for an occupied slot, so sprites in
    // slots 0 and 2 with slot 1 empty land in entries 0 and 1.
    for (const int32_t slot : {1, 0, 2}) {
        const SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot);
        if (!sprite) continue;
        const bool isKnown = sprite->Type() == Durable || sprite->Type() == Consumable;
        m_sprites[entry] = sprite->Parent().Name();
        // The abstract level counts from 0, so level 0 is reported as "1". A sprite of another
        // type keeps its name but gets an empty level and the type "Unknown".
        m_spritesLevels[entry] = isKnown ? ToText(sprite->GetAbstractLevel() + 1) : "";
        m_spritesTypes[entry] = isKnown ? EnumName(sprite->Type()) : "Unknown";
        hasDurable |= sprite->Type() == Durable;
        ++entry;
    }
    return hasDurable;
}

// --- Keys and values ---

struct RunParameter {
    // A statistic stands for its current value.
    RunParameter(std::string_view key, PlayerStats::Stat stat)
        : Key(key), Value(ToText(PlayerStats::GetStat(stat))) {}
    // Takes numbers and texts. An enumerator of PlayerStats::Stat matches the other constructor
    // exactly and so never ends up here as a bare enum number.
    RunParameter(std::string_view key, const FormatArgument& value) : Key(key), Value(ToText(value)) {}

    // The key is a view and does not own its text. AddMission passes keys it has just formatted,
    // which live until its AddRunData statement ends, so a RunParameter must not be kept longer
    // than that. The value is an owned text.
    std::string_view Key;
    std::string Value;
};

// Values become text while the list is being built, so the statistics in one call are all read
// before its first parameter is added.
void AddRunData(TelemetryEvent& event, std::initializer_list<RunParameter> parameters) {
    for (const RunParameter& parameter : parameters) event.AddParameter(parameter.Key, parameter.Value);
}

// Lists are written as "1|2|3".
template <class List, class ToValue = std::identity>
std::string Join(const List& list, ToValue toValue = {}) {
    std::string text;
    for (const auto& entry : list) {
        // Compares addresses, not values, to find the first entry. Equal entries are therefore
        // still separated, as in "0|0|0", and an empty text keeps its place between the
        // separators.
        if (&entry != &*std::begin(list)) text += '|';
        text += ToText(toValue(entry));
    }
    return text;
}

// The numbers are sent without names, so the order of the statistics in the call is part of the
// event's format.
std::string JoinStats(std::initializer_list<PlayerStats::Stat> stats) {
    return Join(stats, PlayerStats::GetStat);
}

// A place without a character is left empty, except for the first.
template <class ToValue>
std::string JoinCharacters(ToValue toValue) {
    const auto& characters = CurrentRun().m_chars;
    // The character must be taken by reference, because the first place is recognised by its
    // address in m_chars, and a copy would never match. With three places, only the first one
    // filled and a score of 10, the text is "10||".
    return Join(characters, [&](const RunCharacter& character) {
        const bool isEmpty = character == RunCharacter::None && &character != characters.data();
        return isEmpty ? std::string() : ToText(toValue(character));
    });
}

std::string JoinCharacterStats(PlayerStats::Stat stat) {
    return JoinCharacters(
        [&](RunCharacter character) { return PlayerStats::GetStatForCharacter(stat, character); });
}

// The character's place in metrics order, from 1, or 0 if it did not start the run.
int32_t SlotIndexOf(RunCharacter character) {
    const auto& characters = CurrentRun().m_chars;
    // Searches from the back, so that the distance to rend() is the index plus 1. A character at
    // index 1 gives 2, and one that is not found leaves the search at rend(), which gives 0.
    return static_cast<int32_t>(characters.rend() -
                                std::find(characters.rbegin(), characters.rend(), character));
}

std::string_view StageBonus() {
    // The text is empty both without a StageScoreMultiplier and when it has no current criteria.
    const auto bonus = ValueOrZero(&StageScoreMultiplier::GetCurrentCriteria);
    return bonus ? EnumName(*bonus) : "";
}

void AddSprites(TelemetryEvent& event) {
    const RunContext& run = CurrentRun();
    AddRunData(event, {{"Sprites", Join(run.m_sprites)},
                       {"SpriteLevels", Join(run.m_spritesLevels)},
                       {"SpriteTypes", Join(run.m_spritesTypes)}});
}

void AddMission(TelemetryEvent& event, std::string_view kind, bool isChainA) {
    const MissionManager* missions = MissionManager::Instance();
    const Mission* mission = missions ? missions->GetCurrentMission(isChainA) : nullptr;
    // Without a manager or a current mission both keys are left out of the event, not sent with
    // empty values.
    if (!mission) return;
    const std::string_view completed = mission->IsSkipped() ? "Skipped" : "Completed";
    // A mission counts as "Skipped" only if it is also complete. While it is not, the action is
    // "No Action", whatever IsSkipped() says.
    AddRunData(event, {{Format("{0}MissionID", kind), mission->Owner().Name()},
                       {Format("{0}MissionAction", kind), mission->IsComplete() ? completed : "No Action"}});
}

// The run's live event, or else the player's missions.
void AddGoals(TelemetryEvent& event) {
    const RunContext& run = CurrentRun();
    // The run type decides, not the event pointer: an event that is still set is ignored in
    // another type of run. An event run without an event adds no goal at all.
    if (run.m_currentRunType != RunType::Event) {
        AddMission(event, "Persistent", /*isChainA*/ true);
        AddMission(event, "Temporary", /*isChainA*/ false);
    } else if (run.m_currentRunEvent) {
        AddRunData(event, {{"EventTitle", run.m_currentRunEvent->Title()},
                           {"EventID", run.m_currentRunEvent->EventId()}});
    }
}

float LastCharacterSpeed() {
    const Character* runner = Team::RunningCharacter();
    return runner ? runner->CurrentBaseSpeed() : 0;
}

void AddLastPosition(TelemetryEvent& event) {
    const Character* runner = Team::RunningCharacter();
    const TrackSegment* segment = runner ? runner->CurrentSegment() : nullptr;
    // A runner who is on no segment at the moment is reported at the last one known. The section
    // is taken from the segment found here, so the two belong together.
    if (runner && !segment) segment = runner->LastKnownSegment();
    const TrackSection* section = segment ? segment->Section() : nullptr;
    const std::optional<TrackPiece::Lane> lane = runner ? runner->CurrentLane() : std::nullopt;
    // Any link of the chain from runner to segment to section can be missing. The parameter is
    // then still sent, as "Unknown".
    AddRunData(event, {{"LastObstacle", CurrentRun().m_lastCollidedHazard},
                       {"LastDifficulty", ValueOrZero(&TracksManager::GetDifficultyAtCharacterPoint)},
                       {"LastSectionID", section ? section->Owner().Name() : "Unknown"},
                       {"LastSegmentID", segment ? segment->Owner().Name() : "Unknown"},
                       {"LastLane", lane ? EnumName(*lane) : "Unknown"}});
}

std::string PowerupsOfRun() {
    using enum PlayerStats::Stat;
    // A7_RunStageEnd lists the stage counters for the same six things in the same order. Change
    // both together, or their places no longer match.
    return JoinStats({CollectedMagnet_Run, CollectedShield_Run, UsedGrapplex_Run, CollectedScoreDoubler_Run,
                      RingsBundleSmallCollected_Run, RingsBundleBigCollected_Run});
}

} // namespace

// --- The course of a run ---

void Telemetry::SetRunType(RunType type) { CurrentRun().m_currentRunType = type; }
RunType Telemetry::GetRunType() { return CurrentRun().m_currentRunType; }
// Passing null clears the event. The run type is not touched, and AddGoals needs both to report an
// event.
void Telemetry::SetRunEvent(const std::shared_ptr<Event>& event) { CurrentRun().m_currentRunEvent = event; }
// The pointer does not own the event, so do not keep it beyond the next SetRunEvent.
const Event* Telemetry::GetRunEvent() { return CurrentRun().m_currentRunEvent.get(); }
void Telemetry::SetLastCollidedHazard(std::string_view hazardName) {
    CurrentRun().m_lastCollidedHazard = hazardName;
}

void Telemetry::Event_StartRunning() {
    // The run type, the run event and the last hazard are not reset here. They hold whatever the
    // setters stored last.
    RunContext& run = CurrentRun();
    run.m_currentRunGuid = Random::Guid();
    run.m_startOfRunXP = Profile().XP;
    run.m_startOfRunGoldRings = Profile().Rings;
    run.m_startOfRunKRR = Profile().KorrinRings();
    // Otherwise the first stage would be measured against the run before: an old total of 900 and
    // a first stage of 300 would give -600.
    run.m_scorePreviousStage = 0;
    run.SetStartingCharactersInMetricsOrder();
    if (run.SetStartingSpritesInMetricsOrder()) A1_LogDurableSpriteFirstRunFTUEEvent();
}

void Telemetry::Event_EnterTunnel() {
    CurrentRun().m_characterWhenEnteringTunnel = CharacterInSlot(TrackPiece::Lane::Middle);
}

// --- The events ---

void Telemetry::A4_EndRun(std::string_view reason) {
    using enum PlayerStats::Stat;
    const RunContext& run = CurrentRun();
    const auto level = [](RunCharacter character) { return Profile().GetCharacterState(character); };
    const auto characterScore = [](RunCharacter character) {
        // Without a Scoring object a character's score is 0, so the list keeps its places.
        return Scoring::NotNull() ? Scoring::Instance()->GetCharacterScore(character) : 0;
    };
    const int32_t maxTickets = ValueOrZero(&TicketManager::MaxPlayerTickets);
    const float duration = Seconds(TimeRun_Run);
    // A float, so that FPS is not cut to a whole number: 1815 frames in 30 seconds give 60.5. A
    // run without duration reports 0 and avoids the division by zero.
    const auto frames = static_cast<float>(PlayerStats::GetStat(FramesDrawnRunning_Run));

    TelemetryEvent event("EndRun");
    AddRunData(event, {{"RunID", run.m_currentRunGuid},
                       {"Characters", JoinCharacters(EnumName<RunCharacter>)},
                       {"CharacterLevels", JoinCharacters(level)}});
    AddSprites(event);
    AddRunData(event, {{"RunStatus", reason}, {"RunType", EnumName(run.m_currentRunType)}});
    AddGoals(event);
    // TunnelsMissed takes the stages as one more than the tunnels entered: 5 junctions and 3
    // stages mean 2 tunnels entered and 5 - 3 + 1 = 3 missed.
    AddRunData(event,
               {{"CurrentLeague", ServerDispatchEvents::PlayerRank()},
                {"RunScore", ValueOrZero(&Scoring::GetTotalScore)},
                {"RunScorePerCharacter", JoinCharacters(characterScore)},
                {"RunJunctions", Junctions_Run},
                {"TunnelsMissed", PlayerStats::GetStat(Junctions_Run) - PlayerStats::GetStat(Stages_Run) + 1},
                {"RunDistance", DistanceRun_Run},
                {"RunDistancePerCharacter", JoinCharacterStats(DistanceRun_Run)},
                {"HeadstartUsed", HeadStartUsed_Run},
                {"DashUsedTimes", UsedDash_Run},
                {"DashUsedTimesPerCharacter", JoinCharacterStats(UsedDash_Run)},
                {"FinalDashUsed", FinalDashUsed_Run},
                {"RunDeaths", Deaths_Run},
                {"RunDeathsPerCharacter", JoinCharacterStats(Deaths_Run)},
                {"LastCharacter", EnumName(CharacterInSlot(TrackPiece::Lane::Middle))},
                {"LastCharacterSpeed", LastCharacterSpeed()}});
    AddLastPosition(event);
    // The balances and the XP from before the run come from the RunContext, while GlobalMultiplier
    // and Tickets are read now. Tickets are written as owned and maximum, such as "3|5", with 0 as
    // the maximum if there is no TicketManager.
    AddRunData(event,
               {{"GlobalMultiplier", Profile().GlobalMultiplier},
                {"XPBeforeRun", run.m_startOfRunXP},
                {"FreeRevivesUsed", JoinStats({FreeCharacterAbilityRevive_Run, FreeSpriteRevive_Run,
                                               FreeVIPRevive_Run, FreeVideoRevive_Run})},
                {"PaidRevivesUsed", PaidRevive_Run},
                {"PaidRevivesKRRSpent", KRRSpentReviving_Run},
                {"GoldRingsCollected", RingsCollected_Run},
                {"GoldRingsBanked", RingsBanked_Run},
                {"KorrinRingsCollected", KRRCollected_Run},
                {"OrbsCollected", OrbsCollected_Run},
                {"PowerupsTriggeredTimes", PowerupsOfRun()},
                {"RunDistanceTotal", DistanceRun_TotalProfile},
                {"PlaysTotal", NumberOfRuns_TotalProfile},
                {"MissionsCompletedTotal", MissionsCompleted_TotalProfile},
                {"MissionsSkippedTotal", MissionSkipped_TotalProfile},
                {"RunDuration", duration},
                {"RunDurationTotal", Seconds(TimeRun_TotalProfile)},
                {"SpriteInventoryState", SpriteInventoryState()},
                {"GoldRingsBalanceStart", run.m_startOfRunGoldRings},
                {"KorrinRingsBalanceStart", run.m_startOfRunKRR},
                {"GoldRingsMissed", RingsMissedAprox_Run},
                {"KorrinRingsMissed", KRRMissedAprox_Run},
                {"EnemiesDestroyed", JoinStats({EnemiesDestroyed_Run, CrabDestroyed_Run, BeeDestroyed_Run,
                                                RollgrubDestroyed_Run})},
                {"RailsDistance", JoinStats({RailGrindDistanceGround_Run, RailGrindDistanceRails_Run})},
                {"Avoidances", JoinStats({JumpedEnemy_Run, JumpedObstacle_Run, NearMiss_Run})},
                {"HoopsEntered", EnteredHoop_Run},
                {"FPS", duration > 0 ? frames / duration : 0},
                {"MaxCombos", ValueOrZero(&Combo::MaxComboAmountThisRun)},
                {"Tickets", Format("{0}|{1}", Profile().Tickets, maxTickets)}});
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A7_RunStageEnd(bool death) {
    using enum PlayerStats::Stat;
    RunContext& run = CurrentRun();
    // The tunnel may have changed the character, but a stage that ends with the run has no tunnel.
    const RunCharacter character =
        death ? CharacterInSlot(TrackPiece::Lane::Middle) : run.m_characterWhenEnteringTunnel;
    const int64_t score = ValueOrZero(&Scoring::GetTotalScore);
    // The exchange stores the new total and returns the old one in a single step. A second call
    // without new points would therefore report a stage score of 0.
    const int64_t stageScore = score - std::exchange(run.m_scorePreviousStage, score);

    TelemetryEvent event("RunStageEnd");
    AddRunData(event, {{"RunID", run.m_currentRunGuid},
                       {"Character", EnumName(character)},
                       {"CharacterLevel", Profile().GetCharacterState(character)},
                       {"CharacterSlotIndex", SlotIndexOf(character)}});
    AddSprites(event);
    AddRunData(event, {{"StageIndex", Stages_Run},
                       {"StageBonus", StageBonus()},
                       {"RunState", death ? "Ended" : "Running"},
                       {"RunType", EnumName(run.m_currentRunType)}});
    AddGoals(event);
    AddRunData(event, {{"CurrentLeague", ServerDispatchEvents::PlayerRank()},
                       {"StageScore", static_cast<float>(stageScore)},
                       {"StageDuration", Seconds(TimeRun_Stage)},
                       {"StageDistance", DistanceRun_Stage},
                       {"PlaysTotal", NumberOfRuns_TotalProfile}});
    // By now the middle slot holds the character that runs the next stage, whereas "Character"
    // above is the one who entered the tunnel. After a death there is no next stage, so the key is
    // left out.
    if (!death) event.AddParameter("NextStageCharacter", CharacterInSlot(TrackPiece::Lane::Middle));
    // The four free revive counters stand in the same order as in "FreeRevivesUsed" of A4_EndRun.
    AddRunData(event,
               {{"XPBeforeRun", run.m_startOfRunXP},
                {"StageGoldRingsCollected", RingsCollected_Stage},
                {"StageGoldRingsBanked", RingsBanked_Stage},
                {"StageKorrinRingsCollected", KRRCollected_Stage},
                {"StageOrbsCollected", OrbsCollected_Stage},
                {"StagePowerupsTriggeredTimes",
                 JoinStats({CollectedMagnet_Stage, CollectedShield_Stage, UsedGrapplex_Stage,
                            CollectedScoreDoubler_Stage, RingsBundleSmallCollected_Stage,
                            RingsBundleBigCollected_Stage})},
                {"StageDeaths", Deaths_Stage},
                {"StageFreeRevivesUsed", JoinStats({FreeCharacterAbilityRevive_Stage, FreeSpriteRevive_Stage,
                                                    FreeVIPRevive_Stage, FreeVideoRevive_Stage})},
                {"StagePaidRevivesUsed", PaidRevive_Stage},
                {"StageHeadstartUsed", HeadStartUsed_Stage},
                {"StageDashUsedTimes", UsedDash_Stage},
                {"StageFinalDashUsed", FinalDashUsed_Stage},
                {"GoldRingsMissed", RingsMissedAprox_Stage},
                {"KorrinRingsMissed", KRRMissedAprox_Stage}});
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A24_RunRevive(std::string_view reviveType, std::string_view reviveSource, int32_t cost) {
    using enum PlayerStats::Stat;
    // The character is the one in the middle slot now, but its slot index below refers to the
    // line-up at the start of the run.
    const RunCharacter character = CharacterInSlot(TrackPiece::Lane::Middle);

    TelemetryEvent event("RunRevive");
    AddRunData(event, {{"RunID", CurrentRun().m_currentRunGuid},
                       {"ActiveCharacter", EnumName(character)},
                       {"ActiveCharacterLevel", Profile().GetCharacterState(character)},
                       {"CharacterSlotIndex", SlotIndexOf(character)}});
    AddSprites(event);
    // Score, rings, distance and duration are those of the whole run up to now, not of the time
    // since the last revive.
    AddRunData(event, {{"StageIndex", Stages_Run},
                       {"StageBonus", StageBonus()},
                       {"ReviveType", reviveType},
                       {"ReviveSource", reviveSource},
                       {"ReviveCost", cost},
                       {"ReviveIndex", UsedRevive_Run},
                       {"RunScore", ValueOrZero(&Scoring::GetTotalScore)},
                       {"GoldRingsCollected", RingsCollected_Run},
                       {"GoldRingsBanked", RingsBanked_Run},
                       {"KorrinRingsCollected", KRRCollected_Run},
                       {"OrbsCollected", OrbsCollected_Run},
                       {"PowerupsTriggeredTimes", PowerupsOfRun()},
                       {"RunDistance", DistanceRun_Run},
                       {"RunDuration", Seconds(TimeRun_Run)},
                       {"GlobalMultiplier", Profile().GlobalMultiplier}});
    AddLastPosition(event);
    event.AddParameter("LastCharacterSpeed", LastCharacterSpeed());
    SendTelemetryEventInternal(std::move(event));
}

} // namespace Zephrun
