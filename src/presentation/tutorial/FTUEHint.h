#pragma once

#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

// Shows a hint of the menu tutorial, such as the pointing hand, while its step is the next one. Several
// phases can be active at once, for example if the player ignores the first one. Only the hints of the
// earliest phase appear, so there is never more than one hand.
class FTUEHint : public Component {
    REFLECTED
public:
    using Phase = FTUEManager::Phase;

    // The earliest active phase of the menu tutorial, or 0.
    static Phase CurrentPhase();

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Refresh();
    bool ShouldShow() const;
    // True if the player has gone to a page on which there is nothing to do for the tutorial.
    bool IsOnOtherPage() const;
    bool IsShown() const { return m_content && m_content->IsActiveInHierarchy(); }

    Phase m_PhasesActiveOn{}; // if none, the page itself switches m_content
    bool m_isWayBack = false; // for the back button; shown on other pages
    Ref<Object> m_content;
};

} // namespace Zephrun
