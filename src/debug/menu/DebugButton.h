#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The base class of the debug menu's one-press handlers. A press of the button on the same object calls
// Click().
class DebugButton : public Component {
    REFLECTED
public:
    virtual void Click() = 0;

protected:
    void OnCreate() override;
};

// The base class of the debug menu's switches. A press of the button on the same object calls Toggle(). The
// layout binds the button's label: label.text="{this.ButtonText}".
class DebugToggle : public Component {
    REFLECTED
public:
    const std::string& ButtonText() const { return m_buttonText; }
    void SetButtonText(std::string text) { m_buttonText = std::move(text); }

    void Toggle(); // changes the state and updates the text
    // Runs after a press. Override it to update other switches as well.
    virtual void UpdateButtonText() { RedoButtonText(); }
    void RedoButtonText(); // updates only this switch

protected:
    void OnCreate() override;
    virtual void ChangeState() = 0;
    virtual std::string TextForState() const = 0;

private:
    std::string m_buttonText;
};

} // namespace Zephrun
