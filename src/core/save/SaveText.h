#pragma once

#include "core/save/PQPropertyList.h"

namespace Zephrun {

// Converts a save to and from plain text. The lines are the client version, the number of properties, and
// then the key and the value of each property.
class SaveText {
public:
    static void Append(const PQPropertyList& properties, int32_t clientVersion, std::string& text);
    // Returns false if the text is damaged or of another client version. The list is then unspecified.
    static bool Read(std::string_view text, int32_t clientVersion, PQPropertyList& properties);
};

} // namespace Zephrun
