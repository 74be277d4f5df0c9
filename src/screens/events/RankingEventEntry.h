#pragma once

#include "ui/binding/PropertyReference.h"

namespace platform {
class Image;
class Picture;
} // namespace platform

namespace Zephrun {

class Event;
class EventLeaderboard;

// One row of a live event's ranking, outside the list of the leaderboard: the rank, its prize, and the player
// who holds it. In a global event, a row is a band of players.
//
// An index from 0 is a row of the leaderboard. A negative one stands for the player, with the progress of the
// current run.
class RankingEventEntry : public Component {
    REFLECTED
public:
    // Either the event or the leaderboard may be null. A `fakeRank` above 0 is shown in place of the row's
    // own rank. This may be called in every frame: without a change, it does nothing.
    void RefreshLayout(Event* theEvent, const EventLeaderboard* theLeaderboard, int32_t leaderboardIndex,
                       int32_t fakeRank);
    // The next refresh of the player's row reads the places that the player has won. Until then, the row
    // keeps the marks that it shows.
    void RestartRankChange() { m_isRankChangeShown = false; }

    static bool IsPlayersRow(const Event* theEvent, const EventLeaderboard* theLeaderboard,
                             int32_t leaderboardIndex);
    // The rank, from 1, that a row shows. Returns 0 for a player who is not ranked.
    static int32_t RankOfRow(const Event* theEvent, int32_t leaderboardIndex, int32_t fakeRank);

    std::shared_ptr<platform::Picture> PrizeImageSprite() const;

private:
    // The numbers behind the texts and pictures. The addresses are only compared.
    struct Content {
        bool operator==(const Content&) const = default;

        const void* Definition = nullptr;
        const void* Leaderboard = nullptr;
        int32_t Index = 0;
        int32_t Rank = 0;
        bool IsPlayers = false;
        int64_t PlayerId = 0;
        int64_t Score = 0;
        int32_t LeagueRank = -1;
        float Percentage = 0; // of a global event's band
    };

    static Content ReadContent(const Event* theEvent, const EventLeaderboard* theLeaderboard,
                               int32_t leaderboardIndex, int32_t fakeRank);
    void ShowRankChange(Event& theEvent);
    void ShowPrize(const Event& theEvent, int32_t fakeRank);
    void RefreshName(int32_t leaderboardIndex, const Event* theEvent, const EventLeaderboard* theLeaderboard);
    void RefreshProfilePic(int32_t leaderboardIndex, const Event* theEvent,
                           const EventLeaderboard* theLeaderboard);
    void RefreshRankingPic();

    // --- Set in the layout; each may be missing ---
    PropertyReference m_userNameLabel;
    PropertyReference m_userScoreLabel;
    PropertyReference m_entryRankLabel;
    PropertyReference m_playerRankUpLabel; // active after a rise
    PropertyReference m_playerRankDownLabel;
    PropertyReference m_prizeText;
    PropertyReference m_profilePic;
    Ref<platform::Image> m_prizeImage;
    Ref<Object> m_boxTag; // the text below it shows the number of prizes
    Ref<platform::Image> m_rankPic;

    std::optional<Content> m_content;
    double m_nextNameCheck = 0;
    int32_t m_currentRank = -1; // the league rank of m_rankPic
    bool m_isRankChangeShown = false;
};

} // namespace Zephrun
