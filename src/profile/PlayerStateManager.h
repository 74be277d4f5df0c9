#pragma once

#include "core/systems/MonoSingleton.h"
#include "profile/PlayerStateDictionary.h"

namespace Zephrun {

class PlayerStateWriter;
class PQPropertyList;

// Saves the profile and keeps it synchronised with the game server. It holds two PlayerStateDictionary
// copies: the base, which the server is known to have, and the current one, which is the base with all
// pending transactions applied.
class PlayerStateManager : public MonoSingleton<PlayerStateManager> {
    REFLECTED
public:
    // --- Recording ---
    // Queues the writer's changes as a transaction for the server, and saves.
    void PostTransaction(PlayerStateWriter& writer);
    // Returns nullopt if the dictionaries are equal, unless `createIfNoDiff` is set.
    static std::optional<PlayerStateDataTransaction> GenerateTransaction(std::string description,
                                                                         const PlayerStateDictionary& from,
                                                                         const PlayerStateDictionary& to,
                                                                         bool createIfNoDiff);

    // --- Sending ---
    std::vector<PlayerStateDataTransaction> PlayerStateDataTransactions() const;
    // Returns up to `maxTransactions` pending transactions, oldest first.
    std::vector<PlayerStateDataTransaction> GetPlayerStateDataTransactions(int32_t maxTransactions) const;
    // The creation transaction alone does not count, because an untouched profile is not worth uploading.
    bool HasTransactionsPending() const;
    std::size_t PendingTransactionCount() const { return m_transactions.size(); }
    // Whether the server does not know the score of one of the event's runs yet; without an id, of any
    // event's.
    static bool IsEventScorePending(std::optional<int32_t> eventId = {});
    int32_t GetInitialStateVersion() const { return m_basePlayerStateVersion; }
    const PlayerStateDictionary& CurrentDictionary() const { return m_currentDictionary; }
    // Call this when the server has applied the oldest `transactionCount` transactions.
    void OnSeverTransactionUploadComplete(int32_t transactionCount, int32_t newBaseVersion);

    // --- Receiving ---
    // Replaces the local profile with the server's and drops the pending transactions. Returns false and
    // changes nothing if the new profile is empty or incompatible, because that would wipe everything the
    // player owns. What was paid for in the dropped transactions is granted again in one of the next frames.
    bool OnDownloadedNewState(PlayerStateDictionary newPlayerState, int32_t version);
    // Call this when the server's profile is not the one that the pending transactions are based on. Returns
    // false and changes nothing if the server's profile is incompatible: then both sides must stay as they
    // are.
    bool OnConflict(PlayerStateDictionary conflictDictionary, int32_t conflictingVersion);
    bool IsInConflict() const { return m_conflictingDictionary.has_value(); }
    const std::optional<PlayerStateDictionary>& ConflictDictionary() const { return m_conflictingDictionary; }
    // Resolves the conflict if only one side has progress since both had the same profile, or the server has
    // lost data. Otherwise returns false and changes nothing.
    bool ResolveOneSidedConflict();
    // Returns false if the player has to choose.
    bool AutoResolveConflict();
    // Whichever profile wins, the payments that only the other one lists are granted again.
    void ResolveConflictAcceptServerVersion();
    // Keeps the local profile. The next upload first reverts the server to the local base, then applies the
    // pending transactions. After the player has deleted the account, no payments may be recovered.
    void ResolveConflictAcceptLocalVersion(bool recoversPayments = true);

    // --- Resetting ---
    // Starts a new profile, which keeps only the payments that the server does not have yet.
    void ResetPlayerState();
    // Wipes the save and returns to the splash page as soon as the store is able to save. The routine ends
    // after that. Despite its name, this is also part of deleting an account.
    RoutineHandle DebugClearEntirePlayerState();

    // --- Play sessions ---
    // Reports the length of the previous session and starts a new one. Call this once at startup.
    void SendDurationTime();
    float GetPlayerSessionStartTime() const { return static_cast<float>(m_PlayerSessionStartTime); }
    float GetPlayerSessionDurationTime() const { return static_cast<float>(m_PlayerSessionDurationTime); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    // A transaction with its cached JSON. Pending transactions never change but are saved on every commit.
    struct PendingTransaction {
        explicit PendingTransaction(PlayerStateDataTransaction transaction);

        PlayerStateDataTransaction Transaction;
        std::string Json;
        bool IsCreation; // creates the profile
    };

    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
    void Event_GameTimeCorrected(const TimeCorrection& correction);
    void Event_GameTimeSetBack();
    bool LoadBase(const PQPropertyList& propertyList);
    void LoadTransactions(const PQPropertyList& propertyList);
    void LoadLostPayments(const PQPropertyList& propertyList);
    void SetBase(PlayerStateDictionary base, int32_t version);
    // Applies the pending transactions to the base, which gives the current dictionary.
    void ApplyTransactions();
    // Also makes the current dictionary the live profile. Returns the result of PlayerState::Submit.
    bool Rebuild();

    // Replaces the local profile. The transaction, if there is one, belongs on top of the new base.
    void Adopt(PlayerStateDictionary profile, int32_t version,
               std::optional<PlayerStateDataTransaction> transaction);
    void AcceptServerVersion(std::optional<PlayerStateDataTransaction> transaction);
    // Also takes over the settings that only the server's profile has changed.
    void AcceptLocalProgress();
    // The progress that both sides had last. After an update of the game this is one state for each format.
    std::vector<PlayerStateDictionary> SharedProgress() const;
    // Returns what the server's profile takes over from this device: the settings that the player has changed
    // since the base, and what the sessions have counted.
    std::optional<PlayerStateDataTransaction> OwnChangesOnTopOf(const PlayerStateDictionary& server) const;

    // Call this when the other profile has won. `isDeleted` says that the player has deleted the loser.
    void KeepLatestAge(const PlayerStateDictionary& loser, bool isDeleted);

    void DropTransactions();
    // Removes the receipts that the server already has from the pending transactions.
    void DropReceipts(const PlayerStateDictionary& server);
    // Adds what only the losing profile of a conflict lists to the lost payments. Call this before the base
    // changes.
    void RecoverPayments(const PlayerStateDictionary& loser, const PlayerStateDictionary& winner);
    Routine GrantLostPayments();

    void ApplicationQuit();
    Routine ClearEntirePlayerState(bool onServerToo);
    Routine TrackSessionTime();

    PlayerStateDictionary m_baseDictionary;
    std::string m_baseJson; // cached JSON of the base; empty until the next save
    int32_t m_basePlayerStateVersion = 0;
    PlayerStateDictionary m_currentDictionary;
    std::vector<PendingTransaction> m_transactions; // oldest first
    // Payments whose transaction is not part of the profile any more. They are granted again unless the
    // profile has them, so a restart at any moment neither loses nor repeats one.
    std::vector<IAPTransactionInfo> m_lostPayments;
    std::optional<PlayerStateDictionary> m_conflictingDictionary;
    int32_t m_conflictingVersion = 0;

    // Unix timestamps, in seconds.
    int64_t m_PlayerSessionStartTime = 0;
    int64_t m_PlayerSessionDurationTime = 0; // the last time at which the session was known to be running
};

} // namespace Zephrun
