#pragma once

#include "ui/transitions/GuiPageTransition.h"

namespace Zephrun {

// Pages fade in and out. How long it takes depends on their kind, unless they say it themselves.
class FadeTransition : public GuiPageTransition {
    REFLECTED
public:
    // None before the interface's scene is there.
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
