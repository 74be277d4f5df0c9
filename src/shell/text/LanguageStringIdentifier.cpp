#include "shell/text/LanguageStringIdentifier.h"

#include "platform/data/Resources.h"
#include "platform/reflection/Enumeration.h"
#include "shell/text/PQStrings.h"

namespace platform {

const Enumeration& MembersOf(EnumTag<Zephrun::LanguageStringIdentifier>) {
    static const Enumeration namesInCode(std::to_array<Enumeration::Member>({
        {"None", 0},
#define TEXT(name) TEXT_AS(name, #name)
#define TEXT_AS(name, tableName) {#name, Zephrun::PQCRC32::GenerateInt(tableName)},
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
    }));
    // Unlike Load, this reports a broken table itself, and not each text that a data file names.
    const auto table = std::static_pointer_cast<Zephrun::PQStrings>(
        Resources::Read(Zephrun::PQStrings::s_class, "Language Strings/Strings_Chinese_Simplified"));
    return table ? table->Identifiers(namesInCode) : namesInCode;
}

} // namespace platform
