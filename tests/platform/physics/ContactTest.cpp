#include "platform/maths/Rotations.h"
#include "platform/physics/Body.h"
#include "platform/physics/BoxCollider.h"
#include "platform/physics/CapsuleCollider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/SphereCollider.h"
#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

#include <random>

namespace {

using namespace platform;

// Records the contacts of its object's colliders.
class ContactRecorder : public Component {
    REFLECTED
public:
    std::string TakeLog() { return std::exchange(m_log, {}); }
    std::function<void(Collider&)> m_onBegin;

private:
    void OnContactBegin(Collider& other) {
        m_log += "+" + other.Name() + " ";
        if (m_onBegin) m_onBegin(other);
    }
    void OnContactEnd(Collider& other) { m_log += "-" + other.Name() + " "; }

    std::string m_log;
};
DESCRIBE(ContactRecorder, Component, OnContactBegin, OnContactEnd)

class Contacts : public EngineTest {
protected:
    Contacts() {
        m_engine.AddModule<Physics>();
        m_runner.Add<SphereCollider>();
        RunFrames(1);
    }

    template <class C = BoxCollider>
    C& AddCollider(const std::string& name, const glm::vec3& position) {
        Object& object = Object::Make(name);
        object.SetPosition(position);
        return object.Add<C>();
    }
    // Runs one physics step in which the runner moves forward by this distance.
    void Run(float distance) {
        m_body.MovePosition(m_body.Position() + glm::vec3(0, 0, distance));
        RunFrames(1);
    }

    Object& m_runner = Object::Make("runner");
    Body& m_body = m_runner.Add<Body>();
    ContactRecorder& m_recorder = m_runner.Add<ContactRecorder>();
};

TEST_F(Contacts, BeginAndEndOnce) {
    AddCollider("hoop", {0, 0, 3.1f});
    AddCollider("far", {0, 5, 3});
    std::string seen;
    for (int i = 0; i < 6; ++i) {
        Run(1);
        seen += m_recorder.TakeLog() + "| ";
    }
    EXPECT_EQ(seen,
              "| | +hoop | | -hoop | | "); // both volumes extend 0.5 from their centres
}

TEST_F(Contacts, AreSweptAndReportedInOrder) {
    AddCollider("second", {0, 0, 5});
    AddCollider("first", {0, 0, 3});
    AddCollider("beside", {1.2f, 0, 4});
    Run(10);
    EXPECT_EQ(m_recorder.TakeLog(), "+first +second -second -first ");
    m_body.SetPosition({0, 0, 0}); // teleporting causes no contacts on the way
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "");
}

TEST_F(Contacts, RespectShapePoseAndScale) {
    const auto touches = [&](Collider& thing) {
        RunFrames(1);
        const bool touched = !m_recorder.TakeLog().empty();
        Object::DestroyNow(&thing.Owner());
        return touched;
    };
    EXPECT_TRUE(touches(AddCollider("box", {0.99f, 0, 0})));
    EXPECT_FALSE(touches(AddCollider("box", {0.9f, 0.9f, 0}))); // only the bounding boxes overlap
    EXPECT_TRUE(touches(AddCollider<SphereCollider>("sphere", {0.7f, 0.7f, 0})));
    EXPECT_FALSE(touches(AddCollider<SphereCollider>("sphere", {0.72f, 0.72f, 0})));
    EXPECT_TRUE(touches(AddCollider<CapsuleCollider>("capsule", {0, 1.49f, 0})));
    EXPECT_FALSE(touches(AddCollider<CapsuleCollider>("capsule", {1.01f, 0, 0})));

    auto& turned = AddCollider<CapsuleCollider>("capsule", {1.4f, 0, 0});
    turned.Owner().SetRotation(FromEuler({0, 0, 90}));
    EXPECT_TRUE(touches(turned));
    auto& scaled = AddCollider("box", {1.4f, 0, 0});
    scaled.Owner().SetLocalScale({2, 1, 1});
    EXPECT_TRUE(touches(scaled));
    auto& shifted = AddCollider("box", {3, 0, 0});
    shifted.SetCenter({-2.1f, 0, 0});
    EXPECT_TRUE(touches(shifted));
}

TEST_F(Contacts, FollowAVolumeThatChanges) {
    BoxCollider& volume = AddCollider("volume", {0, 0, 2});
    volume.SetSize({1, 1, 4});
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "+volume ");
    volume.SetSize({1, 1, 1});
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "-volume ");
    volume.Owner().SetPosition({0, 0, 0});
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "+volume ");
}

TEST_F(Contacts, EndSilentlyWhenAColliderIsDisabled) {
    BoxCollider& pad = AddCollider("pad", {0, 0, 0});
    RunFrames(1);
    m_recorder.TakeLog();
    pad.SetEnabled(false);
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "");
    pad.SetEnabled(true);
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "+pad ");
    // Deactivated, moved and reactivated between two steps, like a pooled object.
    pad.Owner().SetActive(false);
    pad.Owner().SetPosition({0, 0, 9});
    pad.Owner().SetActive(true);
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "");
    Object::Destroy(&pad.Owner());
    RunFrames(2);
    EXPECT_EQ(m_recorder.TakeLog(), "");
}

TEST_F(Contacts, SkipCollidersDestroyedByAnEarlierContact) {
    Collider& second = AddCollider("second", {0, 0, 5});
    AddCollider("first", {0, 0, 3});
    m_recorder.m_onBegin = [&](Collider&) { Object::Destroy(&second.Owner()); };
    Run(5);
    EXPECT_EQ(m_recorder.TakeLog(), "+first -first ");
}

TEST_F(Contacts, IgnoreTheSameBodyAndAJointTeleport) {
    Object& box = Object::Make("near miss", &m_runner);
    box.Add<BoxCollider>();
    ContactRecorder& child = box.Add<ContactRecorder>();
    Object& enemy = AddCollider("enemy", {0, 0, 0}).Owner();
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog(), "+enemy ");
    EXPECT_EQ(child.TakeLog(), "+enemy ");
    enemy.SetPosition({0, 0, -1000});
    m_body.SetPosition({0, 0, -1000});
    RunFrames(1);
    EXPECT_EQ(m_recorder.TakeLog() + child.TakeLog(), "");
}

TEST_F(Contacts, AllocateNothingInAQuietStep) {
    for (int i = 0; i < 50; ++i) AddCollider("thing", {0, 0, i});
    Run(1);
    Run(1);
    const AllocationCount allocations;
    for (int i = 0; i < 10; ++i) RunFrames(1);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(Contacts, RaysAreTestedAgainstOneCollider) {
    BoxCollider& wall = AddCollider("wall", {0, 0, 5});
    wall.SetSize({4, 4, 1});
    EXPECT_TRUE(wall.IsHitByRay({0, 0, 0}, {0, 0, 2}, 10));
    EXPECT_TRUE(wall.IsHitByRay({0, 0, 5}, {0, 0, 1}, 10));
    EXPECT_FALSE(wall.IsHitByRay({0, 0, 0}, {0, 0, 1}, 4));
    EXPECT_FALSE(wall.IsHitByRay({0, 3, 0}, {0, 0, 1}, 10));
    EXPECT_FALSE(wall.IsHitByRay({0, 0, 0}, {0, 0, -1}, 10));
}

TEST_F(Contacts, ReachAListenerAddedLater) {
    Object& gate = AddCollider("gate", {0, 0, 5}).Owner();
    Run(1);
    ContactRecorder& late = gate.Add<ContactRecorder>();
    Run(4);
    EXPECT_EQ(late.TakeLog(), "+" + m_runner.Name() + " ");
}

TEST(Volumes, SweepsFindWhatIsOnTheWayAndNothingElse) {
    std::mt19937 random(1);
    const auto draw = [&](float from, float to) { return std::uniform_real_distribution(from, to)(random); };
    const auto drawVolume = [&](const glm::vec3& center) {
        return Volume{.Kind = static_cast<Volume::Shape>(random() % 3),
                      .Center = center,
                      .Rotation = FromEuler({0, draw(-90, 90), 0}),
                      .HalfSize = {draw(0.1f, 1), draw(0.1f, 1), draw(0.1f, 2)},
                      .Radius = std::max(draw(-0.3f, 0.7f), 0.0f), // without a radius, a sphere is a ray
                      .HalfLength = draw(0, 0.8f)};
    };
    for (int i = 0; i < 5000; ++i) {
        const Volume thing = drawVolume({0, 0, 0});
        Volume moving = drawVolume({draw(-2, 2), draw(-2, 2), draw(-3, 0)});
        const glm::vec3 start = moving.Center;
        const glm::vec3 movement(draw(-0.2f, 0.2f), draw(-0.4f, 0.4f), draw(0.2f, 6));
        if (const std::optional<float> when = moving.TimeOfImpact(movement, thing)) {
            moving.Center = start + *when * movement;
            moving.HalfSize += 0.002f;
            moving.Radius += 0.002f;
            EXPECT_TRUE(moving.Overlaps(thing)) << i;
        } else {
            for (float part = 0; part <= 1; part += 0.02f) {
                moving.Center = start + part * movement;
                EXPECT_FALSE(moving.Overlaps(thing)) << i << " " << part;
            }
        }
    }
}

} // namespace
