#include "core/json/JSONDictionary.h"

namespace Zephrun {

const JSONDictionary::Entry* JSONDictionary::Find(const IJsonObject* key) const {
    const auto found =
        std::ranges::find(m_container, key, [](const Entry& entry) { return entry.Key.get(); });
    return found == m_container.end() ? nullptr : &*found;
}

IJsonObject* JSONDictionary::Get(const IJsonObject* key) const {
    const Entry* const entry = Find(key);
    return entry ? entry->Value.get() : nullptr;
}

void JSONDictionary::EncodeHeader(std::string& builder) {
    builder.append("{").append(TokenDictionaryKey).append(":").append(TokenDictionaryValue);
}

void JSONDictionary::Encode(std::string& builder) const {
    EncodeHeader(builder);
    for (const Entry& entry : m_container) {
        builder.append(", ");
        entry.Key->Encode(builder);
        builder.push_back(':');
        EncodeNode(entry.Value.get(), builder);
    }
    builder.push_back('}');
}

JSONPtr<IJsonObject> JSONDictionary::Clone() const {
    JSONPtr<JSONDictionary> copy = Spawn();
    for (const Entry& entry : m_container) copy->Add(entry.Key->Clone(), CloneNode(entry.Value.get()));
    return copy;
}

} // namespace Zephrun
