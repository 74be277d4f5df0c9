#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Instantiates the characters of the line-up and hands them to the team. The line-up is the player's own
// team, or the fixed one of an event. The static operations also work in a scene without the loader.
class CharacterLoader : public MonoSingleton<CharacterLoader> {
    REFLECTED
public:
    using LineUp = std::array<CharacterDefines::Type, CharacterDefines::MaxLoadedCharacters>;
    enum class ModelType { Full = 0, SideRunner = 1 };
    struct LoadedCharacterData {
        CharacterDefines::Type m_character = CharacterDefines::Type::None;
        Ref<Object> m_object;
        ModelType m_modelType = ModelType::Full;
    };
    using LoadedCharacters = std::array<LoadedCharacterData, CharacterDefines::MaxLoadedCharacters>;

    // --- Choosing the line-up ---

    // The next loading replaces every character.
    static void SetRegularCharacterLineUp();
    // The next loading keeps the characters that still fit.
    static void SetSpecialCharacterLineUp(const LineUp& types);
    // Gives a profile without a team its first runner.
    static void SetupDefault();
    static void SetupFTUETeam();

    // The character in a slot of the line-up.
    static CharacterDefines::Type PendingCharacter(int slot);
    // The number of characters in the player's own team.
    static int PendingTeamSize();
    bool SpecialLineUp() const { return m_specialLineUp; }
    void SetSpecialLineUp(bool special) { m_specialLineUp = special; }
    const LineUp& GetSpecialSetupSlots() const { return m_specialCharacterSlots; }

    // --- Loading ---

    // Raises "CharacterLoadingComplete" before it returns.
    void PerformCharacterLoading();
    void UpdateCharacters() { PerformCharacterLoading(); }
    // Reads both models of every loaded member, so that a team swap only copies them.
    void PreloadModels() const;
    int LoadedTeamSize() const;
    static bool ContainsRepeatedCharacters(const LoadedCharacters& records);
    // The path of the full model. The paths of the other resources add a suffix to it.
    static std::string ResourcePath(CharacterDefines::Type type);

private:
    static LoadedCharacterData LoadCharacter(CharacterDefines::Type type, ModelType modelType);
    LoadedCharacterData ReuseOrLoadCharacter(CharacterDefines::Type type, ModelType modelType);
    LoadedCharacterData LoadSubstituteRunner();
    CharacterDefines::Type CharacterForLane(int slot) const;
    void DestroyCharacterInSlot(int slot);

    bool m_specialLineUp = false;
    LoadedCharacters m_currentCharacters;
    LineUp m_specialCharacterSlots{};
};

} // namespace Zephrun
