#pragma once

namespace platform {

// One critically damped step towards a target that may move: arrives in about `smoothTime` without swinging
// over. The caller keeps the velocity between the steps. Without a delta nothing changes.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta);
// The same with degrees, the shorter way around the circle.
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float delta);

// From one angle to another the shorter way, in degrees: above -180, up to 180.
float ShortestAngleDelta(float from, float to);

} // namespace platform
