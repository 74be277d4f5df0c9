#include "core/save/SaveText.h"

#include "core/log/PQOutput.h"
#include "platform/text/Parse.h"

namespace Zephrun {

namespace {

// The format cannot escape a line break, so each one becomes a space.
void AppendValue(std::string& text, const PQPropertyList::Property& property) {
    const std::string& value = property.m_value;
    if (value.find('\n') == value.npos && value.find('\r') == value.npos) {
        text.append(value);
        return;
    }
    PQOutput::LogError(Format("The saved value \"{0}\" loses its line breaks", property.m_name));
    for (std::size_t i = 0; i < value.size(); ++i) {
        if (value[i] == '\r' && i + 1 < value.size() && value[i + 1] == '\n') continue;
        text.push_back(value[i] == '\r' || value[i] == '\n' ? ' ' : value[i]);
    }
}

// Removes the first line from the text and returns it. A line without a line feed is truncated and rejected.
std::optional<std::string_view> NextLine(std::string_view& text) {
    const std::size_t end = text.find('\n');
    if (end == text.npos) return {};
    std::string_view line = text.substr(0, end);
    text.remove_prefix(end + 1);
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

template <class T>
std::optional<T> NextNumber(std::string_view& text) {
    const auto line = NextLine(text);
    return line ? ParseNumber<T>(*line) : std::nullopt;
}

} // namespace

void SaveText::Append(const PQPropertyList& properties, int32_t clientVersion, std::string& text) {
    constexpr std::size_t aroundText = 64;  // the first lines, the cipher's padding and the checksum
    constexpr std::size_t aroundValue = 12; // the key and two line feeds
    std::size_t size = text.size() + aroundText;
    for (const PQPropertyList::Property& property : properties.Properties())
        size += property.m_value.size() + aroundValue;
    text.reserve(size);
    DigitBuffer digits;
    text.append(ToDigits(clientVersion, digits)).push_back('\n');
    text.append(ToDigits(properties.Properties().size(), digits)).push_back('\n');
    for (const PQPropertyList::Property& property : properties.Properties()) {
        text.append(ToDigits(property.m_nameCRC, digits)).push_back('\n');
        AppendValue(text, property);
        text.push_back('\n');
    }
}

bool SaveText::Read(std::string_view text, int32_t clientVersion, PQPropertyList& properties) {
    if (NextNumber<int32_t>(text) != clientVersion) return false;
    const auto count = NextNumber<uint32_t>(text);
    // Each property takes at least two bytes. A damaged count must not reserve too much memory.
    if (!count || *count > text.size() / 2) return false;

    properties.Clear();
    properties.Reserve(*count);
    for (uint32_t i = 0; i < *count; ++i) {
        const auto key = NextNumber<uint32_t>(text);
        const auto value = NextLine(text);
        if (!key || !value) return false;
        properties.AddProperty(*key, std::string(*value));
    }
    return true;
}

} // namespace Zephrun
