/*
 * Turns an achievement into the values that its row displays, falling back on a locked row at 0%
 * without a picture when there is no achievement.
 */
#include "screens/achievements/AchievementEntry.h"

#include "platform/text/Format.h"
#include "profile/achievements/Achievement.h"

namespace Zephrun {

DESCRIBE(AchievementEntry, Component, Title, Info, Image, Unlocked, Locked, Progress, ProgressText)

void AchievementEntry::Setup(Achievement* achievement) {
    m_theAchievement = achievement;
    // Title and info keep their earlier texts here, while the picture, the lock state and the
    // progress fall back at once.
    if (!achievement) return;
    m_title = achievement->Title();
    m_info = achievement->Info();
}

std::shared_ptr<Picture> AchievementEntry::Image() const {
    return m_theAchievement ? m_theAchievement->Image() : nullptr;
}
bool AchievementEntry::Unlocked() const { return m_theAchievement && m_theAchievement->Unlocked(); }

// The achievement counts from 0 to 100, so 45 becomes 0.45.
float AchievementEntry::Progress() const { return m_theAchievement ? m_theAchievement->Progress() / 100 : 0; }
// Rounded down, so that only a complete achievement shows 100%.
std::string AchievementEntry::ProgressText() const {
    return Format("{0}%", m_theAchievement ? static_cast<int32_t>(m_theAchievement->Progress()) : 0);
}

} // namespace Zephrun
