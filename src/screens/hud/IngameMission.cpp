#include "screens/hud/IngameMission.h"

#include "platform/animation/Animator.h"
#include "platform/objects/Random.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionBox.h"
#include "shell/flow/GameFlow.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE_RECORD(IngameMission::MissionPanel, m_mission, m_startAnim, m_leaveAnim)
DESCRIBE(IngameMission, Component, ShowMissions, HideMissions, Close, ActivateFriendScoreOverlay,
         ActivateKorrinRingsOverlay, m_singleMission, m_leftMission, m_rightMission, m_korrinRings,
         m_timeBetweenPanels, m_timePanelsOnScreen, m_showKRRRemaining)

namespace {

constexpr float FriendScoreDelay = 1; // seconds after the last panel

bool HasMission(bool isChainA) {
    const MissionManager* missions = MissionManager::Instance();
    return missions && missions->GetCurrentMission(isChainA);
}

bool HasOpenMission(bool isChainA) {
    return HasMission(isChainA) && !MissionManager::Instance()->GetCurrentMission(isChainA)->IsComplete();
}

} // namespace

void IngameMission::ShowMissions() {
    StopRoutines(); // a panel of an earlier run must not leave during this one
    m_closing = false;
    m_activeMissions = 0;
    m_showMissions = true;
    if (FTUEManager::GameplayTutorialInProgress())
        StartRoutine(ShowPanelsAfterTutorial());
    else
        ShowPanels();
}

// The tutorial's prompts need the place, and the player's attention.
Routine IngameMission::ShowPanelsAfterTutorial() {
    while (FTUEManager::GameplayTutorialInProgress()) co_await NextFrame();
    co_await Seconds(m_timeBetweenPanels);
    if (!m_showMissions) co_return;
    // By now the player may have completed the missions.
    if (HasOpenMission(true) || HasOpenMission(false))
        ShowPanels();
    else
        OpenFriendScoreAfterLastPanel();
}

void IngameMission::ShowPanels() {
    const MissionPanel left = HasMission(true) ? m_leftMission : MissionPanel();
    const MissionPanel right = HasMission(false) ? m_rightMission : MissionPanel();
    const bool hasBoth = left.m_mission && right.m_mission;
    const MissionPanel single = hasBoth ? MissionPanel() : m_singleMission;
    if (!left.m_mission && !right.m_mission && !single.m_mission) return;

    float korrinRingsDelay = m_timeBetweenPanels;
    if (single.m_mission) {
        StartRoutine(ShowMission(single, {}));
        StartRoutine(HideMission(single, {}));
    } else {
        const bool isRightFirst = Random::Fraction() >= 0.5f && right.m_mission;
        const MissionPanel& first = isRightFirst ? right : left;
        const MissionPanel& second = isRightFirst ? left : right;
        StartRoutine(ShowMission(first, second));
        StartRoutine(HideMission(first, second));
        korrinRingsDelay /= 2;
    }
    if (m_showKRRRemaining) {
        StartRoutine(ActivateKorrinRingsOverlayAfter(korrinRingsDelay));
        if (m_korrinRings.m_mission) StartRoutine(HideMission(m_korrinRings, {})); // leaves with the missions
    }
    OpenFriendScoreAfterLastPanel();
}

void IngameMission::HideMissions() {
    m_showMissions = false;
    for (const MissionPanel* panel : {&m_singleMission, &m_leftMission, &m_rightMission, &m_korrinRings}) {
        if (panel->m_mission) panel->m_mission->SetActive(false);
    }
}

Routine IngameMission::ShowMission(MissionPanel mission, MissionPanel nextMission) {
    if (!m_showMissions) co_return;
    if (mission.m_mission) {
        Object& panel = *mission.m_mission;
        panel.SetActive(true);
        if (!mission.m_startAnim.empty()) {
            // The panel for a single mission has a box for each chain, and the one without a mission hides.
            for (MissionBox* box : panel.GetAllInSubtree<MissionBox>(Object::Include::Inactive))
                box->Refresh(true);
            if (auto* animator = panel.Get<Animator>()) animator->Play(mission.m_startAnim);
            ++m_activeMissions;
        }
    }
    if (!nextMission.m_mission) co_return;
    co_await Seconds(m_timeBetweenPanels);
    StartRoutine(ShowMission(nextMission, {}));
}

Routine IngameMission::HideMission(MissionPanel mission, MissionPanel nextMission) {
    if (nextMission.m_mission) StartRoutine(HideMission(nextMission, {}));
    if (mission.m_mission && m_showMissions) {
        co_await Seconds(m_timePanelsOnScreen);
        auto* animator = mission.m_mission ? mission.m_mission->Get<Animator>() : nullptr;
        if (!mission.m_leaveAnim.empty()) {
            const float length = animator ? animator->LengthOf(mission.m_leaveAnim) : 0;
            if (animator) animator->Play(mission.m_leaveAnim);
            co_await Seconds(length);
            --m_activeMissions;
        }
    }
    if (mission.m_mission) mission.m_mission->SetActive(false);
    OpenFriendScoreAfterLastPanel();
}

// --- What follows the missions ---

Routine IngameMission::ActivateKorrinRingsOverlayAfter(float seconds) {
    co_await Seconds(seconds);
    ActivateKorrinRingsOverlay();
}

void IngameMission::ActivateKorrinRingsOverlay() {
    if (m_korrinRings.m_mission) StartRoutine(ShowMission(m_korrinRings, {}));
}

void IngameMission::OpenFriendScoreAfterLastPanel() {
    if (m_activeMissions == 0 && !m_closing) StartRoutine(OpenFriendScore());
}

Routine IngameMission::OpenFriendScore() {
    co_await Seconds(FriendScoreDelay);
    if (!m_closing && GameFlow::RunInProgress()) ActivateFriendScoreOverlay();
}

void IngameMission::ActivateFriendScoreOverlay() {
    if (FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character))
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_friend_score);
}

} // namespace Zephrun
