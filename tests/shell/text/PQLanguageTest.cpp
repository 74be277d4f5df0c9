#include "server/PQLiveStrings.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/TimeDisplayUtility.h"
#include "tests/shell/text/LanguageTest.h"

namespace Zephrun {
namespace {

using Id = LanguageStringIdentifier;
using Language = PQLanguageState::Language;
using PQLanguageTest = LanguageTest;

TEST_F(PQLanguageTest, HasNoTextsWithoutATable) {
    EXPECT_FALSE(PQLanguageStrings::IsLoaded());
    Start("Missing");
    EXPECT_TRUE(PQLanguageStrings::IsLoaded());
    EXPECT_EQ(PQLanguage::Strings()->GetString(Id::ACTION_YES), std::nullopt);
    EXPECT_EQ(PQLanguage::Strings()->GetString("ACTION_YES"), std::nullopt);
    EXPECT_EQ(PQLanguage::GetText(Id::ACTION_YES), "");
    EXPECT_EQ(PQLanguage::Utilities()->FormatNumber(-1234.5, 1), "-1,234.5");
}

TEST_F(PQLanguageTest, FindsTextsByValueAndByName) {
    Start("Small");
    struct {
        std::string_view identifier, text;
    } const cases[] = {
        {"ACTION_YES", "是"}, {" action_Yes \r\n", "是"}, {"LABEL_LEVEL UP", "升级"}, {"", ""}};
    for (const auto& [identifier, text] : cases) {
        EXPECT_EQ(PQLanguage::Strings()->GetString(identifier), text) << identifier;
    }
    for (std::string_view unknown : {"LABEL_LEVELUP", "\tACTION_YES"}) {
        EXPECT_TRUE(PQLanguage::Strings()->GetString(unknown)->ends_with("NOT FOUND")) << unknown;
    }
    EXPECT_EQ(PQLanguage::GetText(Id::LABEL_LEVELUP), "升级");
    EXPECT_EQ(PQLanguage::GetText(Id::None), "");
    EXPECT_EQ(PQLanguage::GetText(Id{-1}), "CRC: 4294967295 NOT FOUND");
}

TEST_F(PQLanguageTest, LiveStringsOverrideTheTable) {
    Start("Small");
    PQLanguageStrings& strings = *PQLanguage::Strings();
    GetLiveStringsResponse response;
    response.m_entries = {
        {.m_k = "ACTION_YES", .m_v = "old"}, {.m_k = "ACTION_YES", .m_v = "行"}, {.m_k = "NEW", .m_v = "新"}};
    strings.SetLiveStrings(std::make_shared<PQLiveStrings>(response));
    EXPECT_EQ(strings.GetString(Id::ACTION_YES), "行");
    EXPECT_EQ(strings.GetString("action_yes"), "行");
    // A live string that is not in the table is found only by its exact name.
    EXPECT_EQ(strings.GetString(" NEW"), "新");
    EXPECT_TRUE(strings.GetString("new")->ends_with("NOT FOUND"));
    EXPECT_TRUE(strings.GetString(Id{PQCRC32::GenerateInt("NEW")})->ends_with("NOT FOUND"));

    strings.SetLiveStrings(nullptr);
    EXPECT_EQ(strings.GetString(Id::ACTION_YES), "是");
}

TEST_F(PQLanguageTest, ATextIsReturnedAsItStandsAndSaysWhichNumbersHaveSeparators) {
    Start("Small");
    GetLiveStringsResponse response;
    response.m_entries = {{.m_k = "ACTION_YES", .m_v = "{0:,}米 {1} {2:,}%"}};
    PQLanguage::Strings()->SetLiveStrings(std::make_shared<PQLiveStrings>(response));
    EXPECT_EQ(PQLanguage::GetText(Id::ACTION_YES), "{0:,}米 {1} {2:,}%");
    EXPECT_EQ(Format(PQLanguage::GetText(Id::ACTION_YES), 24645, 24645, 1250.5f), "24 645米 24645 1 250,5%");
}

TEST_F(PQLanguageTest, ForcingALanguageOnlyReloadsTheTable) {
    Start("Small");
    PQLanguage::Strings()->ResetAll();
    EXPECT_EQ(PQLanguage::GetText(Id::ACTION_YES), "");
    PQLanguageState::ForceCurrentLanguage(Language::Korean);
    EXPECT_EQ(PQLanguage::GetText(Id::ACTION_YES), "是");
    EXPECT_EQ(PQLanguage::State()->CurrentLanguage(), Language::Chinese_Simplified);
    EXPECT_EQ(PQLanguage::FindLanguageBehaviour<PQLanguageStrings>(), PQLanguage::Strings());
}

TEST_F(PQLanguageTest, FallsBackToASupportedLanguage) {
    Start("Small");
    PQLanguageState& state = *PQLanguage::State();
    Set(state, "m_supportedLanguages", int32_t(Language::English_UK) | int32_t(Language::Portuguese_Brazil));
    Set(state, "m_defaultLanguage", Language::French);
    struct {
        Language selected, valid;
    } const cases[] = {
        {Language::English_UK, Language::English_UK},
        {Language::English_US, Language::English_UK},
        {Language::Portuguese, Language::Portuguese_Brazil},
        {Language::Korean, Language::French},
        {Language{0}, Language{0}},
        {Language{3}, Language{3}},
    };
    for (const auto& [selected, valid] : cases) {
        EXPECT_EQ(state.ValidateSelectedLanguage(selected), valid) << int(selected);
    }
}

TEST_F(PQLanguageTest, FormatsNumbersWithTheSeparatorsFromTheTable) {
    Start("Small");
    PQLanguageUtilities& utilities = *PQLanguage::Utilities();
    EXPECT_EQ(utilities.FormatNumber(1234567890), "1 234 567 890");
    EXPECT_EQ(utilities.FormatNumber(-1234, 2), "-1 234,00");
    EXPECT_EQ(utilities.FormatNumber(999.96, 1), "1 000,0");
}

// The save brings back the server's texts after the start. A change after that would mix two ways of writing
// numbers.
TEST_F(PQLanguageTest, AllNumbersHaveTheSeparatorsThatTheFirstOneFinds) {
    Start("Small");
    const platform::NumberSeparators* const formatter = PQLanguageUtilities::NumberFormatter();
    GetLiveStringsResponse response;
    response.m_entries = {{.m_k = "NUMBER_SEPARATOR", .m_v = "'"}, {.m_k = "DECIMAL_SEPARATOR", .m_v = "·"}};
    PQLanguage::Strings()->SetLiveStrings(std::make_shared<PQLiveStrings>(response));
    EXPECT_EQ(Format(formatter, "{0:F1}", 1234.5), "1234·5");
    PQLanguage::Strings()->SetLiveStrings(nullptr);
    EXPECT_EQ(PQLanguage::Utilities()->FormatNumber(1234.5, 1), "1'234·5");
}

TEST_F(PQLanguageTest, FormatsCountdowns) {
    using namespace std::chrono_literals;
    Start("Small");
    struct {
        platform::TimeSpan span;
        std::string_view text;
    } const cases[] = {
        {24h + 2h + 3min + 4s, "1天 2:3:4"},
        {5h + 6min + 7s, "5:6:7"},
        {72h + 1s, "3天 0:0:1"},
        {48h, "2天 0:0:0"},
        {-(1h + 2s), "-1:0:-2"},
    };
    for (const auto& [span, text] : cases) EXPECT_EQ(TimeDisplayUtility::FormatTimeRemaining(span), text);
}

} // namespace
} // namespace Zephrun
