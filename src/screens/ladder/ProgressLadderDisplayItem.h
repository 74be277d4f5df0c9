#pragma once

#include "core/Platform.h"
#include "profile/ladder/ProgressLadderMasterColours.h"

#include <glm/vec3.hpp>

namespace platform {
class Image;
class Rectangle;
class Text;
} // namespace platform

namespace Zephrun {

class ProgressLadderColours;
class ProgressLadderDisplayRewardSlot;
class ProgressLadderTextStyle;
class RewardColours;
struct ProgressLadderItem;

// A row of the XP ladder's page. It shows one level: its number, its rewards, and how much of it is reached.
class ProgressLadderDisplayItem : public Component {
    REFLECTED
public:
    using ElementState = ProgressLadderElementState;

    // Call this once. The entry must outlive the row.
    void Setup(int32_t level, const ProgressLadderItem& entry, int32_t currentXp, float slotSize);
    // Refreshes everything that depends on the XP.
    void UpdateContent(int32_t level, int32_t currentXp);
    // Refreshes only the state and the bar. The ladder's animation calls it for every row in every frame.
    void UpdateProgressSlider(float currentXp);
    void SetDisplayState(float currentXp);
    ElementState DisplayState() const { return m_displayState; }
    // How much longer than an ordinary row it is, and takes to fill.
    float DisplaySlotSize() const { return m_displaySlotSize; }
    Rectangle* RectTranform() const { return m_rectTranform.Get(); }

    // --- The friends' markers beside the bar ---

    // Returns null if the row has no container.
    Object* GetFriendsContainer() const { return m_friendsContainer.Get(); }
    // Returns the position in the container that is level with this XP.
    glm::vec3 GetPositionOnDisplayItemForXP(int32_t xp) const;
    // These create the container from its template, the second one without position markers.
    void AddFriendsListContainer();
    void AddFriendsListContainerLast();

private:
    void MakeRewardSlots();
    void UpdatePrizeBoxImages();
    void UpdateColours();

    std::vector<Ref<Object>> m_rewardSlot_prefabs;
    Ref<Object> m_rewardContainer;
    std::vector<Ref<Object>> m_LevelAchievedAssets;
    std::vector<Ref<Object>> m_LevelNotAchievedAssets;
    Ref<Image> m_experienceSlider;
    Ref<Text> m_levelNumberText;
    Ref<Text> m_xpRequiredText;
    Ref<Image> m_keyImage_Character;
    Ref<Image> m_keyImage_Feature;
    Ref<Object> m_friendsContainerPrefab;
    Ref<Object> m_friendsContainer;
    Ref<Object> m_friendsContainerTop;
    Ref<Object> m_friendsContainerBottom;
    int32_t levelToDisplayOffset = 1;

    // One for each reward that the row considers, or null where it has no slot.
    std::vector<Ref<ProgressLadderDisplayRewardSlot>> m_rewardSlots;
    std::vector<Ref<ProgressLadderTextStyle>> m_textList;
    std::vector<Ref<RewardColours>> m_rewardsListColours;
    Ref<ProgressLadderColours> m_itemColours;
    float m_displaySlotSize = 1;
    Ref<Rectangle> m_rectTranform;
    ElementState m_displayState = ElementState::NotStarted;
    const ProgressLadderItem* m_ladderDataEntry = nullptr; // set by Setup()
};

} // namespace Zephrun
