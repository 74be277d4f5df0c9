/*
 * Converts between JSON text and PQNetObjectMap. Decode runs a Reader over the text, which eats it
 * from the front while it fills a tree of PQNetValue, and then accepts only certain top-level
 * values. Encode walks such a tree through AppendObject and AppendValue, which call each other for
 * nested values and append to one string.
 */
#include "server/codec/PQNetJSONSerializer.h"

#include "core/Platform.h"
#include "core/json/JSONSerializer.h"
#include "platform/json/JsonText.h"
#include "platform/text/Format.h"

namespace Zephrun {

namespace {

using Array = std::vector<PQNetValue>;

// The input is untrusted and each nesting level uses stack space, so the depth is limited.
constexpr int MaxDepth = 100;
// A few bytes of text can become a hundred bytes in memory, and compressed text can be a thousand times
// shorter still. The longest document is a profile with thousands of possessions, which also comes from the
// save, so it must always fit.
constexpr int MaxValues = 1'000'000;

// A recursive descent parser. Each Read method consumes its input and returns false on a syntax error.
class Reader {
public:
    explicit Reader(std::string_view text) : m_text(text) {}

    // Each value in the document passes through here, nested ones included, so `m_values` counts
    // the whole text and not one container. `value` must be newly made, because null leaves it
    // untouched.
    bool ReadValue(PQNetValue& value, int depth = 0) {
        if (++m_values > MaxValues) return false;
        SkipWhitespace();
        // The outermost container has depth 0, so 100 nested containers are accepted and the 101st
        // fails.
        if (Consume("{")) return depth < MaxDepth && ReadObject(value.emplace<PQNetObjectMap>(), depth + 1);
        if (Consume("[")) return depth < MaxDepth && ReadArray(value.emplace<Array>(), depth + 1);
        if (Consume("\"")) return ReadText(value.emplace<std::string>());
        if (Consume("null")) return true;
        for (const bool flag : {true, false}) {
            if (!Consume(flag ? "true" : "false")) continue;
            value = flag;
            return true;
        }
        return ReadNumber(value);
    }

private:
    bool ReadObject(PQNetObjectMap& map, int depth) {
        while (true) {
            // Commas are skipped like blanks, so `{,"a":1 "b":2,}` reads as two members. The text
            // must still close the object: at its end no quote follows, and the read fails.
            SkipWhitespaceAndCommas();
            if (Consume("}")) return true;
            std::string name;
            PQNetValue value;
            if (!Consume("\"") || !ReadText(name)) return false;
            SkipWhitespace();
            if (!Consume(":") || !ReadValue(value, depth)) return false;
            map.Add(std::move(name), std::move(value));
        }
    }

    bool ReadArray(Array& array, int depth) {
        while (true) {
            SkipWhitespaceAndCommas();
            if (Consume("]")) return true;
            if (!ReadValue(array.emplace_back(), depth)) return false;
        }
    }

    // Reads a string whose opening quote has already been consumed.
    bool ReadText(std::string& text) {
        // Each pass copies a run of plain characters, then handles the quote or backslash that
        // ended it. In an unterminated string the run reaches the end of the text, where no escape
        // can be read, and the string is refused.
        while (true) {
            const std::size_t plain = std::min(m_text.find_first_of("\"\\"), m_text.size());
            text.append(m_text.substr(0, plain));
            m_text.remove_prefix(plain);
            if (Consume("\"")) return true;
            if (!ReadEscape(text)) return false;
        }
    }

    bool ReadEscape(std::string& text) {
        const std::optional<bool> taken = TakeUnicodeEscapes(m_text, text);
        // An empty result is a malformed escape, true means that the escape was read and consumed,
        // and false leaves other kinds of escape to the code below.
        if (!taken || *taken) return taken.has_value();
        if (m_text.size() < 2) return false;
        // An unknown escape sequence is dropped.
        if (const std::optional<char> character = CharacterOfEscape(m_text[1])) text.push_back(*character);
        // Steps over the backslash and then one whole code point, so that an escaped character of
        // several bytes is not cut in the middle.
        std::size_t next = 1;
        NextCodePoint(m_text, next);
        m_text.remove_prefix(next);
        return true;
    }

    // A number with a decimal point is read as a float, any other as an integer. A token that starts like a
    // number but does not parse is stored as a string.
    bool ReadNumber(PQNetValue& value) {
        if (m_text.empty() || (m_text[0] != '-' && (m_text[0] < '0' || m_text[0] > '9'))) return false;
        const std::size_t length = std::min(m_text.find_first_not_of("0123456789+-.eE"), m_text.size());
        const std::string_view run = m_text.substr(0, length);
        m_text.remove_prefix(length);

        const auto take = [&](const auto& number) {
            if (number) value = *number;
            return number.has_value();
        };
        const bool isFloat = run.find('.') != run.npos;
        // For example, `12` becomes an integer and `1.5` a float. `1e3` is no plain integer but
        // has a whole value, so ParseWithExponent makes it 1000. `1e-1` is not whole and stays the
        // string "1e-1".
        if (isFloat ? take(ParseNumber<float>(run)) : take(ParseNumber<int64_t>(run))) return true;
        if (isFloat || !take(ParseWithExponent(run))) value = std::string(run);
        return true;
    }

    static std::optional<int64_t> ParseWithExponent(std::string_view run) {
        const std::optional<double> number = ParseNumber<double>(run);
        // A double of 2^63 or more does not fit an int64_t, and casting it would be undefined, so
        // the range is tested before the cast. An integer too long for int64_t also ends here and
        // is kept as text.
        if (!number || std::abs(*number) >= 0x1p63 || std::trunc(*number) != *number) return {};
        return static_cast<int64_t>(*number);
    }

    void SkipWhitespace() { Skip(" \t\r\n"); }
    void SkipWhitespaceAndCommas() { Skip(" \t\r\n,"); }
    void Skip(const char* characters) {
        m_text.remove_prefix(std::min(m_text.find_first_not_of(characters), m_text.size()));
    }

    bool Consume(std::string_view expected) {
        if (!m_text.starts_with(expected)) return false;
        m_text.remove_prefix(expected.size());
        return true;
    }

    // The part of the text not yet read. It is only a view, so the caller's text must outlive the
    // Reader.
    std::string_view m_text;
    int m_values = 0;
};

void AppendEscaped(std::string& json, char32_t character) {
    constexpr std::string_view escaped = "\"\\\b\f\n\r\t";
    // The range is tested before the cast to char. Otherwise U+010A would be cut down to 0x0A and
    // written as a line feed. `letter` indexes both strings, so their order must match: a line
    // feed is at 4 in each, which gives 'n'.
    const std::size_t letter = character < 0x80 ? escaped.find(static_cast<char>(character)) : escaped.npos;
    if (letter != escaped.npos) return void(json.append({'\\', "\"\\bfnrt"[letter]}));
    // A character beyond U+FFFF takes two escapes, one for each half of its surrogate pair:
    // U+1F600 is written as the units D83D and DE00.
    VisitUtf16Units(character,
                    [&](char16_t unit) { json.append("\\u").append(ToText(int32_t{unit}, "x4")); });
}

void AppendText(std::string& json, std::string_view text) {
    const auto isPlain = [](char character) {
        // Bytes of multi-byte characters fail this test whether char is signed or not: they are
        // either negative or above 0x7F. They then go through NextCodePoint, which moves
        // `position` past the whole character.
        return character >= ' ' && character < 0x7F && character != '"' && character != '\\';
    };
    json.push_back('"');
    for (std::size_t position = 0; position < text.size();) {
        if (isPlain(text[position]))
            json.push_back(text[position++]);
        else
            AppendEscaped(json, NextCodePoint(text, position));
    }
    json.push_back('"');
}

void AppendValue(std::string& json, const PQNetValue& value);

void AppendObject(std::string& json, const PQNetObjectMap& map) {
    json.push_back('{');
    for (const PQNetObjectMap::Member& member : map.Members()) {
        if (&member != &map.Members().front()) json.push_back(',');
        AppendText(json, member.Name);
        json.push_back(':');
        AppendValue(json, member.Value);
    }
    json.push_back('}');
}

void AppendValue(std::string& json, const PQNetValue& value) {
    if (const auto* map = value.As<PQNetObjectMap>()) {
        AppendObject(json, *map);
    } else if (const auto* array = value.As<Array>()) {
        json.push_back('[');
        for (const PQNetValue& element : *array) {
            // Elements are separated by a comma and a space, members of an object by a comma
            // alone.
            if (&element != &array->front()) json.append(", ");
            AppendValue(json, element);
        }
        json.push_back(']');
    } else if (const auto* text = value.As<std::string>()) {
        AppendText(json, *text);
    } else if (const bool* flag = value.As<bool>()) {
        json.append(*flag ? "true" : "false");
    } else if (const int64_t* integer = value.As<int64_t>()) {
        DigitBuffer digits;
        json.append(ToDigits(*integer, digits));
    } else if (const float* single = value.As<float>()) {
        json.append(ToText(*single));
    } else if (const double* fraction = value.As<double>()) {
        json.append(ToText(*fraction));
    } else {
        json.append("null");
    }
}

} // namespace

std::string PQNetJSONSerializer::Encode(const PQNetObjectMap& map) {
    std::string json;
    AppendObject(json, map);
    return json;
}

std::optional<PQNetObjectMap> PQNetJSONSerializer::Decode(std::string_view text) {
    PQNetValue value;
    if (!Reader(text).ReadValue(value)) return {};
    if (auto* map = std::get_if<PQNetObjectMap>(&value)) return std::move(*map);
    if (value.As<Array>() || value.As<std::string>()) return PQNetObjectMap();
    return {};
}

std::optional<PQNetObjectMap> PQNetJSONSerializer::Decode(std::span<const std::byte> bytes) {
    return Decode(JSONSerializer::AsciiFrom(bytes));
}

bool PQNetJSONSerializer::IsNumeric(const PQNetValue& value) {
    const std::string* const text = value.As<std::string>();
    // A string counts if it parses as a float, so both 12 and "12" are numeric here, whereas
    // PQNetObjectMap::isNumeric refuses the string.
    return text ? ParseNumber<float>(*text).has_value() : PQNetObjectMap::isNumeric(value);
}

} // namespace Zephrun
