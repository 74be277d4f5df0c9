/*
 * Awaits the derived class's process and only then reports completion to the group, which is
 * tested because it can disappear during the wait.
 */
#include "ui/transitions/GuiPageTransition.h"

namespace Zephrun {

DESCRIBE(GuiPageTransition, Component)

Routine GuiPageTransition::RunTransitionIn(Ref<GuiGroup> page) {
    Routine process = ProcessTransitionIn(page);
    co_await process;
    if (page) page->ShowComplete();
}

Routine GuiPageTransition::RunTransitionOut(Ref<GuiGroup> page) {
    Routine process = ProcessTransitionOut(page);
    co_await process;
    if (page) page->HideComplete();
}

} // namespace Zephrun
