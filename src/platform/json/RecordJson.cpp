/*
 * Converts records to and from JSON by walking their type descriptions, with no code for
 * individual record types. Append and ReadRecord both recurse through records, lists and optionals
 * until they reach plain values. When reading, the type decides what is looked for in the JSON, so
 * a value of the wrong kind is skipped or treated as empty in many cases instead of being
 * reported.
 */
#include "platform/json/RecordJson.h"

#include "platform/Errors.h"
#include "platform/json/JsonText.h"
#include "platform/text/Format.h"

namespace platform {
namespace {

// Reads an enumeration value of any size and sign-extends it.
int64_t EnumValue(const ValueType& type, const void* value) {
    int64_t number = 0;
    // Fills the low bytes of the number, which relies on little-endian byte order.
    std::memcpy(&number, value, type.Size);
    // Moves the value's sign bit to the top and back down. A one-byte -2 is first read as 254;
    // shifting by 56 bits left and then right gives -2 again.
    const int unused = 64 - 8 * static_cast<int>(type.Size);
    return static_cast<int64_t>(static_cast<uint64_t>(number) << unused) >> unused;
}

// JSON has no literal for infinity or NaN. They are quoted, or the reader would reject the whole document.
void AppendFloatingPoint(std::string& text, std::floating_point auto value) {
    if (std::isfinite(value))
        text.append(ToText(value, "R"));
    else
        AppendQuoted(text, ToText(value));
}

// `value` must point to an object of exactly the described type, because the casts are not
// checked.
void Append(std::string& text, const ValueType& type, const void* value) {
    using enum ValueType::Kind;
    switch (type.ValueKind) {
    case Bool:
        text.append(*static_cast<const bool*>(value) ? "true" : "false");
        break;
    case Int32:
        text.append(ToText(*static_cast<const int32_t*>(value)));
        break;
    case Int64:
        text.append(ToText(*static_cast<const int64_t*>(value)));
        break;
    case Float:
        AppendFloatingPoint(text, *static_cast<const float*>(value));
        break;
    case Double:
        AppendFloatingPoint(text, *static_cast<const double*>(value));
        break;
    case Enum:
        text.append(ToText(EnumValue(type, value)));
        break;
    case Text:
        AppendQuoted(text, *static_cast<const std::string*>(value));
        break;
    case Optional:
        // Get returns null for an optional without a value.
        if (const void* present = type.Optional->Get(value))
            Append(text, *type.Optional->Element, present);
        else
            AppendQuoted(text, "");
        break;
    case List: {
        text.push_back('[');
        for (std::size_t i = 0; i < type.List->Size(value); ++i) {
            if (i > 0) text.push_back(',');
            // At takes a pointer that is not const, but the element is only read here.
            Append(text, *type.List->Element, type.List->At(const_cast<void*>(value), i));
        }
        text.push_back(']');
        break;
    }
    case Record: {
        text.push_back('{');
        for (const platform::Member& field : type.Class().Members()) {
            // The class can list members that have no field to write.
            if (!field.Field) continue;
            // The text ends with an opening brace only before the first field, since no finished
            // value ends with one. A loop index would not do, because members can be skipped.
            if (!text.ends_with('{')) text.push_back(',');
            AppendQuoted(text, field.Name);
            text.push_back(':');
            Append(text, *field.Field, field.FieldOf(const_cast<void*>(value)));
        }
        text.push_back('}');
        break;
    }
    default:
        // The partial text is lost with the exception, so callers never receive half a document.
        throw InvalidArgumentError("JSON cannot represent the type " + std::string(type.Tag->Name));
    }
}

} // namespace

std::string WriteRecord(const ValueType& type, const void* record) {
    std::string text;
    Append(text, type, record);
    return text;
}

void ReadRecord(const JsonTree& json, const ValueType& type, void* record) {
    using enum ValueType::Kind;
    if (type.ValueKind == Record) {
        for (const platform::Member& field : type.Class().Members()) {
            // Find returns null if the JSON value is not an object, in which case the record keeps
            // all its values.
            const JsonTree* member = field.Field ? json.Find(field.Name) : nullptr;
            if (member) ReadRecord(*member, *field.Field, field.FieldOf(record));
        }
    } else if (type.ValueKind == List) {
        // Resized first, so that each element exists before At is asked for it. JSON without
        // members, such as a scalar, gives an empty list.
        type.List->Resize(record, json.Members().size());
        for (std::size_t i = 0; i < json.Members().size(); ++i) {
            ReadRecord(json.Members()[i].Value, *type.List->Element, type.List->At(record, i));
        }
    } else if (type.ValueKind == Optional) {
        // An empty string, null, {} and [] all count as no value, so Make is not called for them.
        const bool isEmpty = json.Text().empty() && json.Members().empty();
        if (!isEmpty) ReadRecord(json, *type.Optional->Element, type.Optional->Make(record));
    } else if (type.ValueKind == Enum) {
        // A number is stored through its low bytes, the reverse of EnumValue. Other text is passed
        // to the type's parser as a name.
        const std::optional<int64_t> number = ParseNumber<int64_t>(json.Text());
        if (number)
            std::memcpy(record, &*number, type.Size);
        else
            type.Parse(json.Text(), record);
    } else if (type.Parse && json.GetKind() == JsonTree::Kind::Scalar) {
        // Reached only for scalars, so null or a container leaves a plain value as it was.
        type.Parse(json.Text(), record);
    }
}

} // namespace platform
