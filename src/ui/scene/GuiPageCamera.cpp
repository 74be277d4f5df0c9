/*
 * Keeps a list of tags and cameras in the engine's state, which GuiPageCamera fills as its objects
 * are created and GetCameraFromTag() searches.
 */
#include "ui/scene/GuiPageCamera.h"

#include "platform/objects/Engine.h"
#include "platform/world/Camera.h"

namespace Zephrun {

DESCRIBE(GuiPageCamera, Component)

namespace {

struct CameraRegistry : std::vector<std::pair<std::string, Ref<Camera>>> {};

} // namespace

Camera* GuiPageCamera::GetCameraFromTag(std::string_view tag) {
    for (const auto& [registered, camera] : Engine::State<CameraRegistry>()) {
        // An entry whose camera reference tests as null does not count, so a new camera can
        // register under its tag.
        if (registered == tag && camera) return camera.Get();
    }
    return nullptr;
}

void GuiPageCamera::OnCreate() {
    auto* camera = Get<Camera>();
    if (!camera) return;
    // Only the first camera with a given tag is kept.
    if (GetCameraFromTag(Owner().Tag()))
        Object::Destroy(&Owner());
    else
        Engine::State<CameraRegistry>().emplace_back(Owner().Tag(), camera);
}

} // namespace Zephrun
