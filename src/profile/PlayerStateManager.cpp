/*
 * Keeps the profile as a base dictionary plus a queue of transactions, and turns both into saved
 * properties and back. PostTransaction compares the live profile with the current dictionary,
 * queues the difference and saves. On loading, the base and the queue are read first, then Rebuild
 * replays the queue on the base and submits the result as the live profile. The current dictionary
 * has to match the base with the queue applied, because the next difference is taken against it.
 */
#include "profile/PlayerStateManager.h"

#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/prizes/DistancePrizeManager.h"
#include "publisher/plugin/PQPluginController.h"
#include "server/codec/PQNetJSONSerializer.h"

namespace Zephrun {

DESCRIBE(PlayerStateManager, MonoSingleton<PlayerStateManager>, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad, Event_GameTimeCorrected, Event_GameTimeSetBack)

namespace {

constexpr std::string_view BaseKey = "PSM_BasePlayerState";
constexpr std::string_view BaseVersionKey = "PSM_BaseVersion";
constexpr std::string_view TransactionCountKey = "PSM_TransactionCount";
// Numbered from 0 without gaps, because LoadLostPayments stops at the first missing number.
constexpr std::string_view LostPaymentKey = "PSM_LostPayment_{0}";
constexpr std::string_view SessionStartKey = "Player_SessionStartTime";
constexpr std::string_view SessionDurationKey = "Player_SessionDurationTime";

std::string TransactionKey(std::size_t index) { return Format("PSM_TransactionCount_{0}", index); }

template <class Record>
std::optional<Record> ReadRecord(const std::string& json) {
    const std::optional<PQNetObjectMap> map = PQNetJSONSerializer::Decode(json);
    return map ? Record::fromObject(*map) : std::nullopt;
}

} // namespace

// Json and IsCreation read the member Transaction, because the parameter has been moved from by
// then. This relies on Transaction being declared first in the struct.
PlayerStateManager::PendingTransaction::PendingTransaction(PlayerStateDataTransaction transaction)
    : Transaction(std::move(transaction)),
      Json(PQNetJSONSerializer::Encode(Transaction.toObject())),
      IsCreation(Transaction.m_transactionName == PlayerState::CreationTransactionName) {}

void PlayerStateManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQPluginController::OnGameApplicationQuit() += {this, &PlayerStateManager::ApplicationQuit};
}

void PlayerStateManager::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    PQEventDispatch::RegisterInterest(EventNames::GameTimeCorrected, this);
    PQEventDispatch::RegisterInterest(EventNames::GameTimeSetBack, this);
}

void PlayerStateManager::OnFrame() { PQPropertyStore::ResetState(); }

// --- Recording ---

void PlayerStateManager::PostTransaction(PlayerStateWriter& writer) {
    PlayerStats* statistics = PlayerStats::Instance();
    // Prizes and statistics go into the live profile before it is turned into a dictionary below,
    // so they become part of this same transaction. A migration writer adds neither.
    if (statistics && !writer.IsMigrationWriter()) {
        if (DistancePrizeManager::NotNull()) DistancePrizeManager::Instance()->AwardPrizes(writer);
        statistics->WriteValuesToPlayerState(writer);
    }

    // A payment or a score has to be queued even if the profile itself came out unchanged.
    const bool createIfNoDiff = writer.IapData() || writer.EventScoreData() || writer.HiScoreData();
    PlayerStateDictionary to = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    // Whatever the current dictionary holds but the live profile cannot express would otherwise
    // look like a removal in the difference.
    to.KeepUnknownValues(m_currentDictionary);
    std::optional<PlayerStateDataTransaction> transaction =
        GenerateTransaction(writer.TransactionDescription(), m_currentDictionary, to, createIfNoDiff);
    if (!transaction) return;

    const PlayerState& state = writer.PlayerState.Instance();
    // The deltas run from the counts at the writer's start to those of now: 100 rings that became
    // 130 give 30, and 50 that became 30 give -20.
    transaction->m_korrinRingsFreeDelta =
        WrappingSubtract(state.KorrinRingsFree, writer.InitialFreeKorrinRingCount());
    transaction->m_korrinRingsPurchasedDelta =
        WrappingSubtract(state.KorrinRingsPurchased, writer.InitialPurchasedKorrinRingCount());
    transaction->m_goldRingsDelta = WrappingSubtract(state.Rings, writer.InitialGoldRingCount());
    transaction->m_iapInfo = writer.IapData();
    transaction->m_eventScore = writer.EventScoreData();
    transaction->m_hiScore = writer.HiScoreData();
    transaction->m_messageClaim = writer.MessageClaim();
    m_transactions.emplace_back(std::move(*transaction));
    // The next difference starts from here. If the old dictionary stayed, the next transaction
    // would contain these changes a second time.
    m_currentDictionary = std::move(to);
    // If the store is busy, the next save picks up this transaction, because every save writes everything.
    PQPropertyStore::Save();
}

std::optional<PlayerStateDataTransaction>
PlayerStateManager::GenerateTransaction(std::string description, const PlayerStateDictionary& from,
                                        const PlayerStateDictionary& to, bool createIfNoDiff) {
    // From {a, b} to {b, c} with a new value for b, the additions hold c, the removals a and the
    // updates b.
    const PlayerStateDictionary additions = PlayerStateDictionary::GetDifference_Additions(from, to);
    const PlayerStateDictionary removals = PlayerStateDictionary::GetDifference_Removals(from, to);
    const PlayerStateDictionary updates = PlayerStateDictionary::GetDifference_Edits(from, to);
    const bool differs = additions.HasContents() || removals.HasContents() || updates.HasContents();
    if (!differs && !createIfNoDiff) return {};
    return PlayerStateDataTransaction{
        .m_transactionName = std::move(description),
        .m_additions = PlayerStateDictionary::ToPlayerStateDataDictionary(additions),
        .m_removals = PlayerStateDictionary::ToPlayerStateDataDictionary(removals),
        .m_updates = PlayerStateDictionary::ToPlayerStateDataDictionary(updates),
        .m_conflictLocalBaseVersion = -1};
}

// --- Saving and loading ---

void PlayerStateManager::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    // The base is encoded again only after SetBase has emptied the cache, so a save that follows a
    // plain transaction reuses the text.
    if (m_baseJson.empty()) {
        m_baseJson = PQNetJSONSerializer::Encode(
            PlayerStateDictionary::ToPlayerStateDataDictionary(m_baseDictionary).toObject());
    }
    propertyList.AddProperty(BaseKey, m_baseJson);
    propertyList.AddProperty(BaseVersionKey, m_basePlayerStateVersion);
    propertyList.AddProperty(TransactionCountKey, m_transactions.size());
    for (std::size_t i = 0; i < m_transactions.size(); ++i)
        propertyList.AddProperty(TransactionKey(i), m_transactions[i].Json);
    for (std::size_t i = 0; i < m_lostPayments.size(); ++i) {
        propertyList.AddProperty(Format(LostPaymentKey, i),
                                 PQNetJSONSerializer::Encode(m_lostPayments[i].toObject()));
    }
    propertyList.AddProperty(SessionStartKey, m_PlayerSessionStartTime);
    propertyList.AddProperty(SessionDurationKey, m_PlayerSessionDurationTime);
}

void PlayerStateManager::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    m_transactions.clear();
    // The payments are read before the base, so they survive a base that cannot be read: the
    // Rebuild in that branch still starts GrantLostPayments with them.
    LoadLostPayments(propertyList);
    if (!LoadBase(propertyList)) {
        PQOutput::LogError("The saved profile cannot be read; starting a new profile");
        SetBase({}, 0);
        Rebuild();
        return;
    }
    LoadTransactions(propertyList);
    // A profile that Submit turns down is wiped on this device only. That path goes through
    // ResetPlayerState, which carries the lost payments over.
    if (!Rebuild()) StartRoutine(ClearEntirePlayerState(/*onServerToo*/ false));
    if (propertyList.PropertyValid(SessionStartKey))
        m_PlayerSessionStartTime = propertyList.AsLong(SessionStartKey);
    if (propertyList.PropertyValid(SessionDurationKey))
        m_PlayerSessionDurationTime = propertyList.AsLong(SessionDurationKey);
}

bool PlayerStateManager::LoadBase(const PQPropertyList& propertyList) {
    PlayerStateDictionary base;
    // A missing base is no failure but gives an empty one, to which the saved transactions still
    // apply. Only a base that is present and unreadable returns false, and then SetBase has not
    // run.
    if (propertyList.PropertyValid(BaseKey)) {
        const auto pairs = ReadRecord<PlayerStateDataPairArray>(propertyList.AsString(BaseKey));
        if (!pairs) return false;
        base = PlayerStateDictionary::FromPlayerStateDataDictionary(*pairs);
    }
    SetBase(std::move(base), propertyList.AsInt(BaseVersionKey));
    return true;
}

void PlayerStateManager::LoadTransactions(const PQPropertyList& propertyList) {
    // There cannot be more transactions than properties. Without this limit a damaged count could stall the
    // game at startup.
    const auto count =
        std::min<int64_t>(propertyList.AsInt(TransactionCountKey), std::ssize(propertyList.Properties()));
    for (int64_t i = 0; i < count; ++i) {
        // The index counts saved entries, not loaded ones. If entry 1 of 0 to 2 is unreadable,
        // entries 0 and 2 are kept in that order, and the next save numbers them 0 and 1.
        auto transaction = ReadRecord<PlayerStateDataTransaction>(propertyList.AsString(TransactionKey(i)));
        if (transaction)
            m_transactions.emplace_back(std::move(*transaction));
        else
            PQOutput::LogError(Format("The saved transaction {0} cannot be read and is skipped", i));
    }
}

void PlayerStateManager::LoadLostPayments(const PQPropertyList& propertyList) {
    m_lostPayments.clear();
    for (int32_t i = 0; propertyList.PropertyValid(Format(LostPaymentKey, i)); ++i) {
        const std::string json = propertyList.AsString(Format(LostPaymentKey, i));
        if (auto payment = ReadRecord<IAPTransactionInfo>(json))
            m_lostPayments.push_back(std::move(*payment));
        else
            PQOutput::LogError(Format("The saved payment {0} cannot be read and is skipped", i));
    }
}

void PlayerStateManager::SetBase(PlayerStateDictionary base, int32_t version) {
    m_baseDictionary = std::move(base);
    // Without this, the next save would write the old base under the new version.
    m_baseJson.clear();
    m_basePlayerStateVersion = version;
}

void PlayerStateManager::ApplyTransactions() {
    m_currentDictionary = m_baseDictionary;
    // The order matters, because a later transaction was computed from the result of the earlier
    // ones.
    for (const PendingTransaction& pending : m_transactions)
        m_currentDictionary.ApplyTransaction(pending.Transaction);
}

// The current dictionary is already replaced when Submit returns false, so the result does not
// mean that nothing has changed.
bool PlayerStateManager::Rebuild() {
    ApplyTransactions();
    m_conflictingDictionary.reset(); // the conflict was with the previous profile
    StartRoutine(GrantLostPayments());
    return PlayerState::Submit(m_currentDictionary);
}

void PlayerStateManager::ApplicationQuit() {
    PQPluginController::OnGameApplicationQuit() -= {this, &PlayerStateManager::ApplicationQuit};
    // The game may quit before it has loaded anything.
    if (!PlayerState::Instance()) return;
    // This writer brings no changes of its own. Posting it collects the outstanding prizes and
    // statistics, and the balances below are read afterwards so that they include them.
    PlayerStateWriter("Closing Game").Dispose();
    const PlayerState& state = *PlayerState::Instance();
    TrackingEvent::Send(
        "zr_session_end",
        {{"goldRingsBalance", ToText(state.Rings)},
         {"korrinRingsBalance", ToText(state.KorrinRings())},
         {"pveRunCount", ToText(PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile))}});
}

} // namespace Zephrun
