#include "profile/PlayerStateDictionary.h"

namespace Zephrun {

namespace {

using Pairs = std::vector<PlayerStateDataPair>;

const Pairs& PairsOf(const PlayerStateDataPairArray& array) {
    static const Pairs none;
    return array.m_playerStateData ? *array.m_playerStateData : none;
}

// Both maps are sorted, so a single pass finds every difference.
template <class Visit>
void VisitEntries(const PlayerStateDictionary::Dictionary& from, const PlayerStateDictionary::Dictionary& to,
                  Visit visit) {
    auto known = from.begin();
    for (const auto& entry : to) {
        while (known != from.end() && known->first < entry.first) ++known;
        const bool isKnown = known != from.end() && known->first == entry.first;
        visit(entry, isKnown ? &known->second : nullptr);
    }
}

} // namespace

PlayerStateDictionary PlayerStateDictionary::GetDifference_Additions(const PlayerStateDictionary& from,
                                                                     const PlayerStateDictionary& to) {
    PlayerStateDictionary additions;
    VisitEntries(from.m_dictionary, to.m_dictionary, [&](const auto& entry, const std::string* known) {
        if (!known) additions.m_dictionary.insert(additions.m_dictionary.end(), entry);
    });
    return additions;
}

PlayerStateDictionary PlayerStateDictionary::GetDifference_Edits(const PlayerStateDictionary& from,
                                                                 const PlayerStateDictionary& to) {
    PlayerStateDictionary edits;
    VisitEntries(from.m_dictionary, to.m_dictionary, [&](const auto& entry, const std::string* known) {
        if (known && *known != entry.second) edits.m_dictionary.insert(edits.m_dictionary.end(), entry);
    });
    return edits;
}

void PlayerStateDictionary::ApplyTransaction(const PlayerStateDataTransaction& transaction) {
    for (const PlayerStateDataPair& removal : PairsOf(transaction.m_removals))
        m_dictionary.erase(removal.m_k);
    for (const PlayerStateDataPair& addition : PairsOf(transaction.m_additions))
        m_dictionary.try_emplace(addition.m_k, addition.m_v);
    for (const PlayerStateDataPair& update : PairsOf(transaction.m_updates)) {
        const auto found = m_dictionary.find(update.m_k);
        if (found != m_dictionary.end()) found->second = update.m_v;
    }
}

PlayerStateDataPairArray
PlayerStateDictionary::ToPlayerStateDataDictionary(const PlayerStateDictionary& dictionary) {
    PlayerStateDataPairArray array;
    Pairs& pairs = array.m_playerStateData.emplace();
    pairs.reserve(dictionary.m_dictionary.size());
    for (const auto& [key, text] : dictionary.m_dictionary) pairs.push_back({.m_k = key, .m_v = text});
    return array;
}

PlayerStateDictionary
PlayerStateDictionary::FromPlayerStateDataDictionary(const PlayerStateDataPairArray& pairs) {
    PlayerStateDictionary dictionary;
    for (const PlayerStateDataPair& pair : PairsOf(pairs))
        dictionary.m_dictionary.insert_or_assign(pair.m_k, pair.m_v);
    return dictionary;
}

std::string PlayerStateDictionary::ExtractData(std::string_view key) const {
    const auto found = m_dictionary.find(key);
    return found == m_dictionary.end() ? std::string() : found->second;
}

} // namespace Zephrun
