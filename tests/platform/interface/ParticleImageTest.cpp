/*
 * Checks a ParticleImage through the quads it hands to the painter, four vertices for each
 * particle. The helper clears the change flag before each call, so the flag tells whether just
 * that call found something new. Particles must move while game time stands still, vanish when
 * their lifetime is over and grow in number without allocating.
 */
#include "platform/interface/ParticleImage.h"
#include "platform/objects/Time.h"
#include "platform/particles/ParticleSystem.h"
#include "tests/AllocationCount.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class ParticleImages : public InterfaceTest {
protected:
    const InterfaceQuads& Quads() {
        m_hasChanged = false;
        auto& image = *Scenes::FindFirst<ParticleImage>();
        return image.FinalQuads(*image.Get<Rectangle>(), 1, m_hasChanged);
    }

    bool m_hasChanged = false;
};

TEST_F(ParticleImages, DrawEachParticleInRealTimeUntilItEnds) {
    // With a scale of 0, game time stands still, so any movement below comes from real time.
    Time::SetScale(0);
    Show(R"(<particleImage rect="center 0 0 200 0" playAutomatically="true" burst="20" size="10" lifetime="1"
                           velocity="0 60 0" startColor="#FF0000"/>)");
    RunFrames(30);
    const std::vector<InterfaceVertex>& vertices = Quads().Vertices;
    ASSERT_EQ(vertices.size(), 20 * 4u);
    // After 30 frames, or half a second, a speed of 60 has moved the particle by 30. The first
    // vertex is a lower corner, half the size of 10 below the middle; the tolerance is about one
    // frame of movement.
    EXPECT_NEAR(vertices[0].Position.y, 30 - 5, 1.1f);
    EXPECT_NEAR(vertices[2].Position.x - vertices[0].Position.x, 10, 0.01f);
    EXPECT_EQ(vertices[0].Tint, Color(1, 0, 0));
    const auto [left, right] =
        std::ranges::minmax(vertices, {}, [](auto& vertex) { return vertex.Position.x; });
    // Start places are random, so the tolerance is wide. Half a particle may stand out beyond each
    // end of the width 200, giving limits of -5 and 205.
    EXPECT_NEAR(left.Position.x, 20, 25) << "they start all over the rectangle";
    EXPECT_NEAR(right.Position.x, 180, 25);

    // Now 70 frames have passed, more than the lifetime of one second.
    RunFrames(40);
    EXPECT_TRUE(Quads().Vertices.empty());
    // The change to no vertices must be reported once, and the call after it must report nothing.
    EXPECT_TRUE(m_hasChanged) << "the last particles must leave the screen";
    Quads();
    EXPECT_FALSE(m_hasChanged);
}

TEST_F(ParticleImages, AllocateNothingAsTheParticlesGrowInNumber) {
    Show(R"(<particleImage playAutomatically="true" loop="true" rate="60" size="10" facing="Tumbling"/>)");
    RunFrames(2);
    // The first call may allocate its memory. From then on the growing number of particles has to
    // fit into it.
    Quads();
    const AllocationCount allocations;
    RunFrames(50);
    // At 60 particles per second, 50 frames add about 50, so more than 40 are expected with some
    // room to spare.
    EXPECT_GT(Quads().Vertices.size(), 40 * 4u);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
