#pragma once

#include <cstdint>
#include <string_view>

#include "core/text/PQCRC32.h"

namespace Zephrun {

// Names one text of the language table. The value is the hash of the name that the table uses. These are the
// names that code uses; data files may use every name of the table.
enum class LanguageStringIdentifier : int32_t {
    None = 0,
#define TEXT(name) name = PQCRC32::GenerateInt(#name),
#define TEXT_AS(name, tableName) name = PQCRC32::GenerateInt(tableName),
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
};

} // namespace Zephrun
