#include "core/json/JSONSerializer.h"

#include "core/json/JSONDictionary.h"
#include "core/log/PQOutput.h"
#include "platform/json/JsonText.h"
#include "platform/text/Parse.h"

#include <charconv>
#include <cmath>

namespace Zephrun {

namespace {

// The minus may stand behind the digits too.
std::optional<double> ParseDecimal(std::string_view run) {
    if (run.front() == '-' || !run.ends_with('-')) return ParseNumber<double>(run);
    const std::optional<double> magnitude = ParseNumber<double>(run.substr(0, run.size() - 1));
    return magnitude ? std::optional(-*magnitude) : std::nullopt;
}

class Reader {
public:
    explicit Reader(std::string_view json) : m_json(json) {}

    // False when the text is no JSON. Null gives none.
    bool ReadValue(JSONPtr<IJsonObject>& value) {
        switch (Peek()) {
        case '{':
            return ReadNested(&Reader::ReadObject, value);
        case '[':
            return ReadNested(&Reader::ReadArray, value);
        case '"': {
            JSONPtr<JSONString> text = JSONString::Spawn();
            if (!ReadText(text->Value)) return false;
            value = std::move(text);
            return true;
        }
        case 't':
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

private:
    static constexpr char end = '\0';
    // Far more than any honest text has, and far less than the stack holds.
    static constexpr int deepest = 256;

    // The next character that is no blank.
    char Peek() {
        while (m_at < m_json.size()) {
            const char next = m_json[m_at];
            if (next != ' ' && next != '\t' && next != '\n' && next != '\r') return next;
            ++m_at;
        }
        return end;
    }
    char PeekBehindCommas() {
        while (Peek() == ',') ++m_at;
        return Peek();
    }

    bool ReadWord(std::string_view word) {
        if (m_json.substr(m_at, word.size()) != word) return false;
        m_at += word.size();
        return true;
    }

    bool ReadNested(bool (Reader::*read)(JSONPtr<IJsonObject>&), JSONPtr<IJsonObject>& value) {
        if (m_depth == deepest) return false;
        ++m_depth;
        ++m_at; // the bracket
        const bool done = (this->*read)(value);
        --m_depth;
        return done;
    }

    bool ReadObject(JSONPtr<IJsonObject>& value) {
        if (ReadDictionaryMark()) return ReadDictionary(value);
        JSONPtr<JSONHashtable> table = JSONHashtable::Spawn();
        while (PeekBehindCommas() != '}') {
            std::string key;
            JSONPtr<IJsonObject> member;
            if (Peek() != '"' || !ReadText(key) || Peek() != ':') return false;
            ++m_at;
            if (!ReadValue(member)) return false;
            table->Add(std::move(key), std::move(member));
        }
        ++m_at;
        value = std::move(table);
        return true;
    }

    bool ReadDictionaryMark() {
        const std::size_t start = m_at;
        for (const std::string_view part : {JSONDictionary::TokenDictionaryKey, std::string_view(":"),
                                            JSONDictionary::TokenDictionaryValue}) {
            Peek(); // skips the blanks
            if (ReadWord(part)) continue;
            m_at = start;
            return false;
        }
        return true;
    }

    bool ReadDictionary(JSONPtr<IJsonObject>& value) {
        JSONPtr<JSONDictionary> dictionary = JSONDictionary::Create();
        while (PeekBehindCommas() != '}') {
            JSONPtr<IJsonObject> key, entry;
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
        while (PeekBehindCommas() != ']') {
            JSONPtr<IJsonObject> element;
            if (!ReadValue(element)) return false;
            array->Add(std::move(element));
        }
        ++m_at;
        value = std::move(array);
        return true;
    }

    bool ReadText(std::string& text) {
        ++m_at; // the quote
        while (true) {
            const std::size_t stop = m_json.find_first_of("\"\\", m_at);
            if (stop == m_json.npos) return false;
            text.append(m_json, m_at, stop - m_at);
            m_at = stop + 1;
            if (m_json[stop] == '"') return true;
            if (!ReadEscape(text)) return false;
        }
    }

    bool ReadEscape(std::string& text) {
        std::string_view rest = m_json.substr(m_at - 1); // from the backslash
        const std::optional<bool> taken = TakeUnicodeEscapes(rest, text);
        if (!taken || *taken) {
            m_at = m_json.size() - rest.size();
            return taken.has_value();
        }
        if (m_at == m_json.size()) return false;
        const char letter = m_json[m_at++];
        if (const std::optional<char> character = CharacterOfEscape(letter)) text.push_back(*character);
        return true;
    }

    // What looks like a number and is none stays a text.
    bool ReadNumber(JSONPtr<IJsonObject>& value) {
        const char first = Peek();
        if (first != '-' && (first < '0' || first > '9')) return false;
        const std::string_view run =
            m_json.substr(m_at, m_json.find_first_not_of("0123456789+-.eE", m_at) - m_at);
        m_at += run.size();

        int64_t whole;
        const auto read = std::from_chars(run.data(), run.data() + run.size(), whole);
        if (read.ec == std::errc() && read.ptr == run.data() + run.size()) {
            value = JSONLong::Create(whole);
            return true;
        }
        const std::optional<double> number = ParseDecimal(run);
        if (!number)
            value = JSONString::Create(std::string(run));
        else if (run.find('.') != run.npos)
            value = JSONDouble::Create(*number);
        else if (std::abs(*number) < 0x1p63 && *number == std::floor(*number))
            value = JSONLong::Create(static_cast<int64_t>(*number)); // as 1e5
        else
            value = JSONString::Create(std::string(run));
        return true;
    }

    std::string_view m_json;
    std::size_t m_at = 0;
    int m_depth = 0;
};

} // namespace

JSONPtr<IJsonObject> JSONSerializer::Decode(std::string_view json, bool* success) {
    JSONPtr<IJsonObject> value;
    const bool done = Reader(json).ReadValue(value);
    if (success) *success = done;
    return done ? std::move(value) : nullptr;
}

void JSONSerializer::LogFailure(std::string_view json) {
    PQOutput::LogError("Failed to decode json: " + std::string(json));
}

} // namespace Zephrun
