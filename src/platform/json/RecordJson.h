#pragma once

#include "platform/json/JsonTree.h"
#include "platform/reflection/ClassInfo.h"

namespace platform {

// Records of the class table as JSON: compact, the fields by name in the order in which they are listed,
// members of enumerations as numbers, what is absent as "". Numbers are read from texts too, and members of
// enumerations by their names; what the text does not name keeps its value, what the record does not list is
// passed over.
std::string WriteRecord(const ValueType& type, const void* record);
void ReadRecord(const JsonTree& json, const ValueType& type, void* record);

template <class T>
std::string ToJson(const T& record) {
    return WriteRecord(valueType<T>, &record);
}

// False when the text is no JSON.
template <class T>
bool ReadJson(std::string_view text, T& record) {
    const std::optional<JsonTree> json = JsonTree::Parse(text);
    if (json) ReadRecord(*json, valueType<T>, &record);
    return json.has_value();
}

} // namespace platform
