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

// JSON texts to nodes and back, and the same for plain values that the class table knows: numbers, texts,
// members of enumerations, lists, maps, optional values and records.
class JSONSerializer {
public:
    // --- Writing ---

    static std::string Encode(const IJsonObject& json) {
        json.Encode(EmptyBuilder());
        return s_tempStringBuilder;
    }
    // A JSON array of what a list of nodes holds.
    template <class T>
    static std::string Encode(const std::vector<JSONPtr<T>>& json) {
        EncodeList(json, EmptyBuilder());
        return s_tempStringBuilder;
    }
    // Unlike nodes, plain values give nothing but ASCII and keep their significant digits. Dates can be
    // written too; a record shows its fields and then its listed operations that answer without being given
    // anything. An InvalidArgumentError for a type that has no form.
    template <JSONPlainValue T>
    static std::string Encode(const T& json) {
        SerializeValue(platform::valueType<T>, &json, EmptyBuilder());
        return s_tempStringBuilder;
    }

    // --- Reading: the first value of the text, and what follows is ignored. Missing and surplus commas are
    // forgiven. A DuplicateKeyError when an object names a member twice. ---

    // Null and a text that is no JSON give none; `success` tells them apart.
    static JSONPtr<IJsonObject> Decode(std::string_view json, bool* success = nullptr);
    // `problem` says what is wrong with the text and where, or is empty.
    static JSONPtr<IJsonObject> Decode(std::string_view json, std::string& problem);
    // Bytes beyond ASCII read as question marks.
    static JSONPtr<IJsonObject> Decode(std::span<const std::byte> json);

    // --- Reading what is expected; a text that gives none is logged ---

    // An object in place of an array, or the other way round, gives an empty T.
    template <JSONNode T>
    static JSONPtr<T> Decode(std::string_view json) {
        JSONPtr<IJsonObject> node = DecodeOrLog(json);
        if (dynamic_cast<T*>(node.get())) return JSONPtr<T>(static_cast<T*>(node.release()));
        return node && IsContainerOrLog(*node, json) ? T::Spawn() : nullptr;
    }
    // Members without a field and fields without a member are passed over. A member that does not fit its
    // field is logged and leaves a new value there.
    template <JSONPlainValue T>
    static std::optional<T> Decode(std::string_view json) {
        T value{};
        return DecodeInto(platform::valueType<T>, &value, json) ? std::optional(std::move(value))
                                                                : std::nullopt;
    }
    // The member "typeOf" may name an heir of T to be made in its place.
    template <std::derived_from<platform::Asset> T>
    static std::shared_ptr<T> Decode(std::string_view json) {
        return std::static_pointer_cast<T>(DecodeAsset(T::s_class, json));
    }
    // Into a record that is there.
    template <JSONRecord T>
    static bool Decode(T& instance, std::string_view json) {
        return DecodeInto(platform::valueType<T>, &instance, json);
    }

private:
    // Keeps its memory, so that only the result is allocated.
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
