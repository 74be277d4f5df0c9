#pragma once

#include "track/segments/TrackPlaceable.h"

#include <vector>

namespace Zephrun {

class Enemy;

// The enemies or mines that an ability has struck and that die after a delay. It stores no positions, so a
// re-basing does not affect it. A target that has returned to its pool in the meantime is left alone.
class PendingKills {
public:
    // More than any ability reaches at once, so that a run allocates nothing.
    static constexpr std::size_t Capacity = 32;

    PendingKills() { m_entries.reserve(Capacity); }

    // A target that is already waiting keeps the shorter of its two delays.
    void Add(TrackPlaceable& target, float delay);
    bool Contains(const TrackPlaceable& target) const;
    void Clear() { m_entries.clear(); }

    // Counts the delays down. Call it once per frame.
    void Advance(float seconds);
    // Removes and returns the next target whose delay is over, or null. Those that have vanished are dropped.
    TrackPlaceable* TakeDue();

private:
    struct Entry {
        Ref<TrackPlaceable> Target;
        uint32_t SpawnNumber;
        float TimeLeft;

        bool IsFor(const TrackPlaceable& target) const {
            return Target == &target && SpawnNumber == target.SpawnNumber();
        }
    };

    std::vector<Entry> m_entries;
};

// A wave that spreads from a point at a constant speed.
struct KillWave {
    glm::vec3 Origin;
    float Reach;
    float Duration; // the seconds that it takes to cross its reach

    float DelayFor(const Component& target) const;
};

// Delayed kills of enemies, each with an effect from one of the track's object pools.
class PendingEnemyKills {
public:
    // The pool of the effect that the abilities share.
    static constexpr std::string_view SmashEffect = "smash_enemy";

    PendingEnemyKills() { m_found.reserve(PendingKills::Capacity); }

    // Kills at once, unless the enemy has vanished.
    static void Kill(Enemy& enemy, std::string_view effect);

    void Add(Enemy& enemy, float delay);
    // Adds the enemies of all lanes within the wave's reach.
    void Add(const KillWave& wave);
    bool Contains(const Enemy& enemy) const;
    void Clear() { m_pending.Clear(); }
    // Counts the delays down and kills the enemies that are due. Call it once per frame.
    void Update(float seconds, std::string_view effect);

private:
    PendingKills m_pending;
    std::vector<Enemy*> m_found; // kept for its memory
};

} // namespace Zephrun
