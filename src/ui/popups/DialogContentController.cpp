/*
 * Switches a dialog's contents by raising their event lists: first the hide list of each content
 * that does not match, then the show list of the one that does.
 */
#include "ui/popups/DialogContentController.h"

namespace Zephrun {

DESCRIBE_RECORD(DialogContentController::DialogContent, m_contentName, m_showContent, m_hideContent)
DESCRIBE(DialogContentController, Component, m_contentToShow, m_updateContentOnEnable, m_contentList,
         m_failSafeClosePage)

void DialogContentController::OnEnable() {
    Component::OnEnable();
    if (m_updateContentOnEnable) SetContent(m_contentToShow, nullptr);
}

void DialogContentController::SetContent(std::string_view contentId, std::shared_ptr<Event> event) {
    // An empty name changes nothing, and the current event stays too.
    if (contentId.empty()) return;
    // If two entries share the name, the later one is shown.
    DialogContent* shown = nullptr;
    for (DialogContent& content : m_contentList) {
        if (content.m_contentName == contentId)
            shown = &content;
        else
            content.m_hideContent.Raise();
    }
    (shown ? shown->m_showContent : m_failSafeClosePage).Raise();
    m_currentEvent = std::move(event);
}

} // namespace Zephrun
