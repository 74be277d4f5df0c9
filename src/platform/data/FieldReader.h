#pragma once

#include "platform/data/DataFile.h"
#include "platform/reflection/ClassInfo.h"

#include <string>

namespace platform {

// Reads reflected fields from XML. Attributes and child elements are named after the fields.
//
//     <SpeedLadder m_name="main" m_curve="0 0, 1 1">
//       <m_levels>
//         <item minimum="14" maximum="15.2"/>
//       </m_levels>
//     </SpeedLadder>
//
// A list of plain values can also be written in an attribute, separated by commas.
class FieldReader {
public:
    explicit FieldReader(const DataFile& file) : m_file(file) {}
    virtual ~FieldReader() = default;

    // Reads the attributes and the child elements.
    void ReadFields(pugi::xml_node node, const ClassInfo& info, void* object);
    // Reads only the child elements.
    void ReadFieldElements(pugi::xml_node node, const ClassInfo& info, void* object);
    template <class T>
    T ReadValue(pugi::xml_node at, std::string_view text) {
        T value{};
        ReadText(at, text, valueType<T>, &value);
        return value;
    }
    void ReadText(pugi::xml_node at, std::string_view text, const ValueType& type, void* address);

protected:
    // Only a subclass that knows the surrounding objects can resolve references; this class rejects them.
    virtual void ReadReference(pugi::xml_node at, std::string_view text, const ValueType& type,
                               void* address);
    // Returns true if the field names other objects and the subclass has handled it.
    virtual bool ReadLink(pugi::xml_node, std::string_view /*text*/, const Member&, void* /*object*/) {
        return false;
    }

    void ReadElement(pugi::xml_node node, const ValueType& type, void* address);

    const DataFile& m_file;

private:
    void ReadList(pugi::xml_node at, std::string_view text, const ValueType& type, void* address);
};

// Describes valid values for an error message, such as "one of Left, Middle, Right".
std::string DescribeExpected(const ValueType& type);
// Lists the writable members of a class for an error message.
std::string ListFields(const ClassInfo& info);

} // namespace platform
