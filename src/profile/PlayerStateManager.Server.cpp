#include "profile/PlayerStateManager.h"

#include "analytics/SessionTracker.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "platform/text/Parse.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "store/Vendor.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/stacks/MenuSystem.h"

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

// The statistics that grow whenever the game is open, and in a run that ends at once.
constexpr std::array sessionStats{
    PlayerStats::Stat::NumSessions_TotalProfile, PlayerStats::Stat::TimeGameOpen_TotalProfile,
    PlayerStats::Stat::NumberOfRuns_TotalProfile, PlayerStats::Stat::RingsMissedAprox_TotalProfile,
    PlayerStats::Stat::KRRMissedAprox_TotalProfile};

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

// Whether the companions that the profile has equipped have the same places in the other's list.
bool HaveEquippedCompanions(const PlayerStateDictionary& profile, const PlayerStateDictionary& other) {
    PlayerState own;
    PlayerState state;
    PlayerStateDictionary::ToPlayerState(profile, own, /*logsErrors*/ false);
    PlayerStateDictionary::ToPlayerState(other, state, /*logsErrors*/ false);
    const auto companionAt = [](const PlayerState& owner, int32_t place) {
        const std::vector<PackedSpriteState>& companions = owner.SpriteInventoryState;
        return place >= 0 && place < std::ssize(companions) ? companions[place].Sprite : SpriteDefinition();
    };
    return std::ranges::all_of(
        own.SpriteSlots, [&](int32_t place) { return companionAt(own, place) == companionAt(state, place); });
}

std::string_view FieldOf(std::string_view path) { return path.substr(0, path.find_first_of(".[")); }

std::set<std::string> ChangedSettings(const PlayerStateDictionary& base,
                                      const PlayerStateDictionary& profile) {
    std::set<std::string> changed;
    const PlayerStateDictionary edits = PlayerStateDictionary::GetDifference_Edits(base, profile);
    for (const auto& [path, text] : edits.getDictionary()) {
        if (PlayerState::IsSetting(FieldOf(path))) changed.emplace(FieldOf(path));
    }
    return changed;
}

// Returns the values of the source's settings that the target can take over.
std::vector<PlayerStateDataPair> ValuesFor(const PlayerStateDictionary& target,
                                           const PlayerStateDictionary& source,
                                           std::set<std::string> settings) {
    if (!HaveEquippedCompanions(source, target)) settings.erase("SpriteSlots");
    std::vector<PlayerStateDataPair> values;
    for (const auto& [path, text] : source.getDictionary()) {
        if (settings.contains(std::string(FieldOf(path)))) values.push_back({.m_k = path, .m_v = text});
    }
    return values;
}

// Returns a transaction that sets these values, whether the profile has them or not.
std::optional<PlayerStateDataTransaction> SettingValues(std::string description,
                                                        const PlayerStateDictionary& profile,
                                                        std::vector<PlayerStateDataPair> values) {
    PlayerStateDataTransaction changes;
    changes.m_additions.m_playerStateData = std::move(values);
    changes.m_updates = changes.m_additions;
    PlayerStateDictionary changed = profile;
    changed.ApplyTransaction(changes);
    return PlayerStateManager::GenerateTransaction(std::move(description), profile, changed, false);
}

// The player may be choosing something now, which is not in a transaction yet.
PlayerStateDictionary LiveProfile() {
    if (MenuPage* const page = MenuSystem::Instance()->CurrentPage()) page->StoreChanges();
    return PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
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

// Three profiles meet here: the device's, the server's, and the base, which both had last. The game decides
// alone if this loses no progress:
// - The server's profile is empty, or an earlier state on which nobody has played since. Then the server has
//   lost data, and receives the device's profile.
// - Only one side has progress since the base, or both have the same. That side's profile wins, with its
//   bookkeeping. The settings that the other side has changed stay, and so does what the sessions on this
//   device have counted. If both have changed a setting, this device's value wins.
// If both have progress, one of the two will be lost, so the player chooses. That is also the case if the
// base says nothing about the server's profile, because another device has begun a new one or has played on
// an earlier state. Payments and the latest age survive every decision: see RecoverPayments and
// KeepLatestAge.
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
        AcceptLocalProgress();
    else
        return false;
    return true;
}

void PlayerStateManager::AcceptLocalProgress() {
    const PlayerStateDictionary live = LiveProfile();
    std::set<std::string> settings = ChangedSettings(m_baseDictionary, *m_conflictingDictionary);
    for (const std::string& own : ChangedSettings(m_baseDictionary, live)) settings.erase(own);
    std::vector<PlayerStateDataPair> values = ValuesFor(live, *m_conflictingDictionary, std::move(settings));
    ResolveConflictAcceptLocalVersion();
    if (values.empty()) return;
    // Rebuild() replaces the live profile, so everything must be in a transaction first.
    PlayerStateWriter("Before the settings of another device").Dispose();
    if (auto changes = SettingValues("Settings of another device", m_currentDictionary, std::move(values)))
        m_transactions.emplace_back(*std::move(changes));
    Rebuild();
    PQPropertyStore::Save();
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
    std::vector<PlayerStateDataPair> values;
    for (const PlayerStats::Stat stat : sessionStats) {
        const std::string key = Format("Stats.Item[{0}]", EnumName(stat));
        const auto countIn = [&](const PlayerStateDictionary& profile) {
            return ParseNumber<int64_t>(profile.ExtractData(key)).value_or(0);
        };
        const int64_t own = WrappingSubtract(PlayerStats::GetStat(stat), countIn(m_baseDictionary));
        if (own > 0) values.push_back({.m_k = key, .m_v = ToText(WrappingAdd(countIn(server), own))});
    }
    // The team of a stranger's profile may not have the same couriers.
    if (!AreStrangers(server, m_baseDictionary)) {
        const PlayerStateDictionary live = LiveProfile();
        std::ranges::move(ValuesFor(server, live, ChangedSettings(m_baseDictionary, live)),
                          std::back_inserter(values));
    }
    return SettingValues("Sessions and settings of this device", server, std::move(values));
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
    const PlayerStateDictionary loser = m_currentDictionary;
    Adopt(*std::exchange(m_conflictingDictionary, {}), m_conflictingVersion, std::move(transaction));
    KeepLatestAge(loser, /*isDeleted*/ HasReplaced(m_currentDictionary, loser));
}

// Deleting an account also deletes the ages that were entered until then.
void PlayerStateManager::KeepLatestAge(const PlayerStateDictionary& loser, bool isDeleted) {
    PlayerState other;
    PlayerStateDictionary::ToPlayerState(loser, other, /*logsErrors*/ false);
    const PlayerState& profile = *PlayerState::Instance();
    const auto isKnown = [](const PlayerState& state) {
        return state.PlayersAge > 0 || state.PlayersAgeRangeMin > 0;
    };
    // A new profile has the date of its creation.
    const bool isLater = other.PlayersAgeDateSet.CurrentTime > profile.PlayersAgeDateSet.CurrentTime;
    const bool isMissing = !isKnown(profile) && !isDeleted;
    if (!isKnown(other) || (!isLater && !isMissing)) return;
    PlayerStateWriter writer("The age from another profile");
    writer.PlayerState.TakeAge(other);
    PQEventDispatch::GenerateEvent(EventNames::PlayersAgeRangeSet, writer);
    writer.Dispose();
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
    KeepLatestAge(m_baseDictionary, /*isDeleted*/ !recoversPayments);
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
