#include "server/abtests/ABFileParser.h"

#include "platform/crypto/Aes128.h"
#include "platform/files/SettingsFile.h"
#include "server/codec/PQNetJSONSerializer.h"

#include <limits>

namespace Zephrun {

using namespace platform;

namespace {

std::string ABTestKey() { return SettingsFile::Get("abTest.key"); }

Aes128 ABTestCipher() { return Aes128(ABTestKey(), SettingsFile::Get("save.initialisationVector")); }

// Each Read function returns false if the value is invalid. A missing or null text is valid.

bool ReadText(const PQNetObjectMap& map, std::string_view name, std::optional<std::string>& text) {
    const PQNetValue* const value = map.Find(name);
    if (!value || value->IsNull()) return true;
    const auto* const found = value->As<std::string>();
    if (found) text = *found;
    return found != nullptr;
}

bool ReadProperty(const PQNetValue& value, ABTesting::PropertyOverride& abProperty) {
    const auto* const map = value.As<PQNetObjectMap>();
    if (!map || !ReadText(*map, "value", abProperty.m_value) ||
        !ReadText(*map, "expiredValue", abProperty.m_expiredValue))
        return false;
    const PQNetValue* const end = map->Find("endTime");
    if (!end) return true;
    const auto* const text = end->As<std::string>();
    if (text) abProperty.m_endTime = DateTime::Parse(*text, ABFileParser::EndTimeFormat);
    return abProperty.m_endTime.has_value();
}

bool ReadComponent(const PQNetValue& value, ABTesting::ABComponent& component) {
    const auto* const map = value.As<PQNetObjectMap>();
    if (!map) return false;
    for (const auto& [name, member] : map->Members()) {
        if (name == "component_type") {
            const auto* const type = member.As<std::string>();
            if (!type) return false;
            component.m_componentType = *type;
        } else if (name == "component_index") {
            const auto* const index = member.As<int64_t>();
            if (!index || *index < 0 || *index > std::numeric_limits<int32_t>::max()) return false;
            component.m_componentIndex = static_cast<int32_t>(*index);
        } else if (!ReadProperty(member, component.m_properties.emplace_back(name))) {
            return false;
        }
    }
    return true;
}

bool ReadObject(const PQNetValue& value, ABTesting::ABObject& object) {
    const auto* const map = value.As<PQNetObjectMap>();
    return map && std::ranges::all_of(map->Members(), [&](const PQNetObjectMap::Member& member) {
               return ReadComponent(member.Value, object.m_components.emplace_back());
           });
}

} // namespace

bool ABFileParser::HasKey() { return !ABTestKey().empty(); }

std::optional<ABTesting::Overrides> ABFileParser::ParseABTestFile(std::string_view bytes) {
    const std::optional<std::string> text = DecryptABTest(bytes);
    return text && !text->empty() ? ParseUnencryptedABTestFile(*text) : std::nullopt;
}

std::optional<ABTesting::Overrides> ABFileParser::ParseUnencryptedABTestFile(std::string_view text) {
    ABTesting::Overrides objects;
    const std::optional<PQNetObjectMap> map = PQNetJSONSerializer::Decode(text);
    if (!map) return objects;
    for (const auto& [identifier, value] : map->Members()) {
        if (!ReadObject(value, objects.emplace_back(identifier))) return {};
    }
    return objects;
}

std::optional<std::string> ABFileParser::DecryptABTest(std::string_view bytes) {
    return HasKey() ? ABTestCipher().Decrypt(bytes) : std::nullopt;
}

std::string ABFileParser::EncryptABTest(std::string_view text) { return ABTestCipher().Encrypt(text); }

} // namespace Zephrun
