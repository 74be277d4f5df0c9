#pragma once

#include "platform/data/DataFile.h"
#include "platform/reflection/ClassInfo.h"

#include <string>

namespace platform {

// Reads values of the class table from XML: attributes and child elements named after the fields.
//
//     <SpeedLadder m_name="main" m_curve="0 0, 1 1">
//       <m_levels>
//         <item minimum="14" maximum="15.2"/>
//       </m_levels>
//     </SpeedLadder>
//
// A list of plain values may stand in an attribute too, between commas.
class FieldReader {
public:
    explicit FieldReader(const DataFile& file) : m_file(file) {}
    virtual ~FieldReader() = default;

    // Everything that stands in the element.
    void ReadFields(pugi::xml_node node, const ClassInfo& info, void* object);
    // Only what stands in elements below it.
    void ReadFieldElements(pugi::xml_node node, const ClassInfo& info, void* object);
    template <class T>
    T ReadValue(pugi::xml_node at, std::string_view text) {
        T value{};
        ReadText(at, text, valueType<T>, &value);
        return value;
    }
    void ReadText(pugi::xml_node at, std::string_view text, const ValueType& type, void* address);

protected:
    // References can only be resolved by a reader that knows the objects around.
    virtual void ReadReference(pugi::xml_node at, std::string_view text, const ValueType& type,
                               void* address);
    // True when the text is no plain value and has been dealt with.
    virtual bool ReadLink(pugi::xml_node, std::string_view /*text*/, const Member&, void* /*object*/) {
        return false;
    }

    void ReadElement(pugi::xml_node node, const ValueType& type, void* address);

    const DataFile& m_file;

private:
    void ReadList(pugi::xml_node at, std::string_view text, const ValueType& type, void* address);
};

// "one of Left, Middle, Right", for the messages about a value that does not fit.
std::string DescribeExpected(const ValueType& type);
std::string ListFields(const ClassInfo& info);

} // namespace platform
