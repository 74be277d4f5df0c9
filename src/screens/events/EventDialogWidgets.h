#pragma once

#include "core/Platform.h"

namespace platform {
class Button;
class Text;
} // namespace platform

namespace Zephrun {

class DialogContentController;
class Event;

// A button for one of several events. A negative index stands for no event.
class EventButton : public Component {
    REFLECTED
public:
    int32_t Index() const { return m_index; }
    void SetIndex(int32_t index) { m_index = index; }
    void OnClick();

private:
    int32_t m_index = 0;
};

// Makes the first button in its subtree open the page of the event that a dialog announces.
class EventDialogUIButton : public Component {
    REFLECTED
public:
    void ShowEventInfo();

protected:
    void OnStart() override;

private:
    Ref<Button> m_button;
    Ref<DialogContentController> m_contentController;
};

// Counts down, in the first text in its subtree, to the start or the end of the event that a dialog
// announces.
class EventDialogUITimer : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void ShowDuration() const;

    Ref<Text> m_timeLeftLabelText;
    bool m_isLabelDuration = false; // shows the event's full duration
    Ref<DialogContentController> m_contentController;
    std::shared_ptr<Event> m_event;
    int64_t m_shownSeconds = -1;
};

} // namespace Zephrun
