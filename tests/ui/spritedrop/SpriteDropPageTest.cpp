#include "content/sprites/SpriteDatabase.h"
#include "platform/device/Preferences.h"
#include "platform/objects/Random.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/prizes/PrizeManager.h"
#include "profile/prizes/SpriteDropManager.h"
#include "shell/text/PQLanguage.h"
#include "tests/GameTest.h"
#include "ui/dialogs/SpriteDropDialog.h"
#include "ui/spritedrop/SpriteDropScreenController.h"
#include "ui/spritedrop/SpriteOddsList.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using namespace std::chrono_literals;

class SpriteDropPage : public GameTest {
protected:
    // The page asks the server for the time, and the daily bonus would then cover the landing page.
    SpriteDropPage() { ReplaceData("scenes/s_daily_login_bonuses.xml", "<scene/>"); }

    void OpenPage() {
        Tap("start");
        WaitForPages();
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_drop);
        WaitForPages();
    }
    void StartOnPage() {
        Start();
        OpenPage();
    }
    static SpriteDropScreenController& Page() {
        return static_cast<SpriteDropScreenController&>(*MenuSystem::Instance()->CurrentPage());
    }
    static const SpriteDropDialog& Reveal() {
        return static_cast<SpriteDropDialog&>(*DialogSystem::Instance()->CurrentPage());
    }
    static SpriteDropManager& Drop() { return *SpriteDropManager::Instance(); }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static std::string NameOf(const Sprite& sprite) {
        return PQLanguage::GetText(sprite.NameStringIdentifier);
    }
};

TEST_F(SpriteDropPage, TheDropBecomesReadyAndGivesTheSpriteThatItReveals) {
    StartOnPage();
    EXPECT_TRUE(Shows("06分5"));
    EXPECT_FALSE(IsVisible("open"));
    SetFrameRate(4);
    RunUntil([] { return IsVisible("open"); }, 430);
    SetFrameRate(60);
    RunFor(0.5);
    EXPECT_EQ(Profile().LocalInboxItems.size(), 1u);

    const SpriteInstance* prepared = Drop().AwardedSprite().get();
    Tap("open");
    const auto& transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions();
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_EQ(SpriteInventory::GetSprite(0), prepared);
    EXPECT_GT(Drop().GetTimeUntilNextSpriteDrop(), 6min);
    EXPECT_EQ(std::ranges::count(transactions, "SpriteDropOnPressOpenButton",
                                 &PlayerStateDataTransaction::m_transactionName),
              1);
    RunFor(0.1);
    EXPECT_FALSE(IsVisible("buy")) << "the next drop, before this one is revealed";
    RunFor(0.9);
    EXPECT_TRUE(Shows("获得" + NameOf(prepared->Parent()) + "！"));
    EXPECT_TRUE(Profile().LocalInboxItems.empty());

    Tap("close");
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    Restart();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteDropPage, TheInventoryLeadsToTheDropAndThenSelectsTheNewSprite) {
    Start();
    Tap("start");
    WaitForPages();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_select);
    WaitForPages();
    EXPECT_FALSE(IsVisible("dropBadge"));
    Drop().DecreaseSpriteDropTime(8min);
    RunFor(0.1);
    EXPECT_TRUE(IsVisible("dropBadge"));
    Tap("getSprites");
    WaitForPages();
    RunFor(0.5);
    Tap("open");
    RunFor(1.5);
    Tap("close");
    WaitForPages();
    RunFor(0.5);
    ASSERT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::sprite_select);
    EXPECT_TRUE(Shows(NameOf(SpriteInventory::GetSprite(0)->Parent()))) << ScreenText();
    EXPECT_FALSE(IsVisible("dropBadge"));
}

TEST_F(SpriteDropPage, AKillAfterTheGrantNeitherLosesNorDoublesIt) {
    StartOnPage();
    Drop().DecreaseSpriteDropTime(8min);
    RunFor(0.5);
    Tap("open");
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    RestartAfterKill();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_FALSE(Drop().IsSpriteDropReady());
}

TEST_F(SpriteDropPage, OpeningEarlyCostsThePriceOfTheCurrentStep) {
    StartOnPage();
    SetPremiumRings(20);
    int32_t balance = 20;
    int32_t sprites = 0;
    for (const auto& [elapsed, price] : {std::pair<TimeSpan, int32_t>{0s, 6}, {3min, 4}, {6min, 2}}) {
        Drop().DecreaseSpriteDropTime(elapsed);
        RunFor(0.1);
        EXPECT_TRUE(Shows(Format("|立即打开|{0}|", price))) << ScreenText();
        Tap("buy");
        EXPECT_EQ(Profile().KorrinRings(), balance -= price);
        EXPECT_EQ(SpriteInventory::GetNumSprites(), ++sprites);
        RunFor(1.2);
        Back();
        WaitForPages();
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_drop);
        WaitForPages();
    }
    EXPECT_TRUE(Shows("47/50"));
}

TEST_F(SpriteDropPage, ASecondTapOnTheReadyDropGivesNothing) {
    StartOnPage();
    Drop().DecreaseSpriteDropTime(8min);
    RunFor(0.1);
    Page().OnPressOpenButton();
    Page().OnPressOpenButton();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteDropPage, TheFiftiethEarlyOpeningEndsTheDayWhateverBecomesOfIt) {
    StartOnPage();
    Preferences::SetInt("CurCount", 49);
    Restart();
    OpenPage();
    EXPECT_TRUE(Shows("1/50"));
    Page().OnPressBuyButton(); // the player has no rings
    RunFrame();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
    EXPECT_TRUE(IsVisible("tomorrow"));
    EXPECT_FALSE(Shows("/50") || IsVisible("buy"));

    PassTime(24h);
    Restart();
    OpenPage();
    EXPECT_TRUE(Shows("50/50"));
}

TEST_F(SpriteDropPage, TheTutorialChoosesTheSpriteAndOpensTheDropAtOnce) {
    StartOnPage();
    {
        using enum FTUEManager::Phase;
        PlayerStateWriter writer("Starting the tutorial's second drop");
        FTUEManager::ActivatePhases(static_cast<int32_t>(FTUE_Sprite_Get_Second_Drop), writer);
    }
    RunFor(0.5);
    EXPECT_FALSE(IsVisible("countdown")) << "behind the button";
    Tap("open");
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_EQ(SpriteInventory::GetSprite(0)->Parent().Definition(),
              SpriteDatabase::GetCosumeableFTUESprite());
    WaitForPages();
    EXPECT_TRUE(Reveal().IsFromTutorial());
}

TEST_F(SpriteDropPage, AnotherDialogOverARevealHidesNoCompanion) {
    StartOnPage();
    SetPremiumRings(20);
    DialogSystem& dialogs = *DialogSystem::Instance();
    const auto give = [] {
        PlayerStateWriter writer("The test's prize");
        PrizeManager::AwardPrize("Sprite", 1, /*showPopup*/ true, writer);
        writer.Dispose();
    };
    give();
    WaitForPages();
    dialogs.ShowPage(DialogPageIdentifier::network);
    WaitForPages();
    give();
    Page().OnPressBuyButton();
    dialogs.CloseCurrentPage();
    WaitForPages();
    std::set<const SpriteInstance*> revealed;
    while (!dialogs.Empty()) {
        revealed.insert(Reveal().SpriteWon().get());
        dialogs.CloseCurrentPage();
        WaitForPages();
    }
    EXPECT_EQ(revealed.size(), 3u);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 3);
}

TEST_F(SpriteDropPage, TheCountdownsUseTheFormatOfTheirLargestUnit) {
    StartOnPage();
    const auto wait = [&](TimeSpan left) {
        Drop().DecreaseSpriteDropTime(Drop().GetTimeUntilNextSpriteDrop() - left - 500ms);
        RunFrame();
        return Page().NextSpriteTimeString() + "|" + Page().NextSpriteTimeStringVip();
    };
    EXPECT_EQ(wait(1h + 5min + 9s), "1小时05分09秒|1小时02分09秒");
    EXPECT_EQ(wait(3min + 59s), "03分59秒|59秒");
    EXPECT_EQ(wait(59s), "59秒|会员马上能领");
    EXPECT_EQ(wait(5s), "05秒|会员马上能领");
}

TEST_F(SpriteDropPage, BetweenTwoSecondsAFrameAllocatesNothing) {
    StartOnPage();
    RunFor(1);
    for (const TimeSpan elapsed : {0min, 8min}) {
        Drop().DecreaseSpriteDropTime(elapsed);
        RunFor(3);
        const std::string text = Page().NextSpriteTimeString();
        if (elapsed == 0min) RunUntil([&] { return Page().NextSpriteTimeString() != text; });
        EXPECT_EQ(CountAllocations(0.4), 0) << elapsed.count();
    }
}

// --- The odds ---

TEST_F(SpriteDropPage, TheListedOddsAreThoseOfTheDraw) {
    StartOnPage();
    constexpr int draws = 40000;
    std::map<std::string, int> drawn;
    std::map<int32_t, int> levels;
    int durable = 0;
    Random::Seed(7);
    for (int i = 0; i < draws; ++i) {
        const auto sprite = SpriteInventory::CreateRandomSpriteInstance();
        const bool isDurable = sprite->Type() == SpriteDefines::SpriteType::Durable;
        ++drawn[NameOf(sprite->Parent()) + (isDurable ? " 长明" : "")];
        if (isDurable) ++durable, ++levels[sprite->GetAbstractLevel()];
    }
    float total = 0;
    std::size_t listed = 0;
    for (const auto& [definition, share] : SpriteInventory::GetRandomSpriteChances()) {
        const bool isDurable = definition.Type == SpriteDefines::SpriteType::Durable;
        const std::string name = NameOf(*SpriteDatabase::GetSprite(definition));
        const float deviation = std::sqrt(share * (1 - share) / draws);
        EXPECT_NEAR(drawn[name + (isDurable ? " 长明" : "")] / float(draws), share, 4 * deviation) << name;
        total += share;
        ++listed;
    }
    EXPECT_NEAR(total, 1, 1e-5);
    EXPECT_EQ(drawn.size(), listed);
    const std::vector<float> levelShares = SpriteInventory::GetRandomDurableLevelChances();
    for (std::size_t level = 0; level < levelShares.size(); ++level)
        EXPECT_NEAR(levels[static_cast<int32_t>(level)] / float(durable), levelShares[level], 0.02) << level;

    Tap("odds");
    WaitForPages();
    const auto rows = Scenes::FindAll<SpriteOddsRow>();
    EXPECT_GE(rows.size(), listed);
    EXPECT_TRUE(Shows("长明|40.00%|")) << ScreenText();
    EXPECT_FALSE(Shows("100.00%")) << "the only level";
    EXPECT_TRUE(Shows(SpriteOddsRow::ToPercentage(SpriteInventory::GetRandomSpriteChances()[2].Share)));
    Back();
    WaitForPages();
    EXPECT_FALSE(IsVisible("durableChance"));
}

} // namespace
