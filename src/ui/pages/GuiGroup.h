#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

class GuiPageTransition;

// What shows and hides, mostly with a transition: every page, and parts of pages.
class GuiGroup : public Component {
    REFLECTED
public:
    enum class State : int32_t { Hidden = 0, Opening = 1, Showing = 2, Closing = 3 };

    // `parameters` are for the heirs.
    virtual void Show(const Value& parameters);
    virtual void Hide();
    virtual void Close() { Hide(); }
    // Called when the transition or the waiting is over.
    virtual void ShowComplete();
    virtual void HideComplete();

    void SetInteractable(bool interactable);
    void SetObjectsActive(bool active);

    CanvasGroup* PageCanvasGroup() const;
    // Seconds. Less than nothing: as long as the transition takes for this kind of page.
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

private:
    Routine CompleteShow();
    Routine CompleteHide();

    Ref<CanvasGroup> m_canvasGroup;
    State m_state = State::Hidden;
};

} // namespace Zephrun
