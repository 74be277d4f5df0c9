#pragma once

#include "ui/transitions/GuiPageTransition.h"

namespace Zephrun {

// Fades pages in and out. The duration depends on the kind of page, unless the page sets its own. Menu pages
// cross-fade: MenuSystem keeps the last picture of the screen until the next page opens.
class FadeTransition : public GuiPageTransition {
    REFLECTED
public:
    // Null until the interface scene is loaded.
    static FadeTransition* Instance() { return s_instance.Get(); }

    static float GetTransitionInTime(const GuiGroup& page);
    static float GetTransitionOutTime(const GuiGroup& page);

protected:
    void OnCreate() override;
    Routine ProcessTransitionIn(Ref<GuiGroup> page) override;
    Routine ProcessTransitionOut(Ref<GuiGroup> page) override;

private:
    static inline Ref<FadeTransition> s_instance;
};

} // namespace Zephrun
