#pragma once

#include "ui/pages/GuiGroup.h"

namespace Zephrun {

// A way to come and to go that groups share. Its routines run on the transition's own object, so that a group
// which stops its routines is still carried to the end.
class GuiPageTransition : public Component {
    REFLECTED
public:
    // Ends with the group's ShowComplete() or HideComplete(), if the group is still there.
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
