#include "standins/server/EventRivals.h"

#include "standins/server/ServerContent.h"

#include <random>

namespace Zephrun {
namespace {

// From 0 to 1. The standard distributions differ between systems.
double Draw(std::mt19937& random) { return static_cast<double>(random()) / 4294967296.0; }

PlayerSnapshot DrawTeam(std::mt19937& random, int32_t league) {
    using enum CharacterDefines::Type;
    CharacterDefines::Type others[] = {Fenlo, Pella, Brakka, Wyndie, Umbrik};
    std::swap(others[0], others[random() % std::size(others)]);
    std::swap(others[1], others[1 + random() % (std::size(others) - 1)]);
    const double level = 1 + 1.5 * league + 4 * Draw(random);
    return ServerContent::PackTeam({others[0], Velko, others[1]}, static_cast<float>(level),
                                   static_cast<int32_t>(level / 4));
}

} // namespace

std::vector<EventLeaderboardEntry> EventRivals::LeaderboardAt(const EventCalendar::Occurrence& event,
                                                              int32_t league, int64_t now) {
    std::vector<EventLeaderboardEntry> rivals;
    if (now < event.Start) return rivals;
    // A rival's best run is good from the start. A sum of all runs starts at zero.
    const bool isBestRun = event.Variant->m_type == EventDef::Ranking;
    // A beginner can rise in the lowest leagues, and the best teams still have rivals in the highest.
    const double strength = isBestRun ? std::pow(1.19, league) : 1;
    const EventCalendar::RivalRange& range = event.Kind->Rivals;
    std::mt19937 random(static_cast<uint32_t>(event.EventId));
    // The ids are above those of the players in the content, and below those of the accounts. The client
    // makes up the names from them, and these steps give different ones.
    const int64_t firstId = 1000 + random() % 900'000;
    for (int32_t i = 0; i < range.Count; ++i) {
        EventLeaderboardEntry& rival = rivals.emplace_back();
        rival.m_playerId = firstId + 37 * i;
        const double place = (i + Draw(random)) / range.Count;
        const double ratio = static_cast<double>(range.Highest) / static_cast<double>(range.Lowest);
        const double finalScore = static_cast<double>(range.Lowest) * std::pow(ratio, place) * strength;
        const double growth = std::pow(event.Elapsed(now), 0.6 + Draw(random));
        rival.m_score = std::llround(finalScore * (isBestRun ? 0.4 + 0.6 * growth : growth));
        rival.m_playerRating = league;
        rival.m_snapshot = DrawTeam(random, league);
    }
    return rivals;
}

int64_t EventRivals::GlobalProgressAt(const EventCalendar::Occurrence& event, int64_t now) {
    return std::llround(static_cast<double>(event.Kind->OthersProgress) * event.Elapsed(now));
}

int64_t EventRivals::BandScoreAt(const EventCalendar::Occurrence& event, const EventCalendar::Band& band,
                                 int64_t now) {
    return std::max<int64_t>(std::llround(static_cast<double>(band.Score) * event.Elapsed(now)), 1);
}

} // namespace Zephrun
