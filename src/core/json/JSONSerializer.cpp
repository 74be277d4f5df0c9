/*
 * Parses JSON text into a tree of nodes by recursive descent. One Reader walks the text once with
 * a single byte offset, and each read method either consumes its token or returns false, which
 * unwinds the whole parse. ReadValue picks the branch from the next character, and containers call
 * it again for their members. Limits on depth and on the number of values stop oversized input.
 * The Decode overloads run a Reader and turn its outcome into a node plus an error text or a flag.
 */
#include "core/json/JSONSerializer.h"

#include "core/Platform.h"
#include "core/json/JSONDictionary.h"
#include "platform/json/JsonText.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <charconv>
#include <cmath>

namespace Zephrun {

namespace {

// Also accepts a minus sign after the digits.
std::optional<double> ParseDecimal(std::string_view run) {
    // The caller passes a run that starts with a digit or a minus sign, so front() is valid. "5-"
    // is parsed as 5 and negated to -5, while "-5" goes straight to the parser.
    if (run.front() == '-' || !run.ends_with('-')) return ParseNumber<double>(run);
    const std::optional<double> magnitude = ParseNumber<double>(run.substr(0, run.size() - 1));
    return magnitude ? std::optional(-*magnitude) : std::nullopt;
}

// Holds a view of the text, so the text must outlive the reader. A reader serves one parse,
// because the offset, the counters and the problem are not reset.
class Reader {
public:
    explicit Reader(std::string_view json) : m_json(json) {}

    // Returns false if the text is not valid JSON. JSON null sets `value` to null.
    bool ReadValue(JSONPtr<IJsonObject>& value) {
        // Counts nested values as well as the outermost one. Keys of a dictionary count too
        // because they are read here, but keys of a plain object go through ReadText and do not.
        if (++m_values > MaxJsonValues) return Exceed("too many values");
        switch (Peek()) {
        case '{':
            return ReadNested(&Reader::ReadObject, value);
        case '[':
            return ReadNested(&Reader::ReadArray, value);
        case '"':
            if (!ReadText()) return false;
            value = JSONString::Create(m_text);
            return true;
        case 't':
            // The node is set before the word is checked, so a misspelt word such as "tru" leaves
            // a value behind. Decode discards it on failure.
            value = JSONBool::Create(true);
            return ReadWord("true");
        case 'f':
            value = JSONBool::Create(false);
            return ReadWord("false");
        case 'n':
            value = nullptr;
            return ReadWord("null");
        default:
            return ReadNumber(value);
        }
    }

    // Describes the error after a failed read.
    std::string Problem() const {
        // Reaching the end takes precedence over the stored problem, so an unterminated string is
        // reported as an unexpected end. Otherwise the position counts from 1: offset 0 is byte 1.
        if (m_at >= m_json.size()) return Format("unexpected end of input at byte {0}", m_json.size());
        return Format("{0} at byte {1}", m_problem, m_at + 1);
    }

private:
    // Peek returns this at the end of the text. It starts no token and closes no container, so the
    // loops that wait for a closing bracket fail there instead of running on.
    static constexpr char end = '\0';
    // The nesting limit: far deeper than any real document, and far too shallow to overflow the stack.
    static constexpr int deepest = 256;

    // Skips whitespace and returns the next character without consuming it.
    char Peek() {
        while (m_at < m_json.size()) {
            const char next = m_json[m_at];
            if (next != ' ' && next != '\t' && next != '\n' && next != '\r') return next;
            ++m_at;
        }
        return end;
    }
    // Treats commas as optional filler, so "[1,,2]" and "[1 2]" both give two elements.
    char PeekAfterCommas() {
        while (Peek() == ',') ++m_at;
        return Peek();
    }

    // Peek has already moved past whitespace, so the offset is on the token itself when this
    // returns true.
    bool IsAtToken() {
        if (std::string_view("\"{[]:-0123456789").find(Peek()) != std::string_view::npos) return true;
        const std::string_view rest = m_json.substr(m_at);
        return rest.starts_with("true") || rest.starts_with("false") || rest.starts_with("null");
    }

    bool ReadWord(std::string_view word) {
        if (m_json.substr(m_at, word.size()) != word) return false;
        m_at += word.size();
        return true;
    }

    // Replaces the default "syntax error" and returns false, so that callers can fail in one
    // statement.
    bool Exceed(std::string_view limit) {
        m_problem = limit;
        return false;
    }

    // Checks the depth before it consumes the bracket, so the error position is that of the
    // bracket that went too deep. With 256 levels open, the next one fails. The depth is restored
    // even when the read fails.
    bool ReadNested(bool (Reader::*read)(JSONPtr<IJsonObject>&), JSONPtr<IJsonObject>& value) {
        if (m_depth == deepest) return Exceed("nesting too deep");
        ++m_depth;
        ++m_at; // skip the opening bracket
        const bool done = (this->*read)(value);
        --m_depth;
        return done;
    }

    bool ReadObject(JSONPtr<IJsonObject>& value) {
        // The marker must be tried first, since only its presence right after the opening brace
        // tells a dictionary from a plain object.
        if (ReadDictionaryMarker()) return ReadDictionary(value);
        JSONPtr<JSONHashtable> table = JSONHashtable::Spawn();
        while (PeekAfterCommas() != '}') {
            if (!IsAtToken() || !ReadText() || Peek() != ':') return false;
            ++m_at;
            // Copied because reading the member can overwrite m_text, for example when the member
            // is itself a string.
            std::string key = m_text;
            JSONPtr<IJsonObject> member;
            if (!ReadValue(member)) return false;
            table->Add(std::move(key), std::move(member));
        }
        ++m_at;
        value = std::move(table);
        return true;
    }

    // Matches the key, colon and value of the marker with whitespace allowed before each part. On
    // a mismatch the offset goes back to the start, so that ReadObject can read the same
    // characters as ordinary members.
    bool ReadDictionaryMarker() {
        const std::size_t start = m_at;
        for (const std::string_view part : {JSONDictionary::TokenDictionaryKey, std::string_view(":"),
                                            JSONDictionary::TokenDictionaryValue}) {
            Peek(); // skips whitespace
            if (ReadWord(part)) continue;
            m_at = start;
            return false;
        }
        return true;
    }

    bool ReadDictionary(JSONPtr<IJsonObject>& value) {
        JSONPtr<JSONDictionary> dictionary = JSONDictionary::Create();
        while (PeekAfterCommas() != '}') {
            JSONPtr<IJsonObject> key, entry;
            // Unlike in a plain object, a key can be any JSON value except null.
            if (!ReadValue(key) || !key || Peek() != ':') return false;
            ++m_at;
            if (!ReadValue(entry)) return false;
            dictionary->Add(std::move(key), std::move(entry));
        }
        ++m_at;
        value = std::move(dictionary);
        return true;
    }

    bool ReadArray(JSONPtr<IJsonObject>& value) {
        JSONPtr<JSONArray> array = JSONArray::Spawn();
        while (PeekAfterCommas() != ']') {
            JSONPtr<IJsonObject> element;
            if (!ReadValue(element)) return false;
            array->Add(std::move(element));
        }
        ++m_at;
        value = std::move(array);
        return true;
    }

    // The first character is taken as the opening quote without being checked.
    bool ReadText() {
        m_text.clear();
        // Copies the stretches between escapes in one piece rather than character by character.
        // For a text that starts with "ab\n, start is 1 and the backslash is at offset 3, so two
        // characters are appended.
        for (std::size_t start = ++m_at; m_at < m_json.size();) {
            const char character = m_json[m_at++];
            if (character != '"' && character != '\\') continue;
            m_text.append(m_json, start, m_at - 1 - start);
            if (character == '"') return true;
            if (!ReadEscape()) return false;
            start = m_at;
        }
        return false;
    }

    // Unknown escape sequences are dropped.
    bool ReadEscape() {
        if (m_at == m_json.size()) return false;
        if (m_json[m_at] == 'u') {
            // The helper shortens the view by what it consumed, and the new offset follows from
            // what is left.
            std::string_view rest = m_json.substr(m_at - 1); // include the backslash
            const bool isWellFormed = TakeUnicodeEscapes(rest, m_text).has_value();
            m_at = m_json.size() - rest.size();
            return isWellFormed;
        }
        if (const std::optional<char> character = CharacterOfEscape(m_json[m_at]))
            m_text.push_back(*character);
        // Steps over a whole code point, so that a multi-byte character after the backslash is not
        // split.
        NextCodePoint(m_json, m_at);
        return true;
    }

    // A token that looks like a number but cannot be stored as one becomes a string.
    bool ReadNumber(JSONPtr<IJsonObject>& value) {
        const char first = Peek();
        if (first != '-' && (first < '0' || first > '9')) return false;
        // If the run reaches the end of the text, the search gives npos and substr cuts the excess
        // length off.
        const std::string_view run =
            m_json.substr(m_at, m_json.find_first_not_of("0123456789+-.eE", m_at) - m_at);
        m_at += run.size();

        int64_t integer;
        const auto read = std::from_chars(run.data(), run.data() + run.size(), integer);
        // The integer counts only if it used up the whole run. "12.5" stops at the point and "1e5"
        // at the letter, so both go on to the decimal parser, as do integers beyond 64 bits.
        if (read.ec == std::errc() && read.ptr == run.data() + run.size()) {
            value = JSONLong::Create(integer);
            return true;
        }
        // A decimal point makes a double, so "1.0" stays one. Without a point, a whole number
        // below 2^63 in size is cast to an integer, and the bound keeps that cast in range.
        // Anything else keeps its exact text: "1e-1" and 9223372036854775808 become strings.
        const std::optional<double> number = ParseDecimal(run);
        if (!number)
            value = JSONString::Create(run);
        else if (run.find('.') != run.npos)
            value = JSONDouble::Create(*number);
        else if (std::abs(*number) < 0x1p63 && *number == std::floor(*number))
            value = JSONLong::Create(static_cast<int64_t>(*number)); // such as 1e5
        else
            value = JSONString::Create(run);
        return true;
    }

    std::string_view m_json;
    std::size_t m_at = 0;
    std::string m_text; // the most recently read string
    int m_depth = 0;
    int m_values = 0;
    std::string_view m_problem = "syntax error";
};

} // namespace

JSONPtr<IJsonObject> JSONSerializer::Decode(std::string_view json, std::string& problem) {
    Reader reader(json);
    JSONPtr<IJsonObject> value;
    const bool done = reader.ReadValue(value);
    problem = done ? std::string() : reader.Problem();
    // A failed read can leave a node in value, so it is returned only on success.
    return done ? std::move(value) : nullptr;
}

JSONPtr<IJsonObject> JSONSerializer::Decode(std::string_view json, bool* success) {
    std::string problem;
    JSONPtr<IJsonObject> value = Decode(json, problem);
    // An empty problem can stand for success because Problem() always produces some text.
    if (success) *success = problem.empty();
    return value;
}

JSONPtr<IJsonObject> JSONSerializer::Decode(std::span<const std::byte> json) {
    return Decode(AsciiFrom(json));
}

// Works byte by byte and keeps the length, so a two-byte UTF-8 character becomes two question
// marks and error positions still match the input.
std::string JSONSerializer::AsciiFrom(std::span<const std::byte> bytes) {
    std::string text;
    for (const std::byte byte : bytes) text.push_back(byte < std::byte{128} ? static_cast<char>(byte) : '?');
    return text;
}

} // namespace Zephrun
