#pragma once

#include "core/Platform.h"

namespace platform {
class Animator;
class Button;
class ScrollView;
class Text;
} // namespace platform

namespace Zephrun {

class Event;

// The content of the landing page's events button. It cycles through an invitation to win premium rings, the
// name of the event that ends next, and that event's countdown.
class EventsButtonContentHandler : public Component {
    REFLECTED
public:
    enum class EventsButtonMode : int32_t { WinKRR = 0, EventName = 1, TimerCountdown = 2 };

    // Goes on to the next display at once.
    void ChooseNextMode();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    Routine Cycle();
    EventsButtonMode NextMode() const;
    void UpdateDisplayElements() const;
    Routine ShowInvitation() const;
    Routine ShowName() const;
    Routine ShowCountdown() const;

    Ref<Object> m_winKRR;
    Ref<Object> m_eventName;
    Ref<Text> m_eventNameText;
    Ref<Object> m_timer;
    Ref<Text> m_timerText;
    Ref<ScrollView> m_scrollRect; // contains the name; a long name scrolls back and forth
    float m_cycleTime = 3;        // seconds for each display
    float m_readingSpeed = 1;
    int32_t m_numberOfOscillations = 2;
    float m_textScrollStartEndPause = 0.5f; // seconds
    Ref<Animator> m_buttonCallout; // optional; plays this state once, to draw attention to the button
    std::string m_buttonCalloutAnimation;

    std::shared_ptr<Event> m_bestEvent;
    EventsButtonMode m_currentMode = EventsButtonMode::TimerCountdown;
    Ref<Button> m_button; // null outside of a button
    RoutineHandle m_cycle;
};

} // namespace Zephrun
