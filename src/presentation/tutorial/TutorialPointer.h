#pragma once

#include "core/Platform.h"

namespace platform {
class Pressable;
}

namespace Zephrun {

class GuiPage;

// Belongs to a hand that points at a button. Several hands can be switched on at once, for example one for
// each letter in the inbox. Only one of them is shown: on the topmost page, on a button that can be pressed.
class TutorialPointer : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLate() override;

private:
    struct Candidates {
        std::vector<TutorialPointer*> List;
    };
    static Candidates& All() { return Engine::State<Candidates>(); }

    bool CanBeShown() const;
    bool IsOnTopmostPage() const;
    // At the same priority, the button that is higher on the screen comes first, then the one further left.
    bool ComesBefore(const TutorialPointer& other) const;

    Ref<Object> m_hand;
    // The way back has a negative priority, so it is shown where there is nothing else to do. It is never
    // shown on the landing page, where the player has arrived.
    int32_t m_priority = 0;
    Ref<Pressable> m_button;
    Ref<GuiPage> m_page;
};

} // namespace Zephrun
