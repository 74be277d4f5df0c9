#include "screens/ladder/ProgressLadder.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/objects/Time.h"
#include "platform/sound/AudioSource.h"
#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/ProgressLadderDisplayItem.h"
#include "screens/ladder/ProgressLadderFriendsListManager.h"
#include "server/ServerDispatch.h"
#include "ui/scrolling/UIScrollRectFocus.h"

#include <cmath>

DESCRIBE_ENUM(Zephrun::ProgressLadder::DisplayEntryType, None, First, End, ItemDisplay)

namespace Zephrun {

DESCRIBE_RECORD(ProgressLadder::ProgressLadderPrefab, m_name, m_itemType, m_itemCount, m_prefab, m_slotSize)
DESCRIBE(ProgressLadder, Component, PageEnter, PageExit, ProgressLadderExiting, IsAddFriendAvailable,
         Event_PlayerStateLoadComplete, m_scrollContainer, m_scrollRect, m_clipArea, m_rectFocus, prefabList,
         m_levelAchievedFxPrefab, m_allowOptimisation, m_onLevelUp_Started, m_onLevelUp_Complete,
         m_progressTickerSound, m_levelUpSound, m_rewardSound, m_initialDisplayItemY,
         m_singleLevelFillSpeedSeconds, m_levelUpAnimationLength, m_progressBarMaterial,
         m_chevronAnimationSpeed)

void ProgressLadder::OnCreate() {
    ReadAudioSetting();
    BuildRows();
    // The manager adds the profile's rewards to the ladder first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

void ProgressLadder::PageEnter() {
    StopRoutines();
    ReadAudioSetting();
    m_isEntered = true;
    if (ProgressLadderManager::IsNull() || !m_progressLadderItemList) return;
    ProgressLadderManager::Instance()->UpdatePrizeBoxImages();
    StartProgressAnimation(*m_progressLadderItemList); // scrolls to the player's level first
    // A row is refreshed when it becomes active. Those of the last visit may show a level-up that was cut
    // short.
    for (const auto& row : m_generatedProgressList) {
        if (row) row->Owner().SetActive(false);
    }
    if (m_allowOptimisation) StartRoutine(ActivateVisibleRows());
    if (auto* friends = ProgressLadderFriendsListManager::Instance()) {
        friends->SetProgressLadder(*this);
        friends->PopulateFriendsList();
    }
}

void ProgressLadder::PageExit() {
    m_isEntered = false;
    StopRoutines();
    EndLevelAchieved();
    SetMenuBarInteractable(true);
    if (auto* friends = ProgressLadderFriendsListManager::Instance()) friends->StopUpdatingFriends();
    SetTickerPlaying(false);
}

// A download may have changed the player's XP and rewards, so a running animation starts again.
void ProgressLadder::Event_PlayerStateLoadComplete(const PlayerState& state) {
    BuildRows();
    CenterOnLevel(ProgressLadderManager::GetLevelForXp(state.ProgressLadderAnimatedXPAmount), true);
    if (m_isEntered) PageEnter();
}

bool ProgressLadder::IsAddFriendAvailable() const { return ServerDispatch::IsAddFriendAvailable(); }

// --- Rows ---

void ProgressLadder::BuildRows() {
    if (ProgressLadderManager::IsNull() || !m_scrollContainer) return;
    m_progressLadderItemList = &ProgressLadderManager::Instance()->ProgressLadderItemList();
    for (const auto& row : m_generatedProgressList) {
        if (row) Object::Destroy(&row->Owner());
    }
    m_generatedProgressList.clear();

    const PlayerState* profile = PlayerState::Instance();
    const int32_t shownXp = profile ? profile->ProgressLadderAnimatedXPAmount : 0;
    m_shownXp = static_cast<float>(shownXp);
    const auto levels = static_cast<int32_t>(m_progressLadderItemList->size());
    float y = m_initialDisplayItemY;
    for (int32_t level = 0; level < levels; ++level) {
        const ProgressLadderPrefab* prefab = FindPrefab(level);
        ProgressLadderDisplayItem* row = nullptr;
        if (prefab && prefab->m_prefab) {
            Object& object = prefab->m_prefab->Copy(&m_scrollContainer->Owner());
            object.SetActive(false);
            auto* rectangle = object.Get<Rectangle>();
            rectangle->SetAnchoredPosition({0, y}); // the templates are anchored at the bottom
            y += rectangle->Size().y;
            row = object.Get<ProgressLadderDisplayItem>();
            row->Setup(level, (*m_progressLadderItemList)[level], shownXp,
                       static_cast<float>(prefab->m_slotSize));
        }
        m_generatedProgressList.push_back(row);
    }
    m_scrollContainer->ResizeFromAnchor({m_scrollContainer->Size().x, y});
}

const ProgressLadder::ProgressLadderPrefab* ProgressLadder::FindPrefab(int32_t level) const {
    using enum DisplayEntryType;
    using RewardType = ProgressLadderManager::RewardType;
    const auto find = [&](DisplayEntryType type, std::optional<int32_t> slots) {
        const auto found = std::ranges::find_if(prefabList, [&](const ProgressLadderPrefab& prefab) {
            return prefab.m_itemType == type && (!slots || prefab.m_itemCount == *slots);
        });
        return found != prefabList.end() ? &*found : nullptr;
    };
    if (level == 0) return find(First, {});
    if (level == std::ssize(*m_progressLadderItemList) - 1) return find(End, {});

    const auto& rewards = (*m_progressLadderItemList)[level].m_levelRewardList;
    auto slots = std::min(static_cast<int32_t>(rewards.size()), s_maxRewards);
    slots -=
        static_cast<int32_t>(std::ranges::count_if(rewards, &ProgressLadderReward::m_disabledByMigration));
    const bool hasKeyImage = std::ranges::any_of(rewards, [](const ProgressLadderReward& reward) {
        return reward.m_rewardType == RewardType::Feature ||
               reward.m_rewardType == RewardType::CharacterAvailability;
    });
    const ProgressLadderPrefab* fitting = find(ItemDisplay, hasKeyImage ? -1 : std::max(slots, 0));
    return fitting ? fitting : find(ItemDisplay, {});
}

ProgressLadderDisplayItem* ProgressLadder::GetDisplayItemForLevel(int32_t level) const {
    const bool exists = level >= 0 && level < std::ssize(m_generatedProgressList);
    return exists ? m_generatedProgressList[level].Get() : nullptr;
}

ProgressLadderDisplayItem* ProgressLadder::GetDisplayItemForXP(int32_t xp, int32_t& level) const {
    level = 0;
    if (m_generatedProgressList.empty()) return nullptr;
    const auto found = std::ranges::find_if(*m_progressLadderItemList, [&](const ProgressLadderItem& item) {
        return item.m_levelXpMin <= xp && xp <= item.m_levelXpMax;
    });
    if (found == m_progressLadderItemList->end()) return nullptr;
    level = static_cast<int32_t>(found - m_progressLadderItemList->begin());
    return GetDisplayItemForLevel(level);
}

void ProgressLadder::CenterOnLevel(int32_t level, bool instant) {
    if (!m_scrollContainer || !m_scrollRect || !m_rectFocus || m_generatedProgressList.empty()) return;
    constexpr int32_t lastLevelAtTheBottom = 2;
    level = std::clamp(level, 0, static_cast<int32_t>(m_generatedProgressList.size()) - 1);
    const ProgressLadderDisplayItem* row = GetDisplayItemForLevel(level <= lastLevelAtTheBottom ? 0 : level);
    if (row) m_rectFocus->SetSelectedItem(&row->Owner(), instant);
}

Routine ProgressLadder::ActivateVisibleRows() {
    while (true) {
        ActivateRows();
        co_await NextFrame();
    }
}

void ProgressLadder::ActivateRows() {
    if (!m_clipArea || !m_scrollContainer) return;
    const glm::mat4 toContainer = m_scrollContainer->Owner().ToLocal() * m_clipArea->Owner().ToWorld();
    const auto [clipMin, clipMax] = m_clipArea->LocalArea();
    const float bottom = (toContainer * glm::vec4(clipMin, 0, 1)).y;
    const float top = (toContainer * glm::vec4(clipMax, 0, 1)).y;
    for (int32_t level = 0; level < std::ssize(m_generatedProgressList); ++level) {
        ProgressLadderDisplayItem* row = m_generatedProgressList[level].Get();
        if (!row) continue;
        Object& object = row->Owner();
        const auto [rowMin, rowMax] = row->RectTranform()->LocalArea();
        const float y = object.LocalPosition().y;
        const bool isVisible = y + rowMin.y <= top && y + rowMax.y >= bottom;
        if (isVisible == object.IsActive()) continue;
        if (isVisible) row->UpdateContent(level, static_cast<int32_t>(m_shownXp));
        object.SetActive(isVisible);
    }
}

// Moves the chevrons along with the rows, and slowly upwards.
void ProgressLadder::OnFrame() {
    if (!m_isEntered || !m_progressBarMaterial) return;
    static const ShaderName scrollOffset("_ScrollOffset");
    const ProgressLadderDisplayItem* first = GetDisplayItemForLevel(0);
    const float bottom = first ? first->RectTranform()->WorldCorners()[0].y : 0;
    m_progressBarMaterial->Values().Set(scrollOffset, bottom + m_offset);
    const float offset = m_offset + m_chevronAnimationSpeed * Time::Delta();
    m_offset = offset - std::floor(offset);
}

} // namespace Zephrun
