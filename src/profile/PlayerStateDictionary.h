#pragma once

#include "server/records/PlayerStateRecords.h"

#include <map>

namespace Zephrun {

class PlayerState;

// A profile flattened into a map from the path of each value to its string form. Profiles are saved and
// exchanged with the game server in this form. Example paths:
//
//     Rings                                        a field of the profile
//     LastClaimDate.CurrentTime                    a field of a nested record
//     CharacterSlots[1]                            a slot
//     SpriteInventoryState.Item[0].Sprite.Name     a field of a list element
//     CharacterStates.Item[Velko].UpgradableLevel  a field of a map entry
class PlayerStateDictionary {
public:
    using Dictionary = std::map<std::string, std::string, std::less<>>;

    static PlayerStateDictionary FromPlayerState(const PlayerState& playerState);
    // Skips pairs with an unknown path or an invalid value, and applies the rest.
    static void ToPlayerState(const PlayerStateDictionary& dictionary, PlayerState& playerStateToFill,
                              bool logsErrors = true);

    // Returns the entries of `to` whose keys are not in `from`.
    static PlayerStateDictionary GetDifference_Additions(const PlayerStateDictionary& from,
                                                         const PlayerStateDictionary& to);
    // Returns the entries of `from` whose keys are not in `to`.
    static PlayerStateDictionary GetDifference_Removals(const PlayerStateDictionary& from,
                                                        const PlayerStateDictionary& to) {
        return GetDifference_Additions(to, from);
    }
    // Returns the entries of `to` that have a different value in `from`.
    static PlayerStateDictionary GetDifference_Edits(const PlayerStateDictionary& from,
                                                     const PlayerStateDictionary& to);

    // Takes over the values of `previous` that this version of the game does not know, because a newer
    // version has stored them. In a list such a value belongs to its element, and is dropped if the element
    // changes.
    void KeepUnknownValues(const PlayerStateDictionary& previous);
    // Additions apply only to missing keys; removals and updates apply only to existing keys.
    void ApplyTransaction(const PlayerStateDataTransaction& transaction);

    static PlayerStateDataPairArray ToPlayerStateDataDictionary(const PlayerStateDictionary& dictionary);
    // If a key occurs more than once, the last pair wins.
    static PlayerStateDictionary FromPlayerStateDataDictionary(const PlayerStateDataPairArray& pairs);

    // Returns an empty string if the key is missing.
    std::string ExtractData(std::string_view key) const;
    bool HasContents() const { return !m_dictionary.empty(); }
    const Dictionary& getDictionary() const { return m_dictionary; }

    friend bool operator==(const PlayerStateDictionary&, const PlayerStateDictionary&) = default;

private:
    Dictionary m_dictionary;
};

} // namespace Zephrun
