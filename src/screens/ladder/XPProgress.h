#pragma once

#include "platform/interface/Text.h"
#include "platform/objects/EventList.h"
#include "shell/text/CachedNumbers.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Shows the player's level, and the progress as XPProgressManager animates it. It expands while the ladder's
// page is open, and then also shows the XP in figures: the animated XP, and where the player's level ends.
class XPProgress : public Component {
    REFLECTED
public:
    // False while a new level waits for the ladder's page, so that the layout can draw attention to the
    // button.
    bool ShowNormalLevelButton() const;
    bool ShowLevelUpButton() const { return !ShowNormalLevelButton(); }

    // False on the ladder's page. Also correct while the component is disabled.
    bool IsCollapsed() const;

protected:
    void OnEnable() override { UpdateDisplay(); }
    void OnStart() override {
        if (!m_isShowing) m_onCollapse.Raise();
    }
    void OnFrame() override { UpdateDisplay(); }

private:
    void UpdateDisplay();
    void SetShowing(bool isShowing);

    EventList m_onExpand;
    EventList m_onCollapse;
    bool m_isShowing = false;
    Ref<Text> XPProgressText;
    CachedStringFormatIntTwoArgs m_cachedXPProgressText{"{0}/{1}"};
    PropertyReference m_experienceProgressBar; // from 0 to 1
    PropertyReference m_currentLevelText;      // counted from 1
};

} // namespace Zephrun
