#pragma once

#include "tests/GameDriver.h"
#include "tests/RoadSight.h"

// Plays a run like a careful player: it looks at the road ahead and steers only through swipes, at most five
// a second. It avoids every hit that it can. It goes for springs and dash pads, and takes the detours: the
// high rails, the tethers, and the tunnels, in which it picks each member in turn.
//
//     StartRun();
//     Autopilot(*this).PlayFor(60);
class Autopilot {
public:
    explicit Autopilot(GameDriver& game) : m_game(game) {}

    // With false, it steers clear of the detours where it can, and ignores springs and dash pads.
    void SetTakesDetours(bool takes) { m_takesDetours = takes; }
    // With true, it also goes after rings, power-ups and enemies.
    void SetSeeksPrizes(bool seeks) { m_seeksPrizes = seeks; }
    // With true, it only knows the hazards and gaps that the picture has shown for long enough.
    void SetTrustsItsEyes(bool trusts) {
        m_sight = trusts ? std::optional<RoadSight>(std::in_place) : std::nullopt;
    }
    const RoadSight* Sight() const { return m_sight ? &*m_sight : nullptr; }

    // Runs one frame, or the frames of one swipe. It only waits while the runner cannot be steered.
    void Step();
    // Swipes for another reason than safety. Returns false if that would end in a hit.
    bool TrySwipe(TouchDriver::Direction direction);
    // Both return early when the run ends. PlayUntil() throws after `timeout` seconds.
    void PlayFor(double seconds);
    void PlayUntil(const std::function<bool()>& condition, double timeout = 60);

private:
    std::optional<TouchDriver::Direction> ChooseSwipe(const Zephrun::Character& runner) const;
    RoadAhead KnownRoad(const Zephrun::Character& runner) const;
    void SwingOnTether(bool isRiding);
    bool ChooseRunner();

    GameDriver& m_game;
    bool m_takesDetours = true;
    bool m_seeksPrizes = false;
    std::optional<RoadSight> m_sight;
    double m_lastSwipe = -1; // in real time
    std::optional<TouchDriver::Direction> m_heldKey;
    std::size_t m_choices = 0;
};
