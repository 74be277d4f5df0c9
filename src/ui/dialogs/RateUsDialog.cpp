/*
 * Passes each answer to RateUs and then closes the dialog; if RateUs has no instance, the answer
 * is dropped but the dialog still closes.
 */
#include "ui/dialogs/RateUsDialog.h"

#include "store/RateUs.h"

namespace Zephrun {

DESCRIBE(RateUsDialog, DialogPage, Rate_Yes, Rate_No, Rate_Later)

void RateUsDialog::Rate_Yes() {
    if (const RateUs* rating = RateUs::Instance()) rating->UserRequest_Rate();
    Close();
}

void RateUsDialog::Rate_No() {
    if (const RateUs* rating = RateUs::Instance()) rating->UserRequest_DontRate();
    Close();
}

void RateUsDialog::Rate_Later() {
    if (RateUs* rating = RateUs::Instance()) rating->UserRequest_RateLater();
    Close();
}

} // namespace Zephrun
