/*
 * Helps to test types that are described by tables of members. FillValue() walks a type's
 * description recursively and writes through untyped pointers, while ExpectWholeTable() rebuilds
 * the layout of a record from its listed members, so that an unlisted one shows up as a hole
 * between offsets or at the end.
 */
#pragma once

#include "core/Platform.h"
#include "platform/text/DateTime.h"

#include <gtest/gtest.h>
#include <map>

// Changes every number, string and date in a value, and fills every list, map and optional.
inline void FillValue(const platform::ValueType& type, void* value, int& next) {
    using Kind = platform::ValueType::Kind;
    // Takes the type to write from the argument, so each case must pass exactly the field's type;
    // hence int32_t{next}.
    const auto set = [&](auto content) { *static_cast<decltype(content)*>(value) = std::move(content); };
    // Containers count too, and the caller's counter goes on, so neighbouring numbers differ.
    ++next;
    switch (type.ValueKind) {
    case Kind::Bool:
        return set(true);
    case Kind::Int32:
        return set(int32_t{next});
    case Kind::Int64:
        // Needs more than 32 bits, so narrowing on the way would change it.
        return set((int64_t{1} << 40) + next);
    case Kind::Float:
        return set(static_cast<float>(next) + 0.5f);
    case Kind::Text:
        return set("text " + std::to_string(next));
    case Kind::Enum:
        return void(std::memcpy(value, &type.Members().Members().back().Value, type.Size));
    case Kind::Optional:
        return FillValue(*type.Optional->Element, type.Optional->Make(value), next);
    case Kind::List:
        type.List->Resize(value, 3);
        for (std::size_t i = 0; i < 3; ++i) FillValue(*type.List->Element, type.List->At(value, i), next);
        return;
    case Kind::Map:
        for (const char* key : {"a", "b"}) FillValue(*type.Map->Element, type.Map->At(value, key), next);
        return;
    case Kind::Record:
        for (const platform::Member& member : type.Class().Members())
            FillValue(*member.Field, member.FieldOf(value), next);
        return;
    default:
        // ASSERT_EQ returns from the function when it fails, so set() isn't reached with another
        // type.
        ASSERT_EQ(&type, &platform::valueType<platform::DateTime>) << "cannot fill a " << type.Tag->Name;
        set(platform::DateTime(platform::TimeSpan(next), platform::DateTime::Kind::Utc));
    }
}

// Fails when a record has a member that its table does not list. `begin` is the offset of the first
// member after those of the base class.
template <class Record>
void ExpectWholeTable(std::size_t begin = 0) {
    Record record;
    std::map<std::size_t, platform::Member> members; // by their offsets
    for (const platform::Member& member : Record::s_record.Members()) {
        const auto* const address = static_cast<std::byte*>(member.FieldOf(&record));
        const bool isNew = members.emplace(address - reinterpret_cast<std::byte*>(&record), member).second;
        EXPECT_TRUE(isNew) << member.Name << " is listed twice";
    }
    std::size_t end = begin;
    // Rounds `end` up: 4 with an alignment of 8 gives (4 + 7) / 8 * 8 = 8, so padding isn't taken
    // for a missing member.
    const auto align = [&](std::size_t alignment) { return (end + alignment - 1) / alignment * alignment; };
    for (const auto& [offset, member] : members) {
        EXPECT_EQ(offset, align(member.Field->Alignment))
            << "a member before " << member.Name << " is not listed";
        end = offset + member.Field->Size;
    }
    EXPECT_EQ(align(alignof(Record)), sizeof(Record)) << "the last member is not listed";
}
