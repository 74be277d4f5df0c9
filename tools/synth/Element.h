#pragma once

#include "Score.h"

#include <pugixml.hpp>

#include <memory>
#include <string_view>

namespace synth {

// Throws an error that starts with `place`, which is "file:line".
[[noreturn]] void Fail(const std::string& place, const std::string& problem);

// Returns the parts of `text` between any of the separators, without empty ones.
std::vector<std::string_view> Split(std::string_view text, std::string_view separators);

struct Range {
    double Lowest;
    double Highest;
};

// Fails unless the whole text is a number within the range.
double ParseNumber(std::string_view text, Range range, const std::string& place);

struct Word {
    std::string Text;
    std::string Place;
};

// An element of an XML file. It checks the values that it returns, and remembers which attributes were
// asked for, so that a misspelt one is reported.
class Element {
public:
    // Returns the file's root, which must have the given name.
    static Element Load(const std::string& path, std::string_view rootName);

    std::string Name() const { return m_node.name(); }
    std::string Place() const { return PlaceOf(m_node.offset_debug()); }
    std::vector<Element> Children() const;
    // Returns the element's text, split at white space.
    std::vector<Word> Words() const;

    std::optional<std::string> Text(const char* attribute);
    std::optional<double> Number(const char* attribute, Range range);
    bool Flag(const char* attribute);
    Envelope Curve(const char* attribute, Range range, std::optional<double> fallback = {});
    // Call after reading all attributes.
    void RejectOtherAttributes() const;

private:
    struct File {
        std::string Path;
        std::string Content;
        pugi::xml_document Document;
    };

    Element(std::shared_ptr<const File> file, pugi::xml_node node) : m_file(std::move(file)), m_node(node) {}
    std::string PlaceOf(size_t offset) const;

    std::shared_ptr<const File> m_file;
    pugi::xml_node m_node;
    std::vector<std::string_view> m_knownAttributes;
};

} // namespace synth
