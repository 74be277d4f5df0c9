#include "profile/PlayerStateManager.h"

#include "analytics/SessionTracker.h"
#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "platform/text/Parse.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "store/Vendor.h"
#include "store/catalogue/VendorProduct.h"

#include <set>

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

// The statistics that grow whenever the game is open.
constexpr std::array sessionStats{PlayerStats::Stat::NumSessions_TotalProfile,
                                  PlayerStats::Stat::TimeGameOpen_TotalProfile};

// Takes what was paid for with real money out of a profile.
void RemovePayments(PlayerState& state) {
    for (const auto& [transactionId, productId] : state.Payments) {
        const VendorProduct* const product = Vendor::GetProductFromAppStoreID(productId);
        if (!product) continue;
        const auto remove = [product](int32_t& balance, std::string_view item) {
            balance = WrappingSubtract(balance, product->GetQuantityOfItem(item));
        };
        remove(state.KorrinRingsPurchased, Vendor::ProductItems::KorrinRingsItemName);
        remove(state.Rings, Vendor::ProductItems::GoldRingsItemName);
    }
    state.Stats.erase(std::string(EnumName(PlayerStats::Stat::RealMoneyPurchases_TotalProfile)));
}

// Returns only the player's progress. Two profiles with the same result need no choice.
PlayerStateDictionary ProgressIn(const PlayerStateDictionary& profile) {
    PlayerState state;
    PlayerStateDictionary::ToPlayerState(profile, state, /*logsErrors*/ false);
    PlayerStateRanges::Apply(state);
    RemovePayments(state);
    for (const PlayerStats::Stat stat : sessionStats) state.Stats.erase(std::string(EnumName(stat)));
    std::erase_if(state.LocalInboxItems, [](const auto& item) { return item.ProductId.empty(); }); // notices
    state.KeepOnlyProgress();
    return PlayerStateDictionary::FromPlayerState(state);
}

DateTime DateIn(const PlayerStateDictionary& profile, std::string_view field) {
    return DateTime::FromPacked(ParseNumber<int64_t>(profile.ExtractData(field)).value_or(0));
}

// The time until which tickets have been refilled, which moves on whenever the game is open.
DateTime LastOpened(const PlayerStateDictionary& profile) { return DateIn(profile, "LastTicketRefresh"); }

DateTime CreationOf(const PlayerStateDictionary& profile) { return DateIn(profile, "FirstPlayedDate"); }

// Whether the two were created apart. Then neither contains the other's progress.
bool AreStrangers(const PlayerStateDictionary& a, const PlayerStateDictionary& b) {
    return CreationOf(a) != DateTime() && CreationOf(b) != DateTime() && CreationOf(a) != CreationOf(b);
}

// Whether the player has replaced `other` by `profile` on purpose.
bool HasReplaced(const PlayerStateDictionary& profile, const PlayerStateDictionary& other) {
    return AreStrangers(profile, other) && CreationOf(other) <= DateIn(profile, "ReplacedUntil");
}

// Returns all values of the settings that the player has changed on this device since the base.
std::vector<PlayerStateDataPair> ChangedSettings(const PlayerStateDictionary& base,
                                                 const PlayerStateDictionary& server) {
    // The player may be changing a setting now, which is not in a transaction yet.
    const PlayerStateDictionary live = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    const PlayerStateDictionary edits = PlayerStateDictionary::GetDifference_Edits(base, live);
    const auto fieldOf = [](std::string_view path) { return path.substr(0, path.find_first_of(".[")); };
    std::set<std::string_view> changed;
    for (const auto& [path, text] : edits.getDictionary()) {
        if (PlayerState::IsSetting(fieldOf(path))) changed.insert(fieldOf(path));
    }
    // A child's age must not give way to one that was entered earlier.
    constexpr std::string_view ageDate = "PlayersAgeDateSet.CurrentTime";
    if (DateIn(live, ageDate) <= DateIn(server, ageDate))
        std::erase_if(changed, [](std::string_view field) { return field.starts_with("PlayersAge"); });
    std::vector<PlayerStateDataPair> values;
    for (const auto& [path, text] : live.getDictionary()) {
        if (changed.contains(fieldOf(path))) values.push_back({.m_k = path, .m_v = text});
    }
    return values;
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

bool PlayerStateManager::IsEventScorePending(std::optional<int32_t> eventId) {
    return NotNull() && std::ranges::any_of(Instance()->m_transactions, [eventId](const auto& pending) {
               const std::optional<EventScoreReport>& score = pending.Transaction.m_eventScore;
               return score && score->m_eventId == eventId.value_or(score->m_eventId);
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
    Adopt(std::move(newPlayerState), version, {});
    return true;
}

void PlayerStateManager::Adopt(PlayerStateDictionary profile, int32_t version,
                               std::optional<PlayerStateDataTransaction> transaction) {
    DropTransactions();
    if (transaction) m_transactions.emplace_back(*std::move(transaction));
    SetBase(std::move(profile), version);
    Rebuild();
    PQPropertyStore::Save();
}

bool PlayerStateManager::OnConflict(PlayerStateDictionary conflictDictionary, int32_t conflictingVersion) {
    if (!PlayerState::IsCompatible(conflictDictionary)) return false;
    m_conflictingDictionary = std::move(conflictDictionary);
    m_conflictingVersion = conflictingVersion;
    return true;
}

bool PlayerStateManager::ResolveOneSidedConflict() {
    if (!m_conflictingDictionary) return false;
    const PlayerStateDictionary& server = *m_conflictingDictionary;
    // Versions only grow, so a server with an earlier one has lost data.
    const bool isEarlierState =
        m_conflictingVersion < m_basePlayerStateVersion && LastOpened(server) <= LastOpened(m_baseDictionary);
    if (!server.HasContents() || server == m_baseDictionary || isEarlierState) {
        ResolveConflictAcceptLocalVersion();
        return true;
    }

    const PlayerStateDictionary here = ProgressIn(m_currentDictionary);
    const PlayerStateDictionary there = ProgressIn(server);
    // Unknown if the server has lost data and received other uploads since, or another device's new profile.
    const bool isSharedKnown =
        m_conflictingVersion > m_basePlayerStateVersion &&
        (!AreStrangers(server, m_baseDictionary) || HasReplaced(server, m_baseDictionary));
    const std::vector<PlayerStateDictionary> shared =
        isSharedKnown ? SharedProgress() : std::vector<PlayerStateDictionary>();
    const auto isShared = [&](const PlayerStateDictionary& progress) {
        return std::ranges::find(shared, progress) != shared.end();
    };
    if (isShared(here) || here == there)
        AcceptServerVersion(OwnChangesOnTopOf(server));
    else if (isShared(there))
        ResolveConflictAcceptLocalVersion();
    else
        return false;
    return true;
}

// Every device creates and migrates a profile by itself, and with the same result.
std::vector<PlayerStateDictionary> PlayerStateManager::SharedProgress() const {
    PlayerStateDictionary profile = m_baseDictionary;
    std::vector<PlayerStateDictionary> shared{ProgressIn(profile)};
    for (const PendingTransaction& pending : m_transactions) {
        const bool isByItself = pending.IsCreation || pending.Transaction.m_transactionName ==
                                                          PlayerState::MigrationTransactionName;
        const bool wasShared = isByItself && ProgressIn(profile) == shared.back();
        profile.ApplyTransaction(pending.Transaction);
        if (wasShared) shared.push_back(ProgressIn(profile));
    }
    return shared;
}

std::optional<PlayerStateDataTransaction>
PlayerStateManager::OwnChangesOnTopOf(const PlayerStateDictionary& server) const {
    PlayerStateDataTransaction changes;
    std::vector<PlayerStateDataPair>& values = changes.m_additions.m_playerStateData.emplace();
    for (const PlayerStats::Stat stat : sessionStats) {
        const std::string key = Format("Stats.Item[{0}]", EnumName(stat));
        const auto countIn = [&](const PlayerStateDictionary& profile) {
            return ParseNumber<int64_t>(profile.ExtractData(key)).value_or(0);
        };
        const int64_t own = WrappingSubtract(PlayerStats::GetStat(stat), countIn(m_baseDictionary));
        if (own > 0) values.push_back({.m_k = key, .m_v = ToText(WrappingAdd(countIn(server), own))});
    }
    // The team of a stranger's profile may not have the same couriers.
    if (!AreStrangers(server, m_baseDictionary))
        std::ranges::move(ChangedSettings(m_baseDictionary, server), std::back_inserter(values));
    changes.m_updates = changes.m_additions; // whether the server has the value or not
    PlayerStateDictionary changed = server;
    changed.ApplyTransaction(changes);
    return GenerateTransaction("Sessions and settings of this device", server, changed, false);
}

bool PlayerStateManager::AutoResolveConflict() {
    if (ResolveOneSidedConflict()) return true;
    if (FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character)) return false;
    ResolveConflictAcceptServerVersion();
    return true;
}

void PlayerStateManager::ResolveConflictAcceptServerVersion() { AcceptServerVersion({}); }

void PlayerStateManager::AcceptServerVersion(std::optional<PlayerStateDataTransaction> transaction) {
    if (!m_conflictingDictionary) return;
    // An empty profile would wipe everything that the player owns.
    if (!m_conflictingDictionary->HasContents()) return ResolveConflictAcceptLocalVersion();
    DropTransactions(); // keeps the receipts of their payments
    RecoverPayments(m_currentDictionary, *m_conflictingDictionary);
    Adopt(*std::exchange(m_conflictingDictionary, {}), m_conflictingVersion, std::move(transaction));
}

void PlayerStateManager::ResolveConflictAcceptLocalVersion(bool recoversPayments) {
    if (!m_conflictingDictionary) return;
    PlayerStateDictionary server = std::move(*m_conflictingDictionary);
    m_conflictingDictionary.reset();
    DropReceipts(server);
    if (recoversPayments) RecoverPayments(server, m_currentDictionary);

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
    if (AreStrangers(m_currentDictionary, m_baseDictionary)) {
        // The devices that have the server's profile then follow without a question.
        PlayerStateWriter writer("Replaced another profile");
        writer.PlayerState.SetReplacedUntil(CreationOf(m_baseDictionary));
        writer.Dispose();
    }
    PQPropertyStore::Save();
    StartRoutine(GrantLostPayments());
    if (SessionTracker* const sessions = ProcessManager::GetSystemSafe<SessionTracker>())
        sessions->OnProfileReady();
}

// --- Payments ---

void PlayerStateManager::DropTransactions() {
    for (PendingTransaction& pending : m_transactions) {
        if (pending.Transaction.m_iapInfo)
            m_lostPayments.push_back(std::move(*pending.Transaction.m_iapInfo));
    }
    m_transactions.clear();
}

void PlayerStateManager::DropReceipts(const PlayerStateDictionary& server) {
    const TextMap<std::string> payments = PaymentsIn(server);
    for (PendingTransaction& pending : m_transactions) {
        std::optional<IAPTransactionInfo>& payment = pending.Transaction.m_iapInfo;
        if (!payment || !payments.contains(payment->m_transactionId)) continue;
        payment.reset();
        pending = PendingTransaction(std::move(pending.Transaction));
    }
}

void PlayerStateManager::RecoverPayments(const PlayerStateDictionary& loser,
                                         const PlayerStateDictionary& winner) {
    TextMap<std::string> payments = PaymentsIn(loser);
    const auto leaveOut = [&payments](const PlayerStateDictionary& profile) {
        for (const auto& [transactionId, productId] : PaymentsIn(profile)) payments.erase(transactionId);
    };
    leaveOut(winner);
    // Deleted with the account, or granted to the winner already.
    if (HasReplaced(winner, m_baseDictionary)) leaveOut(m_baseDictionary);
    for (const IAPTransactionInfo& lost : m_lostPayments) payments.erase(lost.m_transactionId);
    for (const auto& [transactionId, productId] : payments) {
        IAPTransactionInfo& payment = m_lostPayments.emplace_back();
        payment.m_transactionId = transactionId;
        payment.m_productId = productId;
    }
}

// A payment whose product is not in the catalogue waits for a later start of the game.
Routine PlayerStateManager::GrantLostPayments() {
    co_await NextFrame();
    while (!m_lostPayments.empty() &&
           (Vendor::IsNull() || !Vendor::Instance()->IsLoaded() || PlayerStateWriter::TransationActive()))
        co_await NextFrame();
    for (std::size_t i = 0; i < m_lostPayments.size();) {
        const IAPTransactionInfo payment = m_lostPayments[i];
        if (Vendor::GrantLostPayment(payment))
            m_lostPayments.erase(m_lostPayments.begin() + static_cast<std::ptrdiff_t>(i));
        else
            ++i;
    }
}

} // namespace Zephrun
