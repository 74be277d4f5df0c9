#pragma once

#include "server/codec/PQNetObjectMap.h"

#include <span>

namespace Zephrun {

// Encodes and decodes the game server's JSON. The output is strict JSON in plain ASCII; parsing is lenient.
class PQNetJSONSerializer {
public:
    static std::string Encode(const PQNetObjectMap& map);

    // Tolerates missing or extra commas and ignores anything after the first value. A top-level array or
    // string returns an empty map. Any other non-object value, a syntax error, or a text that would take too
    // much memory returns nullopt.
    static std::optional<PQNetObjectMap> Decode(std::string_view text);
    // Non-ASCII bytes are read as question marks.
    static std::optional<PQNetObjectMap> Decode(std::span<const std::byte> bytes);
    // Fills an existing record with the members that the text has. Leaves it alone if the text does not
    // parse.
    template <class Record>
    static void Decode(Record& instance, std::string_view text) {
        if (const std::optional<PQNetObjectMap> map = Decode(text))
            map->FillRecord(Record::s_record, &instance);
    }

    // Returns true for a number, and for a string that holds one.
    static bool IsNumeric(const PQNetValue& value);
};

} // namespace Zephrun
