#include "core/json/JSONHashtable.h"

#include "core/Platform.h"
#include "platform/Errors.h"
#include "platform/json/JsonText.h"

namespace Zephrun {

namespace {

// Below this member count, a linear search is the fastest way to find a key.
constexpr std::size_t linearSearchLimit = 16;

} // namespace

void JSONHashtable::Add(std::string key, JSONPtr<IJsonObject> value) {
    if (Find(key)) throw DuplicateKeyError("The JSON object already has the key \"" + key + "\"");
    m_container.push_back({std::move(key), std::move(value)});
    if (m_container.size() < linearSearchLimit) return;
    for (std::size_t i = m_indices.size(); i < m_container.size(); ++i)
        m_indices.emplace(m_container[i].Key, i);
}

IJsonObject* JSONHashtable::Get(std::string_view key) const {
    const Member* const member = Find(key);
    return member ? member->Value.get() : nullptr;
}

const JSONHashtable::Member* JSONHashtable::Find(std::string_view key) const {
    if (!m_indices.empty()) {
        const auto found = m_indices.find(std::string(key));
        return found == m_indices.end() ? nullptr : &m_container[found->second];
    }
    const auto found = std::ranges::find(m_container, key, &Member::Key);
    return found == m_container.end() ? nullptr : &*found;
}

void JSONHashtable::Reset() {
    m_container.clear();
    m_indices.clear();
}

void JSONHashtable::Encode(std::string& builder) const {
    builder.push_back('{');
    for (const Member& member : m_container) {
        if (&member != &m_container.front()) builder.append(", ");
        AppendQuoted(builder, member.Key);
        builder.push_back(':');
        EncodeNode(member.Value.get(), builder);
    }
    builder.push_back('}');
}

JSONPtr<IJsonObject> JSONHashtable::Clone() const {
    JSONPtr<JSONHashtable> copy = Spawn();
    for (const Member& member : m_container) copy->Add(member.Key, CloneNode(member.Value.get()));
    return copy;
}

} // namespace Zephrun
