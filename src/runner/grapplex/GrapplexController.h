#pragma once

#include "core/motion/SpeedDescriptor.h"
#include "runner/grapplex/BeamRunner.h"

namespace Zephrun {

class Character;

// The tuning of the tether ride. Angles are in degrees and times in seconds.
struct GrapplexControllerParameters {
    REFLECTED_RECORD
    float m_grapplexSpeedMultiplier = 1.4f; // on the run speed
    float m_grapplexHangingDistance = 3;    // from the beam down to the character's feet
    float m_grapplexHangingBehindDistance = 3;
    int32_t m_grapplexMinLength = 5; // in segments

    float m_grapplexLaunchTime = 1;                 // from the pick-up until the tether catches the beam
    float m_grapplexLaunchPull = 1;                 // the smoothing time of the pull up to the beam
    float m_grapplexLaunchWhipLengthDragFactor = 1; // the speed lost per unit that is left to pull

    // The swing is a damped spring towards the angle that the tilt asks for.
    float m_grapplexTiltSensitivity = 1.5f;
    float m_grapplexMaxAngle = 60;
    float m_grapplexUserPull = 1;                // the spring's strength
    float m_grapplexCharacterRotationFactor = 1; // the body's yaw per degree per second of swing
    float m_grapplexCharacterRotationSmoothing = 0.1f;

    float m_grapplexMagnetRange = 10;
    float m_grapplexMagnetAttractionTime = 0.4f;
    float m_grapplexAirResistance = 0.4f; // the spring's damping

    // A template that is 2 long along z. Its descendant "grapplex_mesh" takes the character's colour. The
    // clip "shoot" plays when the ride begins, and "retract" when it ends; that one must deactivate the
    // template.
    Ref<Object> m_grapplexWhipModel;
};

// Anywhere in a character's tree, replaces the default tether parameters for that character.
class GrapplexControllerParametersOverride : public Component {
    REFLECTED
public:
    GrapplexControllerParameters m_grapplexParameters;
};

// Carries the character along the beam above the track. It hangs from a tether, the whip, and swings from
// side to side as the device tilts. The movement controller is disabled meanwhile.
class GrapplexController {
public:
    // --- Called by the character ---

    void Initialise(Character& character, SpeedDescriptor* speedDescriptor);
    void Reset();
    void Shutdown();
    void Step(float timeDelta); // one physics step
    void UpdateWhipModel();     // after the frame's animation

    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    // Hangs the character from the nearest point of the track. Returns false if the track has no beam.
    bool SetUpHanger(Track* parentTrack);
    // Moves the beam runner to the point of the track that is nearest to `position`.
    void RecalculatePosition(Track& parentTrack, const glm::vec3& position);

    // --- The position on the beam ---

    const BeamRunner* Runner() const { return m_beamTracker ? &*m_beamTracker : nullptr; }
    Track* GetCurrentTrack() const { return m_parentTrack.Get(); }
    Track::Type TrackType() const {
        return m_parentTrack ? m_parentTrack->TrackType() : Track::Type::Grapplex;
    }
    TrackSegment* GetCurrentSegment() const { return m_beamTracker ? m_beamTracker->Segment() : nullptr; }
    TrackPiece* GetCurrentPiece() const { return m_beamTracker ? m_beamTracker->Piece() : nullptr; }
    TrackPiece::Lane GetCurrentLane() const { return TrackPiece::Lane::Middle; }
    float SplineProgress() const { return m_beamTracker ? m_beamTracker->Tracker().SplineRatio() : 0; }
    LightweightTransform BeamTransform() const;

    // --- Tuning that the track and the rings need ---

    // In segments, including those that an equipped sprite adds.
    int32_t CalcGrapplexTrackLength() const;
    float GrapplexHangingDistance() const { return m_parameters.m_grapplexHangingDistance; }
    float GrapplexLaunchTime() const { return m_parameters.m_grapplexLaunchTime; }
    float GrapplexInitialPullTime() const { return m_parameters.m_grapplexLaunchPull; }
    float GrapplexMaxAngle() const { return m_parameters.m_grapplexMaxAngle; }

private:
    void CreateWhipModel();
    float BeamSpeed() const;
    void UpdateSwing(float timeDelta);
    glm::quat SwingRotation() const;
    glm::vec3 HangingPlace() const;
    void UpdateCharacterPosition(float timeDelta);

    GrapplexControllerParameters m_parameters;
    Ref<Character> m_character;
    Ref<Object> m_whipModel;
    Ref<Track> m_parentTrack;
    std::optional<BeamRunner> m_beamTracker;
    Ref<SpeedDescriptor> m_movementSpeedDescriptor;
    bool m_enabled = false;

    // From the hanging place to the body. It shrinks to zero while the character is pulled up.
    glm::vec3 m_launchOffset{0};
    glm::vec3 m_launchOffsetVelocity{0};
    float m_currentHangingAngle = 0; // positive to the right
    float m_currentHangingAngleVelocity = 0;
    float m_characterRotation = 0; // the yaw
    float m_characterRotationVelocity = 0;
};

} // namespace Zephrun
