#include "content/sprites/SpriteDefinition.h"
#include "platform/text/Parse.h"
#include "platform/window/SystemDialogs.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/FakeBrowser.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <random>

namespace {

using namespace Zephrun;

// Visits the menu pages and makes pairs of taps on random buttons there, up to half a second apart.
class QuickTaps : public GameTest {
protected:
    QuickTaps() : GameTest(GTEST_FLAG_GET(random_seed) + 1), m_random(GTEST_FLAG_GET(random_seed)) {}

    // A player of a high level, who can open every page.
    void OpenTheMenus() {
        OfferEvents();
        Start();
        FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
        TapAndWait("start");
        PlayerStateWriter writer("test");
        writer.PlayerState.AddXP(3000);
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(3000);
        writer.PlayerState.AddRings(100000);
    }

    // Without these visits, most taps would hit the shelves of the store.
    static constexpr std::array pages{MenuPageIdentifier::landing,         MenuPageIdentifier::events,
                                      MenuPageIdentifier::leaderboards,    MenuPageIdentifier::results,
                                      MenuPageIdentifier::inbox,           MenuPageIdentifier::sprite_select,
                                      MenuPageIdentifier::sprite_drop,     MenuPageIdentifier::progressLadder,
                                      MenuPageIdentifier::ringstore,       MenuPageIdentifier::achievements,
                                      MenuPageIdentifier::characterselect, MenuPageIdentifier::settings};

    void Visit(MenuPageIdentifier page) {
        DialogSystem::Instance()->CloseAllPagesAndRequests();
        MenuSystem::Instance()->MoveToPage(page);
        WaitForPages();
    }

    // Returns the names of what was pressed. Most players aim the second tap before they see what the first
    // one does.
    std::string TapTwice() {
        std::string pressed;
        std::vector<VisibleButton> buttons = VisibleButtons();
        for (const bool isSecond : {false, true}) {
            if (isSecond) {
                RunFor(Draw(0, 0.45));
                if (Draw(0, 1) < 0.3) buttons = VisibleButtons();
            }
            if (buttons.empty() || Draw(0, 1) < 0.15) {
                pressed += " Back";
                Back();
            } else {
                const VisibleButton& button = buttons[m_random() % buttons.size()];
                pressed += " " + button.Name;
                TapAt(button.Center);
            }
        }
        return pressed;
    }

    // Declines payments and leaves the splash and runs, so that the next taps are on a menu page again.
    void ReturnToTheMenus() {
        RunFor(0.1);
        while (platform::SystemDialogs::Get().Current()) {
            Tap("no");
            RunFor(0.1);
        }
        if (GameFlow::RunInitingOrInProgress()) {
            RunUntil(GameFlow::RunInProgress);
            RunFor(1);
            Team::RunningCharacter()->KillPlayer();
            RunUntil([] { return MenuSystem::Instance()->IsOpen(); });
        }
        WaitForPages();
        RunFor(0.3); // the menu bar fades
        if (MenuSystem::Instance()->CurrentPageID() != MenuPageIdentifier::splash) return;
        while (!DialogSystem::Instance()->Empty()) BackAndWait();
        TapAndWait("start");
    }

    template <class Identifier>
    static bool IsAnyPageWaiting(const PageStackSystem& stack) {
        return std::ranges::any_of(EnumerationOf<Identifier>().Members(), [&](const auto& member) {
            return stack.IsPageWaiting(static_cast<Identifier>(member.Value));
        });
    }

    static std::string PartsOfTheMenuBar() {
        std::string parts;
        for (const char* part :
             {"back", "rings", "korrinRings", "level", "inbox", "tickets", "korrinBalance"})
            parts += IsVisible(part) ? std::string(part) + " " : "";
        return parts;
    }

    // Enough for every price, and a companion that can evolve.
    static void MakeRich() {
        SetPremiumRings(5000);
        PlayerStateWriter writer("test");
        writer.PlayerState.AddRings(100000);
        if (SpriteInventory::GetNumSprites() < 8) {
            const auto penny = SpriteDefinition::Create(SpriteDefines::SpriteType::Durable, "penny");
            for (const int level : {2, 4, 8})
                SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(penny, level), writer);
        }
        writer.Dispose();
    }

    void TapSomeButton() {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        if (!buttons.empty()) TapAt(buttons[m_random() % buttons.size()].Center);
    }

    // What the last tap has cost: nothing, gold rings, premium rings or money.
    enum class Price { None, Gold, Premium, Money };
    Price TakePrice() {
        const PlayerState& profile = *PlayerState::Instance();
        const std::array before = std::exchange(m_rings, {profile.Rings, profile.KorrinRings()});
        const platform::SystemDialogs::Question* question = platform::SystemDialogs::Get().Current();
        if (question && question->Title != "广告") return Price::Money;
        if (m_rings[1] < before[1]) return Price::Premium;
        return m_rings[0] < before[0] ? Price::Gold : Price::None;
    }

    std::mt19937 m_random;
    double Draw(double from, double to) { return std::uniform_real_distribution(from, to)(m_random); }

private:
    std::array<int32_t, 2> m_rings{};
    FakeBrowser m_browser;
};

TEST_F(QuickTaps, LeaveNoPageWaitingAndTheRightMenuBar) {
    const char* minutes = std::getenv("ZEPHRUN_SOAK_MINUTES");
    const int pairs = minutes ? 60 * *ParseNumber<int>(minutes) : 60;
    OpenTheMenus();
    std::map<std::string, std::string> menuBars; // of each page
    for (int pair = 0; pair < pairs; ++pair) {
        if (pair % 4 == 0) Visit(pages[static_cast<std::size_t>(pair) / 4 % pages.size()]);
        const std::string page = MenuSystem::Instance()->CurrentPage()->Identifier();
        SCOPED_TRACE(page + TapTwice());
        ReturnToTheMenus();
        ASSERT_FALSE(IsAnyPageWaiting<MenuPageIdentifier>(*MenuSystem::Instance()));
        ASSERT_FALSE(IsAnyPageWaiting<DialogPageIdentifier>(*DialogSystem::Instance()));
        const std::string menuBar = PartsOfTheMenuBar();
        const std::string opened = MenuSystem::Instance()->CurrentPage()->Identifier();
        ASSERT_EQ(menuBar, menuBars.try_emplace(opened, menuBar).first->second) << opened;
        TakeErrors(); // an empty gift code is reported as one
    }
}

// The player goes on tapping at the same place, but slowly enough to hit whatever appears there.
TEST_F(QuickTaps, SteadyTapsPayNothingDearerThanTheFirst) {
    const char* minutes = std::getenv("ZEPHRUN_SOAK_MINUTES");
    const int rounds = minutes ? 10 * *ParseNumber<int>(minutes) : 10;
    OpenTheMenus();
    for (int round = 0; round < rounds; ++round) {
        MakeRich();
        Visit(pages[static_cast<std::size_t>(round) % pages.size()]);
        const std::string page = MenuSystem::Instance()->CurrentPage()->Identifier();
        for (int taps = static_cast<int>(Draw(0, 3)); taps > 0; --taps) {
            RunFor(0.7);
            TapSomeButton();
        }
        RunFor(3); // the first tap must count, also after a cancelled payment
        const std::vector<VisibleButton> buttons = VisibleButtons();
        if (!buttons.empty() && !platform::SystemDialogs::Get().Current()) {
            const VisibleButton& button = buttons[m_random() % buttons.size()];
            TakePrice();
            TapAt(button.Center);
            RunFor(0.7);
            const Price first = TakePrice();
            for (int tap = 0; tap < 7 && first != Price::Money; ++tap) {
                TapAt(button.Center);
                RunFor(0.7);
                EXPECT_LE(TakePrice(), first) << page << " " << button.Name;
            }
        }
        ReturnToTheMenus();
        TakeErrors();
    }
}

} // namespace
