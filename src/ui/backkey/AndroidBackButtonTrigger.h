#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Handles the back key while its page is shown. Every page has one.
class AndroidBackButtonTrigger : public Component {
    REFLECTED
public:
    // Returns true if the key was handled and must not be offered to other pages.
    bool Process();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // Returns the result for Process(), or nullopt to fall through to LeaveGameOrPause().
    std::optional<bool> LeavePage();
    bool LeaveGameOrPause();
    void AskWhetherToLeaveGame();
    Routine ShowPublisherExit();
    // Clicks the first usable button in the subtree whose name contains "close" or "cancel".
    static bool PressCloseOrCancel(const Object& object);
};

} // namespace Zephrun
