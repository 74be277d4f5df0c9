/*
 * Copies the title and the info once in Setup(), but reads the picture, the lock state and the
 * progress from the achievement at each call.
 */
#pragma once

#include "core/Platform.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class Achievement;

// One row of the achievements page.
class AchievementEntry : public Component {
    REFLECTED
public:
    void Setup(Achievement* achievement);

    const std::string& Title() const { return m_title; }
    const std::string& Info() const { return m_info; }
    std::shared_ptr<Picture> Image() const;
    bool Unlocked() const;
    bool Locked() const { return !Unlocked(); }
    // From 0 to 1.
    float Progress() const;
    std::string ProgressText() const;

private:
    Ref<Achievement> m_theAchievement;
    // This text and the next one stay until Setup() gets an achievement.
    std::string m_title = "Title Text";
    std::string m_info = "Info Text";
};

} // namespace Zephrun
