#include "core/unused/objects/PhysicsUtilities.h"

#include "platform/objects/Layers.h"
#include "platform/physics/SphereCollider.h"
#include "platform/window/Screen.h"
#include "platform/world/Camera.h"
#include "shell/LayerNames.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using ScreenPick = EngineTest;

TEST_F(ScreenPick, FindsTheNearestObjectAtAPixel) {
    const auto add = [](const char* name, const char* tag, const glm::vec3& position) -> Object* {
        Object& object = Object::Make(name);
        object.SetTag(tag);
        object.SetPosition(position);
        object.Add<SphereCollider>();
        return &object;
    };
    Object* far = add("far", "lamp", {0, 0, 20});
    Object* near = add("near", "", {0, 0, 10});
    Object* beyondFarPlane = add("beyond far plane", "star", {0, 0, 5000});
    Object* beside = add("beside", "lamp", {3, 0, 10});
    const Camera& camera = Object::Make("camera").Add<Camera>();
    RunFrames(1);

    const auto pick = [&](const Object* at, std::string_view tag) {
        const glm::vec2 pixel(camera.WorldToScreen(at->Position()));
        return PhysicsUtilities::ProjectScreenPointToGameObject(camera, pixel, tag);
    };
    EXPECT_EQ(pick(far, ""), near);
    EXPECT_EQ(pick(far, "lamp"), far);
    EXPECT_EQ(pick(beside, ""), beside);
    EXPECT_EQ(pick(beyondFarPlane, "star"), beyondFarPlane);
    Layers::SetNames(LayerNames::All);
    near->SetLayer(*Layers::Find(LayerNames::IgnoreRaycast));
    EXPECT_EQ(pick(far, ""), far);
    near->SetLayer(0);
    near->SetActive(false);
    EXPECT_EQ(pick(far, ""), far);
    EXPECT_EQ(PhysicsUtilities::ProjectScreenPointToGameObject(camera, {0, 0}), nullptr);
}

} // namespace
