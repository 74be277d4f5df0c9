/*
 * Runs the game on small authored roads and checks what surrounds the runner: the bend of the
 * world, sky, clouds, shadows, fading and scenery. A typical test starts a run, moves it on by
 * frames, time or distance, and then reads the components. The bend tests share the
 * GlobalBendShader singleton and the ClipPlayer on its object, and UseClips swaps in empty clips
 * so that no animation disturbs the values. The shadow tests keep a reference to the renderer or
 * its object and look at it along the road.
 */
#include "content/sprites/SpriteFollow.h"
#include "core/events/PQEventDispatch.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/data/Resources.h"
#include "platform/maths/Rotations.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/text/Format.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "presentation/camera/CameraController.h"
#include "presentation/world/CharacterShadow.h"
#include "presentation/world/GlobalBendShader.h"
#include "presentation/world/LightingManager.h"
#include "presentation/world/SkyboxController.h"
#include "shell/device/SupportedDevices.h"
#include "shell/device/SupportedFeatures.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/supply/ScenicSegment.h"

#include <set>

namespace {

using namespace Zephrun;

class RunWorld : public RunTest {
protected:
    static GlobalBendShader& Bend() { return *GlobalBendShader::Instance(); }
    static ClipPlayer& BendPlayer() { return *Bend().Get<ClipPlayer>(); }

    // Replaces the bend clips by empty ones of this length.
    static void UseClips(std::initializer_list<std::string> names, float length) {
        std::string clips;
        for (const std::string& name : names)
            clips += Format("<clip name='{0}' length='{1}'/>", name, length);
        // The endings of the names matter, as just the clips that suit the current difficulty get
        // played.
        Bend().StopAndRegenerate(&ReadXmlTemplate("<object>" + clips + "</object>"));
    }
    // The playback speed of the current bend clip.
    float MeasureClipSpeed() {
        RunFrame();
        // The clip has to stay the same over both readings, or the difference would mix two clips.
        // A result of 1 is normal speed: the clip advances by as much as the frame lasts.
        const float before = BendPlayer().TimeOf(BendPlayer().clip);
        RunFrame();
        return (BendPlayer().TimeOf(BendPlayer().clip) - before) / Time::Delta();
    }
};

TEST_F(RunWorld, BendClipsAreThoseOfTheDifficultyAndThoseForAll) {
    StartOn(PlainRoad);
    // Only "_1" and "_X" at the end count at this difficulty: "b_11" ends in a 1 but not in "_1",
    // and "eX" lacks the underscore. Clips this short end quickly, so 120 frames give both
    // eligible ones a turn.
    UseClips({"a_1", "b_11", "c_2", "d_X", "eX"}, 0.02f);
    std::set<std::string> played;
    for (int frame = 0; frame < 120; ++frame) {
        RunFrame();
        played.insert(BendPlayer().clip);
    }
    EXPECT_EQ(played, (std::set<std::string>{"a_1", "d_X"}));

    UseClips({"c_2"}, 1);
    RunFor(0.1);
    EXPECT_FALSE(BendPlayer().IsPlaying());
}

TEST_F(RunWorld, OnlyTheFirstBendClipOfARunStartsHalfwayAndFollowsTheSpeed) {
    StartOn(PlainRoad);
    RunFor(2); // until the runner has its full speed
    UseClips({"first_1", "later_2"}, 4);
    Bend().SpeedMultiplier = 0.25f;
    // Only this component gets the event, so the runner keeps running.
    const auto restart = [&] {
        Bend().Owner().Send("Event_ResetRunning");
        RunFrame();
    };
    restart();
    // Half of the length of 4 is 2. With the runner at full speed, the playback rate equals
    // SpeedMultiplier, 0.25.
    EXPECT_NEAR(BendPlayer().TimeOf("first_1"), 2, 0.02f);
    EXPECT_NEAR(MeasureClipSpeed(), 0.25f, 0.01f);

    Bend().GenerateClipsForDifficulty(2);
    // Stopping the player makes it start a clip from the new list. That one begins near 0 and runs
    // at speed 1, although SpeedMultiplier is still 0.25.
    BendPlayer().Stop();
    EXPECT_NEAR(MeasureClipSpeed(), 1, 0.01f);
    EXPECT_LT(BendPlayer().TimeOf("later_2"), 0.1f);

    // In the next run, the earlier first clip is an ordinary one again.
    restart();
    Bend().GenerateClipsForDifficulty(1);
    BendPlayer().Stop();
    EXPECT_NEAR(MeasureClipSpeed(), 1, 0.01f);
}

TEST_F(RunWorld, TheSkyFollowsTheCameraAndTurnsWithTheBend) {
    StartOn(PlainRoad);
    RunFor(2);
    // This name has neither ending, so no clip plays that could overwrite the two offsets set
    // below.
    UseClips({"never played"}, 1);
    const Object& rotator = *InstantiateXml(R"(<object>
        <SkyboxController m_lowSkyboxMaterial="skies/Zone1" m_verticalRotator="rotator" m_model="model"/>
        <object name="rotator" position="0 -7 0"><object name="model" rotation="5 90 5"/></object></object>)")
                                 .FindChild("rotator");
    Bend().HorizontalOffset = 20;
    Bend().VerticalOffset = -6;
    RunFor(1);
    const glm::vec3 camera = CameraController::FindMainCamera()->Owner().Position();
    EXPECT_LT(glm::distance(rotator.Position(), glm::vec3(camera.x, -7, camera.z)), 0.001f);
    // The pitch grows with the camera's height: at a height of 10 it would be 4 + 1.5 = 5.5
    // degrees.
    EXPECT_NEAR(ToEuler(rotator.Rotation()).x, 4 + camera.y * 0.15f, 0.01f);
    // The horizontal offset of 20 turns the model from 90 to 88 degrees, and its authored tilt of
    // 5 about the other axes is gone.
    EXPECT_LT(glm::distance(ToEuler(rotator.FindChild("model")->LocalRotation()), glm::vec3(0, 88, 0)), 0.1f);
}

TEST_F(RunWorld, TheCloudsTravelHiddenWithTheRunnerAndATunnelHasNone) {
    StartOn(PlainRoad);
    const Ref<Object> clouds = Runner().Owner().FindChild("high clouds");
    ASSERT_TRUE(clouds);
    EXPECT_FALSE(clouds->IsActive());
    LightingManager::Instance()->SetCloudsActive(true);
    RunFor(0.1);
    EXPECT_GT(clouds->GetInSubtree<ParticleSystem>()->ParticleCount(), 0);

    PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
    // The clouds are gone by now, which is why the Ref turns false; asking for them again has to
    // cope with that and not bring them back.
    LightingManager::Instance()->SetCloudsActive(true);
    RunFrame();
    EXPECT_FALSE(clouds);
}

TEST_F(RunWorld, TheShadowLiesOnASlopeAndIsOffOverAGapAndInHibernation) {
    StartOn(R"(<segment name="A-1" Lanes="HalfUp, HalfUp, HalfUp"/>
               <segment name="A-2" Lanes="Gap 1, Gap 1, Gap 1"/>
               <segment name="A-3" Lanes="HalfDown 1, HalfDown 1, HalfDown 1"/>)");
    const Object& shadow = Runner().Owner().GetInSubtree<CharacterShadow>()->Owner();
    const MeshRenderer& renderer = *shadow.Get<MeshRenderer>();
    RunTo(15);
    const TrackRunner& ground = *Runner().TrackRunner();
    // Projecting on the up vector of the ground gives the height above the slope itself, which a
    // difference in y would not.
    EXPECT_NEAR(glm::dot(shadow.Position() - ground.Position(), ground.Up()), 0.1f, 0.05f);
    EXPECT_LT((shadow.Rotation() * glm::vec3(0, 1, 0)).z, -0.05f);

    RunTo(39);
    // Jumping shortly before the gap carries the runner across, so at 45 he has no ground below
    // him.
    Movement().JumpIfPossible();
    RunTo(45);
    EXPECT_FALSE(renderer.IsEnabled());
    RunTo(50);
    EXPECT_TRUE(renderer.IsEnabled());

    Runner().SetHibernate(true);
    RunFrame();
    EXPECT_FALSE(renderer.IsEnabled());
}

TEST_F(RunWorld, NoShadowHangsInAGapWhileFenloFliesOutOfIt) {
    SetRoad(R"(<segment name="Gap-1" Lanes="Gap, Gap, Gap"/><segment name="A-1"/>)");
    Start();
    using enum CharacterDefines::Type;
    SetTeam(None, Fenlo, None);
    StartRun();
    const MeshRenderer& renderer =
        *Runner().Owner().GetInSubtree<CharacterShadow>()->Owner().Get<MeshRenderer>();
    RunUntil([] { return Movement().IsResurrecting(); });
    // Every frame of the rescue is checked, and ASSERT ends the test at the first one that shows a
    // shadow.
    for (; Movement().IsResurrecting(); RunFrame()) ASSERT_FALSE(renderer.IsEnabled());
    RunFor(0.1);
    EXPECT_TRUE(renderer.IsEnabled());
}

TEST_F(RunWorld, ARailCarriesNoShadow) {
    StartOn(R"(<segment name="A-1"/><segment name="A-2" m_type="Rail"/>)");
    const MeshRenderer& renderer =
        *Runner().Owner().GetInSubtree<CharacterShadow>()->Owner().Get<MeshRenderer>();
    RunTo(25);
    EXPECT_TRUE(renderer.IsEnabled());
    RunTo(40);
    EXPECT_FALSE(renderer.IsEnabled());
    RunTo(65);
    EXPECT_TRUE(renderer.IsEnabled());
}

TEST_F(RunWorld, TheShadowNeverSinksIntoASteepSlopeAtTopSpeed) {
    StartOn(R"(<segment name="A-1" Lanes="SteepUp, SteepUp, SteepUp"/>
               <segment name="A-2" Lanes="SteepDown 2, SteepDown 2, SteepDown 2"/>)",
            26);
    const Object& shadow = Runner().Owner().GetInSubtree<CharacterShadow>()->Owner();
    float lowest = 1;
    // The end condition doubles as the measurement, so the height is sampled all along the way and
    // a brief dip where the slope changes is caught.
    RunUntil([&] {
        const TrackRunner& ground = *Runner().TrackRunner();
        lowest = std::min(lowest, glm::dot(shadow.Position() - ground.Position(), ground.Up()));
        return Distance() > 60;
    });
    EXPECT_GT(lowest, 0.04f); // above the inlays of the road
}

// What stands between the camera and the runner fades away, but not what belongs to him or stands beside the
// road, where a wide window shows it.
TEST_F(RunWorld, TheTeamItsCompanionsAndTheLandscapeNeverFade) {
    Start();
    SetFullTeam();
    StartRun();
    const Camera& camera = *CameraController::FindMainCamera();
    EXPECT_LT(glm::distance(camera.subject, Runner().CurrentPosition()), 1.6f);
    int count = 0;
    for (const MeshRenderer* renderer : Scenes::FindAll<MeshRenderer>()) {
        const Object& root = renderer->Owner().Root();
        if (!root.GetInSubtree<Character>() && !root.GetInSubtree<SpriteFollow>() &&
            !renderer->Owner().GetInAncestors<ScenicSegment>())
            continue;
        ++count;
        // The mask holds one bit per layer: for layer 3 the shift moves bit 3 to the lowest place,
        // and & 1 isolates it.
        EXPECT_FALSE(camera.fadingLayers >> renderer->Owner().Layer() & 1) << renderer->Name();
    }
    // Guards against a filter that matches too little, in which case the loop would pass without
    // having tested much.
    EXPECT_GT(count, 50);
}

TEST_F(RunWorld, OnlyAFastDeviceShowsTheLongShadow) {
    Start();
    const auto countShadows = [this] {
        const Object& character = InstantiateXml("<use template='characters/character'/>");
        RunFrame();
        return character.GetAllInSubtree<CharacterShadow>().size();
    };
    EXPECT_EQ(countShadows(), 2);
    // Without this object the device counts as a slow one, and a newly made character has one
    // shadow instead of two.
    Object::Destroy(Scenes::FindFirst<SupportedFeatures>());
    RunFrame();
    EXPECT_EQ(countShadows(), 1);
}

TEST_F(RunWorld, ACharacterThatHasNotRunYetHasNoShadow) {
    Start();
    // The template is read but not instantiated and no frame runs, so this is the authored state
    // of the renderer.
    const Object& character = ReadXmlTemplate("<use template='characters/character'/>");
    EXPECT_FALSE(character.FindChild("blob shadow")->Get<MeshRenderer>()->IsEnabled());
}

TEST_F(RunWorld, TheFirstZoneBringsItsOwnBendClips) {
    Start();
    const std::vector<std::string> names = BendPlayer().ClipNames();
    EXPECT_EQ(std::ranges::count_if(names, [](const std::string& name) { return name.ends_with("_X"); }), 2)
        << "one default clip and one of the zone";
}

TEST_F(RunWorld, SceneryEmitsParticlesOnlyWhileItIsShown) {
    Start();
    Object& object = InstantiateXml("<scenery><use template='scenery/smoke'/></scenery>");
    const ParticleSystem& smoke = *object.GetInSubtree<ParticleSystem>();
    RunFrame();
    EXPECT_TRUE(smoke.IsStopped());
    object.Get<ScenicSegment>()->ActivateScenic();
    RunFrame();
    EXPECT_GT(smoke.ParticleCount(), 0);
    object.Get<ScenicSegment>()->DeactivateScenic();
    RunFrame();
    EXPECT_TRUE(smoke.IsStopped());
}

TEST_F(RunWorld, TheShaderDetailOfTheDeviceTierDecidesWhetherTheSkyHasClouds) {
    Start();
    const auto limitUpTo = [&](int lastTier) {
        std::string lods = "300";
        // The list ends with 100 at index lastTier: 2 gives "300, 300, 100", while 0 skips the
        // loop and gives just "300".
        for (int tier = 1; tier <= lastTier; ++tier) lods += tier == lastTier ? ", 100" : ", 300";
        // Undoes the limit of an earlier call, which could otherwise still be in force.
        World::SetMaxShaderLod(SkySettings::CloudsShaderLod);
        InstantiateXml("<object><SupportedShaderLOD m_shaderLods='" + lods + "'/></object>");
        RunFrame();
        return Resources::Load<SkySettings>("skies/Zone1")->MakeMaterial();
    };
    const int tier = static_cast<int>(SupportedDevices::getCurrentDeviceType());
    EXPECT_FALSE(limitUpTo(tier).Texture);
    // This list ends before the device's tier, so the limit of 100 does not reach it and the
    // clouds stay.
    EXPECT_TRUE(limitUpTo(tier - 1).Texture);
}

} // namespace
