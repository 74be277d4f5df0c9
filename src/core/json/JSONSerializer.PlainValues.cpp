#include "core/json/JSONSerializer.h"

#include "core/Platform.h"
#include "core/json/JSONDictionary.h"
#include "core/log/PQOutput.h"
#include "core/values/EnumUtilities.h"
#include "platform/json/JsonText.h"
#include "platform/text/DateTime.h"
#include "platform/text/Format.h"

#include <cmath>
#include <cstring>

namespace Zephrun {

namespace {

using Kind = ValueType::Kind;

template <class T>
const T& As(const void* value) {
    return *static_cast<const T*>(value);
}

// Visits the non-static members, base classes first.
template <class Visit>
void VisitMembers(const ClassInfo& type, const Visit& visit) {
    if (type.Base()) VisitMembers(*type.Base(), visit);
    for (const Member& member : type.Members()) {
        if (!member.IsStatic) visit(member);
    }
}

// --- Writing ---

void SerializeString(std::string_view text, std::string& builder) {
    std::string quoted;
    AppendQuoted(quoted, text);
    for (const char16_t unit : ToUtf16(quoted)) {
        if (unit < 127)
            builder.push_back(static_cast<char>(unit));
        else
            builder.append(Format("\\u{0:x4}", int32_t{unit}));
    }
}

template <class Real>
std::string TextOfReal(Real value) {
    return std::isfinite(value) ? ToText(value) : "null";
}

std::string TextOfMember(const ValueType& type, const void* value) {
    int64_t number = 0;
    std::memcpy(&number, value, type.Size);
    if (type.Size == sizeof(int32_t)) number = static_cast<int32_t>(number);
    const std::string_view name = type.Members().NameOf(number);
    return name.empty() ? ToText(number) : std::string(name);
}

std::string TextOfDate(DateTime date) {
    const std::string text = date.ToText("yyyy-MM-ddTHH:mm:ss.fffffff");
    if (date.GetKind() != DateTime::Kind::Local)
        return date.GetKind() == DateTime::Kind::Utc ? text + "Z" : text;
    const int64_t minutes = DateTime::LocalOffset(date.ToUtc()) / std::chrono::minutes(1);
    return Format("{0}{1}{2:D2}:{3:D2}", text, minutes < 0 ? '-' : '+', std::abs(minutes) / 60,
                  std::abs(minutes) % 60);
}

// --- Reading ---

void LogFailure(std::string_view json) { PQOutput::LogError(Format("Failed to decode json: {0}", json)); }

bool RejectNode() {
    PQOutput::LogError("Couldn't read JSON");
    return false;
}

template <class T>
bool ReadAs(const IJsonObject& node, void* value) {
    const std::optional<T> converted = ConvertTo<T>(&node);
    if (!converted) return RejectNode();
    *static_cast<T*>(value) = *converted;
    return true;
}

bool ReadMember(const ValueType& type, const IJsonObject& node, void* value) {
    const std::optional<std::string> name = ConvertTo<std::string>(&node);
    const std::optional<int64_t> number = name ? EnumUtilities::ValueOf(type.Members(), *name) : std::nullopt;
    if (!number) return RejectNode();
    std::memcpy(value, &*number, type.Size);
    return true;
}

bool PopulateObject(const ValueType& type, const IJsonObject& node, void* value);

void Replace(const ValueType& type, const IJsonObject* node, void* value) {
    Value fresh;
    fresh.Make(type);
    if (node) PopulateObject(type, *node, fresh.Address());
    type.Assign(value, fresh.Address());
}

void PopulateFields(const ClassInfo& type, const JSONHashtable& table, void* object) {
    VisitMembers(type, [&](const Member& member) {
        if (member.Field && table.ContainsKey(member.Name))
            Replace(*member.Field, table.Get(member.Name), member.FieldOf(object));
    });
}

void PopulateList(const ValueType::ListAccess& access, const JSONArray& array, void* list) {
    access.Resize(list, array.Count());
    for (std::size_t i = 0; i < array.Count(); ++i)
        Replace(*access.Element, array.Get(i), access.At(list, i));
}

void PopulateMap(const ValueType::MapAccess& access, const JSONDictionary& dictionary, void* map) {
    for (const JSONDictionary::Entry& entry : dictionary) {
        if (const std::optional<std::string> key = ConvertTo<std::string>(entry.Key.get()))
            Replace(*access.Element, entry.Value.get(), access.At(map, *key));
    }
}

// Logs an error and returns false if the node cannot be converted to the type. A container of the wrong kind
// leaves the value unchanged.
bool PopulateObject(const ValueType& type, const IJsonObject& node, void* value) {
    const auto* table = dynamic_cast<const JSONHashtable*>(&node);
    const auto* array = dynamic_cast<const JSONArray*>(&node);
    const auto* dictionary = dynamic_cast<const JSONDictionary*>(&node);
    switch (type.ValueKind) {
    case Kind::Bool:
        return ReadAs<bool>(node, value);
    case Kind::Int32:
        return ReadAs<int32_t>(node, value);
    case Kind::Int64:
        return ReadAs<int64_t>(node, value);
    case Kind::Float:
        return ReadAs<float>(node, value);
    case Kind::Double:
        return ReadAs<double>(node, value);
    case Kind::Text:
        return ReadAs<std::string>(node, value);
    case Kind::Enum:
        return ReadMember(type, node, value);
    case Kind::Optional:
        return PopulateObject(*type.Optional->Element, node, type.Optional->Make(value));
    case Kind::Record:
        if (table) PopulateFields(type.Class(), *table, value);
        break;
    case Kind::List:
        if (array) PopulateList(*type.List, *array, value);
        break;
    case Kind::Map:
        if (dictionary) PopulateMap(*type.Map, *dictionary, value);
        break;
    default:
        return RejectNode();
    }
    return table || array || dictionary || RejectNode();
}

} // namespace

void JSONSerializer::SerializeValue(const ValueType& type, const void* value, std::string& builder) {
    std::string_view separator;
    const auto serializeMember = [&](std::string_view name, const ValueType& memberType, const void* member) {
        builder.append(std::exchange(separator, ", "));
        SerializeString(name, builder);
        builder.push_back(':');
        SerializeValue(memberType, member, builder);
    };
    switch (type.ValueKind) {
    case Kind::Bool:
        builder.append(As<bool>(value) ? "true" : "false");
        return;
    case Kind::Int32:
        builder.append(&type == &valueType<uint32_t> ? ToText(As<uint32_t>(value))
                                                     : ToText(As<int32_t>(value)));
        return;
    case Kind::Int64:
        builder.append(&type == &valueType<uint64_t> ? ToText(As<uint64_t>(value))
                                                     : ToText(As<int64_t>(value)));
        return;
    case Kind::Float:
        builder.append(TextOfReal(As<float>(value)));
        return;
    case Kind::Double:
        builder.append(TextOfReal(As<double>(value)));
        return;
    case Kind::Text:
        return SerializeString(As<std::string>(value), builder);
    case Kind::Enum:
        return SerializeString(TextOfMember(type, value), builder);
    case Kind::Optional:
        if (const void* held = type.Optional->Get(value))
            return SerializeValue(*type.Optional->Element, held, builder);
        builder.append("null");
        return;
    case Kind::List:
        builder.push_back('[');
        for (std::size_t i = 0; i < type.List->Size(value); ++i) {
            builder.append(std::exchange(separator, ", "));
            SerializeValue(*type.List->Element, type.List->At(const_cast<void*>(value), i), builder);
        }
        builder.push_back(']');
        return;
    case Kind::Map:
        JSONDictionary::EncodeHeader(builder);
        separator = ", ";
        type.Map->VisitAll(value, [&](std::string_view key, const void* element) {
            serializeMember(key, *type.Map->Element, element);
        });
        builder.push_back('}');
        return;
    case Kind::Record:
        builder.push_back('{');
        VisitMembers(type.Class(), [&](const Member& member) {
            if (member.Field)
                serializeMember(member.Name, *member.Field, member.FieldOf(const_cast<void*>(value)));
        });
        VisitMembers(type.Class(), [&](const Member& member) {
            if (!member.Operation || !member.Operation->Result || !member.Operation->Parameters.empty())
                return;
            Value result;
            member.Operation->Call(const_cast<void*>(value), member.Pointer, nullptr, &result);
            serializeMember(member.Name, *result.Type(), result.Address());
        });
        builder.push_back('}');
        return;
    default:
        if (&type == &valueType<DateTime>) return SerializeString(TextOfDate(As<DateTime>(value)), builder);
        throw InvalidArgumentError(Format("The type {0} cannot be encoded as JSON", type.Tag->Name));
    }
}

JSONPtr<IJsonObject> JSONSerializer::DecodeOrLog(std::string_view json) {
    JSONPtr<IJsonObject> node = Decode(json);
    if (!node) LogFailure(json);
    return node;
}

bool JSONSerializer::IsContainerOrLog(const IJsonObject& node, std::string_view json) {
    if (dynamic_cast<const JSONHashtable*>(&node) || dynamic_cast<const JSONArray*>(&node)) return true;
    RejectNode();
    LogFailure(json);
    return false;
}

bool JSONSerializer::DecodeInto(const ValueType& type, void* value, std::string_view json) {
    const JSONPtr<IJsonObject> node = DecodeOrLog(json);
    if (!node) return false;
    const bool done = PopulateObject(type, *node, value);
    if (!done) LogFailure(json);
    return done;
}

std::shared_ptr<Asset> JSONSerializer::DecodeAsset(const ClassInfo& type, std::string_view json) {
    const JSONPtr<JSONHashtable> table = Decode<JSONHashtable>(json);
    if (!table) return nullptr;
    const ClassInfo* const named = ClassInfo::Find(table->GetString("typeOf"));
    const ClassInfo& createdClass = named && named->IsA(type) ? *named : type;
    if (!createdClass.Factories().MakeAsset) {
        LogFailure(json);
        return nullptr;
    }
    const std::shared_ptr<Asset> asset = createdClass.Factories().MakeAsset();
    PopulateFields(createdClass, *table, asset.get());
    return asset;
}

} // namespace Zephrun
