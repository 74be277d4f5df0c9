#include "core/flags/BitFlags32.h"

namespace {
enum class Tier { Low = 0, Medium = 1, High = 7 };
enum class Phase { First = 1, Second = 4 };
} // namespace
DESCRIBE_ENUM(Tier, Low, Medium, High)
DESCRIBE_ENUM(Phase, First, Second)

namespace {

using namespace Zephrun;

TEST(BitFlags, AreSetAndTestedByMaskOrIndex) {
    BitFlags32 flags = 0b0110;
    EXPECT_TRUE(flags.IsSet(0b0010) && flags.IsSet(0) && !flags.IsSet(0b1010));
    EXPECT_TRUE(flags.IsAnySet(0b1010) && !flags.IsAnySet(0b1001));
    EXPECT_TRUE(flags.IsAllSet(0b0110) && !flags.IsAllSet(0b0010));
    flags.Set(0b0010, false);
    flags.SetIndex(33, true);
    flags.SetIndex(-1, true);
    EXPECT_TRUE(flags.IsIndexSet(31));
    EXPECT_EQ(flags.ToInt(), static_cast<int32_t>(0x80000006));
}

TEST(BitFlags, SelectAWholeEnumeration) {
    EXPECT_EQ(BitFlags32::AllSelected<Phase>(), 5);
    EXPECT_EQ(BitFlags32::AllSelectedNonFlags<Tier>(), 0b10000011);
    EXPECT_EQ(BitFlags32::SelectFlag(Tier::High), 0x80);
}

} // namespace
