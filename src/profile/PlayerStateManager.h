#pragma once

#include "core/systems/MonoSingleton.h"
#include "profile/PlayerStateDictionary.h"

namespace Zephrun {

class PlayerStateWriter;
class PQPropertyList;

// Keeps the profile in step with the game server, and in the save. There are two copies of the flat profile:
// the base, which is what the server is known to hold, and the current one, which is the base with every
// transaction that still waits for the server.
class PlayerStateManager : public MonoSingleton<PlayerStateManager> {
    REFLECTED
public:
    // --- Recording ---
    // What a writer has changed becomes a transaction that waits for the server, and is saved.
    void PostTransaction(PlayerStateWriter& writer);
    // None when nothing differs, unless there shall be one anyway.
    static std::optional<PlayerStateDataTransaction> GenerateTransaction(std::string description,
                                                                         const PlayerStateDictionary& from,
                                                                         const PlayerStateDictionary& to,
                                                                         bool createIfNoDiff);

    // --- Sending ---
    std::vector<PlayerStateDataTransaction> PlayerStateDataTransactions() const;
    // The oldest ones.
    std::vector<PlayerStateDataTransaction> GetPlayerStateDataTransactions(int32_t maxTransactions) const;
    // A profile that has only been created is nothing worth sending.
    bool HasTransactionsPending() const;
    int32_t GetInitialStateVersion() const { return m_basePlayerStateVersion; }
    const PlayerStateDictionary& CurrentDictionary() const { return m_currentDictionary; }
    // The server has applied the oldest transactions.
    void OnSeverTransactionUploadComplete(int32_t transactionCount, int32_t newBaseVersion);

    // --- Receiving ---
    // The server's profile takes the place of this one, whose transactions are dropped. False, and nothing
    // happens, when it is empty: that would wipe everything that the player owns.
    bool OnDownloadedNewState(PlayerStateDictionary newPlayerState, int32_t version);
    // The server holds another profile than the one that the transactions build on.
    void OnConflict(PlayerStateDictionary conflictDictionary, int32_t conflictingVersion);
    bool IsInConflict() const { return m_conflictingDictionary.has_value(); }
    const std::optional<PlayerStateDictionary>& ConflictDictionary() const { return m_conflictingDictionary; }
    // False when the player has to choose.
    bool AutoResolveConflict();
    void ResolveConflictAcceptServerVersion();
    // The next upload takes the server from its profile to the device's base, and on from there.
    void ResolveConflictAcceptLocalVersion();

    // --- Beginning anew ---
    void ResetPlayerState();
    // As soon as the store can: the save goes, and the game starts over.
    void DebugClearEntirePlayerState();

    // --- Play sessions ---
    // Reports how long the last one was, and begins the next. Once, when the game starts.
    void SendDurationTime();
    float GetPlayerSessionStartTime() const { return static_cast<float>(m_PlayerSessionStartTime); }
    float GetPlayerSessionDurationTime() const { return static_cast<float>(m_PlayerSessionDurationTime); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    // With its text in the save, since the pending ones are written at every commit and never change.
    struct PendingTransaction {
        explicit PendingTransaction(PlayerStateDataTransaction transaction);

        PlayerStateDataTransaction Transaction;
        std::string Json;
    };

    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
    bool LoadBase(const PQPropertyList& propertyList);
    void LoadTransactions(const PQPropertyList& propertyList);
    void SetBase(PlayerStateDictionary base, int32_t version);
    // Makes the base with the pending transactions the current copy and the live profile. The answer is that
    // of PlayerState::Submit.
    bool Rebuild();

    void ApplicationQuit();
    Routine ClearEntirePlayerState();
    Routine FollowSession();

    PlayerStateDictionary m_baseDictionary;
    std::string m_baseJson; // its text in the save; empty until it is asked for
    int32_t m_basePlayerStateVersion = 0;
    PlayerStateDictionary m_currentDictionary;
    std::vector<PendingTransaction> m_transactions; // the oldest first
    std::optional<PlayerStateDictionary> m_conflictingDictionary;
    int32_t m_conflictingVersion = 0;

    // Unix times.
    int64_t m_PlayerSessionStartTime = 0;
    int64_t m_PlayerSessionDurationTime = 0; // when the session was last seen alive
};

} // namespace Zephrun
