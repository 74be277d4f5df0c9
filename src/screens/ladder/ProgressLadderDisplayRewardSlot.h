#pragma once

#include "profile/ladder/ProgressLadderManager.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

// Shows one reward of a level on the XP ladder.
class ProgressLadderDisplayRewardSlot : public Component {
    REFLECTED
public:
    ProgressLadderManager::RewardType RewardType() const { return m_rewardType; }
    void SetImage(std::shared_ptr<Picture> sprite);
    void SetText(const std::string& text);

private:
    ProgressLadderManager::RewardType m_rewardType{}; // the kind of reward that it can show
    std::string m_name = "Slot_0";
    Ref<Image> m_image; // null if the slot shows only a text
    Ref<Text> m_text;
};

} // namespace Zephrun
