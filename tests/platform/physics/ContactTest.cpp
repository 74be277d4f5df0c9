#include "platform/maths/Rotations.h"
#include "platform/physics/Body.h"
#include "platform/physics/BoxCollider.h"
#include "platform/physics/CapsuleCollider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/SphereCollider.h"
#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

// Writes down whom the colliders of its object meet.
class ContactWitness : public Component {
    REFLECTED
public:
    std::string Saw() { return std::exchange(m_seen, {}); }
    std::function<void(Collider&)> m_onBegin;

private:
    void OnContactBegin(Collider& other) {
        m_seen += "+" + other.Name() + " ";
        if (m_onBegin) m_onBegin(other);
    }
    void OnContactEnd(Collider& other) { m_seen += "-" + other.Name() + " "; }

    std::string m_seen;
};
DESCRIBE(ContactWitness, Component, OnContactBegin, OnContactEnd)

class Contacts : public EngineTest {
protected:
    Contacts() {
        m_engine.AddModule<Physics>();
        m_runner.Add<SphereCollider>();
        RunFrames(1);
    }

    template <class C = BoxCollider>
    C& AddThing(const std::string& name, const glm::vec3& position) {
        Object& object = Object::Make(name);
        object.SetPosition(position);
        return object.Add<C>();
    }
    // One physics step in which the runner moves so far ahead.
    void Run(float distance) {
        m_body.MovePosition(m_body.Position() + glm::vec3(0, 0, distance));
        RunFrames(1);
    }

    Object& m_runner = Object::Make("runner");
    Body& m_body = m_runner.Add<Body>();
    ContactWitness& m_witness = m_runner.Add<ContactWitness>();
};

TEST_F(Contacts, BeginAndEndOnce) {
    AddThing("hoop", {0, 0, 3.1f});
    AddThing("far", {0, 5, 3});
    std::string seen;
    for (int i = 0; i < 6; ++i) {
        Run(1);
        seen += m_witness.Saw() + "| ";
    }
    EXPECT_EQ(seen,
              "| | +hoop | | -hoop | | "); // the volumes reach half a unit
}

TEST_F(Contacts, HappenOnTheWayInTheirOrder) {
    AddThing("second", {0, 0, 5});
    AddThing("first", {0, 0, 3});
    AddThing("beside", {1.2f, 0, 4});
    Run(10);
    EXPECT_EQ(m_witness.Saw(), "+first +second -second -first ");
    m_body.SetPosition({0, 0, 0}); // a placement touches nothing on its way
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "");
}

TEST_F(Contacts, KnowBoxesSpheresAndCapsulesAsTheyStand) {
    const auto touches = [&](Collider& thing) {
        RunFrames(1);
        const bool touched = !m_witness.Saw().empty();
        Object::DestroyNow(&thing.Owner());
        return touched;
    };
    EXPECT_TRUE(touches(AddThing("box", {0.99f, 0, 0})));
    EXPECT_FALSE(touches(AddThing("box", {0.9f, 0.9f, 0}))); // the sphere is round
    EXPECT_TRUE(touches(AddThing<SphereCollider>("sphere", {0.7f, 0.7f, 0})));
    EXPECT_FALSE(touches(AddThing<SphereCollider>("sphere", {0.72f, 0.72f, 0})));
    EXPECT_TRUE(touches(AddThing<CapsuleCollider>("capsule", {0, 1.49f, 0})));
    EXPECT_FALSE(touches(AddThing<CapsuleCollider>("capsule", {1.01f, 0, 0})));

    auto& turned = AddThing<CapsuleCollider>("capsule", {1.4f, 0, 0});
    turned.Owner().SetRotation(FromEuler({0, 0, 90}));
    EXPECT_TRUE(touches(turned));
    auto& scaled = AddThing("box", {1.4f, 0, 0});
    scaled.Owner().SetLocalScale({2, 1, 1});
    EXPECT_TRUE(touches(scaled));
    auto& shifted = AddThing("box", {3, 0, 0});
    shifted.SetCenter({-2.1f, 0, 0});
    EXPECT_TRUE(touches(shifted));
}

TEST_F(Contacts, FollowAVolumeThatChanges) {
    BoxCollider& volume = AddThing("volume", {0, 0, 2});
    volume.SetSize({1, 1, 4});
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "+volume ");
    volume.SetSize({1, 1, 1});
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "-volume ");
    volume.Owner().SetPosition({0, 0, 0});
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "+volume ");
}

TEST_F(Contacts, EndWithoutAWordWhenSomethingIsSwitchedOff) {
    BoxCollider& pad = AddThing("pad", {0, 0, 0});
    RunFrames(1);
    m_witness.Saw();
    pad.SetEnabled(false);
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "");
    pad.SetEnabled(true);
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "+pad ");
    // Off and on elsewhere between two steps, as things from a pool are.
    pad.Owner().SetActive(false);
    pad.Owner().SetPosition({0, 0, 9});
    pad.Owner().SetActive(true);
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "");
    Object::Destroy(&pad.Owner());
    RunFrames(2);
    EXPECT_EQ(m_witness.Saw(), "");
}

TEST_F(Contacts, SkipWhatAnEarlierContactHasSwitchedOff) {
    Collider& second = AddThing("second", {0, 0, 5});
    AddThing("first", {0, 0, 3});
    m_witness.m_onBegin = [&](Collider&) { Object::Destroy(&second.Owner()); };
    Run(5);
    EXPECT_EQ(m_witness.Saw(), "+first -first ");
}

TEST_F(Contacts, AreNoneWithinOneBodyAndNoneWhenAllIsMovedTogether) {
    Object& box = Object::Make("near miss", &m_runner);
    box.Add<BoxCollider>();
    ContactWitness& below = box.Add<ContactWitness>();
    Object& enemy = AddThing("enemy", {0, 0, 0}).Owner();
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw(), "+enemy ");
    EXPECT_EQ(below.Saw(), "+enemy ");
    enemy.SetPosition({0, 0, -1000});
    m_body.SetPosition({0, 0, -1000});
    RunFrames(1);
    EXPECT_EQ(m_witness.Saw() + below.Saw(), "");
}

TEST_F(Contacts, AllocateNothingInAQuietStep) {
    for (int i = 0; i < 50; ++i) AddThing("thing", {0, 0, i});
    Run(1);
    Run(1);
    const AllocationCount allocations;
    for (int i = 0; i < 10; ++i) RunFrames(1);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(Contacts, RaysMeetOneCollider) {
    BoxCollider& wall = AddThing("wall", {0, 0, 5});
    wall.SetSize({4, 4, 1});
    EXPECT_TRUE(wall.IsHitByRay({0, 0, 0}, {0, 0, 2}, 10));
    EXPECT_TRUE(wall.IsHitByRay({0, 0, 5}, {0, 0, 1}, 10));
    EXPECT_FALSE(wall.IsHitByRay({0, 0, 0}, {0, 0, 1}, 4));
    EXPECT_FALSE(wall.IsHitByRay({0, 3, 0}, {0, 0, 1}, 10));
    EXPECT_FALSE(wall.IsHitByRay({0, 0, 0}, {0, 0, -1}, 10));
}

TEST_F(Contacts, ReachAListenerThatJoinsLate) {
    Object& gate = AddThing("gate", {0, 0, 5}).Owner();
    Run(1);
    ContactWitness& late = gate.Add<ContactWitness>();
    Run(4);
    EXPECT_EQ(late.Saw(), "+" + m_runner.Name() + " ");
}

} // namespace
