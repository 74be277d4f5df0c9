#pragma once

#include "core/Platform.h"

namespace Zephrun {

// What the back key does while its page is shown. Every page has one.
class AndroidBackButtonTrigger : public Component {
    REFLECTED
public:
    // True when nobody else needs to be asked.
    bool Process();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // Nothing when this page leaves the decision to the rules that do not depend on it.
    std::optional<bool> LeavePage();
    bool LeaveGameOrPause();
    void AskWhetherToLeaveGame();
    Routine ShowPublisherExit();
    // Presses the first button below the object whose name speaks of closing or cancelling.
    static bool PressCloseOrCancel(const Object& object);
};

} // namespace Zephrun
