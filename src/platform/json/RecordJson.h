#pragma once

#include "platform/json/JsonTree.h"
#include "platform/reflection/ClassInfo.h"

namespace platform {

// Converts reflected records to and from JSON. The output is compact, with fields in their listed order,
// enumerations as numbers and empty optionals as "". Reading also accepts quoted numbers and enumeration
// names. Fields missing from the JSON keep their values, and unknown keys are ignored.
std::string WriteRecord(const ValueType& type, const void* record);
void ReadRecord(const JsonTree& json, const ValueType& type, void* record);

template <class T>
std::string ToJson(const T& record) {
    return WriteRecord(valueType<T>, &record);
}

// Returns false if the text is not valid JSON.
template <class T>
bool ReadJson(std::string_view text, T& record) {
    const std::optional<JsonTree> json = JsonTree::Parse(text);
    if (json) ReadRecord(*json, valueType<T>, &record);
    return json.has_value();
}

} // namespace platform
