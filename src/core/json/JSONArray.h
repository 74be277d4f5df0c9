#pragma once

#include "core/json/JSONValues.h"

namespace Zephrun {

// A list of nodes; null is a pointer without one.
class JSONArray : public JSONObjectPooled<JSONArray> {
public:
    static constexpr int PoolSize = 200;

    static JSONPtr<JSONArray> Create() { return Spawn(); }

    void Add(JSONPtr<IJsonObject> encodable) { m_value.push_back(std::move(encodable)); }
    std::size_t Count() const { return m_value.size(); }
    // None for null and beyond the end.
    IJsonObject* Get(std::size_t index) const {
        return index < m_value.size() ? m_value[index].get() : nullptr;
    }
    auto begin() const { return m_value.begin(); }
    auto end() const { return m_value.end(); }

    void Encode(std::string& builder) const override;

protected:
    void Reset() override { m_value.clear(); }

private:
    std::vector<JSONPtr<IJsonObject>> m_value;
};

// The nodes' texts as one JSON array.
template <class Nodes>
void EncodeList(const Nodes& nodes, std::string& builder) {
    builder.push_back('[');
    std::string_view separator;
    for (const auto& node : nodes) {
        builder.append(separator);
        separator = ", ";
        if (node)
            node->Encode(builder);
        else
            builder.append("null");
    }
    builder.push_back(']');
}

inline void JSONArray::Encode(std::string& builder) const { EncodeList(m_value, builder); }

} // namespace Zephrun
