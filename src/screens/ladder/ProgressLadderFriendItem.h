#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

#include <glm/vec3.hpp>

namespace platform {
class Image;
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

// A marker beside the bar of the XP ladder, with the picture and the name of the player or of a friend.
class ProgressLadderFriendItem : public Component {
    REFLECTED
public:
    int32_t XP() const { return m_XP; }
    void SetXP(int32_t xp) { m_XP = xp; }
    bool IsPlayer() const { return m_isPlayer; }

    std::shared_ptr<Picture> UserImage() const;
    // Null keeps the authored picture.
    void SetUserImage(const std::shared_ptr<Picture>& picture);
    void SetUserLabel(const std::string& text);
    // Colors the frame and the arrow.
    void SetUserImageFrameColor(const Color& color);

    // Null keeps the parent.
    void ChangeParent(Object* parent);
    void SetPositionRelativeToParent(const glm::vec3& position);

private:
    int32_t m_XP = 0;
    bool m_isPlayer = false;
    Ref<Image> m_userImageObject;
    Ref<Image> m_userImageFrame;
    Ref<Image> m_userImageArrow;
    Ref<Text> m_userNameText;
    glm::vec3 m_offsetFromProgressBar{-50, 0, 0};
};

} // namespace Zephrun
