#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// Says that the player is logged out, and ends the game a little later. Nothing closes it before.
class ZNLogutOutDialogs : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Close() override {}

private:
    Routine QuitSoon();
};

} // namespace Zephrun
