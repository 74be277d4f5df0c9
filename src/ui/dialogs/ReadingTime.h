#pragma once

#include "core/Platform.h"

namespace Zephrun {

// For a dialog whose answer deletes a whole profile: the buttons stay locked until the player can have read
// the question. They bind `CanAnswer`, and the template "menu/reading_time" shows the seconds that are left.
class ReadingTime : public Component {
    REFLECTED
public:
    // Call this when the question appears.
    void Begin();
    bool CanAnswer() const { return m_secondsLeft == 0; }
    bool MustRead() const { return m_secondsLeft > 0; }

private:
    Routine CountDown();

    int32_t m_seconds = 5;
    int32_t m_secondsLeft = 0;
};

} // namespace Zephrun
