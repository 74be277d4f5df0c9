#include "platform/physics/Body.h"

#include "platform/maths/Rotations.h"
#include "platform/physics/Physics.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

// Moves its body by one unit per step and records the position that it reads during the step.
class Mover : public Component {
    REFLECTED
public:
    glm::vec3 m_readInStep{-1};
    bool m_isMoving = true;

protected:
    void OnStep() override {
        Body& body = *Get<Body>();
        if (m_isMoving) body.MovePosition(body.Position() + glm::vec3(0, 0, 1));
        m_readInStep = body.Position();
        EXPECT_EQ(Owner().Position(), body.Position());
    }
};
DESCRIBE(Mover, Component)

class Bodies : public EngineTest {
protected:
    Bodies() { m_engine.AddModule<Physics>(); }

    Object& m_object = Object::Make("object");
    Body& m_body = m_object.Add<Body>();
    Mover& m_mover = m_object.Add<Mover>();
};

TEST_F(Bodies, MoveDuringTheStepAndTeleportImmediately) {
    RunFrames(1);
    EXPECT_EQ(m_mover.m_readInStep.z, 0);
    EXPECT_EQ(m_body.Position().z, 1);
    EXPECT_EQ(m_object.Position().z, 1);
    m_mover.m_isMoving = false;
    m_body.MovePosition({0, 0, 50});
    m_body.MoveRotation(FromEuler({0, 90, 0}));
    m_body.SetPosition({0, 0, 7});
    EXPECT_EQ(m_object.Position().z, 7);
    RunFrames(1);
    EXPECT_EQ(m_object.Position().z, 7);
    EXPECT_GT(m_object.Forward().x, 0.99f);
}

TEST_F(Bodies, InterpolateBetweenTheLastTwoSteps) {
    m_body.SetIsInterpolated(true);
    RunFrames(2);
    RunFrames(1, 0.25 / 60); // no step; a quarter of the time to the next one
    EXPECT_EQ(m_body.Position().z, 2);
    EXPECT_NEAR(m_object.Position().z, 1.25f, 1e-3f);
    RunFrames(1, 1.0 / 60);
    EXPECT_EQ(m_body.Position().z, 3);
    EXPECT_NEAR(m_object.Position().z, 2.25f, 1e-3f);
    // Interpolation is turned off around a shift of the world origin.
    m_body.SetIsInterpolated(false);
    EXPECT_EQ(m_object.Position().z, 3);
    m_body.SetPosition({0, 0, -997});
    m_body.SetIsInterpolated(true);
    RunFrames(1, 0.25 / 60);
    EXPECT_EQ(m_object.Position().z, -997);
}

TEST_F(Bodies, TeleportWhenTheirObjectIsMoved) {
    m_body.SetIsInterpolated(true);
    RunFrames(2, 1.5 / 60);
    Object& parent = Object::Make("parent");
    m_object.SetPosition({5, 0, 0});
    m_object.SetParent(&parent);
    parent.SetPosition({0, 10, 0});
    RunFrames(1);
    EXPECT_EQ(m_mover.m_readInStep, glm::vec3(5, 10, 0));
}

TEST_F(Bodies, KeepTheirPositionWhenTheirObjectIsOnlyRotated) {
    m_body.SetIsInterpolated(true);
    RunFrames(1, 2.5 / 60);
    m_object.SetRotation(FromEuler({0, 90, 0}));
    RunFrames(1);
    EXPECT_EQ(m_body.Position().z, 3);
    EXPECT_GT(m_object.Forward().x, 0.99f);
}

} // namespace
