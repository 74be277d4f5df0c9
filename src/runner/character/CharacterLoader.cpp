/*
 * Turns a line-up into character objects and passes them to the team. The line-up setters only
 * record which characters are wanted; PerformCharacterLoading then compares that with
 * m_currentCharacters, destroys what no longer fits, reuses or loads the rest and fills the team's
 * slots. The team's own slot types take precedence over the line-up, so a new line-up takes effect
 * because the setters reset those types first. The character in the lane of laneSelection gets the
 * full model, and the others get the side-runner model.
 */
#include "runner/character/CharacterLoader.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/data/Resources.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/Team.h"
#include "screens/team/TeamSwapInformation.h"

namespace Zephrun {
namespace {

constexpr int runningSlot = 1;
constexpr CharacterDefines::Type firstCharacter = CharacterDefines::Type::Velko;

CharacterDefines::Type CharacterInProfileSlot(int slot) {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
}

std::string ModelPath(CharacterDefines::Type type, CharacterLoader::ModelType modelType) {
    return CharacterLoader::ResourcePath(type) +
           (modelType == CharacterLoader::ModelType::SideRunner ? "_SideRunner" : "");
}

} // namespace

DESCRIBE(CharacterLoader, MonoSingleton<CharacterLoader>)

// --- Choosing the line-up ---

void CharacterLoader::SetRegularCharacterLineUp() {
    if (IsNull()) return;
    Instance()->m_specialLineUp = false;
    Team::Instance()->ResetCurrentCharacters();
    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot) {
        // Clears the type but keeps the object. The record can then no longer be reused, and the
        // next loading still destroys the object.
        Instance()->m_currentCharacters[slot].m_character = CharacterDefines::Type::None;
        TeamSwapInformation::UpdateTeam(slot, CharacterInProfileSlot(slot));
    }
}

void CharacterLoader::SetSpecialCharacterLineUp(const LineUp& types) {
    if (IsNull()) return;
    Team::Instance()->ResetCurrentCharacters();
    Instance()->m_specialLineUp = true;
    Instance()->m_specialCharacterSlots = types;
    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot)
        TeamSwapInformation::UpdateTeam(slot, types[slot]);
}

void CharacterLoader::SetupDefault() {
    if (IsNull()) return;
    // The size is that of the profile's team even when a special line-up is set, so an empty
    // profile gets its first team in either case.
    if (PendingTeamSize() == 0) SetupFTUETeam();
    if (!Instance()->m_specialLineUp) Team::Instance()->laneSelection = runningSlot;
}

void CharacterLoader::SetupFTUETeam() {
    constexpr LineUp team{CharacterDefines::Type::None, firstCharacter, CharacterDefines::Type::None};
    PlayerStateWriter writer("Setting initial team roster");
    writer.PlayerState.SetCharacterSlots(team);
    writer.Dispose();
}

CharacterDefines::Type CharacterLoader::PendingCharacter(int slot) {
    // Without a loader the answer comes from the profile, and without a profile it is None.
    const bool isSpecial = NotNull() && Instance()->m_specialLineUp;
    return isSpecial ? Instance()->m_specialCharacterSlots[slot] : CharacterInProfileSlot(slot);
}

int CharacterLoader::PendingTeamSize() {
    int size = 0;
    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot)
        size += CharacterInProfileSlot(slot) != CharacterDefines::Type::None;
    return size;
}

// --- Loading ---

void CharacterLoader::PerformCharacterLoading() {
    Team& team = *Team::Instance();
    // Must come before any destruction: the dummy may be a child of the running character and
    // would be destroyed with it.
    team.retrieveCameraDummy();
    // During a team swap this is the chosen lane, whose character has not yet moved to the middle.
    // After a reset the team's types are None, and the middle slot of the line-up decides.
    CharacterDefines::Type selected =
        team.GetCharacterType(static_cast<TrackPiece::Lane>(team.laneSelection));
    if (selected == CharacterDefines::Type::None) selected = PendingCharacter(runningSlot);
    const auto modelFor = [&](CharacterDefines::Type type) {
        return type == selected ? ModelType::Full : ModelType::SideRunner;
    };

    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot) {
        const LoadedCharacterData& record = m_currentCharacters[slot];
        // Take three different characters still in line-up order, with laneSelection changed from
        // 1 to 2. Slot 1 holds a full model that must become a side runner, and slot 2 the
        // reverse, so both are destroyed. Slot 0 is kept.
        if (record.m_character != PendingCharacter(slot) ||
            record.m_modelType != modelFor(record.m_character))
            DestroyCharacterInSlot(slot);
    }
    LoadedCharacters loaded;
    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot) {
        const CharacterDefines::Type type = CharacterForLane(slot);
        if (type != CharacterDefines::Type::None) loaded[slot] = ReuseOrLoadCharacter(type, modelFor(type));
    }
    if (!loaded[runningSlot].m_object) loaded[runningSlot] = LoadSubstituteRunner();
    // What is left was not reused, such as the member of a slot that has been emptied.
    for (int slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot) DestroyCharacterInSlot(slot);
    m_currentCharacters = loaded;

    team.InitialiseCharacters({loaded[0].m_object.Get(), loaded[1].m_object.Get(), loaded[2].m_object.Get()},
                              {loaded[0].m_character, loaded[1].m_character, loaded[2].m_character});
    // Raised last, so that listeners already find the new members in the team.
    PQEventDispatch::GenerateEvent(EventNames::CharacterLoadingComplete);
}

void CharacterLoader::PreloadModels() const {
    for (const LoadedCharacterData& record : m_currentCharacters) {
        if (record.m_character == CharacterDefines::Type::None) continue;
        // A swap can turn a side runner into the runner and the reverse, so either model may be
        // needed.
        for (const ModelType modelType : {ModelType::Full, ModelType::SideRunner})
            Resources::LoadObject(ModelPath(record.m_character, modelType));
    }
}

// During a run the team's own order holds, because team swaps have changed it.
CharacterDefines::Type CharacterLoader::CharacterForLane(int slot) const {
    const CharacterDefines::Type inTeam =
        Team::Instance()->GetCharacterType(static_cast<TrackPiece::Lane>(slot));
    return inTeam == CharacterDefines::Type::None ? PendingCharacter(slot) : inTeam;
}

CharacterLoader::LoadedCharacterData CharacterLoader::ReuseOrLoadCharacter(CharacterDefines::Type type,
                                                                           ModelType modelType) {
    const auto kept = std::ranges::find(m_currentCharacters, type, &LoadedCharacterData::m_character);
    // Moving the record out leaves an empty one behind. A character that appears twice therefore
    // cannot get the same object twice, and the final clean-up in PerformCharacterLoading does not
    // destroy an object that is still in use.
    return kept != m_currentCharacters.end() ? std::exchange(*kept, {}) : LoadCharacter(type, modelType);
}

CharacterLoader::LoadedCharacterData CharacterLoader::LoadCharacter(CharacterDefines::Type type,
                                                                    ModelType modelType) {
    const std::string path = ModelPath(type, modelType);
    if (const Object* model = Resources::LoadObject(path)) {
        Object& character = model->Copy(&Team::Instance()->Owner());
        character.PrepareSubtree();
        return {type, &character, modelType};
    }
    PQOutput::LogError(Format("The character {0} has no model: \"{1}\" is missing", EnumName(type), path));
    return {};
}

// No run can start without a character in the middle.
CharacterLoader::LoadedCharacterData CharacterLoader::LoadSubstituteRunner() {
    const CharacterDefines::Type wanted = CharacterForLane(runningSlot);
    PQOutput::LogError(wanted == CharacterDefines::Type::None,
                       "The line-up has no character in the middle slot, so Velko runs");
    // If Velko itself was wanted and could not be loaded, trying it again would not help, so Fenlo
    // runs. If the substitute fails too, the record stays empty and the team leaves its middle
    // slot unchanged.
    return LoadCharacter(wanted == firstCharacter ? CharacterDefines::Type::Fenlo : firstCharacter,
                         ModelType::Full);
}

std::string CharacterLoader::ResourcePath(CharacterDefines::Type type) {
    if (type == CharacterDefines::Type::None) return "Characters/None";
    return "Characters/" + CharacterDefines::GetProductName(type) + "/" +
           CharacterDefines::GetSceneName(type);
}

void CharacterLoader::DestroyCharacterInSlot(int slot) {
    // The type is not checked, because a record can have an object although its type is None.
    Object::Destroy(std::exchange(m_currentCharacters[slot], {}).m_object.Get());
}

// Counts types, not objects: after SetRegularCharacterLineUp the result is 0 until the next
// loading, although the old objects may still exist.
int CharacterLoader::LoadedTeamSize() const {
    return static_cast<int>(std::ranges::count_if(m_currentCharacters, [](const LoadedCharacterData& record) {
        return record.m_character != CharacterDefines::Type::None;
    }));
}

// Empty slots are not repeats: two slots with None give false, while the same character in slots 0
// and 2 gives true.
bool CharacterLoader::ContainsRepeatedCharacters(const LoadedCharacters& records) {
    return std::ranges::any_of(records, [&](const LoadedCharacterData& record) {
        return record.m_character != CharacterDefines::Type::None &&
               std::ranges::count(records, record.m_character, &LoadedCharacterData::m_character) > 1;
    });
}

} // namespace Zephrun
