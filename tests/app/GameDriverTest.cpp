/*
 * Tests the driver that the other game tests stand on: that equal seeds and input give equal
 * games, that errors in the log fail a test, what survives a restart or a kill, and how taps,
 * swipes and photographs work. Some tests make a GameDriver of their own, others use the GameTest
 * fixture, and small components record or cause what a test needs to see.
 */
#include "platform/Errors.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/input/Input.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoSDKInit.h"
#include "tests/GameTest.h"
#include "ui/stacks/MenuSystem.h"

#include <gtest/gtest-spi.h>
#include <set>
#include <thread>

namespace {

using namespace Zephrun;

// Plays a little and describes the result: every object's place, every file, and the next random number.
std::string PlayAndDescribe(std::uint64_t seed, bool takesPhotograph) {
    GameDriver game(seed);
    // The save keeps the marker of the last upload, which depends on the server's secret random token.
    game.SetSetting("gameServer.host", "none");
    game.Start();
    // Taking a photograph must leave no trace in the result, which the test shows by comparing a
    // game with one to a game without.
    if (takesPhotograph) game.Photograph();
    game.Tap("start");
    game.WaitForPages();
    // The writer is a temporary and is gone at the end of the statement, so the restart finds the
    // change finished.
    PlayerStateWriter("Found on the road").PlayerState.AddRings(12);
    game.Restart();
    game.Swipe(GameDriver::Direction::Left);
    game.RunFor(1);

    // The random text comes from the game's generator, so the comparison also notices if one game
    // has drawn more numbers than the other.
    std::string state = Device::Id() + game.ScreenText() + Random::Guid();
    for (const Component* component : Scenes::FindAll<Component>()) {
        const glm::vec3 at = component->Owner().Position();
        state += Format("\n{0} {1} {2} {3}", component->Name(), at.x, at.y, at.z);
    }
    for (const std::string& file : Files::List(game.DataFolder().Path()))
        state += file + *Files::ReadWhole(game.DataFolder() / file);
    EXPECT_EQ(game.TakeErrors(), std::vector<std::string>{});
    return state;
}

TEST(GameDriver, TheSameSeedAndInputGiveTheSameGame) {
    const std::string first = PlayAndDescribe(7, false);
    // Compared inside EXPECT_TRUE, because EXPECT_EQ would print both descriptions, with all their
    // files, on a failure.
    EXPECT_TRUE(first == PlayAndDescribe(7, true));
    EXPECT_FALSE(first == PlayAndDescribe(8, false));
}

class FailsOnQuit : public Component {
    REFLECTED
protected:
    void OnQuitting() override { Console::LogError("the last error"); }
};
DESCRIBE(FailsOnQuit, Component)

TEST(GameDriver, AnyErrorLineFailsTheTest) {
    // A fixture without a body, so that the lambdas can create and destroy a test of their own and
    // have its failures caught.
    struct EmptyTest : GameTest {
        void TestBody() override {}
    };
    const auto failOnAThread = [] {
        const EmptyTest test;
        // The temporary thread is joined at the end of this statement, so the error is logged
        // while the test still exists.
        std::jthread([] { Console::LogError("a worker's error"); });
    };
    const auto failOnQuit = [] {
        const EmptyTest test;
        // The error comes when the game quits, which is when the test object is destroyed at the
        // end of the lambda.
        Object::Make("failing").Add<FailsOnQuit>();
    };
    // The macro wants exactly one failure with this text, and it sees those of its own thread. The
    // worker's error therefore has to be reported by the thread of the test.
    EXPECT_NONFATAL_FAILURE(failOnAThread(), "another thread");
    EXPECT_NONFATAL_FAILURE(failOnQuit(), "the last error");
}

TEST_F(GameTest, RestartKeepsTheProfileTheSettingsAndTheClock) {
    Start();
    const std::string player = MarovoSDKInit::Instance().Open_id;
    PlayerStateWriter("Found on the road").PlayerState.AddRings(1234);
    SetSetting("support.mail", "help@zephrun.example");
    const DateTime tomorrow = Time::UtcNow() + std::chrono::days(1);
    Time::SetWallClock(tomorrow);

    Restart();
    EXPECT_EQ(MarovoSDKInit::Instance().Open_id, player);
    EXPECT_EQ(PlayerState::Instance()->Rings, 1234);
    EXPECT_EQ(SettingsFile::Get("support.mail"), "help@zephrun.example");
    // The clock goes on from the time that was set, and has advanced since then by the real time
    // that the game counts.
    EXPECT_NEAR(std::chrono::duration<double>(Time::UtcNow() - tomorrow).count(), Time::Real(), 0.01);
}

class SavesOnQuit : public Component {
    REFLECTED
protected:
    // Writes to the folder that is in use at the time of quitting, so the file would show up on
    // the device under test.
    void OnQuitting() override { Files::WriteWhole(Files::DataFolder() + "/last save", "x"); }
};
DESCRIBE(SavesOnQuit, Component)

TEST_F(GameTest, AKilledGameSavesNothingOnAnyDevice) {
    // The folders are deleted at the end of this body, before the fixture is destroyed, so the
    // game has to be stopped here first.
    const TestFolder devices[2];
    for (const TestFolder& device : devices) {
        Files::SetDataFolder(device.Path());
        // Brings the game onto the new device before the component is added, as objects of the old
        // game would be lost.
        Restart();
        Object::Make("saving").Add<SavesOnQuit>();
        RestartAfterKill();
        EXPECT_FALSE(Files::Exists(device / "last save"));
    }
    Stop(); // the last folder is still in use
}

TEST(GameDriver, IgnoresTheTimeZoneOfTheComputer) {
    // In this notation the sign is reversed: -13 means 13 hours ahead of UTC. The zone is set
    // before the game exists, and the local time must still be the usual one.
    setenv("TZ", "NZST-13", /*overwrite*/ 1);
    tzset();
    const GameDriver game;
    EXPECT_EQ(Time::LocalNow().ToText("dd HH"), "03 12");
}

TEST_F(GameTest, TheLandingPageLeadsToANewPage) {
    // The page's title is a text that no other step needs, so finding it in front shows that this
    // page was opened.
    ReplaceData("scenes/pages/s_menu_ringstore.xml", R"(<page kind="Menu" id="ringstore" m_menuBar="Full">
                                                          <use template="menu/frame" title.text="{ACTION_NO}"/>
                                                        </page>)");
    Start();
    for (const char* button : {"start", "store"}) {
        Tap(button);
        WaitForPages();
    }
    EXPECT_EQ(VisibleTexts().front(), "取消");
    try {
        // The page on top covers the button. The error is expected to end with the names that can
        // be tapped instead.
        Tap("store");
        ADD_FAILURE() << "the covered page still takes taps";
    } catch (const Error& error) {
        EXPECT_TRUE(std::string_view(error.what()).ends_with("back rings korrinRings level inbox"))
            << error.what();
    }
}

TEST_F(GameTest, WhatCannotBeDoneThrows) {
    // Nothing has been started, so there is no such button.
    EXPECT_THROW(Tap("start"), Error);
    EXPECT_THROW(RunUntil([] { return false; }, 1), Error);
    Launch("no_such_scene");
    // Launch itself accepts the name, and the scene is missed in the next frame.
    EXPECT_THROW(RunFrame(), Error);
    // Takes the error out of the log as well, since an error left there would fail the test.
    EXPECT_EQ(TakeErrors().size(), 1u);
}

// Adds up how far the fingers have moved.
class MovementRecorder : public Component {
    REFLECTED
public:
    glm::vec2 m_total{0};

protected:
    void OnFrame() override {
        for (const Touch& touch : Input::Touches()) m_total += touch.Movement;
    }
};
DESCRIBE(MovementRecorder, Component)

TEST_F(GameTest, ASwipeReachesTheGameAsAMovingFinger) {
    MovementRecorder& recorder = Object::Make("recorder").Add<MovementRecorder>();
    using enum Direction;
    // The first pair spells out its type and the others follow it. Up is positive, so a swipe up
    // adds 180 to y.
    for (const auto& [direction, movement] :
         {std::pair(Left, glm::vec2(-180, 0)), {Right, {180, 0}}, {Up, {0, 180}}, {Down, {0, -180}}}) {
        Swipe(direction);
        // Sets the sum back to zero for the next direction while reading it.
        EXPECT_EQ(std::exchange(recorder.m_total, {}), movement);
        EXPECT_TRUE(Input::Touches().empty());
    }
}

TEST_F(GameTest, APhotographShowsTheCurrentPage) {
    Start();
    const Pixels splash = Photograph();
    // An empty picture would have very few different values.
    EXPECT_GT(std::set(splash.Data.begin(), splash.Data.end()).size(), 300u);
    // No frame runs between the two photographs, so they must be equal to the last pixel.
    EXPECT_TRUE(Photograph().Data == splash.Data);
    Tap("start");
    WaitForPages();
    EXPECT_FALSE(Photograph().Data == splash.Data);
    Photograph("build/landing.png");
}

} // namespace
