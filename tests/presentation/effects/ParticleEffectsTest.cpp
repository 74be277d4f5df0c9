#include "tests/platform/EngineTest.h"

#include "content/placeables/Enemy.h"
#include "core/events/PQEventDispatch.h"
#include "platform/data/SceneReader.h"
#include "platform/objects/Scene.h"
#include "presentation/effects/ParticleActivation.h"
#include "presentation/effects/ParticleInhibitor.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/effects/ParticleMovementLimiter.h"
#include "presentation/effects/ParticleOneShot.h"
#include "presentation/effects/ParticleSplineTracker.h"
#include "tests/AllocationCount.h"
#include "tests/RunTest.h"
#include "tests/TestFolder.h"

#include <fstream>

namespace {

using namespace Zephrun;

class ParticleEffects : public EngineTest {
protected:
    // Creates an inactive owner with an inactive "trigger" and these objects.
    Object& Read(const std::string& objects) {
        const std::string file = m_folder / "effect.xml";
        std::ofstream(file) << "<object active='false'><object name='trigger' active='false'/>" << objects
                            << "</object>";
        m_owner = &SceneReader::ReadObject(file, *m_managerObject->InScene());
        return *m_owner;
    }
    void Load(const std::string& objects) { Read(objects).SetActive(true); }
    // The effect has these attributes and components, and particles that live for 0.5 s.
    void LoadEffect(const std::string& attributes, const std::string& components) {
        Load("<particles name='effect' lifetime='0.5 0.5' " + attributes + ">" + components + "</particles>");
    }
    void RunFor(float seconds) { RunFrames(static_cast<int>(std::lround(seconds * 60))); }
    void SetTrigger(bool isOn, float seconds = 0.1f) {
        m_owner->FindChild("trigger")->SetActive(isOn);
        RunFor(seconds);
    }
    Object& Effect() const { return *m_owner->FindChild("effect"); }
    ParticleSystem& System() const { return *Effect().Get<ParticleSystem>(); }

    static constexpr const char* Activation = "<ParticleActivation m_triggerObject='trigger'/>";

    const TestFolder m_folder;
    Ref<Object> m_managerObject = &Object::Make("manager").Add<ParticleManager>().Owner();
    Ref<Object> m_owner;
};

TEST_F(ParticleEffects, AnEffectFollowsItsTriggerAndIsDeactivatedTwoSecondsAfterItsLastParticle) {
    LoadEffect("loop='true' rate='60'", Activation);
    RunFrames(1);
    EXPECT_FALSE(Effect().IsActive());
    SetTrigger(true, 1);
    EXPECT_NEAR(System().ParticleCount(), 30, 2);
    SetTrigger(false, 2);
    EXPECT_TRUE(Effect().IsActive() && System().IsStopped());
    SetTrigger(true);
    EXPECT_TRUE(System().IsPlaying());
    SetTrigger(false, 2.4f);
    EXPECT_TRUE(Effect().IsActive());
    RunFor(0.2f);
    EXPECT_FALSE(Effect().IsActive());
}

TEST_F(ParticleEffects, TheOptionsDecideHowManyParticlesOutlastTheTrigger) {
    const struct {
        const char* Loop;
        const char* Options;
        int Particles;
        bool IsActive;
    } cases[] = {
        {"false", "", 6, true},
        {"false", "m_playNonLoopedPFXToEnd='true' m_clearOnDisable='true'", 18, true},
        {"true", "m_playNonLoopedPFXToEnd='true'", 6, true},
        {"false", "m_clearOnDisable='true'", 0, false},
        {"false", "m_maxParticles='2.9'", 2, true},
        {"false", "m_maxParticles='0'", 0, true},
    };
    for (const auto& [loop, options, particles, isActive] : cases) {
        SCOPED_TRACE(options);
        LoadEffect(std::string("duration='1' rate='60' loop='") + loop + "'",
                   std::string("<ParticleActivation m_triggerObject='trigger' ") + options + "/>");
        SetTrigger(true);
        SetTrigger(false, 0.2f);
        EXPECT_NEAR(System().ParticleCount(), particles, particles > 2 ? 1 : 0);
        EXPECT_EQ(Effect().IsActive(), isActive);
    }
}

TEST_F(ParticleEffects, TheFirstEvaluationDoesNotRestartAnEffectThatAlreadyPlays) {
    LoadEffect("burst='5' playAutomatically='true'",
               "<ParticleActivation m_triggerObject='this'/><ParticleMovementLimiter/>");
    Effect().SetLocalPosition({1, 0, 0}); // a start would move it back
    RunFor(0.1f);
    EXPECT_EQ(System().ParticleCount(), 5);
    EXPECT_EQ(Effect().LocalPosition().x, 1);
}

TEST_F(ParticleEffects, StartingOneActivationMarksTheOthersOfItsObjectAsStopped) {
    LoadEffect("burst='1'", std::string(Activation) + "<ParticleActivation m_triggerObject='this'/>");
    RunFor(1);
    EXPECT_EQ(System().ParticleCount(), 0);
    SetTrigger(true, 1);
    EXPECT_GT(System().ParticleCount(), 1); // they restart each other
}

TEST_F(ParticleEffects, AnActivationWaitsForTheManager) {
    Object::Destroy(ParticleManager::Instance());
    RunFrames(1);
    LoadEffect("burst='5'", Activation);
    SetTrigger(true);
    EXPECT_TRUE(System().IsStopped());
    m_managerObject->Add<ParticleManager>();
    RunFor(0.1f);
    EXPECT_EQ(System().ParticleCount(), 5);
}

TEST_F(ParticleEffects, AnActivationWithoutATriggerRemovesItselfAndTheLimiter) {
    LoadEffect("", "<ParticleActivation/><ParticleMovementLimiter/>");
    RunFrames(1);
    EXPECT_FALSE(Effect().Get<ParticleActivation>());
    EXPECT_FALSE(Effect().Get<ParticleMovementLimiter>());
}

TEST_F(ParticleEffects, AnInhibitorRemovesTheSystemOfAnActivationWhereTheFeatureIsMissing) {
    LoadEffect("burst='5'", std::string(Activation) + "<ParticleInhibitor/>");
    RunFrames(1);
    SetTrigger(true);
    EXPECT_FALSE(Effect().Get<ParticleSystem>());
    EXPECT_FALSE(Effect().Get<ParticleInhibitor>());
}

TEST_F(ParticleEffects, TheFirstUseOfAPreparedEffectAllocatesNothing) {
    const std::string effect =
        std::string("<particles name='effect' burst='5'>") + Activation + "</particles>";
    Load(effect); // warms the engine's own lists
    SetTrigger(true);
    m_owner->SetActive(false);
    RunFrames(1);
    Read(effect).PrepareSubtree();
    const AllocationCount allocations;
    m_owner->SetActive(true);
    SetTrigger(true);
    EXPECT_EQ(allocations.SinceStart(), 0);
    EXPECT_EQ(System().ParticleCount(), 5);
}

TEST_F(ParticleEffects, ALimiterHoldsTheLockedAxesWhereTheEffectLastStarted) {
    LoadEffect("burst='1' position='0 1 0'",
               std::string(Activation) + "<ParticleMovementLimiter m_lockX='true' m_lockZ='true'/>");
    for (const float start : {10.0f, 20.0f}) {
        m_owner->SetPosition({0, 0, start});
        SetTrigger(true);
        m_owner->SetPosition({2, 3, start + 4});
        SetTrigger(false);
        EXPECT_EQ(Effect().Position(), glm::vec3(0, 4, start));
        RunFor(1);
        EXPECT_EQ(Effect().Position(), glm::vec3(0, 4, start));
    }
}

TEST_F(ParticleEffects, APreparedLimiterReturnsToItsPositionAtCreation) {
    Read("<particles name='effect'><ParticleMovementLimiter/></particles>").PrepareSubtree();
    Effect().SetLocalPosition({1, 2, 3}); // as after it is taken from a pool
    m_owner->SetActive(true);
    Effect().SetLocalPosition({9, 9, 9});
    RunFrames(1);
    EXPECT_EQ(Effect().LocalPosition(), glm::vec3(1, 2, 3));
}

TEST_F(ParticleEffects, ALimiterSnapsToTheAttackedEnemy) {
    LoadEffect("burst='1'", std::string(Activation) +
                                "<ParticleMovementLimiter m_lockZ='true' m_snapToLastAttacked='true'/>");
    RunFrames(1);
    Enemy& enemy = Object::Make("enemy").Add<Enemy>();
    enemy.Owner().SetPosition({1, 2, 3});
    PQEventDispatch::GenerateEvent(EventNames::OnEnemyAttacked, enemy);
    SetTrigger(true);
    m_owner->SetPosition({0, 0, 9});
    RunFrames(1);
    EXPECT_EQ(Effect().Position(), glm::vec3(1, 2, 3));
}

TEST_F(ParticleEffects, AOneShotPlaysAtItsOwnerAndIsDestroyedWhenAllItsLayersHaveFinished) {
    Load(
        R"(<object name="effect" position="5 0 70"><ParticleOneShot m_triggerOnAwake="true" m_effectTemplate="flash"/></object>
            <particles name="flash" active="false" position="1 1 1" burst="1" lifetime="0.2 0.2">
              <particles name="smoke" burst="1" lifetime="1 1"/>
            </particles>)");
    Effect().Get<ParticleOneShot>()->TriggerEffect();
    ASSERT_EQ(Effect().Children().size(), 2u);
    EXPECT_EQ(Effect().Children()[0]->Position(), glm::vec3(5, 0, 70));
    Object::Destroy(Effect().Children()[1].get());
    RunFor(0.8f);
    EXPECT_EQ(Effect().Children().size(), 1u);
    RunFor(0.4f);
    EXPECT_TRUE(Effect().Children().empty());
}

using ParticleEffectsInARun = RunTest;

TEST_F(ParticleEffectsInARun, ASplineTrackerStaysOnTheCentreLineWhileTheRunnerJumpsAside) {
    StartOn(PlainRoad);
    Object& effect = Object::Make("effect", &Runner().Owner());
    effect.Add<ParticleSplineTracker>();
    Swipe(Direction::Left);
    Swipe(Direction::Up);
    RunFor(0.2);
    const glm::vec3 runner = Runner().Owner().Position();
    ASSERT_TRUE(runner.x < -1 && runner.y > 0.5f);
    EXPECT_LT(glm::distance(effect.Position(), {0, 0, runner.z}), 0.01f);
}

} // namespace
