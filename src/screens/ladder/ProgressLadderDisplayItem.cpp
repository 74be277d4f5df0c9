#include "screens/ladder/ProgressLadderDisplayItem.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/ProgressLadder.h"
#include "screens/ladder/ProgressLadderColours.h"
#include "screens/ladder/ProgressLadderDisplayRewardSlot.h"
#include "screens/ladder/ProgressLadderTextStyle.h"
#include "screens/ladder/RewardColours.h"

namespace Zephrun {

DESCRIBE(ProgressLadderDisplayItem, Component, m_rewardSlot_prefabs, m_rewardContainer, m_LevelAchievedAssets,
         m_LevelNotAchievedAssets, m_experienceSlider, m_levelNumberText, m_xpRequiredText,
         m_keyImage_Character, m_keyImage_Feature, m_friendsContainerPrefab, m_friendsContainer,
         m_friendsContainerTop, m_friendsContainerBottom, levelToDisplayOffset)

using RewardType = ProgressLadderManager::RewardType;

void ProgressLadderDisplayItem::Setup(int32_t level, const ProgressLadderItem& entry, int32_t currentXp,
                                      float slotSize) {
    constexpr auto inactiveToo = Object::Include::Inactive;
    m_ladderDataEntry = &entry;
    m_rectTranform = Get<Rectangle>();
    MakeRewardSlots();
    for (auto* style : Owner().GetAllInSubtree<ProgressLadderTextStyle>(inactiveToo))
        m_textList.push_back(style);
    for (auto* colours : Owner().GetAllInSubtree<RewardColours>(inactiveToo))
        m_rewardsListColours.push_back(colours);
    m_itemColours = Get<ProgressLadderColours>();
    if (m_levelNumberText) m_levelNumberText->text = ToText(level + levelToDisplayOffset);
    if (m_xpRequiredText) m_xpRequiredText->text = ToText(entry.m_levelXpMin);
    UpdateContent(level, currentXp);
    m_displaySlotSize = slotSize;
}

void ProgressLadderDisplayItem::MakeRewardSlots() {
    const auto& rewards = m_ladderDataEntry->m_levelRewardList;
    m_rewardSlots.resize(std::min<std::size_t>(rewards.size(), ProgressLadder::s_maxRewards));
    for (std::size_t i = 0; i < m_rewardSlots.size(); ++i) {
        const ProgressLadderReward& reward = rewards[i];
        if (reward.m_disabledByMigration) continue;
        for (const Ref<Object>& prefab : m_rewardSlot_prefabs) {
            const auto* slot = prefab ? prefab->Get<ProgressLadderDisplayRewardSlot>() : nullptr;
            if (!slot || slot->RewardType() != reward.m_rewardType) continue;
            Object& copy = prefab->Copy(m_rewardContainer.Get());
            copy.SetActive(true);
            m_rewardSlots[i] = copy.Get<ProgressLadderDisplayRewardSlot>();
            m_rewardSlots[i]->SetText(reward.m_text);
            break;
        }
        const bool isFeature = reward.m_rewardType == RewardType::Feature;
        if (isFeature || reward.m_rewardType == RewardType::CharacterAvailability) {
            Image* shown = (isFeature ? m_keyImage_Feature : m_keyImage_Character).Get();
            Image* hidden = (isFeature ? m_keyImage_Character : m_keyImage_Feature).Get();
            if (shown) {
                shown->sprite = reward.m_rewardImage;
                shown->Owner().SetActive(true);
            }
            if (hidden) hidden->Owner().SetActive(false);
        } else if (m_rewardSlots[i]) {
            m_rewardSlots[i]->SetImage(reward.m_rewardImage);
        }
    }
}

void ProgressLadderDisplayItem::UpdateContent(int32_t /*level*/, int32_t currentXp) {
    UpdateProgressSlider(static_cast<float>(currentXp));
    const bool isReached = m_displayState != ElementState::NotStarted;
    for (const Ref<Object>& asset : m_LevelAchievedAssets) {
        if (asset) asset->SetActive(isReached);
    }
    for (const Ref<Object>& asset : m_LevelNotAchievedAssets) {
        if (asset) asset->SetActive(!isReached);
    }
    UpdateColours();
    UpdatePrizeBoxImages();
}

void ProgressLadderDisplayItem::UpdatePrizeBoxImages() {
    const auto& rewards = m_ladderDataEntry->m_levelRewardList;
    for (std::size_t i = 0; i < std::min(m_rewardSlots.size(), rewards.size()); ++i) {
        if (m_rewardSlots[i] && rewards[i].m_rewardType == RewardType::PrizeBox)
            m_rewardSlots[i]->SetImage(rewards[i].m_rewardImage);
    }
}

void ProgressLadderDisplayItem::UpdateColours() {
    TeamSwapCharacterInformation* character = nullptr;
    const UnlockableFeature* feature = nullptr;
    if (m_itemColours) {
        for (const ProgressLadderReward& reward : m_ladderDataEntry->m_levelRewardList) {
            if (reward.m_rewardType == RewardType::CharacterAvailability)
                character = reward.m_characterInfo.Get();
            if (reward.m_rewardType == RewardType::Feature) feature = reward.m_featureInfo;
        }
        if (character)
            m_itemColours->SetColoursFromCharacter(*character);
        else if (feature)
            m_itemColours->SetColoursFromFeature(*feature);
        else
            m_itemColours->SetDefaultColours();
        m_itemColours->SetColourMode(m_displayState, m_keyImage_Character.Get(), m_keyImage_Feature.Get());
    }
    for (const Ref<RewardColours>& reward : m_rewardsListColours) {
        if (!reward) continue;
        if (character)
            reward->SetColoursFromCharacter(*character);
        else
            reward->SetDefaultColours();
        reward->SetColourMode(m_displayState);
    }
    for (const Ref<ProgressLadderTextStyle>& text : m_textList) {
        if (text) text->UpdateFontSettings(m_displayState);
    }
}

void ProgressLadderDisplayItem::UpdateProgressSlider(float currentXp) {
    SetDisplayState(currentXp);
    if (!m_experienceSlider) return;
    const bool isActive = m_displayState == ElementState::Active;
    m_experienceSlider->fillAmount = isActive ? m_ladderDataEntry->GetShareBelow(currentXp)
                                              : static_cast<float>(m_displayState == ElementState::Complete);
}

// The end of the ladder spans no XP, so it is never active.
void ProgressLadderDisplayItem::SetDisplayState(float currentXp) {
    if (currentXp >= static_cast<float>(m_ladderDataEntry->m_levelXpMax))
        m_displayState = ElementState::Complete;
    else if (currentXp >= static_cast<float>(m_ladderDataEntry->m_levelXpMin))
        m_displayState = ElementState::Active;
    else
        m_displayState = ElementState::NotStarted;
}

// --- Friends ---

glm::vec3 ProgressLadderDisplayItem::GetPositionOnDisplayItemForXP(int32_t xp) const {
    if (!m_friendsContainerTop || !m_friendsContainerBottom) return glm::vec3(0);
    return glm::mix(m_friendsContainerBottom->LocalPosition(), m_friendsContainerTop->LocalPosition(),
                    m_ladderDataEntry->GetShareBelow(static_cast<float>(xp)));
}

void ProgressLadderDisplayItem::AddFriendsListContainer() {
    if (m_friendsContainer) return;
    AddFriendsListContainerLast();
    if (!m_friendsContainer || m_friendsContainer->Children().size() < 2) return;
    m_friendsContainerTop = m_friendsContainer->Children()[0].get();
    m_friendsContainerBottom = m_friendsContainer->Children()[1].get();
}

void ProgressLadderDisplayItem::AddFriendsListContainerLast() {
    if (m_friendsContainer || !m_friendsContainerPrefab) return;
    m_friendsContainer = &m_friendsContainerPrefab->Copy(&Owner());
    m_friendsContainer->SetLocalPosition(glm::vec3(0));
    m_friendsContainer->SetLocalScale(glm::vec3(1));
    if (auto* rectangle = m_friendsContainer->Get<Rectangle>()) rectangle->SetAnchoredPosition({0, 0});
    m_friendsContainer->SetActive(true);
}

} // namespace Zephrun
