#pragma once

#include "content/sprites/DurableSpriteInstance.h"
#include "profile/SpriteInventory.h"
#include "tests/profile/ProfileTest.h"
#include "tests/track/AuthoredObject.h"

// A new profile, a sprite inventory, a catalogue of six sprites and room for XP, without the rest of the
// game.
class SmallCatalogueTest : public ProfileTest {
protected:
    using SpriteDefinition = Zephrun::SpriteDefinition;
    using SpriteInventory = Zephrun::SpriteInventory;

    SmallCatalogueTest() {
        InstantiateXml(R"(<object name="sprites">
          <SpriteInventory/><SpriteDatabase/>
          <ProgressLadderManager><m_progressLadderItemList>
            <item/><item m_xpThreshold="5000"/>
          </m_progressLadderItemList></ProgressLadderManager>
          <SpriteSellPrices m_durableSellPrices="10, 20" m_consumableSellPrices="1, 2"/>
          <object name="moth"><ConsumableSprite m_uniqueId="1" m_IsFTUESprite="true"/>
            <ComboWindowBehaviour><m_behaviourValues m_consumableFactor="7"/></ComboWindowBehaviour></object>
          <object name="moth">
            <DurableSprite m_uniqueId="1" DropRate="3" m_firstEvolveAwardedXP="5" m_secondEvolveAwardedXP="50"
                           m_maxLevelAwardedXP="500"/>
            <ComboWindowBehaviour>
              <m_behaviourValues m_durableLevelFactors="1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15"/>
            </ComboWindowBehaviour></object>
          <object name="hidden" active="false">
            <object name="wasp"><DurableSprite m_uniqueId="2"/><SpriteSellPrices m_durableSellPrices="30, 40, 50"/>
              <RingMultiplierBehaviour><m_behaviourValues m_durableLevelFactors="2"/></RingMultiplierBehaviour></object>
          </object>
          <object name="retired"><DurableSprite m_uniqueId="3" m_isEnabledInGame="false"/>
            <BossDamageMultiplier><m_behaviourValues m_consumableFactor="2.9"/></BossDamageMultiplier></object>
          <object name="gnat"><ConsumableSprite m_uniqueId="4" m_SpriteRank="1"/></object>
          <object name="midge"><ConsumableSprite m_uniqueId="5" m_SpriteRank="2" m_isEnabledInGame="false"/></object>
        </object>)");
        RunFrames(1);
        Load();
    }

    static SpriteDefinition Durable(std::string_view name) {
        return SpriteDefinition::Create(Zephrun::SpriteDefines::SpriteType::Durable, name);
    }
    static SpriteDefinition Consumable(std::string_view name) {
        return SpriteDefinition::Create(Zephrun::SpriteDefines::SpriteType::Consumable, name);
    }
    static std::shared_ptr<Zephrun::SpriteInstance> Own(const SpriteDefinition& definition, int level = 0) {
        const auto sprite = SpriteInventory::CreateSpriteInstance(definition, level);
        Zephrun::PlayerStateWriter writer("Grant");
        SpriteInventory::Add(sprite, writer);
        return sprite;
    }
    static Zephrun::DurableSpriteInstance& OwnDurable(std::string_view name, int level) {
        return *SpriteInventory::GetSpriteAsDurable(
            SpriteInventory::FindSprite(Own(Durable(name), level).get()));
    }
};
