#pragma once

#include "debug/EditorLoader.h"
#include "platform/Errors.h"
#include "platform/animation/Animator.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossVorbekWeaponController.h"
#include "tests/RunTest.h"

// The fixture for tests of boss runs.
class BossTest : public RunTest {
protected:
    // The chase and the speed are those of the scene "s_vorbekBoss".
    static constexpr float DistanceAhead = 24;
    static constexpr float Speed = 14;

    // Starts a boss run on four plain segments and one with these objects, which repeat, and returns when the
    // boss begins to fire.
    void StartChase(std::string_view objects, float junctionInterval = 60) {
        SetRoad(std::string(R"(<segment name="Plain-1"/><segment name="Plain-2"/><segment name="Plain-3"/>
                               <segment name="Plain-4"/><segment name="Mines-1">)") +
                std::string(objects) + "</segment>");
        Start();
        SetJunctionInterval(junctionInterval);
        Zephrun::Object::Make("editor").Add<Zephrun::EditorLoader>().m_forceBoss = true;
        BeginChase();
    }
    void BeginChase() {
        BeginRun();
        RunUntil(Zephrun::BossLoader::IsBossLoaded);
        SetRunSpeed(Speed);
        RunUntil([] { return Weapon().IsEnabled(); });
    }

    static Zephrun::Object& Boss() { return Zephrun::BossLoader::CurrentBoss()->Owner(); }
    static Zephrun::BossVorbekWeaponController& Weapon() {
        return *Zephrun::BossLoader::CurrentBoss()->VorbekWeaponController();
    }
    static platform::Animator& BossAnimator() { return *Boss().GetInSubtree<platform::Animator>(); }
    static float BossAhead() { return Boss().Position().z - Runner().CurrentPosition().z; }

    // The fired mines, in the order in which they left the boss.
    static auto Mines() { return Zephrun::BossLoader::ProjectilesHolder()->Children(); }
    static Zephrun::BossMineController& Mine(std::size_t index = 0) {
        if (index >= Mines().size()) throw platform::Error("The mine has gone");
        return *Mines()[index]->Get<Zephrun::BossMineController>();
    }
    static bool HasLanded(const Zephrun::BossMineController& mine) {
        return mine.Get<platform::Collider>()->IsEnabled();
    }
    static float MineAhead(std::size_t index = 0) {
        return Mine(index).MineDestination.m_location.z - Runner().CurrentPosition().z;
    }
    void RunUntilFired(std::size_t count) {
        RunUntil([&] { return Mines().size() >= count; });
    }
};
