#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// A parsed JSON document. Peers write numbers and bools both with and without quotes, so every scalar is
// stored as a string; convert it with ParseNumber or ParseBool.
class JsonTree {
public:
    enum class Kind { Null, Scalar, Array, Object };
    struct Member;

    // Returns nothing if the text is not valid JSON or is nested too deeply.
    static std::optional<JsonTree> Parse(std::string_view text);

    JsonTree();
    explicit JsonTree(Kind kind);
    JsonTree(const std::convertible_to<std::string_view> auto& text) : m_kind(Kind::Scalar), m_text(text) {}

    Kind GetKind() const { return m_kind; }
    const std::string& Text() const { return m_text; } // empty unless a scalar

    // The members of an object in document order, or the elements of an array with empty names.
    const std::vector<Member>& Members() const { return m_members; }
    const JsonTree* Find(std::string_view name) const;  // the last member with this name, or null
    std::string_view Text(std::string_view name) const; // a member's text; empty if it is missing

    void Add(std::string name, JsonTree value);      // to an object
    void Add(JsonTree element);                      // to an array
    void Set(std::string_view name, JsonTree value); // replaces an object's member, or adds it

    // Writes the publisher's format: one line, with every scalar quoted.
    std::string Write() const;

private:
    void AppendTo(std::string& text) const;

    Kind m_kind = Kind::Null;
    std::string m_text;
    std::vector<Member> m_members;
};

struct JsonTree::Member {
    std::string Name;
    JsonTree Value;
};

} // namespace platform
