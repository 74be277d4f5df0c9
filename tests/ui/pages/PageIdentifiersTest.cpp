/*
 * Checks the text that GetString returns for the page enumerations: an enumerator gives its own
 * name, and a value without a name gives eight hexadecimal digits.
 */
#include "ui/pages/PageIdentifiers.h"

#include "shell/text/CorvaneEnumExtensions.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;

TEST(PageIdentifiers, GetStringReturnsTheNameOrTheValueInHexadecimal) {
    EXPECT_EQ(CorvaneEnumExtensions::GetString(MenuPageIdentifier::Events_Info), "Events_Info");
    EXPECT_EQ(CorvaneEnumExtensions::GetString(DialogPageIdentifier::revive), "revive");
    EXPECT_EQ(CorvaneEnumExtensions::GetString(OverlayPageIdentifier::None), "None");
    EXPECT_EQ(CorvaneEnumExtensions::GetString(MenuPageIdentifier{42}), "0x0000002A");
    // The digits are the 32-bit two's complement, so -2 becomes 0xFFFFFFFE.
    EXPECT_EQ(CorvaneEnumExtensions::GetString(DialogPageIdentifier{-2}), "0xFFFFFFFE");
}

} // namespace
