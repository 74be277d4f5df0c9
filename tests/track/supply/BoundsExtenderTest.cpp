/*
 * Enlarges the bounding box of a model shared by two objects and checks that it grows only once.
 * The extender changes the mesh itself, so the list of meshes handed from call to call has to
 * record which ones are done.
 */
#include "track/supply/BoundsExtender.h"

#include "platform/files/Files.h"
#include "platform/world/MeshRenderer.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;
using BoundsExtenderTest = EngineTest;

TEST_F(BoundsExtenderTest, GrowsASharedMeshOnce) {
    const TestFolder folder;
    Files::WriteWhole(folder / "box.xml", "<Model><box size='2 1 2'/></Model>");
    const auto model = std::static_pointer_cast<Model>(Model::LoadFile(folder / "box.xml"));
    std::vector<const Mesh*> meshes;
    for (int i = 0; i < 2; ++i) {
        Object& object = InstantiateXml(R"(<object><BoundsExtender m_boundsExtension="2 0 4"/></object>)");
        object.Add<MeshRenderer>().model = model;
        object.Get<BoundsExtender>()->ExtendBounds(meshes);
    }
    // The box spans -1 to 1 in x and z. The extension is a total, half of it on each side: x grows
    // by 1 to 2 and z by 2 to 3. A second growth would give 3 and 5.
    const Bounds& bounds = model->Geometry().BoundingBox();
    EXPECT_EQ(bounds.Center - bounds.Extents, glm::vec3(-2, 0, -3));
    EXPECT_EQ(bounds.Center + bounds.Extents, glm::vec3(2, 1, 3));
}

} // namespace
