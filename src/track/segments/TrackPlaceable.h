#pragma once

#include "track/segments/TrackPiece.h"

namespace Zephrun {

class Enemy;
class PowerUp;
class Spring;
class TrackMovable;

// The base class of everything on a segment other than its pieces: obstacles and track objects.
class TrackPlaceable : public Component {
    REFLECTED
public:
    // Whether it can hurt the runner. The ground's own obstacles, such as walls, do not count.
    virtual bool IsThreat() const;
    // Hides the placeable for good. It stays on its segment and returns to its pool with it.
    void Banish();
    // The same, with the pieces and the effects of a contact.
    void Break();
    // Hides the placeable for a while. It cannot bring back a banished one.
    void SetHidden(bool hidden) { Owner().SetActive(!hidden && !m_isBanished); }
    // Returns the placeable to its pool.
    void Despawn();
    // Changes whenever the placeable returns to its pool. Keep it beside a reference across a wait.
    uint32_t SpawnNumber() const { return m_spawnNumber; }

    // Sets the local z position. Segment templates use it as the attribute `Distance`.
    void SetDistance(float distance);

    // Copies the template's movement. With null, the placeable does not move.
    void CopyMovability(const TrackMovable* prototype);
    // Returns m_lane. If that is `Any`, returns the lane that the local x position falls in.
    TrackPiece::Lane LaneOnSegment() const;
    // Copies the template's lane and resolves `Any` in the same way.
    void SetLaneLike(const TrackPlaceable& prototype);
    // Moves the placeable from the grapplex beam to where it hangs, swung sideways by m_grapplexAngle.
    void UpdateHangPosition(float hangDistance);

    // --- For tools that write content ---

    // Puts what lies on the ground onto m_spline, and turns it along the slope.
    void RotateIfNeeded();
    // Destroys all children now, and the object's own colliders and bodies at the end of the frame.
    void RemoveModel();
    // Destroys the object in the next frame.
    Routine DelayedDestroy();

    TrackPiece::Lane m_lane = TrackPiece::Lane::Left;
    bool m_laneValid = false; // whether m_lane is meaningful
    float m_grapplexAngle = 0;
    Ref<BaseSpline> m_spline; // only for RotateIfNeeded

protected:
    void OnCreate() override;
    virtual vxPrefabPool& Pools() const;

private:
    Ref<TrackMovable> m_movable;
    Ref<Spring> m_spring;
    Ref<Enemy> m_enemy;
    Ref<PowerUp> m_powerup;
    uint32_t m_spawnNumber = 0;
    bool m_isBanished = false;
};

} // namespace Zephrun
