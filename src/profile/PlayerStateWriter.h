#pragma once

#include "profile/EditablePlayerState.h"
#include "server/records/TransactionAttachments.h"

namespace Zephrun {

// A transaction on the profile: open it with a description, make the changes, then dispose it to record them.
//
//     PlayerStateWriter writer("Daily bonus");
//     writer.PlayerState.AddRings(100);
//     writer.Dispose();
//
// The transaction contains every change since the previous one, including changes made by other writers. The
// currency deltas cover only this writer's lifetime.
class PlayerStateWriter {
public:
    // Throws InvalidOperationError if no profile is loaded.
    explicit PlayerStateWriter(std::string transactionDescription);
    // Calls Dispose if the caller has not. Errors are logged instead of thrown.
    ~PlayerStateWriter();
    PlayerStateWriter(const PlayerStateWriter&) = delete;

    // Records the transaction and saves. May throw. A second call does nothing.
    void Dispose();

    // Opening any writer sets this flag and disposing any writer clears it. It is therefore false after a
    // nested writer is disposed, even though the outer writer is still open.
    static bool TransationActive();

    void AttachIAPData(IAPTransactionInfo iapData) { m_iapData = std::move(iapData); }
    void AttachEventScoreData(EventScoreReport eventScoreData) { m_eventScoreData = eventScoreData; }
    void AttachHiScoreData(HiScoreReport hiScoreData) { m_hiScoreData = hiScoreData; }
    void AttachMessageClaim(Zephrun::MessageClaim messageClaim) { m_messageClaim = messageClaim; }
    // A migration writer upgrades the profile's format and does not record statistics.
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

// A writer for changes that do not need their own transaction. They are recorded with the next one.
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
