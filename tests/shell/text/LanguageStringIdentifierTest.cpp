#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/CorvaneEnumExtensions.h"
#include "tests/shell/text/LanguageTest.h"

namespace Zephrun {
namespace {

using Id = LanguageStringIdentifier;

TEST(LanguageStringIdentifier, ValueIsTheHashOfItsTableName) {
    EXPECT_EQ(static_cast<int>(Id::ACTION_YES), 474998295);
    EXPECT_EQ(static_cast<uint32_t>(Id::DECIMAL_SEPARATOR), 0x8803E54Eu);
    EXPECT_EQ(static_cast<int>(Id::LABEL_LEVELUP), 282375598);
}

TEST(LanguageStringIdentifier, ConvertsToAndFromItsExactName) {
    for (Id identifier :
         {Id::None, Id::NUMBER_SEPARATOR, Id::LABEL_LEVELUP, Id::PHONE_STATE_REQUIREMENT_WARNING}) {
        const std::string name = CorvaneEnumExtensions::GetString(identifier);
        EXPECT_EQ(platform::ParseEnum<Id>(name), identifier) << name;
    }
    EXPECT_EQ(CorvaneEnumExtensions::GetString(Id{42}), "0x0000002A");
    for (std::string_view unknown : {"", "action_yes", "LABEL_LEVEL UP", "ACTION_YES ", "Velko"}) {
        EXPECT_FALSE(platform::ParseEnum<Id>(unknown)) << unknown;
    }
}

TEST_F(LanguageTest, DataMayUseEveryNameOfTheTable) {
    EXPECT_FALSE(platform::ParseEnum<Id>("ACTION_RUN"));
    platform::Resources::AddFolder(SOURCE_FOLDER "/data");
    const Id run{PQCRC32::GenerateInt("ACTION_RUN")};
    EXPECT_EQ(platform::ParseEnum<Id>("ACTION_RUN"), run);
    EXPECT_EQ(platform::EnumName(run), "ACTION_RUN");
}

} // namespace
} // namespace Zephrun
