#include "presentation/camera/movers/CameraGrapplex.h"

#include "core/geometry/Vector3Extensions.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(CameraGrapplex, CameraMover, m_rotateWithCharacter, m_movementSmoothing)

void CameraGrapplex::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!character) return;
    const Object& target = character->Owner();
    const glm::quat rotation = m_rotateWithCharacter ? target.Rotation() : glm::quat(1, 0, 0, 0);
    const glm::vec3 offset = OrbitOffset(rotation);
    const glm::vec3 smoothed = Vector3Extensions::SmoothDampIndependentAxis(
        target.PointToLocal(Owner().Position()), target.PointToLocal(target.Position() + offset),
        m_positionSmoothingVec, m_movementSmoothing);
    Owner().SetPose(target.PointToWorld(smoothed),
                    LookAlong(rotation * m_lookAheadOffset - offset, target.Up()));
}

} // namespace Zephrun
