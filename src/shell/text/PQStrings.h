#pragma once

#include "platform/data/Asset.h"
#include "shell/text/LanguageStringIdentifier.h"

#include <optional>
#include <unordered_map>

namespace Zephrun {

class PQLiveStrings;

// The texts of one language. What the server sends in place of a text comes first.
class PQStrings : public platform::Asset {
    REFLECTED
public:
    struct Text {
        REFLECTED_RECORD
        std::string id;
        std::string with; // names what the game fills in, for those who write the text
        std::string text;
    };

    // Always something to show: a missing text says so. Around a written identifier blanks do not count, and
    // in it capitals do not.
    std::string GetString(std::string_view identifier) const;
    std::string GetString(LanguageStringIdentifier identifier) const;
    std::string GetString(uint32_t identifierCRC) const;

    // Afterwards the texts are found. Once is enough unless the list has changed.
    void GenerateStringLookUp(bool force);
    void SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings) {
        m_liveStrings = std::move(liveStrings);
    }

private:
    static std::string_view GetStringID(std::string_view text);

    std::vector<Text> m_texts;
    std::optional<std::unordered_map<uint32_t, std::string>> m_strings;
    std::shared_ptr<const PQLiveStrings> m_liveStrings;
};

} // namespace Zephrun
