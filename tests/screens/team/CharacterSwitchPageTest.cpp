#include "screens/team/CharacterSwitchPage.h"

#include "content/scoring/StageScoreMultiplier.h"
#include "core/events/PQEventDispatch.h"
#include "platform/input/Input.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "platform/world/Camera.h"
#include "runner/character/CharacterLoader.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/SwapTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class SwitchPage : public SwapTest {
protected:
    SwitchPage() { SetFrameRate(30); }

    void WaitForChoice() {
        RunUntil([] { return Page().IsShowing(); }, 60);
    }

    static CharacterSwitchPage& Page() { return *Scenes::FindFirst<CharacterSwitchPage>(); }
    static Courier RunnerType() { return TheTeam().CurrentCharacterType(); }
    static bool IsOpen(OverlayPageIdentifier page) { return OverlaySystem::Instance()->IsOpen(page); }
    // The names on the visible cards, from left to right. Each card's member must stand above it.
    static std::string Cards() {
        std::string names;
        for (const std::string slot : {"0", "1", "2"}) {
            const Object& card = *Page().Owner().FindDescendant("lane" + slot);
            const Object& member = *Page().Owner().FindDescendant("member" + slot);
            EXPECT_EQ(member.IsActive(), card.IsActive()) << slot;
            if (!card.IsActive()) continue;
            EXPECT_EQ(member.LocalPosition().x, card.LocalPosition().x) << slot;
            names += (names.empty() ? "" : "|") + card.FindDescendant("title")->Get<Text>()->text;
        }
        return names;
    }
};

TEST_F(SwitchPage, ATappedCardChoosesItsRunnerOnceAndTheHudReturns) {
    StartWithTeam(Fenlo, Velko, Pella);
    WaitForChoice();
    EXPECT_EQ(Cards(), "芬洛|维可|佩拉");
    EXPECT_NE(ScreenText().find(Format("|{0:N0}|", Score().GetCharacterScore(Velko))), std::string::npos);
    Tap("lane2");
    Tap("lane0");
    Input::PressKey(Key::Left);
    RunFor(0.6);
    EXPECT_TRUE(IsVisible("fan"));
    EXPECT_FALSE(IsVisible("lane1"));
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Pella);
    EXPECT_EQ(GetStat(Stat::SwappedCharacters_Run), 1);
    EXPECT_TRUE(Page().IsHidden());
    EXPECT_TRUE(IsOpen(OverlayPageIdentifier::ingameHUD));

    WaitForChoice();
    EXPECT_EQ(Cards(), "芬洛|佩拉|维可");
    Input::PressKey(Key::Left);
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Fenlo);

    Runner().KillPlayer();
    WaitForResults();
    for (const char* gear : {"satchel", "fan", "fourBlades"}) EXPECT_TRUE(IsVisible(gear)) << gear;
}

TEST_F(SwitchPage, OnlyTakesInputOnceItHasStoodStillAndThenUntilItsTimeIsUp) {
    StartWithTeam(Fenlo, Velko, Pella);
    RunUntil([] { return IsOpen(OverlayPageIdentifier::ingame_switch); }, 60);
    RunFor(0.3);
    const Object& card = *Page().Owner().FindDescendant("lane0");
    EXPECT_EQ(card.LocalScale().x, 0) << "a card that does not answer yet would look broken";
    for (const Key key : {Key::Left, Key::Space}) {
        Input::PressKey(key);
        Tap("lane0");
        Swipe(Direction::Left);
    }
    EXPECT_EQ(TheTeam().SelectedSlot(), Team::UnselectedIndex);
    WaitForChoice();
    EXPECT_EQ(card.LocalScale().x, 1);
    EXPECT_GT(Page().TimeLeftFraction(), 0.98f) << "the time begins when the cards are in sight";
    RunUntil([] { return Page().WholeSecondsLeft() == 1; });
    RunFor(0.5);
    Tap("lane2");
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Pella);
}

TEST_F(SwitchPage, ARightHandPartnerIsOfferedOnTheLeft) {
    StartWithTeam(None, Velko, Brakka);
    WaitForChoice();
    EXPECT_EQ(Cards(), "布拉卡|维可");
    Tap("disc"); // on the partner's head
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Brakka);

    WaitForChoice();
    EXPECT_EQ(Cards(), "维可|布拉卡");
    Input::PressKey(Key::Right);
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Brakka);
}

TEST_F(SwitchPage, HasAPictureForEachBonusOfTheNextStage) {
    StartWithTeam(Fenlo, Velko, Pella);
    WaitForChoice();
    std::set<std::string> bonuses;
    for (int draw = 0; draw < 40; ++draw) {
        PQEventDispatch::GenerateEvent(EventNames::EnterTunnel); // draws another one
        RunFrame();
        std::string shown;
        for (const auto& picture : Page().Owner().FindDescendant("stageBonusPicture")->Children())
            if (picture->IsActive()) shown += picture->Name();
        EXPECT_EQ(shown, EnumName(StageScoreMultiplier::Instance()->GetNextCriteriaStringIdentifier()));
        bonuses.insert(shown);
    }
    EXPECT_EQ(bonuses.size(), 4u);
}

TEST_F(SwitchPage, CoversEveryWindowShapeWhenTheCameraTurnsOff) {
    StartWithTeam(Fenlo, Velko, Pella);
    WaitFor(SwapState::Selecting);
    RunUntil([] { return !IsCameraOn(); });
    // A plain colour behind the page shows through any gap.
    Camera& camera = *CameraController::FindMainCamera();
    camera.SetEnabled(true);
    camera.layers = 0;
    camera.clear = Camera::Clear::Color;
    for (const glm::ivec2 size : {glm::ivec2(180, 320), {140, 400}, {480, 180}}) {
        Screen::Set(size);
        camera.background = Color::Rgb(0x000000);
        const Pixels onBlack = Photograph();
        camera.background = Color::Rgb(0xFFFFFF);
        EXPECT_TRUE(Photograph().Data == onBlack.Data) << size.x << " x " << size.y;
    }
}

TEST_F(SwitchPage, AFixedLineUpOfTwoOffersTwoCardsAndTheTimeOutKeepsTheRunner) {
    PrepareTeam(Fenlo, Velko, Pella);
    Tap("start");
    WaitForPages();
    CharacterLoader::SetSpecialCharacterLineUp({Umbrik, Crocan, None});
    GameFlow::Instance()->GameStartSelected(RunType::FreeRun, nullptr);
    RunUntil([&] { return IsOpen(OverlayPageIdentifier::ingame_switch); }, 60);
    WaitForChoice();
    RunFor(9.5);
    EXPECT_EQ(Cards(), "安布里|克洛坎");
    EXPECT_EQ(Page().WholeSecondsLeft(), 1);
    Page().SelectCharacterInLane(2);
    EXPECT_EQ(TheTeam().SelectedSlot(), Team::UnselectedIndex);
    RunFor(0.7);
    EXPECT_EQ(TheTeam().SelectedSlot(), 1);
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Crocan);
    EXPECT_EQ(GetStat(Stat::SwappedCharacters_Run), 0);
}

TEST_F(SwitchPage, AChoiceWhileGameTimeStandsStillDoesNotHangTheSwap) {
    StartWithTeam(Fenlo, Velko, None);
    RunUntil([] { return IsOpen(OverlayPageIdentifier::ingame_switch); }, 60);
    PauseSystem::Instance()->ForceUnpauseCountdown();
    WaitForChoice();
    Tap("lane0");
    WaitFor(SwapState::None);
    EXPECT_EQ(RunnerType(), Fenlo);
}

} // namespace
