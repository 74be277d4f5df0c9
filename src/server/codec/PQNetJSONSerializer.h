#pragma once

#include "server/codec/PQNetObjectMap.h"

namespace Zephrun {

// Encodes and decodes the game server's JSON. The output is strict JSON in plain ASCII; parsing is lenient.
class PQNetJSONSerializer {
public:
    static std::string Encode(const PQNetObjectMap& map);

    // Tolerates missing or extra commas and ignores anything after the first value. A top-level array or
    // string returns an empty map. Any other non-object value, a syntax error, or a text that would take too
    // much memory returns nullopt.
    static std::optional<PQNetObjectMap> Decode(std::string_view text);
};

} // namespace Zephrun
