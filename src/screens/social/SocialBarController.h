#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// A bar that shows its contents in turn. Those that concern the social account are left out while the player
// is logged in, or too young for social features.
class SocialBarController : public Component {
    REFLECTED
public:
    struct SocialBarContent {
        REFLECTED_RECORD
        std::string m_contentName; // a note for the layout's author
        bool m_includeInCycle = false;
        bool m_ageGated = false; // concerns the social account
        Ref<Object> m_gameObject;
        EventList m_showContent = EventList::Of<>();
        EventList m_hideContent = EventList::Of<>();
    };

    // Shows the next content.
    void UpdateContent();

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void RefreshFacebookContentState();
    void RemoveElementFromEnabledContent(int32_t value);
    void SwapContent(int32_t contentToActivate);

    float m_cycleFrequencyInSeconds = 15;
    std::vector<SocialBarContent> m_contentList;

    std::vector<int32_t> m_enabledContent; // indices of the list
    int32_t m_currentContent = 0;          // an index of the enabled ones
    float m_timer = -1;                    // seconds
};

} // namespace Zephrun
