#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/shell/text/LanguageTest.h"

#include <pugixml.hpp>

#include <map>

namespace Zephrun {
namespace {

constexpr std::string_view NamesInCode[] = {
#define TEXT(name) #name,
#define TEXT_AS(name, tableName) tableName,
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
};

// Checks the language table that ships with the game.
class LanguageTable : public testing::Test {
protected:
    void SetUp() override {
        const std::string file = SOURCE_FOLDER "/data/Language Strings/Strings_Chinese_Simplified.xml";
        const pugi::xml_parse_result read = m_document.load_file(file.c_str());
        ASSERT_TRUE(read) << file << ": " << read.description() << " at byte " << read.offset;
    }

    auto Texts() const { return m_document.child("PQStrings").child("m_texts").children("item"); }
    // Returns the text as the game shows it. The "with" attribute lists the arguments that the game passes.
    static std::string Fill(pugi::xml_node text) {
        const std::string_view with = text.attribute("with").value();
        const size_t count = with.empty() ? 0 : 1 + std::count(with.begin(), with.end(), ',');
        const std::vector<platform::FormatArgument> arguments(count, platform::FormatArgument(7));
        std::string filled;
        platform::AppendFormat(filled, text.attribute("text").value(), arguments);
        return filled;
    }

private:
    pugi::xml_document m_document;
};

// The game finds a text by the hash of its name.
TEST_F(LanguageTable, HasOneTextForEachHash) {
    std::map<uint32_t, std::string_view> names;
    for (pugi::xml_node text : Texts()) {
        const std::string_view id = text.attribute("id").value();
        const auto [other, isNew] = names.emplace(PQCRC32::Generate(id), id);
        EXPECT_TRUE(isNew) << id << " stands here twice, or has the same hash as " << other->second;
        EXPECT_STRNE(text.attribute("text").value(), "") << id;
    }
    for (std::string_view name : NamesInCode)
        EXPECT_TRUE(names.contains(PQCRC32::Generate(name))) << name << " has no text";
}

// An extra or malformed placeholder would be shown to the player as is.
TEST_F(LanguageTable, HasAnArgumentForEveryPlaceholder) {
    for (pugi::xml_node text : Texts()) {
        const std::string filled = Fill(text);
        EXPECT_EQ(filled.find_first_of("{}"), std::string::npos)
            << text.attribute("id").value() << ": " << filled;
    }
}

TEST_F(LanguageTable, ContainsNoLatinLetters) {
    for (pugi::xml_node text : Texts()) {
        const std::string_view id = text.attribute("id").value();
        if (id.find("_URL") != std::string_view::npos) continue;
        std::string shown = Fill(text);
        if (const size_t multiplier = shown.find("x7"); multiplier != shown.npos) shown.erase(multiplier, 1);
        const auto isLatin = [](char character) {
            return (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
        };
        EXPECT_TRUE(std::none_of(shown.begin(), shown.end(), isLatin)) << id << ": " << shown;
    }
}

TEST_F(LanguageTest, LoadsTheShippedTable) {
    platform::Resources::AddFolder(SOURCE_FOLDER "/data");
    Start("Strings");
    EXPECT_EQ(PQLanguage::GetText(LanguageStringIdentifier::SPRITE_EVOLVE_REQ_DURABLE_ANY), "任意\n长明灯灵");
}

} // namespace
} // namespace Zephrun
