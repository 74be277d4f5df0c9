#include "core/json/JSONDictionary.h"

namespace Zephrun {

IJsonObject* JSONDictionary::Get(const IJsonObject* key) const {
    const auto found =
        std::ranges::find(m_container, key, [](const Entry& entry) { return entry.Key.get(); });
    return found == m_container.end() ? nullptr : found->Value.get();
}

void JSONDictionary::Encode(std::string& builder) const {
    builder.append("{").append(TokenDictionaryKey).append(":").append(TokenDictionaryValue);
    for (const Entry& entry : m_container) {
        builder.append(", ");
        entry.Key->Encode(builder);
        builder.push_back(':');
        if (entry.Value)
            entry.Value->Encode(builder);
        else
            builder.append("null");
    }
    builder.push_back('}');
}

JSONPtr<IJsonObject> JSONDictionary::Clone() const {
    JSONPtr<JSONDictionary> copy = Spawn();
    for (const Entry& entry : m_container)
        copy->Add(entry.Key->Clone(), entry.Value ? entry.Value->Clone() : nullptr);
    return copy;
}

} // namespace Zephrun
