/*
 * Reads XML input for the synthesiser and turns its attributes and texts into checked values. Load
 * parses a file into a File that the elements made from it share, and the readers convert what
 * they find or stop through Fail, which names the file and line. Reading an attribute also records
 * its name, so RejectOtherAttributes gives a true answer only after all the reading is done.
 */
#include "Element.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <stdexcept>

namespace synth {
namespace {

constexpr std::string_view whiteSpace = " \t\r\n";
constexpr Range envelopeTimes{0, 60};

std::string ToText(double number) {
    // The shortest form of a double fits into 32 characters. to_chars writes no terminating zero,
    // so the returned pointer marks the end.
    char text[32];
    return {text, std::to_chars(text, std::end(text), number).ptr};
}

} // namespace

void Fail(const std::string& place, const std::string& problem) {
    throw std::runtime_error(place + ": error: " + problem);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
    std::vector<std::string_view> parts;
    for (size_t start = 0; start < text.size();) {
        // After the last separator the search finds nothing, and the minimum turns that into the
        // end of the text. "a,,b" gives "a" and "b". The parts are views, so the text must outlive
        // them.
        const size_t end = std::min(text.find_first_of(separators, start), text.size());
        if (end > start) parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

double ParseNumber(std::string_view text, Range range, const std::string& place) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops at the first character that does not fit, so "12x" would pass as 12 without
    // the comparison of the end. A NaN is parsed, but fails the range check below.
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    if (isNumber && number >= range.Lowest && number <= range.Highest) return number;
    Fail(place, "\"" + std::string(text) + "\" is not a number from " + ToText(range.Lowest) + " to " +
                    ToText(range.Highest));
}

Element Element::Load(const std::string& path, std::string_view rootName) {
    // Nodes are mere handles into the document, so every element shares ownership of the file to
    // keep them valid.
    const auto file = std::make_shared<File>();
    file->Path = path;
    std::ifstream stream(path);
    // With a zero character as the delimiter, the whole text is read at once. Reading nothing
    // counts as a failure, which catches the empty file.
    if (!std::getline(stream, file->Content, '\0')) Fail(path, "the file is empty or cannot be read");
    // Minimal parsing leaves the texts as they are, so offsets within them still match the file.
    const pugi::xml_parse_result result =
        file->Document.load_string(file->Content.c_str(), pugi::parse_minimal);
    const Element root(file, file->Document.document_element());
    // Checked only after the root is made, because PlaceOf needs an element that holds the file.
    if (!result) Fail(root.PlaceOf(result.offset), result.description());
    if (root.Name() != rootName) Fail(root.Place(), "the root must be <" + std::string(rootName) + ">");
    return root;
}

std::string Element::PlaceOf(size_t offset) const {
    // The line is one more than the number of line breaks before the offset.
    const std::string_view before = std::string_view(m_file->Content).substr(0, offset);
    return m_file->Path + ":" + std::to_string(1 + std::count(before.begin(), before.end(), '\n'));
}

std::vector<Element> Element::Children() const {
    std::vector<Element> children;
    for (const pugi::xml_node child : m_node.children()) {
        if (child.type() == pugi::node_element) children.push_back({m_file, child});
    }
    return children;
}

std::vector<Word> Element::Words() const {
    std::vector<Word> words;
    for (const pugi::xml_node child : m_node.children()) {
        // Each word gets its own line, even in a text of many lines: its distance from the start
        // of the child's value is added to the child's offset. Child elements have an empty value
        // and add no words.
        for (const std::string_view word : Split(child.value(), whiteSpace))
            words.push_back({std::string(word), PlaceOf(child.offset_debug() + word.data() - child.value())});
    }
    return words;
}

std::optional<std::string> Element::Text(const char* attribute) {
    // Recorded even if the attribute is absent. The list keeps views, so the name must outlive the
    // element, as a literal does.
    m_knownAttributes.push_back(attribute);
    if (const pugi::xml_attribute found = m_node.attribute(attribute)) return found.value();
    return std::nullopt;
}

std::optional<double> Element::Number(const char* attribute, Range range) {
    if (const auto text = Text(attribute)) return ParseNumber(*text, range, Place() + ": " + attribute);
    return std::nullopt;
}

bool Element::Flag(const char* attribute) {
    const std::string text = Text(attribute).value_or("false");
    if (text != "true" && text != "false") Fail(Place(), std::string(attribute) + " must be true or false");
    return text == "true";
}

Envelope Element::Curve(const char* attribute, Range range, std::optional<double> fallback) {
    const std::optional<std::string> text = Text(attribute);
    // A missing curve is either constant at the fallback or has no points at all.
    if (!text) return fallback ? Envelope{{{0, *fallback}}} : Envelope{};
    const std::string place = Place() + ": " + attribute;
    // Without a comma the text is a single constant value, such as "0.5"; with one it is a list of
    // times and values, such as "0 1, 0.5 0.2".
    if (text->find(',') == std::string::npos) return {{{0, ParseNumber(*text, range, place)}}};

    Envelope envelope;
    for (const std::string_view point : Split(*text, ",")) {
        const std::vector<std::string_view> numbers = Split(point, whiteSpace);
        if (numbers.size() != 2) Fail(place, "\"" + std::string(point) + "\" is not a time and a value");
        const double time = ParseNumber(numbers[0], envelopeTimes, place);
        // Equal times are refused too. The first point has no predecessor to compare with.
        if (envelope.IsSet() && time <= envelope.Points.back().Time) Fail(place, "the times must increase");
        envelope.Points.push_back({time, ParseNumber(numbers[1], range, place)});
    }
    // Reached by a text such as "0 1,", whose empty second part Split leaves out.
    if (envelope.Points.size() < 2) Fail(place, "an envelope needs two points or more");
    return envelope;
}

void Element::RejectOtherAttributes() const {
    for (const pugi::xml_attribute attribute : m_node.attributes()) {
        if (std::count(m_knownAttributes.begin(), m_knownAttributes.end(), attribute.name()) == 0)
            Fail(Place(), "<" + Name() + "> has no attribute \"" + attribute.name() + "\"");
    }
}

} // namespace synth
