#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// Tells the player that the account was logged out, then quits the game after two seconds. The dialog cannot
// be closed.
class ZNLogutOutDialogs : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Close() override {}

private:
    Routine QuitSoon();
};

} // namespace Zephrun
