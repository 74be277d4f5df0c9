#include "profile/PlayerStateDictionary.h"

#include "core/log/PQOutput.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "profile/PlayerState.h"

#include <cmath>
#include <cstring>

namespace Zephrun {

namespace {

using Kind = ValueType::Kind;

// Paths are untrusted input and a list grows to fit the index in a path, so the index is limited. The game
// writes at least one pair for each element, so a few pairs cannot belong to a long list.
int32_t MaxIndex(const PlayerStateDictionary::Dictionary& pairs) {
    constexpr std::size_t longestList = 10'000;
    constexpr std::size_t gaps = 10;
    return static_cast<int32_t>(std::min(pairs.size() + gaps, longestList));
}

constexpr std::string_view SlotStart = "[";
constexpr std::string_view ItemStart = ".Item[";

bool IsDate(const ValueType& type) { return &type == &valueType<DateTime>; }
bool IsSlots(const ValueType& type) { return &type == &valueType<SlotArray>; }

// --- Values to strings ---

std::string ToPlainText(const ValueType& type, const void* value) {
    DigitBuffer digits;
    switch (type.ValueKind) {
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::Bool:
        return ToText(*static_cast<const bool*>(value));
    case Kind::Int32:
        return std::string(ToDigits(*static_cast<const int32_t*>(value), digits));
    case Kind::Enum: {
        int32_t number;
        std::memcpy(&number, value, sizeof(number));
        return std::string(ToDigits(number, digits));
    }
    case Kind::Int64:
        return std::string(ToDigits(*static_cast<const int64_t*>(value), digits));
    case Kind::Float:
        return ToText(*static_cast<const float*>(value));
    case Kind::Double:
        return ToText(*static_cast<const double*>(value));
    default:
        return std::string(ToDigits(static_cast<const DateTime*>(value)->ToPacked(), digits));
    }
}

// Adds values to a dictionary recursively. Each method restores m_path before it returns.
class Flattener {
public:
    explicit Flattener(PlayerStateDictionary::Dictionary& dictionary) : m_dictionary(dictionary) {}

    void AddRecord(const ClassInfo& recordClass, const void* record) {
        for (const Member& member : recordClass.Members()) {
            const std::string_view separator = m_path.empty() ? "" : ".";
            AddAt({separator, member.Name}, *member.Field, member.FieldOf(const_cast<void*>(record)));
        }
    }

private:
    void AddAt(std::initializer_list<std::string_view> step, const ValueType& type, const void* value) {
        const std::size_t length = m_path.size();
        for (const std::string_view part : step) m_path.append(part);
        Add(type, value);
        m_path.resize(length);
    }

    void Add(const ValueType& type, const void* value) {
        if (type.Optional) {
            if (const void* present = type.Optional->Get(value)) Add(*type.Optional->Element, present);
        } else if (type.ValueKind == Kind::Record) {
            AddRecord(type.Class(), value);
        } else if (type.List) {
            DigitBuffer digits;
            for (std::size_t i = 0; i < type.List->Size(value); ++i) {
                AddAt({IsSlots(type) ? SlotStart : ItemStart, ToDigits(static_cast<int64_t>(i), digits), "]"},
                      *type.List->Element, type.List->At(const_cast<void*>(value), i));
            }
        } else if (type.Map) {
            type.Map->VisitAll(value, [&](std::string_view key, const void* entry) {
                AddAt({ItemStart, key, "]"}, *type.Map->Element, entry);
            });
        } else {
            m_dictionary.insert_or_assign(m_path, ToPlainText(type, value));
        }
    }

    PlayerStateDictionary::Dictionary& m_dictionary;
    std::string m_path;
};

// --- Strings to values ---

// A value in a profile. If Address is null, only its type is known.
struct ValueRef {
    const ValueType* Type = nullptr;
    void* Address = nullptr;
};

// The next three functions consume one step of the path. They return an empty ValueRef if it is invalid.

ValueRef ResolveMember(const ClassInfo& recordClass, void* record, std::string_view& path) {
    const std::size_t end = std::min(path.find_first_of(".["), path.size());
    const Member* member = recordClass.FindField(path.substr(0, end));
    path.remove_prefix(end);
    if (!member) return {};
    return {member->Field, record ? member->FieldOf(record) : nullptr};
}

ValueRef ResolveElement(const ValueRef& list, std::string_view& path, int32_t maxIndex) {
    const std::string_view start = IsSlots(*list.Type) ? SlotStart : ItemStart;
    const std::size_t end = path.find(']');
    if (!path.starts_with(start) || end == path.npos) return {};
    const std::optional<int32_t> index = ParseNumber<int32_t>(path.substr(start.size(), end - start.size()));
    path.remove_prefix(end + 1);
    if (!index || *index < 0 || *index > maxIndex) return {};

    const ValueType::ListAccess& access = *list.Type->List;
    if (!list.Address) return {access.Element};
    const auto position = static_cast<std::size_t>(*index);
    if (position >= access.Size(list.Address)) access.Resize(list.Address, position + 1);
    return {access.Element, access.At(list.Address, position)};
}

ValueRef ResolveEntry(const ValueRef& map, std::string_view& path) {
    // No bracket follows the key of a plain value, so searching from the end lets it contain any character.
    const bool isRecord = map.Type->Map->Element->ValueKind == Kind::Record;
    const std::size_t end = isRecord ? path.find(']') : path.rfind(']');
    if (!path.starts_with(ItemStart) || end == path.npos) return {};
    const std::string_view key = path.substr(ItemStart.size(), end - ItemStart.size());
    path.remove_prefix(end + 1);
    return {map.Type->Map->Element, map.Address ? map.Type->Map->At(map.Address, key) : nullptr};
}

// Resolves a path. If `record` is not null, lists and maps grow to contain the target. `listElement` receives
// the path of the innermost list element that contains the target, or stays empty.
ValueRef Follow(void* record, std::string_view path, int32_t maxIndex,
                std::string_view* listElement = nullptr) {
    std::string_view rest = path;
    ValueRef position = ResolveMember(PlayerState::s_record, record, rest);
    while (position.Type && !rest.empty()) {
        const ValueType& type = *position.Type;
        if (type.List) {
            position = ResolveElement(position, rest, maxIndex);
            if (listElement) *listElement = path.substr(0, path.size() - rest.size());
        } else if (type.Map) {
            position = ResolveEntry(position, rest);
        } else if (type.ValueKind == Kind::Record && rest.starts_with('.')) {
            rest.remove_prefix(1);
            position = ResolveMember(type.Class(), position.Address, rest);
        } else {
            return {};
        }
    }
    return position;
}

// An index that is too large is a damaged value, not an unknown one.
bool IsKnown(std::string_view path, std::string_view* listElement = nullptr) {
    return Follow(nullptr, path, std::numeric_limits<int32_t>::max(), listElement).Type;
}

bool HasKnownValueIn(const PlayerStateDictionary& dictionary, std::string_view element) {
    const PlayerStateDictionary::Dictionary& pairs = dictionary.getDictionary();
    for (auto pair = pairs.lower_bound(element); pair != pairs.end() && pair->first.starts_with(element);
         ++pair) {
        if (IsKnown(pair->first)) return true;
    }
    return false;
}

// Returns false if the string is not a valid value of the type.
bool ReadPlainText(std::string_view text, const ValueType& type, void* value) {
    if (type.Optional) return ReadPlainText(text, *type.Optional->Element, type.Optional->Make(value));
    if (IsDate(type)) {
        const std::optional<int64_t> packed = ParseNumber<int64_t>(text);
        if (packed) *static_cast<DateTime*>(value) = DateTime::FromPacked(*packed);
        return packed.has_value();
    }
    if (type.ValueKind == Kind::Enum) {
        const std::optional<int32_t> number = ParseNumber<int32_t>(text);
        // A newer version of the game can have more enumerators.
        if (number) std::memcpy(value, &*number, sizeof(*number));
        return number.has_value();
    }
    // "NaN" and "Infinity" parse, but would corrupt every score and volume calculated from them.
    if (type.ValueKind == Kind::Float)
        return type.Parse(text, value) && std::isfinite(*static_cast<float*>(value));
    return type.Parse && type.Parse(text, value);
}

} // namespace

PlayerStateDictionary PlayerStateDictionary::FromPlayerState(const PlayerState& playerState) {
    PlayerStateDictionary dictionary;
    Flattener(dictionary.m_dictionary).AddRecord(PlayerState::s_record, &playerState);
    return dictionary;
}

void PlayerStateDictionary::ToPlayerState(const PlayerStateDictionary& dictionary,
                                          PlayerState& playerStateToFill, bool logsErrors) {
    const int32_t maxIndex = MaxIndex(dictionary.m_dictionary);
    for (const auto& [path, text] : dictionary.m_dictionary) {
        // Resolve only the type first, so that a rejected pair does not grow any container.
        const ValueType* type = Follow(nullptr, path, maxIndex).Type;
        Value value;
        if (type) value.Make(*type);
        if (type && ReadPlainText(text, *type, value.Address()))
            type->Assign(Follow(&playerStateToFill, path, maxIndex).Address, value.Address());
        else if (type && logsErrors)
            PQOutput::LogError(Format("Skipping the profile path {0}: invalid value \"{1}\"", path, text));
        else if (logsErrors)
            PQOutput::Log(Format("Skipping the unknown profile path {0}", path));
    }
}

void PlayerStateDictionary::KeepUnknownValues(const PlayerStateDictionary& previous) {
    const PlayerStateDictionary edits = GetDifference_Edits(previous, *this);
    for (const PlayerStateDictionary& changes : {GetDifference_Additions(previous, *this), edits}) {
        for (const auto& pair : changes.m_dictionary) {
            if (!IsKnown(pair.first)) m_dictionary.erase(pair.first);
        }
    }
    const PlayerStateDictionary removals = GetDifference_Removals(previous, *this);
    for (const auto& pair : removals.m_dictionary) {
        std::string_view element;
        if (IsKnown(pair.first, &element)) continue;
        if (element.empty() || !(HasKnownValueIn(removals, element) || HasKnownValueIn(edits, element)))
            m_dictionary.insert(pair);
    }
}

} // namespace Zephrun
