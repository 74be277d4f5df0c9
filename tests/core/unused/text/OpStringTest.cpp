/*
 * Chains + onto OpString::i() or OpString::small() and reads the text back with ToString(), once
 * to see which buffer a chain gets and once to see how the editing calls behave.
 */
#include "core/unused/text/OpString.h"

#include "platform/Errors.h"
#include "tests/AllocationCount.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using Zephrun::OpString;

TEST(OpString, ReusesTheBufferOfItsFirstThreadOnly) {
    // Made before the counting starts, so that the allocation of the buffer itself is left out.
    const OpString shared = OpString::i() + "what the last user left";
    const AllocationCount allocations;
    const OpString text = OpString::i() + 0 + ' ' + INT32_MIN + " and " + 4000000000u;
    EXPECT_EQ(allocations.SinceStart(), 0);
    std::thread([] {
        // Two chains are alive at once here, so each has to keep its own text.
        const OpString first = OpString::i() + "1", second = OpString::i() + "2";
        EXPECT_EQ(first.ToString() + second.ToString(), "12");
    }).join();
    EXPECT_EQ(text.ToString(), "0 -2147483648 and 4000000000");
    EXPECT_EQ(&text.ToString(), &shared.ToString());
}

TEST(OpString, TrimsReplacesAndResizes) {
    EXPECT_EQ((OpString::i() + "\u3000 a b ").TrimStart().ToString(), "a b ");
    EXPECT_EQ((OpString::i() + " a b\t").Trim().ToUpper().ToString(), "A B");
    EXPECT_EQ((OpString::i() + "  ").Trim().ToString(), "  ");
    EXPECT_EQ((OpString::i() + "A.B.").ToLower().Replace(".", "..").ToString(), "a..b..");

    OpString text = OpString::small() + "跑得快";
    EXPECT_EQ(text.Remove(1, 1).ToString(), "跑快");
    EXPECT_THROW(text.Remove(1, 2), platform::OutOfRangeError);
    // Growing again appends a null character; the character that was cut off does not come back.
    text.SetLength(1);
    text.SetLength(2);
    EXPECT_EQ(text.ToString(), std::string("跑") + '\0');
}

} // namespace
