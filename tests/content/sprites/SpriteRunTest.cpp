#include "tests/RunTest.h"

#include "content/abilities/Magnetizer.h"
#include "content/placeables/PowerUpManager.h"
#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "content/sprites/SpriteEffects.h"
#include "content/sprites/SpriteLoader.h"
#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/objects/Random.h"
#include "platform/particles/ParticleSystem.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/hud/GameplayHud.h"
#include "tests/AllocationCount.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"

namespace {

using namespace Zephrun;

class SpritesInARun : public RunTest {
protected:
    using Criteria = Scoring::ScoreCriteria;

    void Prepare(std::string_view road = PlainRoad) {
        SetRoad(road);
        Start();
        SetRunSpeed(14);
    }
    void QuitRun() {
        PlayerStateWriter writer("End of Run");
        PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Cancelled");
        writer.Dispose();
        WaitForResults();
    }
    // True if the active effect of the sprite's object has particles on the screen.
    static bool IsLit(const std::shared_ptr<SpriteInstance>& sprite) {
        const SpriteEffects& effects = *sprite->InGameInstance()->Get<SpriteEffects>();
        const ParticleSystem* light =
            sprite->Type() == SpriteType::Consumable
                ? effects.GetConsumableActiveEffect()
                : effects.GetDurableActiveEffect(DurableSprite::ClampLevel(sprite->GetAbstractLevel()));
        return light->IsActiveAndEnabled() && light->IsAlive();
    }
    static float DistanceBetween(const std::shared_ptr<SpriteInstance>& sprite, const Object* attachPoint) {
        return glm::distance(sprite->InGameInstance()->Position(), attachPoint->Position());
    }
    double SecondsWhile(const std::function<bool()>& condition) {
        int frames = 0;
        for (; condition() && frames < 30 * 60; ++frames) RunFrame();
        return frames / 60.0;
    }
    static int64_t PointsFor(Criteria criteria) {
        const int64_t before = Score().GetTotalScoreFromCriteria(criteria);
        Scoring::AddScore(criteria, 1);
        return Score().GetTotalScoreFromCriteria(criteria) - before;
    }
    // The type that a random pick-up of the main track gets with this roll.
    static std::optional<PowerUp::Type> RollPowerUp(float percent) {
        Random::Queue({percent / 100});
        const Object& source = ReadXmlTemplate("<object><PowerUp m_powerUpType='RandomPowerUp'/></object>");
        return PowerUpManager::Instance()->PickRandomPowerUp(true, *source.Get<PowerUp>());
    }
};

TEST_F(SpritesInARun, TheyFlyAtTheirAttachPointsUntilTheResultsOpen) {
    Prepare();
    const auto child = EquipSprite("echo", SpriteType::Durable, 4);
    const auto teen = EquipSprite("spark", SpriteType::Durable, 5);
    const auto consumable = EquipSprite("gale", SpriteType::Consumable);
    StartRun();
    Swipe(Direction::Left);
    RunFrame();
    EXPECT_NEAR(DistanceBetween(child, Runner().SpriteTargetRight()), 0, 0.001f);
    EXPECT_NEAR(DistanceBetween(teen, Runner().SpriteTargetLeft()), 0, 0.001f);
    EXPECT_NEAR(DistanceBetween(consumable, Runner().SpriteTargetCenter()), 0, 0.001f);
    // A wall beside the runner must not cut them in half.
    RunFor(0.5); // until they have come back from their way through the intro
    constexpr float radius = 0.25f;
    for (const Object* attachPoint : {Runner().SpriteTargetRight(), Runner().SpriteTargetLeft()})
        EXPECT_LT(std::abs(attachPoint->LocalPosition().x) + radius, 0.5f * TrackPiece::Width);

    const SpriteEffects& effects = *teen->InGameInstance()->Get<SpriteEffects>();
    const ParticleSystem& look = *effects.GetDurableEffect(DurableSprite::TeenLevelStart);
    EXPECT_TRUE(look.IsActiveAndEnabled() && look.ParticleCount() > 0);
    EXPECT_EQ(look.startColor, teen->Parent().PrimaryColour());
    EXPECT_FALSE(effects.GetDurableEffect(DurableSprite::EvolveToTeenLevel)->IsActiveAndEnabled());
    EXPECT_FALSE(effects.GetConsumableEffect()->IsActiveAndEnabled());

    EXPECT_EQ(GetStat(Stat::UsedSprite_Run), 3);
    EXPECT_EQ(GetStat(Stat::UsedDurableSprite_Run), 2);
    EXPECT_EQ(GetStat(Stat::UsedEvolvedSprite_Run), 1);
    EXPECT_EQ(GetStat(Stat::UsedConsumableSprite_Run), 1);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 2);

    QuitRun();
    EXPECT_FALSE(teen->InGameInstance());
    EXPECT_TRUE(SpriteLoader::Instance()->Owner().Children().empty());
}

TEST_F(SpritesInARun, FlyingAndLightingUpAllocateNothing) {
    Prepare();
    const auto sprite = EquipSprite("echo", SpriteType::Durable, 14);
    StartRun();
    RunFor(9); // until the tip and the mission panels have gone, and the road's pools are full
    const AllocationCount allocations;
    sprite->SetEffectActive(true);
    RunFor(1);
    sprite->SetEffectActive(false);
    RunFor(0.1);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

// Each case measures one value of the run with its consumable sprite, and again in the next run without it.
TEST_F(SpritesInARun, AConsumableChangesOneRunByItsFactor) {
    const struct {
        const char* Name;
        double With, Without;
        std::function<double()> Measure;
    } cases[] = {
        {"nova", 80, 50, [] { return PointsFor(Criteria::DashPadHit); }},
        {"echo", 5, 1,
         [] {
             Scoring::AddScore(Criteria::Hoop, 1);
             return Combo::Instance()->MaxComboTimer();
         }},
        {"spark", 15.4, 10, [] { return Dashing::Instance()->IncreaseCharge(10); }},
    };
    Prepare();
    for (const auto& sprite : cases) EquipSprite(sprite.Name, SpriteType::Consumable);
    for (const bool isEquipped : {true, false}) {
        StartRun();
        EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
        for (const auto& [name, with, without, measure] : cases)
            EXPECT_NEAR(measure(), isEquipped ? with : without, 0.001) << name;
        QuitRun();
    }
}

TEST_F(SpritesInARun, AStartThatIsCutShortUsesUpNoConsumable) {
    Prepare();
    EquipSprite("nova", SpriteType::Consumable);
    BeginRun();
    RunUntil([] { return SpriteInventory::GetRunningSpriteInSlot(0); });
    Restart();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    StartRun();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
}

TEST_F(SpritesInARun, TheRingSpriteMultipliesRingsAndIsLitInEveryRun) {
    Prepare(R"(<segment name="A-1"><use template="track/rings" m_lane="Middle" Distance="5"/></segment>)");
    const auto sprite = EquipSprite("penny", SpriteType::Durable, 5);
    for (int run = 0; run < 2; ++run) {
        StartRun();
        EXPECT_TRUE(IsLit(sprite)) << run;
        RunTo(30);
        EXPECT_EQ(Score().CurrentHeldRings(), 9 * 3);
        QuitRun();
    }
}

TEST_F(SpritesInARun, FractionsOfRingsAddUpWithinARun) {
    Prepare();
    EquipSprite("penny", SpriteType::Durable, 2); // 2.4 times
    for (int run = 0; run < 2; ++run) {
        StartRun();
        std::string held;
        for (int ring = 0; ring < 4; ++ring) {
            Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 1);
            held += Format("{0} ", Score().CurrentHeldRings());
        }
        EXPECT_EQ(held, "2 4 7 9 ");
        QuitRun();
        EXPECT_EQ(GetStat(Stat::RingsCollected_Run), 9);
        EXPECT_EQ(GetStat(Stat::RingsBanked_Run), 9);
    }
}

TEST_F(SpritesInARun, TheHudAndTheResultsShowTheBonuses) {
    Prepare();
    const auto multiplier = EquipSprite("nova", SpriteType::Consumable);
    EquipSprite("penny", SpriteType::Durable, 10);
    StartRun();
    const Image& badge =
        *Scenes::FindFirst<GameplayHud>()->Owner().FindDescendant("multiplierSprite")->Get<Image>();
    EXPECT_NE(ScreenText().find("|x1.6|"), std::string::npos) << ScreenText();
    EXPECT_TRUE(badge.IsActiveAndEnabled());
    EXPECT_EQ(badge.sprite, multiplier->DisplayImage());
    QuitRun();
    for (const char* text : {"|+60%|", "|x4|"})
        EXPECT_NE(ScreenText().find(text), std::string::npos) << ScreenText();

    StartRun();
    EXPECT_NE(ScreenText().find("|x1|"), std::string::npos) << ScreenText();
    EXPECT_FALSE(badge.IsActiveAndEnabled());
}

TEST_F(SpritesInARun, PowerUpsLastLongerAndLightTheirSprites) {
    Prepare();
    const struct {
        std::shared_ptr<SpriteInstance> Sprite;
        bool (Character::*IsOn)() const;
        double Seconds;
    } cases[] = {{EquipSprite("cling"), &Character::IsInMagnetMode, 15},
                 {EquipSprite("bastion", SpriteType::Durable, 2), &Character::IsInShieldMode, 16},
                 {EquipSprite("encore", SpriteType::Consumable), &Character::IsInScoreDoublerMode, 28}};
    StartRun();
    Runner().SetMagnetMode(true, MagneticObject::All);
    Runner().SetShieldMode(true);
    Runner().SetScoreDoublerMode(true);
    double seconds = 0;
    for (const auto& power : cases) {
        EXPECT_TRUE(IsLit(power.Sprite));
        seconds += SecondsWhile([&] { return (Runner().*power.IsOn)(); });
        EXPECT_NEAR(seconds, power.Seconds, 0.05);
        EXPECT_FALSE(IsLit(power.Sprite));
    }

    Runner().SetMagnetMode(true, MagneticObject::All);
    QuitRun();
    StartRun();
    EXPECT_FALSE(IsLit(cases[0].Sprite)) << "the last run's magnet";
    Runner().SetMagnetMode(true, MagneticObject::All);
    EXPECT_TRUE(IsLit(cases[0].Sprite));
}

TEST_F(SpritesInARun, TheHeadStartIsNotExtendedButTheNextDashIs) {
    Prepare();
    const auto headStart = EquipSprite("dart", SpriteType::Consumable);
    const auto duration = EquipSprite("gale", SpriteType::Durable, 2);
    StartRun();
    EXPECT_TRUE(IsLit(headStart));
    EXPECT_FALSE(IsLit(duration));
    const float charge = Dashing::Instance()->GetChargeProgress(); // it began with the intro's last moments
    EXPECT_GT(charge, 0.8f);
    EXPECT_NEAR(SecondsWhile(Dashing::IsDashing), 5 * charge, 0.1);
    EXPECT_FALSE(IsLit(headStart));

    Dashing::Instance()->RequestInstantDash();
    RunUntil(Dashing::IsDashing, 0.5);
    EXPECT_TRUE(IsLit(duration));
    EXPECT_FALSE(IsLit(headStart));
    EXPECT_NEAR(SecondsWhile(Dashing::IsDashing), 6.5, 0.1);
    EXPECT_FALSE(IsLit(duration));
}

TEST_F(SpritesInARun, AHitBanksAShareOfTheRings) {
    Prepare();
    const auto sprite = EquipSprite("thrift", SpriteType::Durable, 1);
    StartRun();
    Score().SetCurrentHeldRings(42);
    Runner().TakeSoftHit(false);
    EXPECT_EQ(GetStat(Stat::RingsBanked_Run), 10);
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_TRUE(IsLit(sprite));
    RunUntil([&] { return !IsLit(sprite); }, 5);
}

TEST_F(SpritesInARun, TheReviveSpriteWorksOnceInEachRun) {
    Prepare(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="10"/></segment>)");
    const auto sprite = EquipSprite("mercy");
    for (int run = 0; run < 2; ++run) {
        StartRun();
        EXPECT_TRUE(IsLit(sprite));
        RunUntil([] { return GetStat(Stat::FreeSpriteRevive_Run) == 1; });
        EXPECT_FALSE(IsLit(sprite));
        WaitForResults();
        EXPECT_EQ(GetStat(Stat::FreeSpriteRevive_Run), 1);
        EXPECT_GT(Distance(), 30) << "the second crash ends the run";
    }
}

// The bands of the roll are tether, magnet, shield and score doubler, each 5 wide without a sprite.
TEST_F(SpritesInARun, ChanceSpritesWidenTheirBandsOfTheRoll) {
    using enum PowerUp::Type;
    const auto expectBandEnds = [](const std::array<float, 4>& ends) {
        const std::optional<PowerUp::Type> types[] = {Grapplex, Magnet, Shield, ScoreDoubler, std::nullopt};
        for (std::size_t band = 0; band < ends.size(); ++band) {
            EXPECT_EQ(RollPowerUp(ends[band] - 0.1f), types[band]) << ends[band];
            if (ends[band] < 100) {
                EXPECT_EQ(RollPowerUp(ends[band] + 0.1f), types[band + 1]) << ends[band];
            }
        }
    };
    Prepare();
    EquipSprite("tug");
    EquipSprite("buckle", SpriteType::Durable, 14);
    for (const auto& [name, ends] : {std::pair{"twin", std::array<float, 4>{5, 15, 46, 66}},
                                     {"loop", {17, 27, 58, 63}},
                                     {"clover", {25, 50, 75, 100}}}) {
        SCOPED_TRACE(name);
        EquipSprite(name, SpriteType::Consumable);
        StartRun();
        RunUntil([] { return TracksManager::Instance()->CanSpawnGrapplex(); });
        expectBandEnds(ends);
        QuitRun();
    }
}

struct ChanceSprite {
    std::string Name;
    std::string PowerUpType;
};
class ChanceSpritesInARun : public SpritesInARun, public testing::WithParamInterface<ChanceSprite> {};

TEST_P(ChanceSpritesInARun, AreLitWhileTheirPowerUpIsOnTheRoad) {
    std::string road =
        R"(<segment name="A-1"><use template="track/power_up" m_lane="Left" Distance="10" m_powerUpType=")" +
        GetParam().PowerUpType + R"("/></segment>)";
    for (int segment = 0; segment < 20; ++segment) road += PlainRoad;
    Prepare(road);
    EquipSprite("clover"); // makes the pick-up certain
    const auto sprite = EquipSprite(GetParam().Name);
    StartRun();
    EXPECT_TRUE(IsLit(sprite)) << "the power-up at the start of the road is already there";
    RunUntil([&] { return !IsLit(sprite); });
    EXPECT_GT(Distance(), 10);
}

INSTANTIATE_TEST_SUITE_P(, ChanceSpritesInARun,
                         testing::Values(ChanceSprite{"tug", "Magnet"}, ChanceSprite{"buckle", "Shield"},
                                         ChanceSprite{"loop", "Grapplex"},
                                         ChanceSprite{"twin", "ScoreDoubler"}),
                         [](const auto& row) { return row.param.Name; });

} // namespace
