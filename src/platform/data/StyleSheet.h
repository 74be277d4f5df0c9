#pragma once

#include "platform/data/Asset.h"
#include "platform/data/DataFile.h"
#include "platform/drawing/Color.h"

#include <array>
#include <vector>

namespace platform {

// The named colors and styles that all data files share, read from the resource "styles":
//
//     <StyleSheet>
//       <colors ink="#4A3A1E" slate="#4F5A78"/>
//       <style name="body" size="32" color="ink"/>
//       <style name="heading" base="body" bold="true"/>
//       <style name="grey" sprite="button_grey" label.style="heading" label.outline="slate"/>
//     </StyleSheet>
//
// A color's name is accepted wherever "#RRGGBB" is. A style is a set of default attributes for the elements
// that say style="NAME". "label.outline" is a default for the element's first descendant named "label", if it
// has one. A style can only refer to styles that are defined before it.
//
// An element's own attributes win over its style, and its style wins over the style of an ancestor. On <use>,
// `style` and `label.style` replace the styles that the template gives to those elements.
class StyleSheet : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".xml"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& path);
    // The program's style sheet, or an empty one if the data has none. Throws DataError if it is broken.
    static std::shared_ptr<const StyleSheet> Current();

    struct NamedColor {
        std::string Name;
        Color Value;
    };
    const std::vector<NamedColor>& Colors() const { return m_colors; }
    std::optional<Color> FindColor(std::string_view name) const;
    // For code that needs a color of the palette. Throws DataError if the name is unknown.
    static Color GetColor(std::string_view name);
    // "the named colors are ink, slate", for error messages.
    std::string ListColors() const;

    // Replaces every `style` in the parsed file with the attributes that it stands for. Throws DataError.
    static void Expand(const DataFile& file);
    // Moves the styles of a <use> element in `file` into its template. Call it before expanding the template.
    // Returns whether there were any.
    static bool Forward(const DataFile& file, pugi::xml_node use, const DataFile& templateFile);

private:
    struct Attribute {
        std::string Name;
        std::string Value;
    };
    struct Style {
        std::string Name;
        std::vector<Attribute> Attributes; // inherited ones included; the first of a name wins
    };

    void ReadColors(const DataFile& file, pugi::xml_node node);
    void ReadStyle(const DataFile& file, pugi::xml_node node);
    // Throws DataError with the location of `at` if the name is unknown.
    const Style& GetStyle(const DataFile& file, pugi::xml_node at, std::string_view name) const;

    std::vector<NamedColor> m_colors;
    std::vector<Style> m_styles;
};

} // namespace platform
