#pragma once

#include "platform/data/Asset.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <optional>
#include <unordered_map>

namespace Zephrun {

class PQLiveStrings;

// The string table of one language. Live strings from the server override its entries.
class PQStrings : public platform::Asset {
    REFLECTED
public:
    struct Text {
        REFLECTED_RECORD
        std::string id;
        std::string with; // documents the placeholder arguments for translators
        std::string text;
    };

    // A missing entry returns a visible error text. A string identifier is case-insensitive, and spaces
    // around it are ignored.
    std::string GetString(std::string_view identifier) const;
    std::string GetString(LanguageStringIdentifier identifier) const;
    std::string GetString(uint32_t identifierCRC) const;

    // The names in code, followed by those that stand only in this table.
    const platform::Enumeration& Identifiers(const platform::Enumeration& namesInCode);

    // Builds the lookup that GetString needs. Pass `force` to rebuild it after the entries have changed.
    void GenerateStringLookUp(bool force);
    void SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings) {
        m_liveStrings = std::move(liveStrings);
    }

private:
    static std::string_view GetStringID(std::string_view text);

    std::vector<Text> m_texts;
    std::optional<platform::Enumeration> m_identifiers;
    std::optional<std::unordered_map<uint32_t, std::string>> m_strings;
    std::shared_ptr<const PQLiveStrings> m_liveStrings;
};

} // namespace Zephrun
