#include "platform/data/FieldReader.h"

#include "platform/data/Resources.h"
#include "platform/data/StyleSheet.h"

#include <algorithm>

namespace platform {
std::string DescribeExpected(const ValueType& type) {
    using enum ValueType::Kind;
    if (type.Tag == &typeTag<Color>)
        return std::string(Color::ExpectedFormat) + "; " + StyleSheet::Current()->ListColors();
    if (type.Tag == &typeTag<glm::vec4>) return "four numbers or " + DescribeExpected(valueType<Color>);
    switch (type.ValueKind) {
    case Bool:
        return "true or false";
    case Int32:
    case Int64:
        return "a whole number below a billion";
    case Float:
    case Double:
        return "a number below a billion";
    case Floats:
        return type.Size / sizeof(float) == 4 ? "three angles in degrees" : "numbers below a billion";
    case Enum: {
        const std::span<const Enumeration::Member> members = type.Members().Members();
        // A list of more than a thousand texts or statistics would hide what is wrong.
        if (members.size() > 200) return "a name of " + std::string(type.Tag->Name);
        std::string names = "one of";
        for (const Enumeration::Member& member : members) {
            names.append(names.ends_with("of") ? " " : ", ").append(member.Name);
        }
        return names;
    }
    case Reference:
        return "the name of an object with " + std::string(type.Class().Name());
    case Asset:
        return "the path of a " + std::string(type.Class().Name());
    default:
        return std::string(type.ExpectedFormat.empty() ? type.Tag->Name : type.ExpectedFormat);
    }
}

std::string ListFields(const ClassInfo& info) {
    std::string names;
    for (const ClassInfo* base = &info; base; base = base->Base()) {
        for (const Member& member : base->Members()) {
            if (!Property(info, member.Name).CanWrite()) continue;
            names.append(names.empty() ? "" : ", ").append(member.Name);
        }
    }
    return names.empty() ? "it has none" : "it has " + names;
}

void FieldReader::ReadFields(pugi::xml_node node, const ClassInfo& info, void* object) {
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const Member* field = info.FindField(attribute.name());
        if (!field) {
            m_file.Fail(node, std::string(info.Name()) + " has no field \"" + attribute.name() + "\"; " +
                                  ListFields(info));
        }
        if (ReadLink(node, attribute.value(), *field, object)) continue;
        ReadText(node, attribute.value(), *field->Field, field->FieldOf(object));
    }
    ReadFieldElements(node, info, object);
}

void FieldReader::ReadFieldElements(pugi::xml_node node, const ClassInfo& info, void* object) {
    for (const pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        const Member* field = info.FindField(child.name());
        if (!field) {
            m_file.Fail(child, std::string(info.Name()) + " has no field \"" + child.name() + "\"; " +
                                   ListFields(info));
        }
        ReadElement(child, *field->Field, field->FieldOf(object));
    }
}

void FieldReader::ReadElement(pugi::xml_node node, const ValueType& type, void* address) {
    if (type.ValueKind == ValueType::Kind::Record) return ReadFields(node, type.Class(), address);
    if (type.ValueKind != ValueType::Kind::List) return ReadText(node, node.text().get(), type, address);

    const auto items = node.children("item");
    type.List->Resize(address, static_cast<std::size_t>(std::distance(items.begin(), items.end())));
    std::size_t index = 0;
    for (const pugi::xml_node item : node.children()) {
        if (item.type() != pugi::node_element) continue;
        if (std::string_view(item.name()) != "item")
            m_file.Fail(item, "a list can only contain <item> elements");
        ReadElement(item, *type.List->Element, type.List->At(address, index++));
    }
}

void FieldReader::ReadText(pugi::xml_node at, std::string_view text, const ValueType& type, void* address) {
    if (type.ValueKind == ValueType::Kind::Reference) return ReadReference(at, text, type, address);
    if (type.ValueKind == ValueType::Kind::List) return ReadList(at, text, type, address);
    if (!type.Parse) {
        m_file.Fail(at, "a " + std::string(type.Tag->Name) + " must be written as an element, not as text");
    }
    // A broken asset is reported with its own file and line, not as a wrong name here.
    if (type.ValueKind == ValueType::Kind::Asset) Resources::Read(type.Class(), text);
    const bool isNumber =
        type.ValueKind >= ValueType::Kind::Int32 && type.ValueKind <= ValueType::Kind::Double;
    float number = 0; // only ParseFloats() also rejects what is absurdly large
    if ((isNumber && !ParseFloats(text, {&number, 1})) || !type.Parse(text, address)) {
        m_file.Fail(at, "\"" + std::string(text) + "\" is not " + DescribeExpected(type));
    }
}

void FieldReader::ReadList(pugi::xml_node at, std::string_view text, const ValueType& type, void* address) {
    const std::size_t count =
        Trim(text).empty() ? 0 : 1 + static_cast<std::size_t>(std::ranges::count(text, ','));
    type.List->Resize(address, count);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t end = std::min(text.find(','), text.size());
        ReadText(at, Trim(text.substr(0, end)), *type.List->Element, type.List->At(address, i));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}

void FieldReader::ReadReference(pugi::xml_node at, std::string_view text, const ValueType&, void*) {
    m_file.Fail(at,
                "\"" + std::string(text) + "\" names an object, but a data asset cannot refer to objects");
}

} // namespace platform
