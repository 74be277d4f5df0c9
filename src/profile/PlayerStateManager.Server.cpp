#include "profile/PlayerStateManager.h"

#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "platform/text/Parse.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"

namespace Zephrun {

std::vector<PlayerStateDataTransaction> PlayerStateManager::PlayerStateDataTransactions() const {
    return GetPlayerStateDataTransactions(static_cast<int32_t>(m_transactions.size()));
}

std::vector<PlayerStateDataTransaction>
PlayerStateManager::GetPlayerStateDataTransactions(int32_t maxTransactions) const {
    const std::size_t count = std::min(static_cast<std::size_t>(maxTransactions), m_transactions.size());
    std::vector<PlayerStateDataTransaction> oldest;
    for (std::size_t i = 0; i < count; ++i) oldest.push_back(m_transactions[i].Transaction);
    return oldest;
}

bool PlayerStateManager::HasTransactionsPending() const {
    return m_transactions.size() > 1 || (m_transactions.size() == 1 && !m_transactions[0].IsCreation);
}

void PlayerStateManager::OnSeverTransactionUploadComplete(int32_t transactionCount, int32_t newBaseVersion) {
    const auto count = std::clamp<std::ptrdiff_t>(transactionCount, 0, std::ssize(m_transactions));
    const auto end = m_transactions.begin() + count;
    PlayerStateDictionary base = std::move(m_baseDictionary);
    for (auto pending = m_transactions.begin(); pending != end; ++pending)
        base.ApplyTransaction(pending->Transaction);
    m_transactions.erase(m_transactions.begin(), end);
    SetBase(std::move(base), newBaseVersion);
    PQPropertyStore::Save();
}

bool PlayerStateManager::OnDownloadedNewState(PlayerStateDictionary newPlayerState, int32_t version) {
    if (!newPlayerState.HasContents()) return false;
    SetBase(std::move(newPlayerState), version);
    m_transactions.clear();
    Rebuild();
    PQPropertyStore::Save();
    return true;
}

void PlayerStateManager::OnConflict(PlayerStateDictionary conflictDictionary, int32_t conflictingVersion) {
    m_conflictingDictionary = std::move(conflictDictionary);
    m_conflictingVersion = conflictingVersion;
}

bool PlayerStateManager::AutoResolveConflict() {
    const bool hasServerProfile = m_conflictingDictionary && m_conflictingDictionary->HasContents();
    if (hasServerProfile && FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character))
        return false;
    ResolveConflictAcceptServerVersion();
    return true;
}

void PlayerStateManager::ResolveConflictAcceptServerVersion() {
    if (!m_conflictingDictionary) return;
    if (!OnDownloadedNewState(*m_conflictingDictionary, m_conflictingVersion))
        ResolveConflictAcceptLocalVersion();
}

void PlayerStateManager::ResolveConflictAcceptLocalVersion() {
    if (!m_conflictingDictionary) return;
    PlayerStateDictionary server = std::move(*m_conflictingDictionary);
    m_conflictingDictionary.reset();

    auto revert = GenerateTransaction(
        Format("conflict: reverting from version {0} to {1}", m_basePlayerStateVersion, m_conflictingVersion),
        server, m_baseDictionary, false);
    if (revert) {
        const auto difference = [&](std::string_view currency) {
            const auto amount = [&](const PlayerStateDictionary& dictionary) {
                return ParseNumber<int32_t>(dictionary.ExtractData(currency)).value_or(0);
            };
            return WrappingSubtract(amount(m_baseDictionary), amount(server));
        };
        revert->m_goldRingsDelta = difference("Rings");
        revert->m_korrinRingsFreeDelta = difference("KorrinRingsFree");
        revert->m_korrinRingsPurchasedDelta = difference("KorrinRingsPurchased");
        revert->m_conflictLocalBaseVersion = m_basePlayerStateVersion;
        m_transactions.emplace(m_transactions.begin(), std::move(*revert));
    }
    SetBase(std::move(server), m_conflictingVersion);
    PQPropertyStore::Save();
}

} // namespace Zephrun
