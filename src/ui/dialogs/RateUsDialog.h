#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// The dialog "rate_us", which asks the player to rate the game.
class RateUsDialog : public DialogPage {
    REFLECTED
public:
    void Rate_Yes();
    void Rate_No();
    void Rate_Later();
};

} // namespace Zephrun
