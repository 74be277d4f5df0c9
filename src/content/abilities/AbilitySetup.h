#pragma once

#include "platform/reflection/Describe.h"
#include "shell/CharacterDefines.h"

#include <algorithm>
#include <optional>

namespace Zephrun {

class PQLanguageStrings;

// Gives a signature ability to one character. An ability's controller has a list of these, or of a subclass
// with the ability's tuning.
struct AbilitySetup {
    REFLECTED_RECORD
    // Returns false and keeps the old name if the id is not an identifier.
    bool UpdateStrings(const PQLanguageStrings& languageStrings);
    std::string LocalisedName() const;

    // Returns the character's first enabled setup, or null.
    template <class Setup>
    static const Setup* FindEnabled(const std::vector<Setup>& setups, CharacterDefines::Type character) {
        const auto found = std::ranges::find_if(setups, [character](const Setup& setup) {
            return setup.m_enabled && setup.m_character == character;
        });
        return found == setups.end() ? nullptr : &*found;
    }
    // The localised name of the ability, if the character has it.
    template <class Setup>
    static std::optional<std::string> FindName(const std::vector<Setup>& setups,
                                               CharacterDefines::Type character) {
        const Setup* setup = FindEnabled(setups, character);
        return setup ? std::optional(setup->LocalisedName()) : std::nullopt;
    }

    bool m_enabled = true;
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    std::string m_abilityNameStringID; // the name of a LanguageStringIdentifier
    std::string m_abilityName;
};

} // namespace Zephrun
