/*
 * Checks how rings are drawn, scattered after a hit and heard. Rings are queued for a single
 * frame: RunFrame turns the queue into one combined mesh, which DrawnRings reads back, and the
 * next frame starts empty. A test must therefore queue its rings again before each frame in which
 * it wants to see them. Draw calls are counted by replacing an OpenGL entry point for the length
 * of one photograph.
 */
#include "tests/RunTest.h"

#include "content/rings/Audio.h"
#include "content/rings/Render.h"
#include "content/rings/RingExplosion.h"
#include "platform/objects/Scene.h"
#include "presentation/camera/CameraController.h"
#include "ui/binding/PropertyReference.h"

#include <epoxy/gl.h>

namespace {

using namespace Zephrun;

class RingEffects : public RunTest {
protected:
    // The centres of the quads of the last draw, in drawing order.
    static std::vector<glm::vec3> DrawnRings() {
        std::vector<glm::vec3> centers;
        const std::span<const glm::vec3> corners = Render::CombinedMesh().Positions();
        // Each quad has four corners, and the first and fourth lie opposite each other, so their
        // midpoint is the centre. The mesh can be longer than what was drawn; the first quad whose
        // opposite corners coincide ends the list.
        for (std::size_t i = 0; i < corners.size() && corners[i] != corners[i + 3]; i += 4)
            centers.push_back((corners[i] + corners[i + 3]) / 2.0f);
        return centers;
    }
    static void Queue(float ahead, Ring::Type type = Ring::Type::Gold) {
        Render::AddRing(
            Ring(type, Runner().CurrentPosition() + glm::vec3(0, 1, ahead), {0, 1, 0}, glm::vec3(0)));
    }
    struct Draws {
        double Calls;
        double Instances;
    };
    // Counts what reaches OpenGL for the world of the current frame.
    Draws CountDraws() {
        // Static because the replacement must be a plain function pointer, which a lambda with
        // captures cannot become.
        static int calls, instances;
        static PFNGLDRAWELEMENTSINSTANCEDPROC draw;
        Photograph(); // makes libepoxy resolve the function
        calls = instances = 0;
        // The replacement counts and draws nothing, so the real function has to be put back before
        // another picture is taken.
        draw = std::exchange(epoxy_glDrawElementsInstanced,
                             [](GLenum, GLsizei, GLenum, const void*, GLsizei count) {
                                 ++calls;
                                 instances += count;
                             });
        Photograph();
        epoxy_glDrawElementsInstanced = draw;
        return {calls / 3.0, instances / 3.0}; // a photograph draws the frame three times
    }
};

TEST_F(RingEffects, TheNearest400AreOneDrawCallFromBackToFront) {
    StartOn(PlainRoad);
    // Keeps the runner still, so that the distances stay comparable with the start position read
    // below.
    Time::SetScale(0);
    RunFor(0.1);
    const double withoutRings = CountDraws().Calls;
    const float start = Runner().CurrentPosition().z;
    // As 7 and 500 share no factor, this gives each distance from 0 to 49.9 once, in mixed order.
    // The nearest 400 end at 39.9, and the drawing order must be restored from the mixture. The
    // types vary too, and still one call must do.
    for (int i = 0; i < 500; ++i)
        Queue(static_cast<float>(i * 7 % 500) / 10, Ring::Type(i % Ring::TypeLength));
    Queue(-50); // behind the camera
    RunFrame();

    const std::vector<glm::vec3> drawn = DrawnRings();
    ASSERT_EQ(drawn.size(), 400u);
    for (std::size_t i = 0; i < drawn.size(); ++i) ASSERT_NEAR(drawn[i].z - start, 39.9f - 0.1f * i, 0.01f);
    EXPECT_EQ(CountDraws().Calls, withoutRings + 1);
    RunFrame();
    EXPECT_TRUE(DrawnRings().empty());
}

TEST_F(RingEffects, ThePerRingDrawEmptiesTheQueueAndImmediateModeSkipsDistantRings) {
    StartOn(PlainRoad);
    Time::SetScale(0);
    for (const auto& [mode, drawn] : {std::pair(Render::Mode::Batched, 3), {Render::Mode::Immediate, 2}}) {
        RunFor(0.1);
        const double withoutRings = CountDraws().Instances;
        // Batched mode draws all three, while immediate mode leaves out the ring at 75.
        for (const float ahead : {10.0f, 20.0f, 75.0f}) Queue(ahead);
        Render::RenderSequences(mode);
        EXPECT_EQ(CountDraws().Instances, withoutRings + drawn);
        RunFrame();
        EXPECT_TRUE(DrawnRings().empty());
    }
}

TEST_F(RingEffects, ARingShowsInGoldAndAnOrbInTeal) {
    StartOn(PlainRoad);
    const auto countPixels = [&](Ring::Type type, auto matches) {
        Queue(8, type);
        RunFrame();
        const Pixels picture = Photograph();
        const glm::vec3 center = CameraController::FindMainCamera()->WorldToScreen(DrawnRings().at(0));
        int count = 0;
        // Looks at a square of 60 by 60 pixels round the projected centre of the ring.
        for (int y = -30; y < 30; ++y) {
            for (int x = -30; x < 30; ++x)
                count += matches(picture.ColorAt(int(center.x) + x, int(center.y) + y));
        }
        return count;
    };
    const auto isGold = [](Color color) { return color.R > 0.85f && color.B < 0.3f; };
    const auto isTeal = [](Color color) { return color.R < 0.35f && color.G > 0.8f && color.B > 0.8f; };
    EXPECT_GT(countPixels(Ring::Type::Gold, isGold), 200);
    EXPECT_GT(countPixels(Ring::Type::Blue, isTeal), 200);
    // A gold ring on the same road yields no teal, so the teal counted above belongs to the orb
    // and not to the background.
    EXPECT_EQ(countPixels(Ring::Type::Gold, isTeal), 0);
}

TEST_F(RingEffects, EachTypePlaysTheSixteenFramesOfItsOwnRows) {
    StartOn(PlainRoad);
    std::set<std::pair<float, float>> cells;
    for (int frame = 0; frame < 60; ++frame) {
        Queue(10, Ring::Type::Pink);
        RunFrame();
        const glm::vec2 corner = Render::CombinedMesh().TextureCoordinates()[0];
        // With the row first, the set sorts the cells in reading order. Columns are 0.125 wide, so
        // two rows of eight run from (0.5, 0) to (0.625, 0.875).
        cells.emplace(corner.y, corner.x);
    }
    EXPECT_EQ(cells.size(), 16u);
    EXPECT_EQ(*cells.begin(), std::pair(0.5f, 0.0f));
    EXPECT_EQ(*cells.rbegin(), std::pair(0.625f, 0.875f));
}

TEST_F(RingEffects, AHitScattersAtMostTwentyRingsThatCannotBeCollected) {
    StartOn(PlainRoad);
    // More than the twenty that may scatter, so the limit is what decides.
    Score().SetCurrentHeldRings(35);
    Runner().TakeSoftHit(false);
    RunFor(0.4);
    const std::vector<glm::vec3> drawn = DrawnRings();
    ASSERT_EQ(drawn.size(), 20u);
    const auto [left, right] = std::ranges::minmax(drawn, {}, [](const glm::vec3& ring) { return ring.x; });
    EXPECT_LT(left.x, -0.5f);
    EXPECT_GT(right.x, 0.5f);
    for (const glm::vec3& ring : drawn) EXPECT_LT(glm::distance(ring, Runner().CurrentPosition()), 7);

    RunFor(2.7);
    EXPECT_FALSE(RingExplosion::Instance()->Explosions()[0].m_active);
    // The burst is over after 3.1 seconds and the runner has regained nothing. The statistic below
    // counts the loss as one event, not its rings.
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_EQ(GetStat(Stat::DroppedRings_Run), 1);
}

TEST_F(RingEffects, AFourthBurstReplacesTheOldest) {
    StartOn(PlainRoad);
    for (const int count : {1, 2, 3, 4, 5}) {
        RingExplosion::TriggerRingLoss(count);
        RunFrame();
    }
    std::vector<std::size_t> sizes;
    for (const auto& burst : RingExplosion::Instance()->Explosions())
        sizes.push_back(burst.m_ringList.size());
    // There is room for three bursts. The fourth takes the place of the first and the fifth that
    // of the second, while the third stays.
    EXPECT_EQ(sizes, (std::vector<std::size_t>{4, 5, 3}));
}

TEST_F(RingEffects, SoundsOverlapOnPooledSourcesAndReturnWhenTheyEnd) {
    Start();
    Audio& audio = *Scenes::FindFirst<Audio>();
    // 4000 samples at 8000 a second last half a second: both sounds still play after 0.4, and all
    // have ended 0.7 after the last one.
    PropertyReference(&audio, "m_ringClip")
        .Set(std::make_shared<SoundClip>(std::vector<int16_t>(4000), 8000));
    const auto sources = [&] { return audio.Owner().GetAllInSubtree<AudioSource>().size(); };
    Audio::RingCollected();
    Audio::RingCollected();
    RunFor(0.4);
    EXPECT_EQ(sources(), 2u);
    for (int i = 0; i < 20; ++i) Audio::RingCollected();
    // Twenty more requests stop at ten sources in total, including the two already playing.
    EXPECT_EQ(sources(), 10u);
    RunFor(0.7);
    EXPECT_EQ(sources(), 0u);
}

} // namespace
