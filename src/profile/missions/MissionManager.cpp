#include "profile/missions/MissionManager.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "core/values/Wrapping.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionProgress.h"
#include "profile/prizes/Reward.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(MissionManager, MonoSingleton<MissionManager>, m_criteria, Event_CutsceneFinished,
         Event_PlayerStateCreated, Event_PlayerStateLoadComplete)
DESCRIBE_RECORD(MissionProgress, m_mission, m_progress)

namespace {

constexpr std::size_t chainCapacity = 32;
constexpr int64_t earliestBanner = 4000; // in milliseconds of the run
constexpr float swapPageDuration = 4;

Mission* MissionAt(const std::vector<Ref<Mission>>& missions, int64_t index) {
    return index >= 0 && index < std::ssize(missions) ? missions[index].Get() : nullptr;
}

void ResetIfPresent(Mission* mission) {
    if (mission) mission->Reset();
}

} // namespace

void MissionManager::OnStart() {
    SortCriteria();
    for (MissionList* missions : AllMissions()) missions->reserve(chainCapacity);
    m_CompletedMissions.reserve(2);
    PQEventDispatch::RegisterInterest(EventNames::CutsceneFinished, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void MissionManager::Add(Mission& mission) {
    MissionList& missions = mission.m_IsFTUEMission ? m_FTUEMissions
                            : mission.m_IsChainA    ? m_missionsA
                                                    : m_missionsB;
    missions.push_back(&mission);
    mission.Owner().SetActive(false);
    Sort();
}

void MissionManager::Sort() {
    for (MissionList* missions : AllMissions()) {
        std::erase(*missions, nullptr);
        std::ranges::stable_sort(*missions, {}, [](const Ref<Mission>& mission) { return mission->m_ID; });
    }
}

// --- The current missions ---

bool MissionManager::IsFTUEActive() const { return GetFTUEMission(m_FTUEMission); }

Mission* MissionManager::GetFTUEMission(int32_t index) const { return MissionAt(m_FTUEMissions, index); }

Mission* MissionManager::GetCurrentMission(bool isChainA) const {
    if (IsFTUEActive()) return isChainA ? GetFTUEMission(m_FTUEMission) : nullptr;
    return MissionAt(Chain(isChainA), isChainA ? m_ChainAMission : m_ChainBMission);
}

Mission* MissionManager::GetNextMission(bool isChainA) const {
    if (IsFTUEActive()) return isChainA ? GetFTUEMission(m_FTUEMission + 1) : nullptr;
    const MissionList& missions = Chain(isChainA);
    Mission* next = MissionAt(missions, int64_t{isChainA ? m_ChainAMission : m_ChainBMission} + 1);
    return next ? next : MissionAt(missions, 0);
}

int32_t MissionManager::GetNextMissionIndex(bool isChainA) const {
    const PlayerState& profile = *PlayerState::Instance();
    if (IsFTUEActive()) return isChainA ? WrappingAdd(profile.FTUEMission, 1) : 0;
    const int32_t next = WrappingAdd(isChainA ? profile.ChainAMission : profile.ChainBMission, 1);
    return MissionAt(Chain(isChainA), next) ? next : 0;
}

bool MissionManager::IsCurrentMissionComplete() {
    const auto isComplete = [](bool isChainA) {
        const Mission* mission = Instance()->GetCurrentMission(isChainA);
        return mission && mission->IsComplete();
    };
    return NotNull() && (isComplete(true) || isComplete(false));
}

bool MissionManager::LastCompleteChainA() const { return !LastComplete || LastComplete->m_IsChainA; }

void MissionManager::GetOverallMissionProgress(int32_t& completed, int32_t& total) const {
    completed = total = 0;
    for (const MissionList* missions : AllMissions()) {
        total += static_cast<int32_t>(missions->size());
        completed += static_cast<int32_t>(std::ranges::count_if(
            *missions, [](const Ref<Mission>& mission) { return mission->IsComplete(); }));
    }
}

void MissionManager::UpdateIndicies(int32_t missionEnded) {
    const PlayerState& profile = *PlayerState::Instance();
    m_FTUEMission = profile.FTUEMission;
    if (missionEnded & ChainA) m_ChainAMission = profile.ChainAMission;
    if (missionEnded & ChainB) m_ChainBMission = profile.ChainBMission;
}

void MissionManager::SetFTUEMission(int32_t index, PlayerStateWriter& writer) {
    writer.PlayerState.SetFTUEMission(index);
    if (index == 0) ResetMissions();
}

void MissionManager::ResetMissions() {
    for (const MissionList* missions : AllMissions()) {
        for (const Ref<Mission>& mission : *missions) mission->Reset();
    }
}

void MissionManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    writer.PlayerState.SetFTUEMission(0);
    writer.PlayerState.SetChainAMission(0);
    writer.PlayerState.SetChainBMission(0);
    ResetMissions();
    UpdateIndicies(BothChains);
}

void MissionManager::Event_PlayerStateLoadComplete(const PlayerState&) {
    UpdateIndicies(BothChains);
    // The server can replace the profile during a run. In the new profile a mission that is no longer current
    // was already paid. It must not go on counting either, because nothing would end its run.
    std::erase_if(m_CompletedMissions, [this](const Ref<Mission>& mission) {
        return !mission || mission != GetCurrentMission(mission->m_IsChainA);
    });
    for (const MissionList* missions : AllMissions()) {
        for (const Ref<Mission>& mission : *missions) {
            if (mission->Owner().IsActive() && mission != GetCurrentMission(mission->m_IsChainA))
                mission->EndRun();
            // What was complete in the previous profile may be open in this one.
            if (!mission->Owner().IsActive()) mission->Reset();
        }
    }
}

// --- The course of a run ---

void MissionManager::StartMissions() {
    m_CompletedMissions.clear();
    // The player can leave the results without ending the missions' run. Without this, a mission that was
    // already paid would start again.
    UpdateIndicies(BothChains);
    m_active = true;
    for (const bool isChainA : {true, false}) {
        if (Mission* mission = GetCurrentMission(isChainA)) mission->StartMission();
    }
}

void MissionManager::Event_CutsceneFinished() {
    if (m_active) OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_mission);
}

void MissionManager::EndMissions(PlayerStateWriter& writer) {
    // The end of the run has banked the held rings since the missions' last frame.
    for (const bool isChainA : {true, false}) {
        Mission* mission = GetCurrentMission(isChainA);
        if (mission && mission->Owner().IsActive()) mission->CompleteIfReached();
    }
    StoreCompletedMissionProgress(&writer);
    StoreAllProgress(writer);
    StopRoutines(); // a delayed banner could appear in the next run
}

std::vector<MissionProgress> MissionManager::ProgressOfRun() const {
    std::vector<MissionProgress> progress;
    for (const bool isChainA : {true, false}) {
        Mission* mission = GetCurrentMission(isChainA);
        if (mission && mission->Owner().IsActive())
            progress.push_back({.m_mission = mission->Name(), .m_progress = mission->PeekProgress()});
    }
    return progress;
}

void MissionManager::EndMissionsOfLastRun(PlayerStateWriter& writer,
                                          const std::vector<MissionProgress>& progress) {
    for (const bool isChainA : {true, false}) {
        Mission* mission = GetCurrentMission(isChainA);
        if (!mission) continue;
        const auto found = std::ranges::find(progress, mission->Name(), &MissionProgress::m_mission);
        if (found == progress.end()) continue;
        mission->m_progress = found->m_progress;
        mission->Owner().SetActive(true);
    }
    EndMissions(writer);
    ProcessEndRun(BothChains);
}

bool MissionManager::PrepareForResults() {
    if (IsCurrentMissionComplete()) return true;
    ProcessEndRun(BothChains);
    return false;
}

void MissionManager::ProcessEndRun(int32_t missionEnded) {
    UpdateIndicies(missionEnded);
    for (const bool isChainA : {true, false}) {
        if (Mission* mission = GetCurrentMission(isChainA)) mission->EndRun();
    }
    m_active = false;
}

void MissionManager::Completed(Mission& mission) {
    LastComplete = &mission;
    AddCompleted(mission);
    StartRoutine(DelayShowMissionCompleted(&mission));
}

void MissionManager::Skipped(Mission& mission) { AddCompleted(mission); }

// A mission can be skipped after it was completed, but is paid only once.
void MissionManager::AddCompleted(Mission& mission) {
    if (std::ranges::find(m_CompletedMissions, &mission) == m_CompletedMissions.end())
        m_CompletedMissions.push_back(&mission);
}

// The banner appears neither in the first seconds of a run nor behind the team swap's page.
Routine MissionManager::DelayShowMissionCompleted(Ref<Mission> mission) {
    const int64_t runTime = PlayerStats::GetStat(PlayerStats::Stat::TimeRun_Run);
    if (runTime < earliestBanner)
        co_await Seconds(static_cast<float>(earliestBanner - runTime) / 1000);
    else if (OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_switch))
        co_await Seconds(swapPageDuration);
    if (mission) PQEventDispatch::GenerateEvent(EventNames::ShowMissionCompleted, *mission);
}

// --- Payment ---

void MissionManager::StoreCompletedMissionProgress(PlayerStateWriter* writer) {
    if (m_CompletedMissions.empty()) return;
    if (!writer) {
        PlayerStateWriter ownWriter("StoreCompletedMissionProgress");
        StoreCompletedMissionProgress(&ownWriter);
        return ownWriter.Dispose();
    }
    while (!m_CompletedMissions.empty()) {
        const Ref<Mission> mission = m_CompletedMissions.front();
        m_CompletedMissions.erase(m_CompletedMissions.begin());
        if (mission) Pay(*mission, *writer);
    }
}

void MissionManager::Pay(Mission& mission, PlayerStateWriter& writer) {
    mission.Award(writer);
    mission.Owner().SetActive(false);
    Telemetry::A8_LogMissionComplete(mission); // reads the number of runs, which MoveOn() clears
    MoveOn(mission, writer);

    const auto* reward = mission.Get<Reward>();
    TrackingEvent::Send("af_achievement_unlocked",
                        {{"af_content_type", mission.m_InOneRun ? "temporary" : "persistent"},
                         {"af_content_id", ToLower(mission.Name())},
                         {"rewards", reward ? ToLower(reward->ProductID()) : ""},
                         {"totalMissionsCompleted",
                          ToText(PlayerStats::GetStat(PlayerStats::Stat::MissionsCompleted_TotalProfile))}});
    ResetIfPresent(GetNextMission(mission.m_IsChainA));
}

void MissionManager::MoveOn(const Mission& mission, PlayerStateWriter& writer) const {
    if (!mission.m_IsFTUEMission) {
        const int32_t next = GetNextMissionIndex(mission.m_IsChainA);
        return mission.m_IsChainA ? writer.PlayerState.SetChainAMission(next)
                                  : writer.PlayerState.SetChainBMission(next);
    }
    const PlayerState& profile = writer.PlayerState.Instance();
    writer.PlayerState.SetFTUEMission(WrappingAdd(profile.FTUEMission, 1));
    // The tutorial missions stored their progress in chain A's fields. This clears them.
    writer.PlayerState.SetChainAMission(profile.ChainAMission);
    for (const bool isChainA : {true, false}) ResetIfPresent(GetNextMission(isChainA));
}

void MissionManager::StoreAllProgress(PlayerStateWriter& writer) {
    for (const bool isChainA : {true, false}) {
        Mission* mission = GetCurrentMission(isChainA);
        if (!mission || !mission->Owner().IsActive()) continue;
        mission->StoreProgress(writer);
        mission->GetProgressFromPlayerState();
        mission->Owner().SetActive(false);
    }
}

// --- The criteria ---

void MissionManager::SortCriteria() { std::ranges::sort(m_criteria, {}, &MissionCriteria::m_key); }

const MissionCriteria* MissionManager::FindMissionCriteriaByType(MissionCriteria::CriteriaType type) const {
    const auto found = std::ranges::find(m_criteria, type, &MissionCriteria::m_type);
    return found == m_criteria.end() ? nullptr : &*found;
}

const MissionCriteria* MissionManager::FindMissionCriteria(std::string_view keyValue) const {
    const auto found = std::ranges::lower_bound(m_criteria, keyValue, {}, &MissionCriteria::m_key);
    return found != m_criteria.end() && found->m_key == keyValue ? &*found : nullptr;
}

const MissionCriteria* MissionManager::GetCriteriaByIndex(int32_t index) const {
    return index >= 0 && index < NumCriteria() ? &m_criteria[index] : nullptr;
}

const std::string* MissionManager::GetCriteriaKey(int32_t index) const {
    const MissionCriteria* criteria = GetCriteriaByIndex(index);
    return criteria ? &criteria->m_key : nullptr;
}

void MissionManager::AddNewCriteria() {
    MissionCriteria criteria;
    criteria.m_key = Format("criteria_{0}", NumCriteria());
    m_criteria.push_back(std::move(criteria));
}

void MissionManager::AddCriteria(const MissionCriteria& criteria) {
    if (const MissionCriteria* known = FindMissionCriteria(criteria.m_key))
        m_criteria[known - m_criteria.data()] = criteria;
    else
        m_criteria.push_back(criteria);
}

bool MissionManager::RemoveCriteria(const MissionCriteria& criteria) {
    return std::erase_if(m_criteria,
                         [&](const MissionCriteria& known) { return known.CompareTo(criteria) == 0; }) > 0;
}

} // namespace Zephrun
