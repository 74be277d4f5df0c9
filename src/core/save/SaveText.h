#pragma once

#include "core/save/PQPropertyList.h"

namespace Zephrun {

// A save as plain text. Its lines are the client version, the number of properties, and for each of them the
// key and the value.
class SaveText {
public:
    static std::string Write(const PQPropertyList& properties, int32_t clientVersion);
    // False when the text is damaged or of another client version; the list then holds anything.
    static bool Read(std::string_view text, int32_t clientVersion, PQPropertyList& properties);
};

} // namespace Zephrun
