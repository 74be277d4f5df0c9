#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

class Event;

// Selects what a dialog with several contents shows. The rule that opens the dialog names the content.
class DialogContentController : public Component {
    REFLECTED
public:
    struct DialogContent {
        REFLECTED_RECORD
        std::string m_contentName;
        EventList m_showContent;
        EventList m_hideContent;
    };

    // Hides every other content. An unknown name closes the dialog.
    void SetContent(std::string_view contentId, std::shared_ptr<Event> event);
    // The live event that the dialog is about; null for any other content.
    const std::shared_ptr<Event>& CurrentEvent() const { return m_currentEvent; }

protected:
    void OnEnable() override;

private:
    std::string m_contentToShow = "umbrik";
    bool m_updateContentOnEnable = false;
    std::vector<DialogContent> m_contentList;
    EventList m_failSafeClosePage;
    std::shared_ptr<Event> m_currentEvent;
};

} // namespace Zephrun
