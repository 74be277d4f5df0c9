#include "core/geometry/LightweightTransform.h"

#include "core/geometry/QuaternionExtensions.h"
#include "core/geometry/Vector3Extensions.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"

namespace Zephrun {

LightweightTransform::LightweightTransform(const Object& object)
    : m_location(object.Position()), m_orientation(object.Rotation()) {}

LightweightTransform::LightweightTransform(const glm::mat4& matrix)
    : m_location(Vector3Extensions::ExtractTranslationFromMatrix(matrix)),
      m_orientation(QuaternionExtensions::ExtractRotationFromMatrix(matrix)) {}

LightweightTransform LightweightTransform::Lerp(const LightweightTransform& from,
                                                const LightweightTransform& to, float factor) {
    return {glm::mix(from.m_location, to.m_location, std::clamp(factor, 0.0f, 1.0f)),
            Nlerp(from.m_orientation, to.m_orientation, factor)};
}

void LightweightTransform::SmoothTowards(const LightweightTransform& target, float maxPositionBlend,
                                         float maxRotation, bool snapRotation) {
    const glm::vec3 offset = target.m_location - m_location;
    const float distance = glm::length(offset);
    m_location = distance <= maxPositionBlend ? target.m_location
                                              : m_location + offset * (maxPositionBlend / distance);
    if (snapRotation)
        m_orientation = target.m_orientation;
    else if (maxRotation > 0)
        m_orientation = TurnTowards(m_orientation, target.m_orientation, maxRotation);
}

void LightweightTransform::ApplyTo(Object& object) const { object.SetPose(m_location, m_orientation); }

} // namespace Zephrun
