#pragma once

#include "ui/pages/GuiGroup.h"

namespace Zephrun {

// The base class of the show and hide transitions that groups share. Its routines run on the transition's own
// object, so they finish even if the group stops its own routines.
class GuiPageTransition : public Component {
    REFLECTED
public:
    // At the end these call the group's ShowComplete() or HideComplete(), if the group still exists.
    void StartTransitionIn(GuiGroup& page) { StartRoutine(RunTransitionIn(&page)); }
    void StartTransitionOut(GuiGroup& page) { StartRoutine(RunTransitionOut(&page)); }

protected:
    virtual Routine ProcessTransitionOut(Ref<GuiGroup> page) = 0;
    virtual Routine ProcessTransitionIn(Ref<GuiGroup> page) = 0;

private:
    Routine RunTransitionIn(Ref<GuiGroup> page);
    Routine RunTransitionOut(Ref<GuiGroup> page);
};

} // namespace Zephrun
