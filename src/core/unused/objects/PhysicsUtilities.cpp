#include "core/unused/objects/PhysicsUtilities.h"

#include "platform/objects/Layers.h"
#include "platform/objects/Scene.h"
#include "platform/physics/Collider.h"
#include "platform/world/Camera.h"
#include "shell/LayerNames.h"

#include <limits>

namespace Zephrun {

Object* PhysicsUtilities::ProjectScreenPointToGameObject(const Camera& camera, const glm::vec2& position,
                                                         std::string_view tag) {
    const glm::vec3 start = camera.ScreenToWorld({position, camera.near});
    const glm::vec3 direction = camera.ScreenToWorld({position, camera.far}) - start;
    constexpr float rayLength = 1e5f; // farther than any object
    const std::optional<int> ignored = Layers::Find(LayerNames::IgnoreRaycast);
    Object* nearest = nullptr;
    float minDistance = std::numeric_limits<float>::max();
    for (const Collider* collider : Scenes::FindAll<Collider>()) {
        Object& object = collider->Owner();
        const float distance = glm::length(object.Position() - camera.Owner().Position());
        if (distance >= minDistance || !collider->IsActiveAndEnabled()) continue;
        if (!tag.empty() && object.Tag() != tag) continue;
        if (object.Layer() == ignored) continue;
        if (!collider->IsHitByRay(start, direction, rayLength)) continue;
        nearest = &object;
        minDistance = distance;
    }
    return nearest;
}

} // namespace Zephrun
