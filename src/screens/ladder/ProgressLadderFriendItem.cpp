#include "screens/ladder/ProgressLadderFriendItem.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"

namespace Zephrun {

DESCRIBE(ProgressLadderFriendItem, Component, m_isPlayer, m_userImageObject, m_userImageFrame,
         m_userImageArrow, m_userNameText, m_offsetFromProgressBar)

std::shared_ptr<Picture> ProgressLadderFriendItem::UserImage() const {
    return m_userImageObject ? m_userImageObject->sprite : nullptr;
}

void ProgressLadderFriendItem::SetUserImage(const std::shared_ptr<Picture>& picture) {
    if (m_userImageObject && picture) m_userImageObject->sprite = picture;
}

void ProgressLadderFriendItem::SetUserLabel(const std::string& text) {
    if (m_userNameText) m_userNameText->text = text;
}

void ProgressLadderFriendItem::SetUserImageFrameColor(const Color& color) {
    if (!m_userImageFrame || !m_userImageArrow) return;
    m_userImageFrame->color = color;
    m_userImageArrow->color = color;
}

void ProgressLadderFriendItem::ChangeParent(Object* parent) {
    if (!parent) return;
    Owner().SetParent(parent, Object::Keep::LocalPose);
    Owner().SetLocalScale(glm::vec3(1));
}

void ProgressLadderFriendItem::SetPositionRelativeToParent(const glm::vec3& position) {
    Owner().SetLocalPosition(position + m_offsetFromProgressBar);
}

} // namespace Zephrun
