#include "platform/data/StyleSheet.h"

#include "platform/Errors.h"
#include "platform/data/Resources.h"

#include <algorithm>
#include <ranges>

namespace platform {

DESCRIBE_ASSET(StyleSheet, Asset)

namespace {

// "label.outline" is the attribute "outline" of the descendant "label". Without a dot, Descendant is empty.
struct AttributePath {
    std::string_view Descendant;
    std::string_view Attribute;

    explicit AttributePath(std::string_view path) : Attribute(path) {
        const std::size_t dot = path.find('.');
        if (dot == std::string_view::npos) return;
        Descendant = path.substr(0, dot);
        Attribute = path.substr(dot + 1);
    }

    // Returns a null node if the descendant does not exist.
    pugi::xml_node FindElement(pugi::xml_node root) const {
        if (Descendant.empty()) return root;
        return root.find_node(
            [&](pugi::xml_node node) { return node.attribute("name").value() == Descendant; });
    }
};

template <class Named>
std::string ListStyleSheetNames(const std::vector<Named>& entries, const std::string& what) {
    if (entries.empty()) return "styles.xml defines no " + what;
    std::string list = "the " + what + " are ";
    for (const Named& entry : entries) list.append(&entry == &entries.front() ? "" : ", ").append(entry.Name);
    return list;
}

} // namespace

// --- Reading the sheet ---

std::shared_ptr<const StyleSheet> StyleSheet::Current() {
    const auto sheet = std::static_pointer_cast<const StyleSheet>(Resources::Read(s_class, "styles"));
    return sheet ? sheet : std::make_shared<const StyleSheet>();
}

std::shared_ptr<Asset> StyleSheet::LoadFile(const std::filesystem::path& path) {
    const DataFile file(path);
    auto sheet = std::make_shared<StyleSheet>();
    for (const pugi::xml_node node : file.Root().children()) {
        const std::string element = node.name();
        if (element == "colors")
            sheet->ReadColors(file, node);
        else if (element == "style")
            sheet->ReadStyle(file, node);
        else
            file.Fail(node, "expected <colors> or <style>, found <" + element + ">");
    }
    return sheet;
}

void StyleSheet::ReadColors(const DataFile& file, pugi::xml_node node) {
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string name = attribute.name();
        if (FindColor(name)) file.Fail(node, "the color \"" + name + "\" is defined twice");
        const std::optional<Color> color = Color::Parse(attribute.value());
        if (!color) file.Fail(node, "the color \"" + name + "\" must be written as #RRGGBB or #RRGGBBAA");
        m_colors.push_back({name, *color});
    }
}

void StyleSheet::ReadStyle(const DataFile& file, pugi::xml_node node) {
    Style style{node.attribute("name").value(), {}};
    if (style.Name.empty()) file.Fail(node, "a style needs a name");
    if (std::ranges::count(m_styles, style.Name, &Style::Name) > 0)
        file.Fail(node, "the style \"" + style.Name + "\" is defined twice");

    // In order of precedence: own attributes, the styles of descendants, the base style.
    std::vector<Attribute> inherited;
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string_view name = attribute.name();
        const AttributePath path(name);
        if (name == "style") file.Fail(node, "a style inherits from another one with base=\"NAME\"");
        if (path.Attribute == "style") {
            for (const Attribute& part : GetStyle(file, node, attribute.value()).Attributes)
                inherited.push_back({std::string(path.Descendant) + "." + part.Name, part.Value});
        } else if (name != "name" && name != "base") {
            style.Attributes.push_back({attribute.name(), attribute.value()});
        }
    }
    if (const pugi::xml_attribute base = node.attribute("base"))
        std::ranges::copy(GetStyle(file, node, base.value()).Attributes, std::back_inserter(inherited));
    std::ranges::move(inherited, std::back_inserter(style.Attributes));
    m_styles.push_back(std::move(style));
}

// --- Colors ---

std::optional<Color> StyleSheet::FindColor(std::string_view name) const {
    const auto found = std::ranges::find(m_colors, name, &NamedColor::Name);
    return found == m_colors.end() ? std::nullopt : std::optional(found->Value);
}

Color StyleSheet::GetColor(std::string_view name) {
    const std::shared_ptr<const StyleSheet> sheet = Current();
    if (const std::optional<Color> color = sheet->FindColor(name)) return *color;
    throw DataError("there is no color \"" + std::string(name) + "\"; " + sheet->ListColors());
}

std::string StyleSheet::ListColors() const { return ListStyleSheetNames(m_colors, "named colors"); }

// --- Styles ---

const StyleSheet::Style& StyleSheet::GetStyle(const DataFile& file, pugi::xml_node at,
                                              std::string_view name) const {
    const auto found = std::ranges::find(m_styles, name, &Style::Name);
    if (found != m_styles.end()) return *found;
    file.Fail(at,
              "there is no style \"" + std::string(name) + "\"; " + ListStyleSheetNames(m_styles, "styles"));
}

void StyleSheet::Expand(const DataFile& file) {
    std::vector<pugi::xml_node> styled;
    file.Root().parent().find_node([&](pugi::xml_node node) {
        if (node.attribute("style") && std::string_view(node.name()) != "use") styled.push_back(node);
        return false; // visit every node
    });
    if (styled.empty()) return;

    // A style only adds missing attributes, so descendants go first to win over their ancestors.
    const std::shared_ptr<const StyleSheet> sheet = Current();
    for (pugi::xml_node node : styled | std::views::reverse) {
        const Style& style = sheet->GetStyle(file, node, node.attribute("style").value());
        node.remove_attribute("style");
        for (const Attribute& attribute : style.Attributes) {
            const AttributePath path(attribute.Name);
            const std::string name(path.Attribute);
            pugi::xml_node element = path.FindElement(node);
            if (element && !element.attribute(name.c_str()))
                element.append_attribute(name.c_str()) = attribute.Value.c_str();
        }
    }
}

bool StyleSheet::Forward(const DataFile& file, pugi::xml_node use, const DataFile& templateFile) {
    bool hasStyles = false;
    for (pugi::xml_attribute next = use.first_attribute(); next;) {
        const pugi::xml_attribute attribute = std::exchange(next, next.next_attribute());
        const AttributePath path(attribute.name());
        if (path.Attribute != "style") continue;
        Current()->GetStyle(file, use, attribute.value()); // report a typo here, not in the template
        pugi::xml_node element = path.FindElement(templateFile.Root());
        if (!element) file.Fail(use, "the template has no element \"" + std::string(path.Descendant) + "\"");
        element.remove_attribute("style");
        element.append_attribute("style") = attribute.value();
        use.remove_attribute(attribute);
        hasStyles = true;
    }
    return hasStyles;
}

} // namespace platform
