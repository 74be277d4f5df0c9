/*
 * Keeps the players' accounts, profiles, friends and inboxes in SQLite and answers the game's
 * requests about them. LogIn() creates the account that the other methods look up by its id. Apart
 * from deletion, a profile changes only through PostPlayerState(), which compares versions,
 * applies the transactions and hands event scores to m_events, which works on the same database.
 * Work that must succeed as a whole runs in a Database::Transaction, so leaving early undoes it.
 * The content's own players have no account, so friend lookups search both places.
 */
#include "standins/server/ServerAccounts.h"

#include "platform/text/Format.h"
#include "publisher/gifts/GiftCodeRewards.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetJSONSerializer.h"

#include <openssl/evp.h>

namespace Zephrun {
namespace {

// This runs at each opening and leaves existing tables as they are, so a new column here does not
// reach an old file. AUTOINCREMENT never gives an id twice, so a new message is above all that the
// client has fetched. UNIQUE (account, key) lets AddMessage() deliver a message only once. A
// marker of -1 matches no request.
const char* const tables = R"(
    CREATE TABLE IF NOT EXISTS account (
        id INTEGER PRIMARY KEY, code TEXT UNIQUE, name TEXT NOT NULL DEFAULT '',
        version INTEGER NOT NULL DEFAULT 0, marker INTEGER NOT NULL DEFAULT -1,
        score INTEGER NOT NULL DEFAULT 0, team1 INTEGER NOT NULL DEFAULT 0, team2 INTEGER NOT NULL DEFAULT 0);
    CREATE TABLE IF NOT EXISTS profile (
        account INTEGER, k TEXT, v TEXT NOT NULL, PRIMARY KEY (account, k)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS friend (account INTEGER, friend INTEGER, PRIMARY KEY (account, friend));
    CREATE TABLE IF NOT EXISTS message (
        id INTEGER PRIMARY KEY AUTOINCREMENT, account INTEGER, key TEXT, item TEXT NOT NULL,
        claimed INTEGER NOT NULL DEFAULT 0, UNIQUE (account, key));
    CREATE TABLE IF NOT EXISTS giftCode (account INTEGER, code TEXT, PRIMARY KEY (account, code));)";

std::array<unsigned char, 32> Hash(std::string_view text) {
    std::array<unsigned char, 32> hash;
    EVP_Digest(text.data(), text.size(), hash.data(), nullptr, EVP_sha256(), nullptr);
    return hash;
}

// Eight letters and digits that are not easily confused.
std::string FriendCodeOf(int64_t player) {
    constexpr std::string_view characters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::string code;
    // There are 32 characters, and 256 is a multiple of that, so each is equally likely. A byte of
    // 75 gives 75 % 32 = 11, the letter M.
    for (const unsigned char byte : Hash("code" + std::to_string(player)))
        if (code.size() < 8) code.push_back(characters[byte % characters.size()]);
    return code;
}

} // namespace

ServerAccounts::ServerAccounts(const std::string& databasePath, const ServerContent& content)
    : m_content(content), m_database(databasePath, tables), m_events(m_database, content.Events, *this) {}

int64_t ServerAccounts::IdOf(std::string_view deviceId) {
    int64_t id = 0;
    const auto hash = Hash(deviceId);
    // Six bytes give 48 bits, so the id is positive and even a double holds it exactly. A device
    // gets the same id each time, also after its account was deleted.
    for (int i = 0; i < 6; ++i) id = id << 8 | hash[i];
    return id + 1'000'000; // above the ids of the players in the content
}

bool ServerAccounts::LogIn(int64_t player, LoginResponse& response) {
    Database::Transaction change(m_database);
    m_database.Run("INSERT OR IGNORE INTO account (id, code) "
                   "SELECT ?, ? WHERE (SELECT count(*) FROM account) < ?",
                   player, FriendCodeOf(player), MaxAccounts);
    response.m_isNewAccount = m_database.ChangedRows() > 0;
    Database::Rows account =
        m_database.Query("SELECT version, marker, code, name FROM account WHERE id = ?", player);
    // The insert did nothing and there was no account before, for example because there are
    // already MaxAccounts of them.
    if (!account.Next()) return false;
    response.m_playerStateVersion = static_cast<int32_t>(account.Integer(0));
    response.m_playerStateMarker = account.Integer(1);
    response.m_friendCode = account.Text(2);
    response.m_playerName = account.Text(3);

    // Repeated at every login, so messages that the content gains later also reach old accounts. A
    // claimed message keeps its row and key, which stops it from coming back.
    for (const ServerContent::Message& message : m_content.Messages)
        AddMessage(player, message.Key, message.Item);
    response.m_playerRank = m_events.LeagueRank(player);
    Database::Rows inbox =
        m_database.Query("SELECT count(*) FROM message WHERE account = ? AND NOT claimed", player);
    inbox.Next();
    response.m_latestMessageCount = static_cast<int32_t>(inbox.Integer(0));
    response.m_latestMessageId = LatestMessage(player);
    change.Commit();
    return true;
}

void ServerAccounts::KeepAlive(int64_t player, KeepAliveResponse& response, int64_t now) {
    Database::Transaction change(m_database);
    // Comes first, so that the rank and the latest message below already include what the
    // settlement changes.
    m_events.SettleEvents(player, now);
    response.m_playerRank = m_events.LeagueRank(player);
    response.m_lastMessageId = LatestMessage(player);
    change.Commit();
}

void ServerAccounts::Delete(int64_t player) {
    Database::Transaction change(m_database);
    m_events.Delete(player);
    m_database.Run("DELETE FROM friend WHERE account = ? OR friend = ?", player, player);
    m_database.Run("DELETE FROM message WHERE account = ?", player);
    m_database.Run("DELETE FROM giftCode WHERE account = ?", player);
    m_database.Run("DELETE FROM profile WHERE account = ?", player);
    m_database.Run("DELETE FROM account WHERE id = ?", player);
    change.Commit();
    // The file and its log must not keep the deleted rows either.
    m_database.Run("VACUUM");
    // VACUUM cannot run inside a transaction, so it follows the commit. It writes the rebuilt
    // database to the log, and only this checkpoint moves that into the file and empties the log.
    m_database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
}

int32_t ServerAccounts::StateVersion(int64_t player) {
    Database::Rows account = m_database.Query("SELECT version FROM account WHERE id = ?", player);
    return account.Next() ? static_cast<int32_t>(account.Integer(0)) : 0;
}

PlayerStateDataPairArray ServerAccounts::ReadProfile(int64_t player) {
    PlayerStateDataPairArray profile;
    profile.m_playerStateData.emplace();
    Database::Rows rows = m_database.Query("SELECT k, v FROM profile WHERE account = ?", player);
    while (rows.Next()) {
        PlayerStateDataPair& pair = profile.m_playerStateData->emplace_back();
        pair.m_k = rows.Text(0);
        pair.m_v = rows.Text(1);
    }
    return profile;
}

GetPlayerStateResponse ServerAccounts::GetPlayerState(int64_t player) {
    GetPlayerStateResponse response;
    response.m_stateVersion = StateVersion(player);
    response.m_currentPlayerState = ReadProfile(player);
    return response;
}

PostPlayerStateResponse ServerAccounts::PostPlayerState(int64_t player, const PostPlayerStateRequest& request,
                                                        int64_t now) {
    Database::Transaction change(m_database);
    PostPlayerStateResponse response;
    Database::Rows account = m_database.Query("SELECT version, marker FROM account WHERE id = ?", player);
    account.Next();
    response.m_stateVersion = static_cast<int32_t>(account.Integer(0));
    // A client that has not received the answer sends the same request again.
    const bool isApplied = request.m_requestMarker >= 0 && account.Integer(1) == request.m_requestMarker;
    // A request must build on the stored version. If two devices both start from version 7, the
    // first one makes it 8, and the second gets a conflict with version 8 and the whole profile,
    // and nothing of its request is stored. If the first device repeats its request, the marker
    // matches, so it gets 8 as its answer and the changes are not applied twice.
    if (!isApplied && request.m_baseStateVersion != response.m_stateVersion) {
        response.m_status = WQNet::Status::PlayerStateConflict;
        response.m_currentPlayerState = ReadProfile(player);
        return response;
    }
    if (!isApplied) {
        for (const PlayerStateDataTransaction& transaction : request.m_transactionList) {
            Apply(player, transaction, now);
            // If this server has lost data, a device brings back a later version. Other devices may know that
            // one and must not take the next one for an earlier state.
            response.m_stateVersion =
                std::max(response.m_stateVersion, transaction.m_conflictLocalBaseVersion);
        }
        // Runs once after all transactions, so that it counts the claims they have just added to
        // the profile.
        ForgetOldClaims(player);
        // Rises by one for a request, however many transactions it has. With version 3 stored and
        // a local base of 9, it becomes 10.
        ++response.m_stateVersion;
        m_database.Run("UPDATE account SET version = ?, marker = ? WHERE id = ?",
                       static_cast<int64_t>(response.m_stateVersion), request.m_requestMarker, player);
    }
    for (const PlayerStateDataTransaction& transaction : request.m_transactionList) {
        if (!transaction.m_eventScore) continue;
        if (!response.m_events) response.m_events.emplace();
        response.m_events->push_back(transaction.m_eventScore->m_eventId);
    }
    // Looked up after the claims above, so a message that this request has finally claimed does
    // not count as new.
    response.m_newMessage = LatestMessage(player) > request.m_lastFetchedMessageId;
    change.Commit();
    return response;
}

// Removals and updates apply only to existing values, additions only to missing ones.
void ServerAccounts::Apply(int64_t player, const PlayerStateDataTransaction& transaction, int64_t now) {
    const auto forEach = [&](const PlayerStateDataPairArray& pairs, auto apply) {
        if (!pairs.m_playerStateData) return;
        for (const PlayerStateDataPair& pair : *pairs.m_playerStateData) apply(pair);
    };
    // The order matters for a key that is in several lists: one that is removed and added ends
    // with the added value, and an update wins over an addition.
    forEach(transaction.m_removals, [&](const PlayerStateDataPair& pair) {
        m_database.Run("DELETE FROM profile WHERE account = ? AND k = ?", player, pair.m_k);
    });
    forEach(transaction.m_additions, [&](const PlayerStateDataPair& pair) {
        m_database.Run("INSERT OR IGNORE INTO profile VALUES (?, ?, ?)", player, pair.m_k, pair.m_v);
    });
    forEach(transaction.m_updates, [&](const PlayerStateDataPair& pair) {
        m_database.Run("UPDATE profile SET v = ? WHERE account = ? AND k = ?", pair.m_v, player, pair.m_k);
    });
    // Only a higher score is stored, together with its teams, so these belong to the best run. A
    // tie keeps the older ones.
    if (const auto& run = transaction.m_hiScore) {
        m_database.Run("UPDATE account SET score = ?, team1 = ?, team2 = ? WHERE id = ? AND score < ?",
                       run->m_score, run->m_snapshot.m_playerData1, run->m_snapshot.m_playerData2, player,
                       run->m_score);
    }
    if (transaction.m_eventScore) m_events.AddScore(player, *transaction.m_eventScore, now);
    if (transaction.m_messageClaim) {
        // See ForgetOldClaims() for the messages with a gift.
        m_database.Run("UPDATE message SET claimed = 1 "
                       "WHERE account = ? AND id = ? AND item NOT LIKE '%\"giftProductId\"%'",
                       player, transaction.m_messageClaim->m_messageId);
    }
}

// The profile lists the claimed messages, and the client hides them. So if another device replaces the
// profile by its own, the prizes that this takes away are back in the inbox, and the others are not granted
// again. Only the oldest claims become final: the server stops sending these messages, and the client forgets
// them.
void ServerAccounts::ForgetOldClaims(int64_t player) {
    // Sorting by length and then by text puts numbered keys in the order of their numbers, highest
    // first: 10 comes before 9, which text alone would reverse. LIMIT -1 means no limit, and
    // OFFSET passes over the newest claims. If MaxReturnableClaims were 2, the keys 8, 9 and 10
    // would make only the message of 8 final.
    m_database.Run("UPDATE message SET claimed = 1 WHERE account = ? AND id IN ("
                   "SELECT CAST(v AS INTEGER) FROM profile "
                   "WHERE account = ? AND k GLOB 'ClaimedRemoteInboxItems.*' "
                   "ORDER BY length(k) DESC, k DESC LIMIT -1 OFFSET ?)",
                   player, player, MaxReturnableClaims);
}

CheckNameResponse ServerAccounts::ChangeName(int64_t player, const std::string& name) {
    using Flags = CheckNameResponse::CheckFlags;
    CheckNameResponse response;
    // The player's own row is left out, so saving an unchanged name works.
    Database::Rows others =
        m_database.Query("SELECT 1 FROM account WHERE name = ? AND id != ?", name, player);
    if (others.Next() || std::ranges::count(m_content.Players, name, &ServerContent::Player::Name) > 0)
        response.m_result |= static_cast<int32_t>(Flags::Exists);
    // An empty entry would be found in every name and refuse them all.
    for (const std::string& word : m_content.RefusedWords) {
        if (name.find(word) != std::string::npos) response.m_result |= static_cast<int32_t>(Flags::Profanity);
    }
    if (response.m_result == 0) m_database.Run("UPDATE account SET name = ? WHERE id = ?", name, player);
    return response;
}

std::vector<ActiveFriend> ServerAccounts::ActiveFriends(int64_t player) {
    std::vector<ActiveFriend> friends;
    Database::Rows rows = m_database.Query("SELECT friend FROM friend WHERE account = ?", player);
    while (rows.Next()) {
        ActiveFriend& active = friends.emplace_back();
        active.m_playerId = rows.Integer(0);
        active.m_type = ActiveFriend::AddedByCode;
        const auto known =
            std::ranges::find(m_content.Players, active.m_playerId, &ServerContent::Player::Id);
        if (known != m_content.Players.end() && !known->SocialId.empty()) {
            active.m_facebookId = known->SocialId;
            active.m_type = 0;
        }
    }
    return friends;
}

void ServerAccounts::AddFriend(int64_t player, int64_t friendId) {
    // Two rows make the friendship mutual: 5 and 9 are stored as (5, 9) and (9, 5). OR IGNORE
    // works row by row, so one existing row does not stop the other.
    m_database.Run("INSERT OR IGNORE INTO friend VALUES (?, ?), (?, ?)", player, friendId, friendId, player);
}

UpdateFriendsResponse ServerAccounts::UpdateFriends(int64_t player, const UpdateFriendsRequest& request) {
    Database::Transaction change(m_database);
    for (const FriendEntry& entry : request.m_socialFriends) {
        const auto known =
            std::ranges::find(m_content.Players, entry.m_friendId, &ServerContent::Player::SocialId);
        // Content players without a social account have an empty SocialId, which an empty id would
        // match. Unknown ids are passed over, and friends that the request does not name stay.
        if (!entry.m_friendId.empty() && known != m_content.Players.end()) AddFriend(player, known->Id);
    }
    change.Commit();
    UpdateFriendsResponse response;
    response.m_activeFriends = ActiveFriends(player);
    return response;
}

CustomFriendResponse ServerAccounts::ChangeFriend(int64_t player, const CustomFriendRequest& request) {
    CustomFriendResponse response;
    response.m_result = CustomFriendResponse::OK;
    if (request.m_action == CustomFriendRequest::Remove) {
        m_database.Run(
            "DELETE FROM friend WHERE (account = ? AND friend = ?) OR (account = ? AND friend = ?)", player,
            request.m_friendId, request.m_friendId, player);
        if (m_database.ChangedRows() == 0) response.m_result = CustomFriendResponse::NotFound;
        response.m_activeFriends = ActiveFriends(player);
        return response;
    }
    // Stays 0 if nobody has the code. Account ids start at 1,000,000, so it cannot be one of them.
    // A content player wins over an account with the same code.
    int64_t friendId = 0;
    Database::Rows account = m_database.Query("SELECT id FROM account WHERE code = ?", request.m_friendCode);
    const auto known =
        std::ranges::find(m_content.Players, request.m_friendCode, &ServerContent::Player::Code);
    if (known != m_content.Players.end())
        friendId = known->Id;
    else if (account.Next())
        friendId = account.Integer(0);

    const std::vector<ActiveFriend> friends = ActiveFriends(player);
    // The order decides the answer: the player's own code counts as not found, and an existing
    // friend is reported as such even when the list is full.
    if (friendId == 0 || friendId == player)
        response.m_result = CustomFriendResponse::NotFound;
    else if (std::ranges::count(friends, friendId, &ActiveFriend::m_playerId) > 0)
        response.m_result = CustomFriendResponse::FriendAlreadyInList;
    else if (friends.size() >= MaxFriends)
        response.m_result = CustomFriendResponse::FriendsLimitReached;
    else
        AddFriend(player, friendId);
    response.m_activeFriends = ActiveFriends(player);
    return response;
}

GetFriendLeaderboardResponse ServerAccounts::GetFriendLeaderboard(int64_t player) {
    GetFriendLeaderboardResponse response;
    Database::Rows accounts =
        m_database.Query("SELECT id, name, score, team1, team2 FROM account "
                         "WHERE id = ? OR id IN (SELECT friend FROM friend WHERE account = ?)",
                         player, player);
    while (accounts.Next()) {
        EventLeaderboardEntry& entry = response.m_entries.emplace_back();
        entry.m_playerId = accounts.Integer(0);
        entry.m_name = accounts.Text(1);
        entry.m_score = accounts.Integer(2);
        entry.m_snapshot.m_playerData1 = accounts.Integer(3);
        entry.m_snapshot.m_playerData2 = accounts.Integer(4);
    }
    for (const ActiveFriend& active : ActiveFriends(player)) {
        const auto known =
            std::ranges::find(m_content.Players, active.m_playerId, &ServerContent::Player::Id);
        // Friends with an account are already in the list from the query above.
        if (known == m_content.Players.end()) continue;
        EventLeaderboardEntry& entry = response.m_entries.emplace_back();
        entry.m_playerId = known->Id;
        entry.m_name = known->Name;
        entry.m_score = known->Score;
        entry.m_playerRating = known->Rank;
        entry.m_snapshot = known->Team;
    }
    return response;
}

GetMessagesResponse ServerAccounts::GetMessages(int64_t player) {
    GetMessagesResponse response;
    Database::Rows rows = m_database.Query(
        "SELECT id, item FROM message WHERE account = ? AND NOT claimed ORDER BY id", player);
    while (rows.Next()) {
        const std::optional<PQNetObjectMap> json = PQNetJSONSerializer::Decode(rows.Text(1));
        std::optional<MessageItem> item = json ? MessageItem::fromObject(*json) : std::nullopt;
        if (!item) continue;
        // The id only exists once the row is inserted, so the stored JSON cannot contain it.
        item->m_messageId = rows.Integer(0);
        response.m_messages.push_back(*std::move(item));
    }
    return response;
}

int64_t ServerAccounts::LatestMessage(int64_t player) {
    Database::Rows latest =
        m_database.Query("SELECT max(id) FROM message WHERE account = ? AND NOT claimed", player);
    // max() gives a row even for an empty inbox. Its NULL reads as 0, so 0 means that there is no
    // message.
    return latest.Next() ? latest.Integer(0) : 0;
}

// Returns false if the account has had this key before, even in a message claimed since, or if
// there is no such account, because the SELECT then gives no row to insert.
bool ServerAccounts::AddMessage(int64_t player, std::string_view key, MessageItem item) {
    item.m_toId = player;
    m_database.Run(
        "INSERT OR IGNORE INTO message (account, key, item) SELECT id, ?, ? FROM account WHERE id = ?", key,
        PQNetJSONSerializer::Encode(item.toObject()), player);
    return m_database.ChangedRows() > 0;
}

// Earlier versions kept the redeemed codes in a table.
bool ServerAccounts::HasGift(int64_t player, std::string_view code) {
    // A gift counts as redeemed while the profile has its item. If the profile is replaced by one
    // without the item, only the old table can still report the code as used.
    return m_database
        .Query("SELECT 1 FROM profile WHERE account = ? AND k = ? "
               "UNION ALL SELECT 1 FROM giftCode WHERE account = ? AND code = ?",
               player, Format("Inventory.Item[{0}]", GiftCodeRewards::InventoryIdOf(code)), player, code)
        .Next();
}

} // namespace Zephrun
