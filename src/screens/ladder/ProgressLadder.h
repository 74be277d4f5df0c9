#pragma once

#include "core/Platform.h"
#include "platform/interface/InterfaceMaterial.h"
#include "platform/objects/EventList.h"

namespace platform {
class AudioSource;
class Rectangle;
class ScrollView;
} // namespace platform

namespace Zephrun {

class PlayerState;
class ProgressLadderDisplayItem;
class UIScrollRectFocus;
struct ProgressLadderItem;

// The content of the menu page "progressLadder": a list with one row per level of the XP ladder, the first
// level at the bottom. When the page opens, an animation fills the rows up to the player's XP. It stops at
// every new level and pays the level's rewards.
//
// The profile stores how much XP the animation has shown. A reward is paid in the same transaction that moves
// this value to the new level. So an animation that ends early, for whatever reason, repeats only what was
// not paid.
class ProgressLadder : public Component {
    REFLECTED
public:
    enum class DisplayEntryType : int32_t { None = 0, First = 1, End = 2, ItemDisplay = 3 };

    // The template of a kind of row.
    struct ProgressLadderPrefab {
        REFLECTED_RECORD
        std::string m_name = "ProgressPrefab";
        DisplayEntryType m_itemType{};
        int32_t m_itemCount = 0; // the number of reward slots, or -1 for a large picture
        Ref<Object> m_prefab;
        int32_t m_slotSize = 1; // how much longer than an ordinary row it takes to fill
    };

    static constexpr int32_t s_maxRewards = 2; // on a row

    // The page's layout calls these when the page opens and closes.
    void PageEnter();
    void PageExit();
    void ProgressLadderExiting() {}
    // Restarts the animation from the XP that it has shown.
    void StartProgressAnimation(const std::vector<ProgressLadderItem>& ladder);

    void CenterOnLevel(int32_t level, bool instant);
    // Returns the first row whose level contains the XP, both ends included, or null.
    ProgressLadderDisplayItem* GetDisplayItemForXP(int32_t xp, int32_t& level) const;
    ProgressLadderDisplayItem* GetDisplayItemForLevel(int32_t level) const;
    bool IsAddFriendAvailable() const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    // --- Rows ---

    void BuildRows();
    const ProgressLadderPrefab* FindPrefab(int32_t level) const;
    Routine ActivateVisibleRows();
    void ActivateRows();

    // --- The animation ---

    Routine AnimateProgress();
    Routine ShowLevelAchieved(int32_t previousXp, int32_t xp);
    void EndLevelAchieved();
    void ShowXp(float xp);
    void ReadAudioSetting();
    void SetTickerPlaying(bool isPlaying);
    static void SetMenuBarInteractable(bool isInteractable);

    Ref<Rectangle> m_scrollContainer;
    Ref<ScrollView> m_scrollRect;
    Ref<Rectangle> m_clipArea;
    Ref<UIScrollRectFocus> m_rectFocus;
    std::vector<ProgressLadderPrefab> prefabList;
    Ref<Object> m_levelAchievedFxPrefab;
    bool m_allowOptimisation = false; // no row is shown without it
    EventList m_onLevelUp_Started;
    EventList m_onLevelUp_Complete;
    Ref<AudioSource> m_progressTickerSound;
    Ref<AudioSource> m_levelUpSound;
    Ref<AudioSource> m_rewardSound;
    float m_initialDisplayItemY = 0;
    float m_singleLevelFillSpeedSeconds = 1;
    float m_levelUpAnimationLength = 1.5f; // seconds
    std::shared_ptr<InterfaceMaterial> m_progressBarMaterial;
    float m_chevronAnimationSpeed = 1; // per second

    std::vector<Ref<ProgressLadderDisplayItem>> m_generatedProgressList;       // by level
    const std::vector<ProgressLadderItem>* m_progressLadderItemList = nullptr; // the manager's
    RoutineHandle m_progressAnimation;
    bool m_isEntered = false;
    float m_shownXp = 0;
    bool m_levelUpAnimationInProgress = false;
    Ref<Object> m_levelAchievedFx;
    bool m_audioTickerPlaying = false;
    bool m_audioEnabled = true;
    float m_offset = 0; // of the chevrons, from 0 to 1
};

} // namespace Zephrun
