#include "profile/PlayerStateManager.h"

#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "platform/text/Parse.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "store/Vendor.h"

namespace Zephrun {

namespace {

TextMap<std::string> PaymentsIn(const PlayerStateDictionary& profile) {
    constexpr std::string_view start = "Payments.Item[";
    const PlayerStateDictionary::Dictionary& pairs = profile.getDictionary();
    TextMap<std::string> payments;
    for (auto pair = pairs.lower_bound(start); pair != pairs.end() && pair->first.starts_with(start); ++pair)
        payments.emplace(pair->first.substr(start.size(), pair->first.size() - start.size() - 1),
                         pair->second);
    return payments;
}

} // namespace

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

bool PlayerStateManager::IsEventScorePending(int32_t eventId) {
    return NotNull() && std::ranges::any_of(Instance()->m_transactions, [eventId](const auto& pending) {
               const std::optional<EventScoreReport>& score = pending.Transaction.m_eventScore;
               return score && score->m_eventId == eventId;
           });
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
    if (!newPlayerState.HasContents() || !PlayerState::IsCompatible(newPlayerState)) return false;
    DropTransactions();
    SetBase(std::move(newPlayerState), version);
    Rebuild();
    PQPropertyStore::Save();
    return true;
}

bool PlayerStateManager::OnConflict(PlayerStateDictionary conflictDictionary, int32_t conflictingVersion) {
    if (!PlayerState::IsCompatible(conflictDictionary)) return false;
    m_conflictingDictionary = std::move(conflictDictionary);
    m_conflictingVersion = conflictingVersion;
    return true;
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
    ComparePayments(server);

    // Without a base, this is a new profile, and nothing of the server's remains.
    if (m_baseDictionary.HasContents()) m_baseDictionary.KeepUnknownValues(server);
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
    ApplyTransactions();
    PQPropertyStore::Save();
}

// --- Payments ---

void PlayerStateManager::DropTransactions() {
    for (PendingTransaction& pending : m_transactions) {
        if (pending.Transaction.m_iapInfo)
            m_lostPayments.push_back(std::move(*pending.Transaction.m_iapInfo));
    }
    m_transactions.clear();
}

void PlayerStateManager::ComparePayments(const PlayerStateDictionary& server) {
    const TextMap<std::string> payments = PaymentsIn(server);
    for (PendingTransaction& pending : m_transactions) {
        std::optional<IAPTransactionInfo>& payment = pending.Transaction.m_iapInfo;
        if (!payment || !payments.contains(payment->m_transactionId)) continue;
        payment.reset();
        pending = PendingTransaction(std::move(pending.Transaction));
    }
    if (!m_baseDictionary.HasContents()) return;
    for (const auto& [transactionId, productId] : payments) {
        if (PlayerState::Instance()->Payments.contains(transactionId)) continue;
        IAPTransactionInfo& payment = m_lostPayments.emplace_back();
        payment.m_transactionId = transactionId;
        payment.m_productId = productId;
    }
    StartRoutine(GrantLostPayments());
}

// A payment whose product is not in the catalogue waits for a later start of the game.
Routine PlayerStateManager::GrantLostPayments() {
    co_await NextFrame();
    while (!m_lostPayments.empty() &&
           (Vendor::IsNull() || !Vendor::Instance()->IsLoaded() || PlayerStateWriter::TransationActive()))
        co_await NextFrame();
    for (std::size_t i = 0; i < m_lostPayments.size();) {
        const IAPTransactionInfo payment = m_lostPayments[i];
        if (PlayerState::Instance()->Payments.contains(payment.m_transactionId) ||
            Vendor::GrantLostPayment(payment))
            m_lostPayments.erase(m_lostPayments.begin() + static_cast<std::ptrdiff_t>(i));
        else
            ++i;
    }
}

} // namespace Zephrun
