/*
 * Checks that the sprite inventory, the sprite list in the profile and the three equipped slots
 * stay in step while sprites are added, removed, upgraded, used up, saved and downloaded. A slot
 * holds an index into the stored list, or -1 when it is empty, so a change to the list can force
 * the slots to be renumbered. A run works with its own set of sprites, which can outlive their
 * place in the inventory. Random draws are tested with queued numbers in place of chance.
 */
#include "tests/content/sprites/SmallCatalogueTest.h"

#include "platform/objects/Random.h"

namespace {

using namespace Zephrun;

class SpriteOwnership : public SmallCatalogueTest {
protected:
    using Indices = std::vector<int32_t>;

    // These are indices into SpriteInventoryState. They differ from the indices of SpriteInventory
    // when the profile also holds sprites that the game does not know.
    static Indices StoredSlots() { return Live().SpriteSlots; }
    static void Equip(const Indices& slots) {
        PlayerStateWriter writer("Equip");
        SpriteInventory::Instance()->SetSpriteSlots(slots, writer);
    }
    static Indices OwnedLevels() {
        Indices levels;
        for (int index = 0; index < SpriteInventory::GetNumSprites(); ++index)
            levels.push_back(SpriteInventory::GetSprite(index)->PackData());
        return levels;
    }
    // Copies the live profile by flattening it and reading it back, so that only the sprites and
    // slots differ in the state that is submitted. The slots are passed on unchecked, which lets
    // tests send stale, repeated or surplus indices.
    static void Download(const std::vector<PackedSpriteState>& sprites, const Indices& slots) {
        PlayerState stored;
        PlayerStateDictionary::ToPlayerState(Flat(), stored);
        stored.SpriteInventoryState = sprites;
        stored.SpriteSlots.assign(slots.begin(), slots.end());
        PlayerState::Submit(PlayerStateDictionary::FromPlayerState(stored));
    }
};

TEST_F(SpriteOwnership, ANewProfileHasEightPlacesAndEmptySlots) {
    EXPECT_EQ(SpriteInventory::NumUnlockedSlots(), 8);
    EXPECT_EQ(StoredSlots(), (Indices{-1, -1, -1}));
    Own(Durable("unknown"));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
}

TEST_F(SpriteOwnership, RemovingASpriteKeepsTheOthersEquipped) {
    for (int level = 0; level < 6; ++level) Own(Durable("moth"), level);
    Equip({0, 3, 5});
    // Each pair is an index to remove and the slots expected afterwards. With six sprites, 6 and
    // -1 are out of range and change nothing. Removing 2 moves 3 and 5 down to 2 and 4. Removing 2
    // again takes the sprite in the middle slot, which becomes -1, and 4 moves down to 3.
    const std::pair<int, Indices> steps[] = {
        {6, {0, 3, 5}}, {-1, {0, 3, 5}}, {2, {0, 2, 4}}, {2, {0, -1, 3}}};
    for (const auto& [index, slots] : steps) {
        PlayerStateWriter writer("Sell");
        SpriteInventory::Instance()->Remove(index, writer);
        EXPECT_EQ(StoredSlots(), slots) << index;
    }
    PQPropertyStore::Save();
    Load();
    // The levels identify the sprites: 2 and 3 were removed, and the last slot still leads to
    // level 5 through its new index 3.
    EXPECT_EQ(OwnedLevels(), (Indices{0, 1, 4, 5}));
    EXPECT_EQ(SpriteInventory::GetSpriteInSlot(2)->PackData(), 5);
}

TEST_F(SpriteOwnership, ARunUsesUpConsumablesAndTheLowerSlotWins) {
    Own(Durable("wasp"));
    const SpriteInstance* consumable = Own(Consumable("moth")).get();
    Own(Consumable("gnat"));
    const SpriteInstance* durable = Own(Durable("moth"), 2).get();
    Equip({1, 2, 3});
    const auto window = [] {
        return SpriteInventory::GetEquippedFactor(&ComboWindowBehaviour::GetExtraDuration, 0.0f);
    };
    // Equipping alone has no effect on the factor; the default of 0 is returned until a run
    // starts.
    EXPECT_EQ(window(), 0);

    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_EQ(Pending().back(), "Removing Consumable Sprites");
    // Both consumables leave the list, so the durable moth moves from index 3 to 1 while the wasp
    // stays at 0.
    EXPECT_EQ(StoredSlots(), (Indices{-1, -1, 1}));
    EXPECT_FALSE(SpriteInventory::Contains(Consumable("moth")));
    // The run keeps the same instance that has just left the inventory, so its effect lasts for
    // the whole run.
    EXPECT_EQ(SpriteInventory::GetRunningSpriteInSlot(0), consumable);
    EXPECT_EQ(SpriteInventory::GetRunningSpriteInSlot(2), durable);
    // Both moths supply this factor, 7 from slot 0 and 3 from slot 2. The lower slot wins and the
    // values are not added to 10.
    EXPECT_EQ(window(), 7);
    SpriteInstance* sprite;
    EXPECT_FALSE(SpriteInventory::GetEquippedBehaviour<FloatSpriteBehaviour>(sprite)) << "a base class";
    EXPECT_FALSE(SpriteInventory::GetEquippedBehaviour<RingMultiplierBehaviour>(sprite)) << "not equipped";

    // The consumable was used up by the previous run, so the durable moth in slot 2 now decides
    // the factor.
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_FALSE(SpriteInventory::GetRunningSpriteInSlot(0));
    EXPECT_EQ(window(), 3);
}

TEST_F(SpriteOwnership, LoadingClampsLevelsSkipsDamagedSpritesAndRenumbersTheSlots) {
    // Level -3 is raised to 0 and 99 is lowered to 14. The two entries without a definition are
    // dropped, so the last sprite moves from index 3 to 1, and the slot that pointed to a dropped
    // entry becomes -1.
    Download({{Durable("moth"), -3}, {{}, 1}, {{}, 2}, {Durable("retired"), 99}}, {3, 1, 0});
    EXPECT_EQ(OwnedLevels(), (Indices{0, 14}));
    EXPECT_EQ(StoredSlots(), (Indices{1, -1, 0}));
    EXPECT_EQ(Live().SpriteInventoryState.size(), 2u);

    // No sprite matches these indices, so they must be cleared on loading. A 0 left in the first
    // slot would equip the next sprite that is added.
    Download({}, {0, -7, 1});
    Own(Durable("moth"));
    EXPECT_EQ(StoredSlots(), (Indices{-1, -1, -1})) << "a new sprite is not equipped by a stale index";
}

// The player also plays on a device with a newer version of the game.
TEST_F(SpriteOwnership, SpritesOfANewerGameStayInTheProfileAndEquipped) {
    const SpriteDefinition newKind{static_cast<Zephrun::SpriteDefines::SpriteType>(7), "dragon"};
    Download({{Durable("hornet"), 6}, {Consumable("moth"), 0}, {newKind, 3}, {Durable("moth"), 2}},
             {0, 1, 2});
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 2);
    EXPECT_FALSE(SpriteInventory::GetSpriteInSlot(0));
    // Finds both unknown sprites through their slots, because their indices may change while their
    // definitions, level and slots may not.
    const auto expectKept = [](const Indices& slots) {
        std::vector<PackedSpriteState> sprites = Live().SpriteInventoryState;
        EXPECT_EQ(StoredSlots(), slots);
        EXPECT_EQ(sprites.at(slots[0]).Sprite, Durable("hornet"));
        EXPECT_EQ(sprites.at(slots[0]).PackedData, 6);
        EXPECT_EQ(sprites.at(slots[2]).Sprite.Name, "dragon");
        EXPECT_EQ(static_cast<int>(sprites.at(slots[2]).Sprite.Type), 7);
    };
    // Known sprites come first in the stored list and unknown ones after them. The moths take 0
    // and 1, the hornet moves from 0 to 2 and the dragon from 2 to 3.
    expectKept({2, 0, 3});
    PQEventDispatch::GenerateEvent(EventNames::StartRunning); // uses up the moth
    expectKept({1, -1, 2});
    Own(Durable("wasp"));
    // The wasp is inserted after the durable moth and before the unknown sprites, which pushes
    // those from 1 and 2 to 2 and 3.
    expectKept({2, -1, 3});
    PQPropertyStore::Save();
    Load();
    expectKept({2, -1, 3});
    EXPECT_EQ(OwnedLevels(), (Indices{2, 0}));
}

TEST_F(SpriteOwnership, ADamagedSaveEquipsASpriteOnlyOnceAndOnlyInThreeSlots) {
    const std::vector<PackedSpriteState> sprites{{Durable("moth"), 1}, {Consumable("moth"), 0}};
    // When an index is repeated, the first slot keeps it and later ones become -1. There are two
    // sprites, so 2 is just past the end, and the extreme values must be rejected in the same way.
    const std::pair<Indices, Indices> cases[] = {
        {{0, 0, 0}, {0, -1, -1}}, {{1, 0, 1}, {1, 0, -1}}, {{2, INT32_MIN, INT32_MAX}, {-1, -1, -1}}};
    for (const auto& [stored, loaded] : cases) {
        Download(sprites, stored);
        EXPECT_EQ(StoredSlots(), loaded);
    }

    // Index 0 appears only in a fourth slot, which does not count, so that sprite is reported as
    // not equipped.
    Download(sprites, {-1, -1, 1, 0});
    EXPECT_FALSE(SpriteInventory::GetSpriteInSlot(3));
    EXPECT_EQ(Live().GetSlotForSpriteInventoryIndex(0), -1);
    EXPECT_EQ(Live().GetSlotForSpriteInventoryIndex(1), 2);
}

TEST_F(SpriteOwnership, ASpriteThatIsAddedTwiceBecomesTwoSprites) {
    const auto first = Own(Durable("moth"), 2);
    PlayerStateWriter writer("Grant");
    // The second Add has to create a separate sprite. If both entries shared one instance, the
    // upgrade below would give levels 3 and 3 instead of 2 and 3.
    SpriteInventory::Add(first, writer);
    SpriteInventory::GetSpriteAsDurable(1)->CompleteUpgrade(true, &writer, nullptr);
    EXPECT_EQ(OwnedLevels(), (Indices{2, 3}));

    // The copy moves from index 1 to 0, and its next upgrade must be stored at the new place,
    // taking it from 3 to 4.
    SpriteInventory::Instance()->Remove(0, writer);
    SpriteInventory::GetSpriteAsDurable(0)->CompleteUpgrade(true, &writer, nullptr);
    EXPECT_EQ(Live().SpriteInventoryState.at(0).PackedData, 4);
}

TEST_F(SpriteOwnership, ADownloadReplacesTheSpritesButNotThoseOfTheRun) {
    const auto old = Own(Durable("moth"), 2);
    Equip({0, -1, -1});
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    Download({{Durable("wasp"), 5}}, {-1, 0, -1});
    EXPECT_EQ(SpriteInventory::GetEquippedFactor(&ComboWindowBehaviour::GetExtraDuration, 0.0f), 3);

    PlayerStateWriter writer("A late change to a sprite of the old profile");
    // The old moth had index 0, where the wasp is now. Its reset must not write over that entry.
    old->Reset(writer);
    EXPECT_EQ(OwnedLevels(), Indices{5});
    EXPECT_EQ(Live().SpriteInventoryState.at(0).Sprite, Durable("wasp"));
    EXPECT_EQ(StoredSlots(), (Indices{-1, 0, -1}));
}

TEST_F(SpriteOwnership, ADownloadWhileARunIsPreparedReplacesTheSpritesOfTheRun) {
    Own(Consumable("moth"));
    Equip({0, -1, -1});
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(0)) << "the road is laid with it";
    // The sprites of the run were already chosen by ResetRunning, but a download before
    // StartRunning makes the run use the new profile. The consumable in the middle slot is then
    // used up at the start, and the durable moth runs in the last slot.
    Download({{Durable("moth"), 2}, {Consumable("moth"), 0}}, {-1, 1, 0});
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_EQ(OwnedLevels(), Indices{2});
    EXPECT_EQ(StoredSlots(), (Indices{-1, -1, 0}));
    EXPECT_FALSE(SpriteInventory::GetRunningSpriteInSlot(0));
    EXPECT_EQ(SpriteInventory::GetRunningSpriteInSlot(2), SpriteInventory::GetSprite(0));
}

TEST_F(SpriteOwnership, RandomSpritesFollowTheWeights) {
    const struct {
        float Type, RankOrLevel, Sprite; // fractions of the three draws
        SpriteDefinition Expected;
    } cases[] = {
        {0, 0, 0, Consumable("moth")},
        {0.59f, 0.69f, 1, Consumable("moth")},
        {0.59f, 0.71f, 0, Consumable("gnat")},
        {0.61f, 1, 0.75f, Durable("moth")}, // a draw on a boundary goes to the lower entry
        {1, 1, 0.76f, Durable("wasp")},
        {1, 1, 1, Durable("wasp")},
    };
    for (const auto& [type, rankOrLevel, sprite, expected] : cases) {
        // Queues the results of the draws in the order in which they are used: type, rank or
        // level, sprite. The cases lie close to the borders, for example 0.59 gives a consumable
        // and 0.61 a durable sprite.
        Random::Queue({type, rankOrLevel, sprite});
        const auto drawn = SpriteInventory::CreateRandomSpriteInstance();
        EXPECT_EQ(drawn->Parent().Definition(), expected) << type << " " << rankOrLevel << " " << sprite;
        EXPECT_EQ(drawn->PackData(), 0);
    }
    // The type is fixed here, so the rank is the first draw. A rank without enabled sprites yields
    // no instance, and callers must expect null.
    Random::Queue({1});
    EXPECT_FALSE(SpriteInventory::CreateRandomConsumableSpriteInstance()) << "no enabled sprite has rank 2";
}

} // namespace
