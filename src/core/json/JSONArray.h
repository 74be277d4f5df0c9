#pragma once

#include "core/json/JSONValues.h"
#include "platform/Errors.h"

#include <ranges>

namespace Zephrun {

// A range of bools, numbers or strings. A string is excluded, although it is a range of characters.
template <class T>
concept ValueList = std::ranges::input_range<const T> && !std::convertible_to<const T&, std::string_view>;

// A JSON array. A null element is stored as a null pointer.
class JSONArray : public JSONObjectPooled<JSONArray> {
public:
    static constexpr int PoolSize = 200;

    static JSONPtr<JSONArray> Create() { return Spawn(); }
    template <ValueList Values>
    static JSONPtr<JSONArray> Create(const Values& values) {
        JSONPtr<JSONArray> array = Spawn();
        array->SetValue(values);
        return array;
    }

    void Add(JSONPtr<IJsonObject> encodable) { m_value.push_back(std::move(encodable)); }
    // Replaces the array's contents.
    template <ValueList Values>
    void SetValue(const Values& values) {
        m_value.clear();
        for (const auto& value : values) Add(NodeOf(value));
    }
    // Releases the old element. Throws OutOfRangeError if the index is out of range.
    void Set(std::size_t index, JSONPtr<IJsonObject> encodable) {
        m_value[Checked(index)] = std::move(encodable);
    }

    std::size_t Count() const { return m_value.size(); }
    // Returns null if the element is JSON null. Throws OutOfRangeError if the index is out of range.
    IJsonObject* Get(std::size_t index) const { return m_value[Checked(index)].get(); }
    // Converts the element with ConvertTo. Returns nullopt if the index is out of range.
    template <class T>
    std::optional<T> TryGet(std::size_t index) const {
        return index < Count() ? ConvertTo<T>(Get(index)) : std::nullopt;
    }
    auto begin() const { return m_value.begin(); }
    auto end() const { return m_value.end(); }

    void Encode(std::string& builder) const override;
    JSONPtr<IJsonObject> Clone() const override;

protected:
    void Reset() override { m_value.clear(); }

private:
    std::size_t Checked(std::size_t index) const {
        if (index < Count()) return index;
        throw platform::OutOfRangeError("JSON array index out of range: " + std::to_string(index));
    }

    std::vector<JSONPtr<IJsonObject>> m_value;
};

template <ValueList Values>
JSONPtr<JSONArray> NodeOf(const Values& values) {
    return JSONArray::Create(values);
}

// What NodeOf can wrap in a node.
template <class T>
concept JSONContent =
    std::is_arithmetic_v<T> || std::convertible_to<const T&, std::optional<std::string_view>> || ValueList<T>;

// Appends the nodes as one JSON array.
template <class Nodes>
void EncodeList(const Nodes& nodes, std::string& builder) {
    builder.push_back('[');
    std::string_view separator;
    for (const auto& node : nodes) {
        builder.append(separator);
        separator = ", ";
        EncodeNode(node.get(), builder);
    }
    builder.push_back(']');
}

inline void JSONArray::Encode(std::string& builder) const { EncodeList(m_value, builder); }

inline JSONPtr<IJsonObject> JSONArray::Clone() const {
    JSONPtr<JSONArray> copy = Spawn();
    for (const auto& element : m_value) copy->Add(CloneNode(element.get()));
    return copy;
}

} // namespace Zephrun
