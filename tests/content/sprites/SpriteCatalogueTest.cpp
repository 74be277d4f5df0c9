#include "tests/GameTest.h"

#include "content/scoring/Dashing.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteData.h"
#include "content/sprites/SpriteDatabase.h"
#include "content/sprites/SpriteEffects.h"
#include "content/sprites/SpriteFollow.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"

#include <set>

namespace {

using namespace Zephrun;

class SpriteCatalogue : public GameTest {
protected:
    static constexpr int Levels = 15;

    SpriteCatalogue() { Start(); }

    static std::vector<Sprite*> AllSprites() {
        return SpriteDatabase::Instance()->Owner().GetAllInSubtree<Sprite>(Object::Include::Inactive);
    }
    // Nothing for a sprite whose strength does not depend on its level.
    static std::optional<float> FactorOf(const SpriteInstance& sprite) {
        if (sprite.Parent().Get<BossDamageMultiplier>()) return std::nullopt;
        if (const auto* whole = sprite.Parent().Get<IntSpriteBehaviour>())
            return static_cast<float>(whole->m_behaviourValues.GetFactor(&sprite, false));
        if (const auto* real = sprite.Parent().Get<FloatSpriteBehaviour>())
            return real->m_behaviourValues.GetFactor(&sprite, false);
        return std::nullopt;
    }
    // The factor that the effect text promises.
    static float PromisedFactor(const Sprite& sprite, DurableSprite::Level level) {
        const SpriteUIData& texts = *sprite.Get<SpriteUIData>();
        const float shown =
            std::stof(sprite.Type() == SpriteType::Durable ? texts.GetDurableEffectString(level)
                                                           : texts.GetConsumableEffectString());
        if (sprite.Get<DashBarFillBehaviour>()) return 1 + shown / 100;
        // A segment has 30 m. The game counts the runner's own speed, and the ride is 1.4 times as fast.
        if (sprite.Get<GrapplexDurationBehaviour>()) return std::round(shown * 1.4f / 30);
        return sprite.Get<BankDroppedRingsBehaviour>() ? shown / 100 : shown;
    }
};

TEST_F(SpriteCatalogue, EveryBehaviourThatTheGameReadsHasASpriteOfEachType) {
    std::set<std::pair<std::string_view, SpriteType>> offered;
    for (const SpriteDefinition& definition : SpriteDatabase::GetAllEnabledSprites())
        offered.emplace(SpriteDatabase::GetSprite(definition)->Get<SpriteBehaviour>()->Class().Name(),
                        definition.Type);
    for (const std::string_view behaviour :
         {"RingMultiplierBehaviour", "GlobalMultiplierBehaviour", "ComboWindowBehaviour",
          "DashBarFillBehaviour", "DashDurationBehaviour", "RingMagnetChanceBehaviour",
          "ShieldChanceBehaviour", "GrapplexChanceBehaviour", "TwoTimesMultiplierChanceBehaviour",
          "RingMagnetDurationBehaviour", "ShieldDurationBehaviour", "TwoTimesMultiplierDurationBehaviour",
          "GrapplexDurationBehaviour", "BankDroppedRingsBehaviour", "BossDamageMultiplier",
          "FreeReviveBehaviour", "HeadStartBehaviour", "IncreasePowerupChancesMax"}) {
        EXPECT_TRUE(offered.erase({behaviour, SpriteType::Durable})) << behaviour;
        EXPECT_TRUE(offered.erase({behaviour, SpriteType::Consumable})) << behaviour;
    }
    EXPECT_TRUE(offered.empty()) << "a sprite that does nothing";
    for (const int rank : {0, 1, 2}) EXPECT_TRUE(SpriteInventory::CreateRandomConsumableSpriteInstance(rank));
    EXPECT_TRUE(SpriteDatabase::GetDurableFTUESprite().IsValid());
    EXPECT_TRUE(SpriteDatabase::GetCosumeableFTUESprite().IsValid());
    EXPECT_EQ(std::ranges::count_if(AllSprites(), &Sprite::GetIsFTUESprite), 2);
}

TEST_F(SpriteCatalogue, NamesAndIdsAreUniqueAndCanBeSaved) {
    for (const Sprite* sprite : AllSprites()) {
        SCOPED_TRACE(sprite->Name());
        EXPECT_EQ(sprite->Name().find_first_of(".]"), std::string::npos);
        EXPECT_EQ(SpriteDatabase::GetSprite(sprite->Definition()), sprite);
        EXPECT_GT(sprite->UniqueId(), 0);
        EXPECT_EQ(SpriteDatabase::GetSpriteByUniqueId(sprite->UniqueId()), sprite);
    }
}

TEST_F(SpriteCatalogue, EveryLevelHasItsLooksItsPriceAndATrueText) {
    for (const Sprite* sprite : AllSprites()) {
        SCOPED_TRACE(sprite->Name());
        const std::string ability = PQLanguage::GetText(sprite->AbilityStringIdentifier);
        EXPECT_FALSE(ability.empty() || PQLanguage::GetText(sprite->NameStringIdentifier).empty());
        const SpriteEffects& effects = *sprite->EffectTemplate()->Get<SpriteEffects>();
        EXPECT_TRUE(effects.Get<SpriteFollow>() && effects.GetConsumableEffect() &&
                    effects.GetConsumableActiveEffect());
        EXPECT_FALSE(effects.Owner().IsActiveInHierarchy());

        float lastFactor = 0;
        int32_t lastPrice = 0;
        for (int number = 0; number < (sprite->Type() == SpriteType::Durable ? Levels : 1); ++number) {
            SCOPED_TRACE(number);
            const DurableSprite::Level level = DurableSprite::ClampLevel(number);
            const auto instance = SpriteInventory::CreateSpriteInstance(sprite->Definition(), number);
            EXPECT_TRUE(instance->DisplayImage() && instance->DisplayImageEvolved() &&
                        instance->ButtonImage());
            EXPECT_TRUE(effects.GetDurableEffect(level) && effects.GetDurableActiveEffect(level));
            EXPECT_LT(std::exchange(lastPrice, instance->RingBreakdownValue()),
                      instance->RingBreakdownValue());

            const std::optional<float> factor = FactorOf(*instance);
            EXPECT_EQ(ability.find("{0") != std::string::npos, factor.has_value()) << ability;
            if (const auto* boss = sprite->Get<BossDamageMultiplier>()) {
                EXPECT_EQ(boss->GetMultiplier(instance.get(), false), 2);
                EXPECT_TRUE(ability.ends_with("算作两次")) << ability;
            }
            if (!factor) continue;
            EXPECT_GT(*factor, 0);
            EXPECT_LT(std::exchange(lastFactor, *factor), *factor) << "the player pays for every level";
            EXPECT_FLOAT_EQ(PromisedFactor(*sprite, level), *factor);
        }
    }
}

// The meter takes whole orbs, and what it cannot take is lost.
TEST_F(SpriteCatalogue, EachLevelOfTheDashSpriteSavesAnOrb) {
    const auto orbsForDash = [](float factor) {
        const CharacterParameters& runner = CharacterDefaultParameters::Instance()->m_characterParameters;
        return std::ceil(Dashing::ChargeLimit / (runner.m_dashingChargePerRing * factor));
    };
    const auto orbsWith = [&](SpriteType type, int level) {
        return orbsForDash(*FactorOf(*SpriteInventory::CreateSpriteInstance({type, "spark"}, level)));
    };
    float orbs = orbsForDash(1);
    EXPECT_LT(orbsWith(SpriteType::Consumable, 0), orbs);
    for (int level = 0; level < Levels; ++level) {
        const float before = std::exchange(orbs, orbsWith(SpriteType::Durable, level));
        EXPECT_LT(orbs, before) << "level " << level + 1;
    }
}

TEST_F(SpriteCatalogue, NoSpriteSellsForMoreGoldThanItsUpgradesCost) {
    const VendorProduct& upgrade = *Vendor::GetProduct("SpriteUpgrade");
    for (const SpriteDefinition& definition : SpriteDatabase::GetAllEnabledDurableSprites()) {
        const auto price = [&](int level) {
            return SpriteInventory::CreateSpriteInstance(definition, level)->RingBreakdownValue();
        };
        for (int level = 0; level < Levels - 1; ++level) {
            SCOPED_TRACE(definition.Name + " " + ToText(level));
            const VendorProduct::ProductCost cost = upgrade.CalculateCost(level);
            // An evolution is paid with premium rings or other sprites.
            if (cost.m_type != VendorProduct::ProductCost::Type::GoldRings) continue;
            EXPECT_LE(price(level + 1) - price(level), cost.m_cost);
        }
    }
}

TEST_F(SpriteCatalogue, TheStoreGrantsSpritesThatSurviveARestart) {
    using Names = Vendor::ProductNames;
    const SpriteDefinition specific{SpriteType::Consumable, "nova"};
    PlayerStateWriter writer("Grant");
    for (const auto& [product, quantity] :
         {std::pair{Names::DurableSpriteProductName, 7},
          {Names::DurableSpriteProductName, 40},
          {Names::ConsumeableProductName, 2},
          {Names::ConsumeableProductName, 3}, // no such rank
          {Names::SpecificSpriteProductName, SpriteDatabase::GetSprite(specific)->UniqueId()}})
        Vendor::RewardContent(Vendor::RewardContext(product, quantity), writer, nullptr, "Test");
    writer.Dispose();
    EquipSprite("gale", SpriteType::Durable, 11);

    Restart();
    std::string owned;
    for (int index = 0; const SpriteInstance* sprite = SpriteInventory::GetSprite(index); ++index)
        owned += Format("{0} {1}|", EnumName(sprite->Type()), sprite->GetAbstractLevel());
    EXPECT_EQ(owned, "Durable 7|Durable 14|Consumable 2|Consumable 1|Durable 11|");
    EXPECT_EQ(SpriteInventory::FindFirstIndexOf(specific), 3);
    EXPECT_EQ(SpriteInventory::GetSpriteInSlot(0)->Parent().Name(), "gale");
    for (int level = 0; level < Levels - 1; ++level)
        EXPECT_GT(Vendor::GetProduct(Names::SpriteUpgradeProductName)->CalculateCost(level).m_cost, 0);
}

} // namespace
