#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// A JSON text as nodes. Peers write numbers and bools both bare and as texts, so that a scalar is its text
// here; ParseNumber and ParseBool read on.
class JsonTree {
public:
    enum class Kind { Null, Scalar, Array, Object };
    struct Member;

    // None when the text is no JSON, or nested deeper than any honest peer's.
    static std::optional<JsonTree> Parse(std::string_view text);

    JsonTree() = default;
    explicit JsonTree(Kind kind) : m_kind(kind) {}
    JsonTree(const std::convertible_to<std::string_view> auto& text) : m_kind(Kind::Scalar), m_text(text) {}

    Kind GetKind() const { return m_kind; }
    const std::string& Text() const { return m_text; } // empty unless a scalar

    // The members of an object in their order, or the elements of an array, whose names are empty.
    const std::vector<Member>& Members() const { return m_members; }
    const JsonTree* Find(std::string_view name) const;  // the last one of that name
    std::string_view Text(std::string_view name) const; // of a member; empty when it is missing

    void Add(std::string name, JsonTree value); // to an object
    void Add(JsonTree element);                 // to an array

    // In the publisher's form: compact, and every scalar a text.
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
