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

    std::string Title() const;
    std::string Info() const;
    std::shared_ptr<Picture> Image() const;
    bool Unlocked() const;
    bool Locked() const { return !Unlocked(); }
    // From 0 to 1.
    float Progress() const;
    std::string ProgressText() const;

private:
    Ref<Achievement> m_theAchievement;
};

} // namespace Zephrun
