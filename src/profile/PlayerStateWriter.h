#pragma once

#include "profile/EditablePlayerState.h"
#include "server/records/TransactionAttachments.h"

namespace Zephrun {

// A transaction on the profile: opened with a description, edited through, and recorded when it is disposed.
//
//     PlayerStateWriter writer("Daily bonus");
//     writer.PlayerState.AddRings(100);
//     writer.Dispose();
//
// Whatever has changed since the last record goes with it, the changes of other writers too; the currencies'
// deltas are those of this writer's lifetime.
class PlayerStateWriter {
public:
    // There must be a live profile.
    explicit PlayerStateWriter(std::string transactionDescription);
    // Disposes a writer that nobody has disposed; an error is logged then.
    ~PlayerStateWriter();
    PlayerStateWriter(const PlayerStateWriter&) = delete;

    // Records the transaction and saves, which may fail. A second call does nothing.
    void Dispose();

    // From the opening of any writer to the next disposal of any: false while an outer writer is still open
    // behind an inner one.
    static bool TransationActive();

    void AttachIAPData(IAPTransactionInfo iapData) { m_iapData = std::move(iapData); }
    void AttachEventScoreData(EventScoreReport eventScoreData) { m_eventScoreData = eventScoreData; }
    void AttachHiScoreData(HiScoreReport hiScoreData) { m_hiScoreData = hiScoreData; }
    void AttachMessageClaim(Zephrun::MessageClaim messageClaim) { m_messageClaim = messageClaim; }
    // It brings a profile to a newer format, and records no statistics.
    void MarkAsMigrationWriter() { m_isMigrationWriter = true; }

    const std::string& TransactionDescription() const { return m_transactionDescription; }
    const std::optional<IAPTransactionInfo>& IapData() const { return m_iapData; }
    const std::optional<EventScoreReport>& EventScoreData() const { return m_eventScoreData; }
    const std::optional<HiScoreReport>& HiScoreData() const { return m_hiScoreData; }
    const std::optional<Zephrun::MessageClaim>& MessageClaim() const { return m_messageClaim; }
    int32_t InitialFreeKorrinRingCount() const { return m_intialFreeKorrinRingCount; }
    int32_t InitialPurchasedKorrinRingCount() const { return m_initialPurchasedKorrinRingCount; }
    int32_t InitialGoldRingCount() const { return m_initialGoldRingCount; }
    bool IsMigrationWriter() const { return m_isMigrationWriter; }

    Zephrun::PlayerState::EditablePlayerState PlayerState;

private:
    std::string m_transactionDescription;
    std::optional<IAPTransactionInfo> m_iapData;
    std::optional<EventScoreReport> m_eventScoreData;
    std::optional<HiScoreReport> m_hiScoreData;
    std::optional<Zephrun::MessageClaim> m_messageClaim;
    int32_t m_intialFreeKorrinRingCount;
    int32_t m_initialPurchasedKorrinRingCount;
    int32_t m_initialGoldRingCount;
    bool m_isMigrationWriter = false;
    bool m_isDisposed = false;
};

// For changes that need no transaction of their own: they travel with the next one.
class NonCriticalPlayerStateWriter {
public:
    NonCriticalPlayerStateWriter();
    ~NonCriticalPlayerStateWriter() { Dispose(); }
    NonCriticalPlayerStateWriter(const NonCriticalPlayerStateWriter&) = delete;

    // Records nothing. A second call does nothing.
    void Dispose();

    Zephrun::PlayerState::EditablePlayerState PlayerState;

private:
    bool m_isDisposed = false;
};

} // namespace Zephrun
