#pragma once

namespace platform {

// One critically damped step towards a possibly moving target. It arrives in about `smoothTime` without
// overshooting. The caller keeps the velocity between steps. A delta of 0 changes nothing.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta);
// The same for angles in degrees, along the shortest arc.
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float delta);

// The signed difference in degrees along the shortest arc, in (-180, 180].
float ShortestAngleDelta(float from, float to);

} // namespace platform
