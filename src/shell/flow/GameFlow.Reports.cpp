#include "shell/flow/GameFlow.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "content/scoring/Combo.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "runner/character/Team.h"
#include "store/events/Event.h"

namespace Zephrun {
namespace {

// A run as the publisher's event log names it.
struct PublisherTask {
    enum Kind : int32_t { FreeRun = 1, EventRun = 2, RunAfterTutorial = 3 };

    int32_t Id;
    std::string Name;
    Kind Type;
};

// An event run without an event is not reported.
std::optional<PublisherTask> TaskOfRun(RunType type, const Event* event, bool isAfterTutorial) {
    if (type != RunType::Event)
        return PublisherTask{0, "FreeRun",
                             isAfterTutorial ? PublisherTask::RunAfterTutorial : PublisherTask::FreeRun};
    if (!event) return std::nullopt;
    return PublisherTask{event->EventId(), event->Title(), PublisherTask::EventRun};
}

// A team member in the tracking event. Levels count from 1, and an empty slot has empty texts.
struct TrackedMember {
    std::string Id;
    std::string Level;
};

TrackedMember TrackedCharacter(int32_t slot) {
    const CharacterDefines::Type type =
        Team::Instance()->GetCharacterType(static_cast<TrackPiece::Lane>(slot));
    const std::string level = ToText(int64_t{PlayerState::Instance()->GetCharacterState(type)} + 1);
    if (type != CharacterDefines::Type::None) return {ToLower(EnumName(type)), level};
    return {"", slot == 0 ? level : ""}; // the first slot always has a level
}

TrackedMember TrackedSprite(int32_t slot) {
    const SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot);
    if (!sprite) return {};
    return {ToLower(sprite->Parent().Name()), ToText(sprite->GetAbstractLevel() + 1)};
}

} // namespace

void GameFlow::StrarRunEvent(RunType type, std::shared_ptr<Event> currentEvent) {
    PlayerStats::Instance()->StartMarovoRevive();
    m_EventRunType = type;
    m_EventCurrentEvent = std::move(currentEvent);
    m_EventStartTime = static_cast<float>(Time::Real());
    m_EventTutorial = type != RunType::Event &&
                      FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character);
    PlayerState::UpdataMarovoSDKEventData();
    if (const auto task = TaskOfRun(m_EventRunType, m_EventCurrentEvent.get(), m_EventTutorial)) {
        const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
        events.SendEventData(
            MarovoTaskStartEventData::EventId,
            MarovoTaskStartEventData(task->Id, task->Name, task->Type, events.GetMarovoEventData()));
    }
}

void GameFlow::EndRunEvent(const std::string& reason) const {
    PlayerStats& stats = *PlayerStats::Instance();
    PlayerState::UpdataMarovoSDKEventData();
    if (const auto task = TaskOfRun(m_EventRunType, m_EventCurrentEvent.get(), m_EventTutorial)) {
        const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
        MarovoTaskFinishEventData data(events.GetMarovoEventData());
        data.task_id = task->Id;
        data.task_name = task->Name;
        data.step_id = stats.RunMarovoRevice();
        data.task_used_time = static_cast<int32_t>(Time::Real() - m_EventStartTime);
        data.task_status = reason == EndReason::Cancelled ? 1 : 0;
        data.task_type = task->Type;
        events.SendEventData(data.EventId, data);
    }
    stats.EndMarovoRevive();
}

void GameFlow::SendRunEndTracking(const std::string& reason) {
    using enum PlayerStats::Stat;
    constexpr float millisecondsPerSecond = 1000;
    const auto stat = PlayerStats::GetStat;
    const std::array characters{TrackedCharacter(0), TrackedCharacter(1), TrackedCharacter(2)};
    const std::array sprites{TrackedSprite(0), TrackedSprite(1), TrackedSprite(2)};
    const Event* event = Telemetry::GetRunType() == RunType::Event ? Telemetry::GetRunEvent() : nullptr;
    const int64_t freeRevives = stat(FreeCharacterAbilityRevive_Run) + stat(FreeSpriteRevive_Run) +
                                stat(FreeVIPRevive_Run) + stat(FreeVideoRevive_Run);
    TrackingEvent::Send(
        "zr_pve_runend",
        {{"characterID", characters[0].Id},
         {"characterLevel", characters[0].Level},
         {"character2ID", characters[1].Id},
         {"character2Level", characters[1].Level},
         {"character3ID", characters[2].Id},
         {"character3Level", characters[2].Level},
         {"endState", ToLower(reason)},
         {"bestScore", ToText(PlayerState::Instance()->BestScore)},
         {"enemyKillCount", ToText(stat(EnemiesDestroyed_Run))},
         {"runStatsDistance", ToText(stat(DistanceRun_Run))},
         {"runStatsDuration", ToText(static_cast<float>(stat(TimeRun_Run)) / millisecondsPerSecond)},
         {"goldRingsCollected", ToText(stat(RingsCollected_Run))},
         {"goldRingsBanked", ToText(stat(RingsBanked_Run))},
         {"korrinRingsCollected", ToText(stat(KRRCollected_Run))},
         {"pickupsCollected", ToText(stat(CollectedPowerup_Run))},
         {"highestMultiplier", ToText(Combo::Instance()->MaxComboAmountThisRun())},
         {"revivesFree", ToText(freeRevives)},
         {"revivesPaidCount", ToText(stat(PaidRevive_Run))},
         {"revivesKorrinRingsSpent", ToText(stat(KRRSpentReviving_Run))},
         {"eventID", event ? ToText(event->EventId()) : ""},
         {"eventRewardsRewardID", event ? ToLower(event->LatestReward()) : ""},
         {"spritesUsedSpriteID", sprites[0].Id},
         {"spritesUsedSpriteLevel", sprites[0].Level},
         {"spritesUsedSprite2ID", sprites[1].Id},
         {"spritesUsedSprite2Level", sprites[1].Level},
         {"spritesUsedSprite3ID", sprites[2].Id},
         {"spritesUsedSprite3Level", sprites[2].Level}});
}

} // namespace Zephrun
