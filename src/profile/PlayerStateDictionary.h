#pragma once

#include "server/records/PlayerStateRecords.h"

#include <map>

namespace Zephrun {

class PlayerState;

// A profile as texts: the path of each value, and its text. The save keeps profiles in this form, and the
// game server gets and sends them so.
//
//     Rings                                        a value of the profile
//     LastClaimDate.CurrentTime                    a value of a record in it
//     CharacterSlots[1]                            of a slot
//     SpriteInventoryState.Item[0].Sprite.Name     of an element of a list
//     CharacterStates.Item[Velko].UpgradableLevel  of an entry of a map
class PlayerStateDictionary {
public:
    using Dictionary = std::map<std::string, std::string, std::less<>>;

    static PlayerStateDictionary FromPlayerState(const PlayerState& playerState);
    // A pair that names nothing, or whose text does not fit, is left out; the others count.
    static void ToPlayerState(const PlayerStateDictionary& dictionary, PlayerState& playerStateToFill);

    // The entries of `to` that `from` lacks.
    static PlayerStateDictionary GetDifference_Additions(const PlayerStateDictionary& from,
                                                         const PlayerStateDictionary& to);
    // The entries of `from` that `to` lacks.
    static PlayerStateDictionary GetDifference_Removals(const PlayerStateDictionary& from,
                                                        const PlayerStateDictionary& to) {
        return GetDifference_Additions(to, from);
    }
    // The entries that both have with different texts, with those of `to`.
    static PlayerStateDictionary GetDifference_Edits(const PlayerStateDictionary& from,
                                                     const PlayerStateDictionary& to);

    // Adds what is new, takes away what is there, and changes what is there; nothing else.
    void ApplyTransaction(const PlayerStateDataTransaction& transaction);

    static PlayerStateDataPairArray ToPlayerStateDataDictionary(const PlayerStateDictionary& dictionary);
    // Of several pairs with one key the last one counts.
    static PlayerStateDictionary FromPlayerStateDataDictionary(const PlayerStateDataPairArray& pairs);

    // An empty text for a key that is not there.
    std::string ExtractData(std::string_view key) const;
    bool HasContents() const { return !m_dictionary.empty(); }
    const Dictionary& getDictionary() const { return m_dictionary; }

    friend bool operator==(const PlayerStateDictionary&, const PlayerStateDictionary&) = default;

private:
    Dictionary m_dictionary;
};

} // namespace Zephrun
