#pragma once

#include "server/records/InboxRecords.h"
#include "server/records/SessionRecords.h"
#include "server/records/TransactionAttachments.h"
#include "shell/CharacterDefines.h"
#include "standins/server/EventCalendar.h"

#include <map>

namespace Zephrun {

// What the stand-in server offers to every player, read from XML files.
struct ServerContent {
    // Another player, whom the player can add as a friend.
    struct Player {
        int64_t Id = 0;
        std::string Code;
        std::string SocialId; // empty unless the social network lists this player as a friend
        std::string Name;
        int64_t Score = 0;
        int32_t Rank = 0;
        PlayerSnapshot Team;
    };
    struct Message {
        std::string Key; // each player receives it once
        MessageItem Item;
    };
    struct Reward {
        std::string Item;
        std::string Count;
    };

    // Both files have the same format, and an empty path stands for an empty file. Throws a DataError.
    static ServerContent Read(const std::string& path, const std::string& eventsPath = "");
    // A team from left to right, for a made-up player.
    static PlayerSnapshot PackTeam(const std::vector<CharacterDefines::Type>& team, float level,
                                   int32_t characterLevel);

    std::vector<Player> Players;
    std::vector<Message> Messages;
    std::vector<std::string> RefusedWords; // no player's name may contain them
    std::string LiveStringsHash;
    std::vector<LiveStringEntry> LiveStrings;
    std::string Cohort;
    std::string ABTest; // JSON, for that cohort
    // Players may type the codes in lower case; these are in upper case.
    std::map<std::string, std::vector<Reward>> GiftCodes;
    EventCalendar Events;

private:
    void Add(const std::string& path);
};

} // namespace Zephrun
