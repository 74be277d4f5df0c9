#pragma once

#include "core/Platform.h"
#include "platform/interface/CanvasModifier.h"
#include "platform/objects/EventList.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

class GuiPageTransition;

// A part of the interface that is shown and hidden, usually with a transition. It is the base class of all
// pages and can also be used for a part of a page.
class GuiGroup : public CanvasModifier {
    REFLECTED
public:
    enum class State : int32_t { Hidden = 0, Opening = 1, Showing = 2, Closing = 3 };

    // Only subclasses use `parameters`.
    virtual void Show(const Value& parameters);
    virtual void Hide();
    virtual void Close() { Hide(); }
    // Called when the transition ends or, without a transition, when the duration has passed.
    virtual void ShowComplete();
    virtual void HideComplete();

    // A group takes no input from when it hides until it has been shown again or, with
    // `m_immediatelyInteractable`, until it opens.
    bool AllowsInput() const override { return m_takesInput; }
    // Locks the group, or unlocks it. It also unlocks when it is hidden.
    void SetInteractable(bool interactable);
    void SetObjectsActive(bool active);

    CanvasGroup* PageCanvasGroup() const;
    // In seconds. A negative value selects the transition's default for this kind of page.
    float ShowDuration() const { return m_showDuration; }
    float HideDuration() const { return m_hideDuration; }
    bool IsHidden() const { return m_state == State::Hidden; }
    bool IsShowing() const { return m_state == State::Showing; }
    bool IsClosing() const { return m_state == State::Closing; }
    bool IsTranstioning() const { return m_state == State::Opening || m_state == State::Closing; }

    EventList m_onShow;
    EventList m_onShowComplete;
    EventList m_onHide;
    EventList m_onHideComplete;

protected:
    void OnCreate() override;
    virtual GuiPageTransition* GetTransition() const { return nullptr; }

    std::vector<Ref<Object>> m_objectsToActivate;
    float m_showDuration = 0;
    float m_hideDuration = 0;
    bool m_immediatelyInteractable = false;
    bool m_takesInput = true;

private:
    Routine CompleteShow();
    Routine CompleteHide();

    Ref<CanvasGroup> m_canvasGroup;
    State m_state = State::Hidden;
};

} // namespace Zephrun
