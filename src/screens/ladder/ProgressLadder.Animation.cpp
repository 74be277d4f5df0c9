#include "screens/ladder/ProgressLadder.h"

#include "platform/interface/ScrollView.h"
#include "platform/sound/AudioSource.h"
#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "screens/ladder/ProgressLadderDisplayItem.h"
#include "screens/ladder/ProgressLadderFriendsListManager.h"
#include "screens/landing/MenuHud.h"
#include "shell/settings/GlobalSettings.h"
#include "ui/pages/PageTime.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void ProgressLadder::StartProgressAnimation(const std::vector<ProgressLadderItem>& ladder) {
    // Two animations would pay every level twice.
    m_progressAnimation.Stop();
    EndLevelAchieved();
    SetTickerPlaying(false);
    if (!ladder.empty() && PlayerState::Instance()) m_progressAnimation = StartRoutine(AnimateProgress());
}

Routine ProgressLadder::AnimateProgress() {
    const std::vector<ProgressLadderItem>& ladder = *m_progressLadderItemList;
    const int32_t initialXp = PlayerState::Instance()->ProgressLadderAnimatedXPAmount;
    const int32_t startLevel = ProgressLadderManager::GetLevelForXp(initialXp);
    const int32_t endLevel = ProgressLadderManager::GetLevelForXp(PlayerState::Instance()->XP);
    int32_t lastLevelShown = startLevel;
    auto xp = static_cast<float>(initialXp);
    CenterOnLevel(endLevel > startLevel ? startLevel + 1 : startLevel, true);
    ShowXp(xp);
    if (initialXp < PlayerState::Instance()->XP) SetMenuBarInteractable(false);
    Routine start = PageTime::Wait(1);
    co_await start;

    const ProgressLadderDisplayItem* firstRow = GetDisplayItemForLevel(startLevel);
    float timer = m_singleLevelFillSpeedSeconds * ladder[startLevel].GetShareBelow(xp) *
                  (firstRow ? firstRow->DisplaySlotSize() : 1);
    while (xp < static_cast<float>(PlayerState::Instance()->XP)) {
        if (m_scrollRect) m_scrollRect->Stop();
        if (!DialogSystem::Instance()->Empty()) {
            SetTickerPlaying(false);
            co_await NextFrame();
            continue;
        }

        const int32_t level = ProgressLadderManager::GetLevelForXp(static_cast<int32_t>(xp));
        const int32_t target = std::min(ladder[level].m_levelXpMax, PlayerState::Instance()->XP);
        const ProgressLadderDisplayItem* row = GetDisplayItemForLevel(level);
        const float duration = m_singleLevelFillSpeedSeconds *
                               ladder[level].GetShareBelow(static_cast<float>(target)) *
                               (row ? row->DisplaySlotSize() : 1);
        timer += PageTime::Delta();
        const auto start = static_cast<float>(ladder[level].m_levelXpMin);
        xp = timer < duration ? start + (static_cast<float>(target) - start) * timer / duration
                              : static_cast<float>(target);
        SetTickerPlaying(m_audioEnabled);
        ShowXp(xp);

        const auto reachedXp = static_cast<int32_t>(xp);
        const int32_t reachedLevel = ProgressLadderManager::GetLevelForXp(reachedXp);
        if (reachedLevel != level && reachedLevel != lastLevelShown) {
            timer = 0;
            lastLevelShown = reachedLevel;
            SetTickerPlaying(false);
            Routine levelAchieved = ShowLevelAchieved(initialXp, reachedXp);
            co_await levelAchieved;
            if (m_audioEnabled && m_rewardSound) m_rewardSound->Play();
            ProgressLadderManager::Instance()->ProgressLevelAchieved(reachedXp, startLevel, reachedLevel);
            while (!DialogSystem::Instance()->Empty()) co_await NextFrame();
            if (reachedLevel < endLevel) CenterOnLevel(reachedLevel + 1, false);
        }
        co_await NextFrame();
    }

    ProgressLadderManager::Instance()->UpdateLastProgressSeen(static_cast<int32_t>(xp));
    SetTickerPlaying(false);
    ProgressLadderFriendsListManager::UpdateFriendsList();
    SetMenuBarInteractable(true);
}

Routine ProgressLadder::ShowLevelAchieved(int32_t previousXp, int32_t xp) {
    co_await NextFrame();
    m_levelUpAnimationInProgress = true;
    m_onLevelUp_Started.Raise();
    if (m_audioEnabled && m_levelUpSound) m_levelUpSound->Play();

    const int32_t level = ProgressLadderManager::GetLevelForXp(xp);
    ProgressLadderDisplayItem* levelRow = GetDisplayItemForLevel(level);
    if (levelRow && m_levelAchievedFxPrefab) {
        m_levelAchievedFx = &m_levelAchievedFxPrefab->Copy(&levelRow->Owner());
        m_levelAchievedFx->SetActive(true);
    }
    int32_t firstRow;
    GetDisplayItemForXP(previousXp, firstRow);
    for (int32_t i = firstRow; i <= level; ++i) {
        if (ProgressLadderDisplayItem* row = GetDisplayItemForLevel(i)) row->UpdateContent(i, xp);
    }

    Routine celebration = PageTime::Wait(m_levelUpAnimationLength);
    co_await celebration;
    EndLevelAchieved();
    PlayerState::UpdataMarovoSDKEventData();
    const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.SendEventData(MarovoRoleLevelEventData::EventId,
                         MarovoRoleLevelEventData(events.GetMarovoEventData()));
}

// Also called if the page closes in the middle, so that nothing of the effect remains.
void ProgressLadder::EndLevelAchieved() {
    if (!std::exchange(m_levelUpAnimationInProgress, false)) return;
    if (m_levelAchievedFx) Object::Destroy(m_levelAchievedFx.Get());
    m_onLevelUp_Complete.Raise();
}

void ProgressLadder::ShowXp(float xp) {
    m_shownXp = xp;
    for (const auto& row : m_generatedProgressList) {
        if (row) row->UpdateProgressSlider(xp);
    }
}

void ProgressLadder::ReadAudioSetting() { m_audioEnabled = GlobalSettings::CurrentSfxVolume() > 0; }

void ProgressLadder::SetTickerPlaying(bool isPlaying) {
    if (std::exchange(m_audioTickerPlaying, isPlaying) == isPlaying || !m_progressTickerSound) return;
    if (isPlaying)
        m_progressTickerSound->Play();
    else
        m_progressTickerSound->Stop();
}

void ProgressLadder::SetMenuBarInteractable(bool isInteractable) {
    if (MenuHud* menuBar = MenuHud::Instance()) menuBar->SetInteractable(isInteractable);
}

} // namespace Zephrun
