#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"

#include <optional>

namespace Zephrun {

// For a dialog that sends one request to the server: waits for the answer, closes the dialog and reports the
// outcome in the information dialog. The dialog calls Update() in each frame.
class ServerAnswerWait {
public:
    // Returns the text that explains a result above 0.
    using ResultText = LanguageStringIdentifier (*)(int32_t result);

    // Call this after sending the request, also if it could not be sent: the player is then told after the
    // timeout.
    void Begin();
    // A result of 0 is reported as success.
    void SetResult(int32_t result) { m_result = result; }
    // Returns true once, when the wait is over and the dialog has been closed.
    bool Update(LanguageStringIdentifier successTitle, LanguageStringIdentifier refusalTitle,
                ResultText resultText);
    bool IsWaiting() const { return m_isWaiting; }
    // Nothing until the server has answered.
    std::optional<int32_t> Result() const { return m_result; }

private:
    static constexpr float Timeout = 8; // seconds

    bool m_isWaiting = false;
    float m_waitingTime = 0;
    std::optional<int32_t> m_result;
};

} // namespace Zephrun
