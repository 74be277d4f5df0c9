#include "profile/prizes/PrizeBox.h"

#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "profile/prizes/PrizeManager.h"
#include "profile/prizes/Reward.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

#include <set>

namespace {

using namespace Zephrun;

class PrizeBoxes : public GameTest {
protected:
    // Replaces all boxes.
    void StartWith(const std::string& boxes) {
        ReplaceData("scenes/s_prizes.xml", "<scene><object><PrizeManager/><PrizeBoxManagerLoader/></object>"
                                           "<object><PrizeBoxManager/>" +
                                               boxes + "</object></scene>");
        Start();
    }
    static std::string Box(const std::string& attributes, const std::string& contents) {
        return "<object><PrizeBox " + attributes + "/>" + contents + "</object>";
    }
    static std::string Contents(float weight, std::initializer_list<std::pair<std::string, int>> rewards) {
        std::string text = Format("<object><PrizeBoxContents m_Probability='{0}'/>", weight);
        for (const auto& [product, quantity] : rewards)
            text += Format("<Reward m_productId='{0}' m_integer='{1}'/>", product, quantity);
        return text + "</object>";
    }

    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static std::string Log() {
        std::string log;
        for (const PrizeManager::PrizeLogItem& item : PrizeManager::Instance()->PrizeLog())
            log += Format("{0} {1}|", item.Quantity, item.ProductId);
        return log;
    }
};

// --- The game's boxes ---

// Follows the backup and the boxes among the contents.
bool LeadsBackTo(const PrizeBox& box, std::set<const PrizeBox*> path) {
    if (!path.insert(&box).second) return true;
    std::vector<const PrizeBox*> next{box.BackupBox()};
    for (const auto& contents : box.Contents()) {
        for (const Reward* reward : contents->Rewards())
            next.push_back(PrizeBoxManager::GetPrizeBoxByName(reward->ProductID()));
    }
    return std::ranges::any_of(next,
                               [&](const PrizeBox* inner) { return inner && LeadsBackTo(*inner, path); });
}

TEST_F(PrizeBoxes, EveryBoxOfTheGameCanBeOpenedAndHasANameAndAPicture) {
    Start();
    std::set<std::string> ids;
    for (const PrizeBox* box : Scenes::FindAll<PrizeBox>()) {
        SCOPED_TRACE(box->ProductId());
        EXPECT_TRUE(ids.insert(box->ProductId()).second);
        const VendorProduct* product = Vendor::GetProduct(box->ProductId());
        ASSERT_TRUE(product);
        EXPECT_EQ(product->Category(), VendorProduct::ProductCategory::PrizeBox);
        EXPECT_TRUE(box->BoxSprite() && box->StringID() != LanguageStringIdentifier::None);
        EXPECT_FALSE(LeadsBackTo(*box, {}));

        for (int opened = 0; opened < 100; ++opened)
            ASSERT_FALSE(box->GetRandomPrizeSet(false).empty()) << "empty until companions are open";
        for (const auto& contents : box->Contents()) {
            EXPECT_GT(contents->Probability(), 0);
            EXPECT_FALSE(contents->Rewards().empty());
            for (const Reward* reward : contents->Rewards())
                EXPECT_TRUE(Vendor::GetProduct(reward->ProductID())) << reward->ProductID();
        }
    }
    for (const VendorProduct* product : Scenes::FindAll<VendorProduct>()) {
        if (product->Category() == VendorProduct::ProductCategory::PrizeBox) {
            EXPECT_TRUE(ids.contains(product->ProductID())) << product->ProductID() << " has no contents";
        }
    }
    EXPECT_EQ(PrizeBoxManager::GetPrizeBoxByName("FacebookBox")->GetRewardByIndex(0)->ProductID(),
              "KorrinRing");
}

TEST_F(PrizeBoxes, ABoxWithACharacterThatThePlayerOwnsIsReplacedByItsBackup) {
    Start();
    const auto open = [] {
        PlayerStateWriter writer("Open");
        Vendor::RewardContent(Vendor::RewardContext("CharacterUmbrikBox"), writer, nullptr, "Test");
    };
    EXPECT_EQ(PrizeManager::ProductIdToPrizeText("CharacterUmbrikBox"), "安布里");
    open();
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Umbrik));

    EXPECT_EQ(PrizeManager::ProductIdToPrizeTextIdentifier("characterumbrikbox"),
              LanguageStringIdentifier::LABEL_GOLD_PRIZE);
    EXPECT_EQ(PrizeManager::ProductIdToPrizeImage("CharacterUmbrikBox"),
              PrizeManager::ProductIdToPrizeImage("GoldBox"));
    Random::Queue({0});
    open();
    EXPECT_EQ(Profile().Rings, 1500);
    EXPECT_EQ(PrizeManager::ProductIdToPrizeTextIdentifier("GoldRing"), LanguageStringIdentifier::None);
}

// --- Opening ---

TEST_F(PrizeBoxes, ADrawOnABoundaryGivesTheLaterContents) {
    StartWith(
        Box("m_productId='GoldBox'", Contents(3, {{"GoldRing", 1}}) + Contents(1, {{"KorrinRing", 1}})));
    const PrizeBox& box = *PrizeBoxManager::GetPrizeBoxByName("GoldBox");
    for (const auto& [draw, product] :
         {std::pair{0.0f, "GoldRing"}, {0.74f, "GoldRing"}, {0.75f, "KorrinRing"}, {1.0f, "KorrinRing"}}) {
        Random::Queue({draw});
        EXPECT_EQ(box.GetRandomPrizeSet(true).at(0)->ProductID(), product) << draw;
    }
    EXPECT_EQ(box.GetRewardByIndex(1)->ProductID(), "KorrinRing");
    EXPECT_FALSE(box.GetRewardByIndex(2));
    EXPECT_FALSE(box.GetRewardByIndex(-1));
}

TEST_F(PrizeBoxes, TheStoreOpensBoxesWithinTheCallersTransaction) {
    StartWith(Box("m_productId='GoldBox'", Contents(1, {{"GoldRing", 100}, {"SilverBox", 1}})) +
              Box("m_productId='SilverBox'", Contents(1, {{"KorrinRing", 3}})));
    const auto transactions = [] {
        return PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
    };
    const std::size_t before = transactions();
    PlayerStateWriter writer("Claim");
    PrizeManager::AwardPrize("GoldBox", 2, false, writer);
    writer.Dispose();
    EXPECT_EQ(Profile().Rings, 200);
    EXPECT_EQ(Profile().KorrinRings(), 6);
    EXPECT_EQ(Log(),
              "2 GoldBox|100 GoldRing|1 SilverBox|3 KorrinRing|100 GoldRing|1 SilverBox|3 KorrinRing|");
    EXPECT_EQ(transactions(), before + 1);
}

TEST_F(PrizeBoxes, WithoutTheSpriteFeatureABoxDrawsAgainUntilThereIsNoSprite) {
    StartWith(Box("m_productId='GoldBox'", Contents(99, {{"Sprite", 1}}) + Contents(1, {{"GoldRing", 5}})) +
              Box("m_productId='SpriteBox'", Contents(1, {{"GoldRing", 5}, {"Sprite", 1}})));
    const PrizeBox& mixed = *PrizeBoxManager::GetPrizeBoxByName("GoldBox");
    Random::Queue({0, 0.5f, 1});
    EXPECT_EQ(mixed.GetRandomPrizeSet(false).at(0)->ProductID(), "GoldRing");
    EXPECT_TRUE(PrizeBoxManager::GetPrizeBoxByName("SpriteBox")->GetRandomPrizeSet(false).empty());
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{"Could not find a valid product (maybe they all contained sprites?)"});
}

TEST_F(PrizeBoxes, WithPopUpsEachSpriteIsRevealedBeforeTheNextPrizeIsGiven) {
    StartWith(Box("m_productId='SpriteBox'", Contents(1, {{"Sprite", 1}, {"GoldRing", 5}})));
    PlayerStateWriter writer("Open");
    writer.PlayerState.SetXP(ProgressLadderManager::GetMaxXP()); // companions are open
    PrizeBoxManager::AwardPrizeBox("SpriteBox", writer, 2, true);
    writer.Dispose();
    for (const int opened : {1, 2}) {
        WaitForPages();
        RunUntil([] { return IsVisible("close"); });
        EXPECT_EQ(SpriteInventory::GetNumSprites(), opened);
        EXPECT_EQ(Profile().Rings, 5 * opened);
        RunFor(0.5);
        Tap("close");
    }
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 2);
}

TEST_F(PrizeBoxes, TheLogHasTheHoursOfAMembershipAndNoUnknownProduct) {
    Start();
    PlayerStateWriter writer("Prizes");
    PrizeManager::AwardPrizeType("GoldRing", 250, writer, true);
    PrizeManager::AwardPrizeType("VIPModePaid", 1, writer, true);
    PrizeManager::AwardPrizeType("Moon", 1, writer, true);
    EXPECT_EQ(Log(), "250 GoldRing|168 VIPModePaid|");
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"AwardPrizeType - product Moon not found!"});
}

} // namespace
