/*
 * Shows the contents of a bar in turn. OnEnable() collects the indices of the entries that take
 * part, and OnFrame() calls UpdateContent() whenever the timer runs out. Each update first drops
 * age-gated entries that no longer apply. They come back only when OnEnable() builds the list
 * again.
 */
#include "screens/social/SocialBarController.h"

#include "platform/objects/Time.h"
#include "publisher/legal/AgeLimitManager.h"
#include "server/friends/BXPluginSocial.h"

namespace Zephrun {

DESCRIBE_RECORD(SocialBarController::SocialBarContent, m_contentName, m_includeInCycle, m_ageGated,
                m_gameObject, m_showContent, m_hideContent)
DESCRIBE(SocialBarController, Component, UpdateContent, m_cycleFrequencyInSeconds, m_contentList)

void SocialBarController::OnEnable() {
    m_enabledContent.clear();
    for (int32_t i = 0; i < std::ssize(m_contentList); ++i) {
        if (m_contentList[i].m_includeInCycle) m_enabledContent.push_back(i);
    }
    UpdateContent();
}

void SocialBarController::OnFrame() {
    // With fewer than two entries there is nothing to alternate, so the timer rests.
    if (m_enabledContent.size() < 2) return;
    if (m_timer >= 0) m_timer -= Time::Delta();
    if (m_timer >= 0) return;
    m_timer = m_cycleFrequencyInSeconds;
    UpdateContent();
}

void SocialBarController::UpdateContent() {
    RefreshFacebookContentState();
    if (m_enabledContent.empty()) return;
    // The test also covers a list that has just shrunk. At index 2, with three entries reduced to
    // two, the index becomes 3 and wraps to 0.
    if (++m_currentContent >= std::ssize(m_enabledContent)) m_currentContent = 0;
    SwapContent(m_enabledContent[m_currentContent]);
}

void SocialBarController::RefreshFacebookContentState() {
    // Age-gated entries are dropped for players who are too young for social features and for
    // those already logged in.
    const bool isLeftOut = AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Social) ||
                           BXPluginSocial::IsSocialLoggedIn();
    if (!isLeftOut) return;
    for (int32_t i = 0; i < std::ssize(m_contentList); ++i) {
        if (m_contentList[i].m_ageGated) RemoveElementFromEnabledContent(i);
    }
}

void SocialBarController::RemoveElementFromEnabledContent(int32_t value) {
    std::erase(m_enabledContent, value);
}

// Raises the events only, and their listeners do the showing and hiding. An entry that is already
// inactive gets no hide event.
void SocialBarController::SwapContent(int32_t contentToActivate) {
    for (int32_t i = 0; i < std::ssize(m_contentList); ++i) {
        SocialBarContent& content = m_contentList[i];
        if (i == contentToActivate)
            content.m_showContent.Raise();
        else if (content.m_gameObject && content.m_gameObject->IsActiveInHierarchy())
            content.m_hideContent.Raise();
    }
}

} // namespace Zephrun
