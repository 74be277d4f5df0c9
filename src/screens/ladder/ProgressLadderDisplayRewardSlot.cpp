#include "screens/ladder/ProgressLadderDisplayRewardSlot.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"

namespace Zephrun {

DESCRIBE(ProgressLadderDisplayRewardSlot, Component, m_rewardType, m_name, m_image, m_text)

void ProgressLadderDisplayRewardSlot::SetImage(std::shared_ptr<Picture> sprite) {
    if (m_image) m_image->sprite = std::move(sprite);
}

void ProgressLadderDisplayRewardSlot::SetText(const std::string& text) {
    if (m_text) m_text->text = text;
}

} // namespace Zephrun
