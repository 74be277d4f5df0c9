/*
 * Sends a visitor to components and checks that its handler runs for the registered type but not
 * for a class derived from it. Visitable::Find gets the visitable component of an object, Accept
 * passes the component to the visitor, and the visitor picks the handler.
 */
#include "core/objects/Visitable.h"

#include "platform/Errors.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class Hoop : public Component, public Visitable {
    REFLECTED
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    int m_passed = 0;
};
DESCRIBE(Hoop, Component)

class GoldenHoop : public Hoop {
    REFLECTED
public:
    // Repeats the base class's body because *this is a GoldenHoop here; the inherited method would
    // pass a Hoop.
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};
DESCRIBE(GoldenHoop, Hoop)

class VisitingRunner : public Visitor {
public:
    int m_score = 0;
};

using Visitors = EngineTest;

TEST_F(Visitors, CallHandlersOnlyForTheExactType) {
    Object& track = Object::Make("track");
    Hoop& hoop = track.Add<Hoop>();
    GoldenHoop& golden = Object::Make("golden").Add<GoldenHoop>();
    VisitingRunner runner;
    runner.AddVisitor<Hoop>([](Hoop& visited, Visitor& visitor) {
        ++visited.m_passed;
        static_cast<VisitingRunner&>(visitor).m_score += 10;
    });
    Visitable::Find(track)->Accept(runner);
    // No handler is registered for GoldenHoop, so this visit does nothing and raises no error.
    Visitable::Find(golden.Owner())->Accept(runner);
    EXPECT_EQ(hoop.m_passed, 1);
    EXPECT_EQ(golden.m_passed, 0);
    EXPECT_EQ(runner.m_score, 10);
    EXPECT_EQ(Visitable::Find(Object::Make("empty")), nullptr);
    EXPECT_THROW(runner.AddVisitor<Hoop>([](Hoop&, Visitor&) {}), DuplicateKeyError);
}

} // namespace
