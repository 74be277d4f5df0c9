#pragma once

#include "core/geometry/LightweightTransform.h"
#include "core/motion/SpeedDescriptor.h"
#include "track/segments/Track.h"

namespace Zephrun {

class Character;

// The tuning of the tether ride.
// PENDING: GrapplexController. The values that only the ride itself reads are missing.
struct GrapplexControllerParameters {
    REFLECTED_RECORD
    float m_grapplexHangingDistance = 3;
    int32_t m_grapplexMinLength = 5; // in segments
    float m_grapplexLaunchTime = 1;
    float m_grapplexLaunchPull = 1;
    float m_grapplexMaxAngle = 60; // degrees
};

// Anywhere in a character's tree, replaces the default tether parameters for that character.
class GrapplexControllerParametersOverride : public Component {
    REFLECTED
public:
    GrapplexControllerParameters m_grapplexParameters;
};

// Carries the character along the beam above the track, hanging from a tether.
// PENDING: GrapplexController. Placeholder: it stores its parameters, but does not move the character.
class GrapplexController {
public:
    void Initialise(Character& character, SpeedDescriptor* speedDescriptor);
    void Reset() { m_enabled = false; }
    void Shutdown() {}
    void Step(float /*timeDelta*/) {}
    void UpdateWhipModel() {}

    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    // Returns false if the track has no segment to hang from.
    bool SetUpHanger(Track* /*parentTrack*/) { return false; }

    // The position on the beam.
    Track* GetCurrentTrack() const { return nullptr; }
    TrackSegment* GetCurrentSegment() const { return nullptr; }
    TrackPiece* GetCurrentPiece() const { return nullptr; }
    TrackPiece::Lane GetCurrentLane() const { return TrackPiece::Lane::Middle; }
    float SplineProgress() const { return 0; }
    LightweightTransform BeamTransform() const { return {glm::vec3(0), glm::quat(1, 0, 0, 0)}; }

    int32_t CalcGrapplexTrackLength() const { return m_parameters.m_grapplexMinLength; }
    float GrapplexHangingDistance() const { return m_parameters.m_grapplexHangingDistance; }
    float GrapplexLaunchTime() const { return m_parameters.m_grapplexLaunchTime; }
    float GrapplexInitialPullTime() const { return m_parameters.m_grapplexLaunchPull; }
    float GrapplexMaxAngle() const { return m_parameters.m_grapplexMaxAngle; }

private:
    GrapplexControllerParameters m_parameters;
    bool m_enabled = false;
};

} // namespace Zephrun
