#pragma once

#include "server/codec/PQNetObjectMap.h"

namespace Zephrun {

// The JSON of the game server: strict in what is written, which is plain ASCII, and lenient in what is read.
class PQNetJSONSerializer {
public:
    static std::string Encode(const PQNetObjectMap& map);

    // Commas may be missing or too many, and what follows the first value does not count. None when the text
    // does not parse. An array or a text gives an empty map, any other value none.
    static std::optional<PQNetObjectMap> Decode(std::string_view text);
};

} // namespace Zephrun
