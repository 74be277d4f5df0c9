#include "track/supply/BoundsExtender.h"

#include "platform/world/MeshRenderer.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;
using BoundsExtenderTest = EngineTest;

TEST_F(BoundsExtenderTest, GrowsASharedMeshOnce) {
    const auto model = std::make_shared<Model>();
    model->Geometry().SetPositions(std::array{glm::vec3(-1, 0, -1), glm::vec3(1, 1, 1)});
    std::vector<const Mesh*> meshes;
    for (int i = 0; i < 2; ++i) {
        Object& object = InstantiateXml(R"(<object><BoundsExtender m_boundsExtension="2 0 4"/></object>)");
        object.Add<MeshRenderer>().model = model;
        object.Get<BoundsExtender>()->ExtendBounds(meshes);
    }
    const Bounds& bounds = model->Geometry().BoundingBox();
    EXPECT_EQ(bounds.Center - bounds.Extents, glm::vec3(-2, 0, -3));
    EXPECT_EQ(bounds.Center + bounds.Extents, glm::vec3(2, 1, 3));
}

} // namespace
