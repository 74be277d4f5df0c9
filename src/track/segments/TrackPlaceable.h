#pragma once

#include "track/segments/TrackPiece.h"

namespace Zephrun {

class Enemy;
class PowerUp;
class Spring;
class TrackMovable;

// Whatever a segment carries besides its pieces.
class TrackPlaceable : public Component {
    REFLECTED
public:
    // Out of sight; stays on its segment and goes back to its pool with it.
    void Banish() { Owner().SetActive(false); }
    // Back to its pool.
    void Despawn();

    // Sets the local z position. Segment templates use it as the attribute `Distance`.
    void SetDistance(float distance);

    // Moves as the template does, or not at all when that is none.
    void CopyMovability(const TrackMovable* like);
    // Its lane, or, when that is `Any`, the one where it stands on its segment.
    TrackPiece::Lane LaneOnSegment() const;
    // The template's lane, with `Any` resolved in the same way.
    void SetLaneLike(const TrackPlaceable& like);
    // From a point on the beam to where it hangs below, swung aside by the grapplex angle.
    void UpdateHangPosition(float hangDistance);

    TrackPiece::Lane m_lane = TrackPiece::Lane::Left;
    bool m_laneValid = false; // the lane says something
    float m_grapplexAngle = 0;

protected:
    void OnCreate() override;
    virtual vxPrefabPool& Pools() const;

private:
    Ref<TrackMovable> m_movable;
    Ref<Spring> m_spring;
    Ref<Enemy> m_enemy;
    Ref<PowerUp> m_powerup;
};

} // namespace Zephrun
