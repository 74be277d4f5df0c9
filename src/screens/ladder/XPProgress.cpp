#include "screens/ladder/XPProgress.h"

#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(XPProgress, Component, ShowNormalLevelButton, ShowLevelUpButton, IsCollapsed, m_onExpand,
         m_onCollapse, XPProgressText, m_experienceProgressBar, m_currentLevelText)

bool XPProgress::ShowNormalLevelButton() const {
    return XPProgressManager::IsNull() || !XPProgressManager::Instance()->LevelUpPending();
}

bool XPProgress::IsCollapsed() const {
    return MenuSystem::Instance()->CurrentPageID() != MenuPageIdentifier::progressLadder;
}

void XPProgress::SetShowing(bool isShowing) {
    if (isShowing == m_isShowing) return;
    m_isShowing = isShowing;
    (isShowing ? m_onExpand : m_onCollapse).Raise();
    if (XPProgressText) XPProgressText->Owner().SetActive(isShowing);
}

void XPProgress::UpdateDisplay() {
    using Ladder = ProgressLadderManager;
    SetShowing(!IsCollapsed());

    const PlayerState* profile = PlayerState::Instance();
    const XPProgressManager* progress = XPProgressManager::Instance();
    if (!profile || !progress) return;
    if (m_isShowing && XPProgressText) {
        const auto shownXp = static_cast<int32_t>(progress->ProgressBarCurrentExperience());
        XPProgressText->text = m_cachedXPProgressText.GetString(std::min(shownXp, Ladder::GetMaxXP()),
                                                                Ladder::GetXpForLevel(profile->GetXPLevel()));
    }
    if (m_experienceProgressBar.IsValid()) m_experienceProgressBar.Set(progress->ProgressBarValue());
    if (m_currentLevelText.IsValid()) m_currentLevelText.Set(Ladder::GetShownLevelForXp(profile->XP));
}

} // namespace Zephrun
