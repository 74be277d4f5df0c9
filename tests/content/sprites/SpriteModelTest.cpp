#include "tests/content/sprites/SmallCatalogueTest.h"

#include "content/sprites/SpriteColourModifier.h"
#include "content/sprites/SpriteDatabase.h"
#include "platform/particles/ParticleSystem.h"

namespace {

using namespace Zephrun;

class SpriteModel : public SmallCatalogueTest {};

class EvolveCounter : public Component {
    REFLECTED
public:
    int Count = 0;

protected:
    void OnCreate() override { PQEventDispatch::RegisterInterest(EventNames::OnEvolveSprite, this); }

private:
    void Event_OnEvolveSprite() { ++Count; }
};
DESCRIBE(EvolveCounter, Component, Event_OnEvolveSprite)

TEST_F(SpriteModel, TheListsKeepTheSceneOrderAndLeaveOutDisabledSprites) {
    using Definitions = SpriteDatabase::Definitions;
    EXPECT_EQ(SpriteDatabase::GetAllEnabledSprites(),
              (Definitions{Durable("moth"), Durable("wasp"), Consumable("moth"), Consumable("gnat")}));
    EXPECT_EQ(SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(1), Definitions{Consumable("gnat")});
    EXPECT_EQ(SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(2), Definitions{});
    EXPECT_EQ(SpriteDatabase::GetCosumeableFTUESprite(), Consumable("moth"));
    EXPECT_FALSE(SpriteDatabase::GetDurableFTUESprite().IsValid());
}

TEST_F(SpriteModel, LookUpsTellTheTypesApartAndFindDisabledSprites) {
    EXPECT_EQ(SpriteDatabase::GetSprite(Consumable("moth"))->Definition(), Consumable("moth"));
    EXPECT_FALSE(SpriteDatabase::GetDurableSprite(Consumable("moth")));
    EXPECT_FALSE(SpriteDatabase::GetSprite(Durable("gnat")));
    EXPECT_TRUE(SpriteDatabase::GetSprite(Durable("retired")));
    EXPECT_FALSE(SpriteDatabase::IsSpriteEnabledInGame(Durable("retired")));
    EXPECT_EQ(SpriteDatabase::GetSpriteByUniqueId(1)->Definition(), Durable("moth"));
    EXPECT_EQ(SpriteDatabase::GetSpriteByUniqueId(5)->Definition(), Consumable("midge"));
    EXPECT_FALSE(SpriteDatabase::GetSpriteByUniqueId(6));
}

TEST_F(SpriteModel, ASpriteSellsForItsOwnPriceOrElseTheDefault) {
    const std::tuple<SpriteDefinition, int, int> cases[] = {
        {Durable("moth"), 1, 20},   {Durable("moth"), 2, 10},    {Durable("wasp"), 2, 50},
        {Consumable("gnat"), 0, 2}, {Consumable("midge"), 0, 1},
    };
    for (const auto& [definition, level, price] : cases)
        EXPECT_EQ(Own(definition, level)->RingBreakdownValue(), price) << definition.Name << level;
}

TEST_F(SpriteModel, FactorsFollowTheLevelAndStayInsideTheirTable) {
    const auto window = [](const SpriteDefinition& definition, int level, bool nextLevel) {
        const auto sprite = Own(definition, level);
        return static_cast<ComboWindowBehaviour*>(sprite->Behaviour())
            ->GetExtraDuration(sprite.get(), nextLevel);
    };
    EXPECT_EQ(window(Durable("moth"), 0, false), 1);
    EXPECT_EQ(window(Durable("moth"), 0, true), 2);
    EXPECT_EQ(window(Durable("moth"), 14, true), 15);
    EXPECT_EQ(window(Consumable("moth"), 0, true), 7);

    const auto wasp = Own(Durable("wasp"), 1);
    const auto& rings = *static_cast<RingMultiplierBehaviour*>(wasp->Behaviour());
    EXPECT_EQ(rings.GetMultiplier(wasp.get(), false), 1) << "the table has no such level";
    EXPECT_EQ(rings.GetMultiplier(nullptr, false), 1);

    const auto boss = Own(Durable("retired"), 9);
    EXPECT_EQ(static_cast<BossDamageMultiplier*>(boss->Behaviour())->GetMultiplier(boss.get(), false), 2);
}

TEST_F(SpriteModel, ThePhasesHaveFiveLevelsEach) {
    std::string phases, positions, evolutions, recipes;
    for (int level = 0; level < 15; ++level) {
        const DurableSpriteInstance& sprite = OwnDurable("moth", level);
        if (sprite.IsChild(false)) phases += 'c';
        if (sprite.IsTeen(false)) phases += 't';
        if (sprite.IsAdult(false)) phases += 'a';
        positions += std::to_string(sprite.PositionInPhase());
        evolutions += sprite.IsInEvolveLevel() ? '<' : sprite.EvolvedLastLevel() ? '>' : '.';
        recipes += sprite.GetEvolveRecipe() ? std::to_string(sprite.GetEvolveRecipe()->size()) : "-";

        bool askedTheStore = false;
        sprite.EvolvePayInRings([&](auto...) { return askedTheStore = true; });
        EXPECT_EQ(askedTheStore, sprite.IsInEvolveLevel());
    }
    EXPECT_EQ(phases, "ccccctttttaaaaa");
    EXPECT_EQ(positions, "012340123401234");
    EXPECT_EQ(evolutions, "....<>...<>....");
    EXPECT_EQ(recipes, "2222233333-----");
}

TEST_F(SpriteModel, AnUpgradeReachesTheProfileWithItsRewards) {
    const struct {
        int From, To, XP, Evolved, FullyEvolved;
    } cases[] = {
        {3, 4, 0, 0, 0}, {4, 5, 5, 1, 0}, {9, 10, 50, 1, 0}, {13, 14, 500, 0, 1}, {14, 14, 500, 0, 0}};
    const auto totals = [] {
        using enum PlayerStats::Stat;
        return std::array<int64_t, 3>{Live().XP, PlayerStats::GetStat(SpritesEvolved_TotalProfile),
                                      PlayerStats::GetStat(SpritesFullyEvolved_TotalProfile)};
    };
    const EvolveCounter& events = Object::Make("listener").Add<EvolveCounter>();
    for (const auto& [from, to, xp, evolved, fullyEvolved] : cases) {
        DurableSpriteInstance& sprite = OwnDurable("moth", from);
        const auto before = totals();
        EXPECT_TRUE(sprite.CompleteUpgrade(false, nullptr, nullptr));
        PlayerStateWriter writer("Upgrade");
        EXPECT_TRUE(sprite.CompleteUpgrade(true, &writer, nullptr));
        EXPECT_EQ(Live().SpriteInventoryState.back().PackedData, to);
        EXPECT_EQ(totals(), (std::array{before[0] + xp, before[1] + evolved, before[2] + fullyEvolved}))
            << from;
        sprite.Reset(writer);
        EXPECT_EQ(Live().SpriteInventoryState.back().PackedData, 0);
    }
    EXPECT_EQ(events.Count, std::ssize(cases));
}

TEST_F(SpriteModel, ATintSurvivesALaterActivationAndCanBeTakenBack) {
    Object& object = InstantiateXml(R"(<particles active="false" startColor="#00FF00">
        <SpriteColourModifier m_useColour="Secondary"/></particles>)");
    object.Get<SpriteColourModifier>()->SetColours(Color::Rgb(0xFF0000), Color::Rgb(0x0000FF));
    object.SetActive(true);
    EXPECT_EQ(object.Get<ParticleSystem>()->startColor, Color::Rgb(0x0000FF));
    object.Get<SpriteColourModifier>()->ResetColours();
    EXPECT_EQ(object.Get<ParticleSystem>()->startColor, Color::Rgb(0x00FF00));
}

} // namespace
