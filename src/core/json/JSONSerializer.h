#pragma once

#include "core/json/JSONHashtable.h"
#include "platform/data/Asset.h"

#include <span>

namespace Zephrun {

template <class T>
concept JSONNode = std::derived_from<T, IJsonObject>;
template <class T>
concept JSONPlainValue = !JSONNode<T> && !std::derived_from<T, platform::Asset>;
template <class T>
concept JSONRecord = std::same_as<decltype(T::s_record), const platform::ClassInfo>;

// Converts between JSON text and nodes, and between JSON text and plain values that reflection supports:
// numbers, strings, enumerations, lists, maps, optionals and records.
class JSONSerializer {
public:
    // --- Writing ---

    static std::string Encode(const IJsonObject& json) {
        json.Encode(EmptyBuilder());
        return s_tempStringBuilder;
    }
    // Encodes a list of nodes as a JSON array.
    template <class T>
    static std::string Encode(const std::vector<JSONPtr<T>>& json) {
        EncodeList(json, EmptyBuilder());
        return s_tempStringBuilder;
    }
    // Unlike nodes, plain values are encoded as pure ASCII and keep their significant digits. Dates are
    // supported too. A record is written as its fields, followed by the results of its reflected methods that
    // take no arguments. Throws InvalidArgumentError for an unsupported type.
    template <JSONPlainValue T>
    static std::string Encode(const T& json) {
        SerializeValue(platform::valueType<T>, &json, EmptyBuilder());
        return s_tempStringBuilder;
    }

    // --- Reading ---
    // Only the first value is parsed; any text after it is ignored. Missing and extra commas are tolerated. A
    // repeated key in an object throws DuplicateKeyError.

    // Returns null both for JSON null and for invalid JSON; `success` distinguishes the two.
    static JSONPtr<IJsonObject> Decode(std::string_view json, bool* success = nullptr);
    // Sets `problem` to the error and its position, or clears it on success.
    static JSONPtr<IJsonObject> Decode(std::string_view json, std::string& problem);
    // Non-ASCII bytes are read as question marks.
    static JSONPtr<IJsonObject> Decode(std::span<const std::byte> json);

    // --- Reading an expected type; failures are logged ---

    // Returns an empty T if the text has an object where an array is expected, or vice versa.
    template <JSONNode T>
    static JSONPtr<T> Decode(std::string_view json) {
        JSONPtr<IJsonObject> node = DecodeOrLog(json);
        if (dynamic_cast<T*>(node.get())) return JSONPtr<T>(static_cast<T*>(node.release()));
        return node && IsContainerOrLog(*node, json) ? T::Spawn() : nullptr;
    }
    // JSON members without a field, and fields without a JSON member, are skipped. A member of the wrong type
    // is logged, and its field gets its type's default value.
    template <JSONPlainValue T>
    static std::optional<T> Decode(std::string_view json) {
        T value{};
        return DecodeInto(platform::valueType<T>, &value, json) ? std::optional(std::move(value))
                                                                : std::nullopt;
    }
    // The same for bytes. Non-ASCII bytes are read as question marks.
    template <class T>
    static auto Decode(std::span<const std::byte> json) {
        return Decode<T>(AsciiFrom(json));
    }
    // The JSON member "typeOf" may name a subclass of T to create instead.
    template <std::derived_from<platform::Asset> T>
    static std::shared_ptr<T> Decode(std::string_view json) {
        return std::static_pointer_cast<T>(DecodeAsset(T::s_class, json));
    }
    // Decodes into an existing record.
    template <JSONRecord T>
    static bool Decode(T& instance, std::string_view json) {
        return DecodeInto(platform::valueType<T>, &instance, json);
    }
    // Turns non-ASCII bytes into question marks.
    static std::string AsciiFrom(std::span<const std::byte> bytes);

private:
    // Reused between calls, so that only the returned string is allocated.
    static inline thread_local std::string s_tempStringBuilder;

    static std::string& EmptyBuilder() {
        s_tempStringBuilder.clear();
        return s_tempStringBuilder;
    }
    static void SerializeValue(const platform::ValueType& type, const void* value, std::string& builder);

    static JSONPtr<IJsonObject> DecodeOrLog(std::string_view json);
    static bool IsContainerOrLog(const IJsonObject& node, std::string_view json);
    static bool DecodeInto(const platform::ValueType& type, void* value, std::string_view json);
    static std::shared_ptr<platform::Asset> DecodeAsset(const platform::ClassInfo& type,
                                                        std::string_view json);
};

} // namespace Zephrun
