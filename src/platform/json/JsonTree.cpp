/*
 * Parses JSON text into a tree, searches and edits the tree, and writes it back as text. Parse
 * runs a Reader over the text: Read handles one value and calls itself through ReadMembers for the
 * contents of objects and arrays. Both kinds of container keep their contents in the same member
 * list. The first failure is passed up through every level, and the partial tree is discarded.
 */
#include "platform/json/JsonTree.h"

#include "platform/json/JsonText.h"
#include "platform/text/Parse.h"

#include <algorithm>

namespace platform {
namespace {

// Parsing is recursive and the input is untrusted, so limit the stack depth.
constexpr int MaxDepth = 64;

// A recursive descent parser. Each method consumes what it reads and returns false on invalid JSON.
class Reader {
public:
    explicit Reader(std::string_view text) : m_text(text) {}

    bool Read(JsonTree& tree, int depth) {
        // The root has depth 0, so a value may lie inside at most 64 containers. The count covers
        // the whole document, including containers and nulls.
        if (depth > MaxDepth || ++m_values > MaxJsonValues) return false;
        SkipWhitespace();
        // The assignment yields the tree itself, now an empty container, which ReadMembers then
        // fills in place.
        if (Take('{')) return ReadMembers(tree = JsonTree(JsonTree::Kind::Object), '}', depth);
        if (Take('[')) return ReadMembers(tree = JsonTree(JsonTree::Kind::Array), ']', depth);
        // Leaves the tree untouched, which is right because both callers pass a new one, and a new
        // tree is null.
        if (Take("null")) return true;
        std::string text;
        if (!ReadScalar(text)) return false;
        tree = JsonTree(text);
        return true;
    }

    bool IsAtEnd() {
        SkipWhitespace();
        return m_text.empty();
    }

private:
    bool ReadMembers(JsonTree& tree, char end, int depth) {
        // The loop below begins by reading a member, so an empty container must be recognised
        // first.
        if (SkipWhitespace(); Take(end)) return true;
        do {
            std::string name;
            JsonTree value;
            // Array elements have no name to read and keep the empty one.
            if (end == '}' && !ReadName(name)) return false;
            if (!Read(value, depth + 1)) return false;
            // Repeated names are all kept. Find decides which one counts.
            tree.Add(std::move(name), std::move(value));
            SkipWhitespace();
        } while (Take(','));
        return Take(end);
    }

    bool ReadName(std::string& name) {
        SkipWhitespace();
        if (!Take('"') || !ReadString(name)) return false;
        SkipWhitespace();
        return Take(':');
    }

    bool ReadScalar(std::string& text) {
        if (Take('"')) return ReadString(text);
        for (const std::string_view word : {"true", "false"}) {
            if (!Take(word)) continue;
            text = word;
            return true;
        }
        // Without the minimum, a number that runs to the end of the input would have the length
        // npos. For "12,3" the length is 2.
        const std::size_t length = std::min(m_text.find_first_not_of("0123456789+-.eE"), m_text.size());
        text = m_text.substr(0, length);
        m_text.remove_prefix(length);
        // The conversion is just a check. The digits are stored as written, so a long integer
        // loses no precision to the double.
        return !text.starts_with('+') && ParseNumber<double>(text);
    }

    // The opening quote is already consumed.
    bool ReadString(std::string& text) {
        // Each round copies a run of plain characters, then ends at a quote or decodes an escape.
        // If the closing quote is missing, ReadEscape finds fewer than two characters left and
        // fails, which ends the loop.
        while (true) {
            const std::size_t plain = std::min(m_text.find_first_of("\"\\"), m_text.size());
            text.append(m_text.substr(0, plain));
            m_text.remove_prefix(plain);
            if (Take('"')) return true;
            if (!ReadEscape(text)) return false;
        }
    }

    bool ReadEscape(std::string& text) {
        const std::optional<bool> taken = TakeUnicodeEscapes(m_text, text);
        // No value means a malformed escape, and true means that escapes were consumed. Only false
        // goes on to the one-letter escapes.
        if (!taken || *taken) return taken.has_value();
        if (m_text.size() < 2) return false;
        const std::optional<char> character = CharacterOfEscape(m_text[1]);
        if (!character) return false;
        text.push_back(*character);
        m_text.remove_prefix(2);
        return true;
    }

    void SkipWhitespace() {
        m_text.remove_prefix(std::min(m_text.find_first_not_of(" \t\r\n"), m_text.size()));
    }

    bool Take(std::string_view expected) {
        if (!m_text.starts_with(expected)) return false;
        m_text.remove_prefix(expected.size());
        return true;
    }
    bool Take(char expected) { return Take(std::string_view(&expected, 1)); }

    // The part still to be read. It points into the caller's text, which must outlive the reader.
    std::string_view m_text;
    int m_values = 0;
};

} // namespace

JsonTree::JsonTree() = default;
JsonTree::JsonTree(Kind kind) : m_kind(kind) {}

std::optional<JsonTree> JsonTree::Parse(std::string_view text) {
    Reader reader(text);
    JsonTree tree;
    // The second test rejects text after the value, as in "1 2".
    if (!reader.Read(tree, 0) || !reader.IsAtEnd()) return {};
    return tree;
}

// The pointer leads into m_members, so adding a member to this tree can leave it dangling.
const JsonTree* JsonTree::Find(std::string_view name) const {
    if (m_kind != Kind::Object) return nullptr;
    // Searches backwards, so {"a":1,"a":2} gives 2.
    const auto found = std::find_if(m_members.rbegin(), m_members.rend(),
                                    [&](const Member& member) { return member.Name == name; });
    return found == m_members.rend() ? nullptr : &found->Value;
}

// An empty result may also come from null, an empty string or a container. The view refers to the
// member's own string and must not outlive it.
std::string_view JsonTree::Text(std::string_view name) const {
    const JsonTree* const member = Find(name);
    return member ? std::string_view(member->m_text) : std::string_view();
}

void JsonTree::Add(std::string name, JsonTree value) {
    m_members.push_back({std::move(name), std::move(value)});
}
void JsonTree::Add(JsonTree element) { Add({}, std::move(element)); }

void JsonTree::Set(std::string_view name, JsonTree value) {
    const auto member = std::ranges::find(m_members, name, &Member::Name);
    if (member == m_members.end())
        Add(std::string(name), std::move(value));
    else
        member->Value = std::move(value);
}

std::string JsonTree::Write() const {
    std::string text;
    AppendTo(text);
    return text;
}

// Nested values append to the same string. An object with the array 1, 2 as its member a becomes
// {"a":[ "1", "2" ]}.
void JsonTree::AppendTo(std::string& text) const {
    if (m_kind == Kind::Null) return void(text.append("null"));
    if (m_kind == Kind::Scalar) return AppendQuoted(text, m_text);

    const bool object = m_kind == Kind::Object;
    text.append(object ? "{" : "[ ");
    for (const Member& member : m_members) {
        // Comparing addresses recognises the first member without a counter.
        if (&member != &m_members.front()) text.append(", ");
        if (object) {
            AppendQuoted(text, member.Name);
            text.push_back(':');
        }
        member.Value.AppendTo(text);
    }
    text.append(object ? "}" : " ]");
}

} // namespace platform
