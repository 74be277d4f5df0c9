#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Shows the kind and the objective of the last event that the player has run, for example on the results
// page.
class EventBox : public Component {
    REFLECTED
protected:
    void OnEnable() override;

private:
    void ResetAnimation();
    void UpdateIcons();
    void UpdateText();

    // --- Set in the layout; each may be missing ---
    std::string m_resetAnimationName = "event_reset_box"; // a state of the animator beside this component
    Ref<Object> m_iconDaily;
    Ref<Object> m_iconProgress;
    Ref<Object> m_iconGlobal;
    Ref<Object> m_iconRanking;
    Ref<Text> m_textDesc;
};

} // namespace Zephrun
