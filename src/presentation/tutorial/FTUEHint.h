#pragma once

#include "presentation/tutorial/FTUEManager.h"

namespace platform {
class Pressable;
}

namespace Zephrun {

class GuiPage;

// Shows a hint of the tutorial, such as the pointing hand, while it helps. Several phases can be active at
// once, for example if the player ignores the first one. Only the hints of the earliest phase appear, and
// only on the topmost page. Of all hands that could point at a button, one is shown.
class FTUEHint : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    // Checks the conditions in every frame, because the phases also change with the connection and with a
    // downloaded profile.
    void OnLate() override;
    void OnDisable() override;

private:
    struct EnabledHints {
        std::vector<const FTUEHint*> List;
    };
    static EnabledHints& All() { return Engine::State<EnabledHints>(); }

    bool CanBeShown() const;
    bool IsDue() const;
    bool IsOnTopmostPage() const;
    // Scrolls the list in which the hint lies, if it has a UIScrollRectFocus.
    void ScrollIntoView() const;
    // At the same priority, the button that is higher on the screen comes first, then the one further left.
    bool ComesBefore(const FTUEHint& other) const;

    FTUEManager::Phase m_PhasesActiveOn{}; // if none, the hint is due whenever its object is active
    Ref<Object> m_content;
    bool m_isHand = false;
    // For hands. The way back has a negative priority, so it is shown where there is nothing else to do. It
    // is never shown on the landing page, where the player has arrived.
    int32_t m_priority = 0;
    // For hands on the answers of a dialog. A question is the player's to decide, so the hand is only shown
    // if the page has no other button.
    bool m_isAnswer = false;
    Ref<platform::Pressable> m_button;
    Ref<GuiPage> m_page;
};

} // namespace Zephrun
