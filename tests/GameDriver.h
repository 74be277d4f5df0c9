#pragma once

#include "app/GameHost.h"
#include "shell/CharacterDefines.h"
#include "shell/SpriteDefines.h"
#include "tests/ErrorLog.h"
#include "tests/TestFolder.h"
#include "tests/TouchDriver.h"

#include <functional>
#include <source_location>

namespace Zephrun {
class Event;
class SpriteInstance;
} // namespace Zephrun

// Plays the whole game without a window, on the engine that the program uses and in a fresh data folder. The
// same seed and input give the same game. Tests derive from GameTest; benchmarks use this class directly.
// The clock starts at noon on 3 March 2027, in the time zone UTC. A call that cannot do what it was asked
// throws.
class GameDriver : public TouchDriver {
public:
    explicit GameDriver(std::uint64_t seed = 1);
    virtual ~GameDriver();

    // Starts the game and runs it until its first page takes touches.
    void Start();
    // Only requests the scene, for tests of the start-up itself and of scenes that run on their own.
    void Launch(std::string_view scene = Zephrun::GameHost::FirstScene);
    // Quits like a player, then starts a new engine on the same data folder, settings and clocks.
    void Restart();
    // The same after the machine was off for this time.
    void Reboot(platform::TimeSpan timeOff);
    // Like Restart(), but the process was killed: what the game would only have saved later is lost.
    void RestartAfterKill();

    // Taps from the splash, the landing page or the results into a run, and returns when its intro is over.
    void StartRun();
    // The same, but returns when the game begins to prepare the run.
    void BeginRun();
    // Starts a run of this live event, which the controller need not list, and returns when the runner can be
    // steered. It costs no tickets. See EventFixtures.h.
    void StartEventRun(const std::shared_ptr<Zephrun::Event>& event);
    // Replaces the sections of the main track by one with these <segment> elements. It then repeats after the
    // two plain segments of the start, so it first begins at z = 60. Call this before Start().
    void SetRoad(std::string_view segments);
    // Replaces the speed ladder by one constant speed. Call this after Start().
    static void SetRunSpeed(float speed);
    // Puts these characters into the profile's slots. Call this between Start() and StartRun().
    using Courier = Zephrun::CharacterDefines::Type;
    static void SetTeam(Courier left, Courier middle, Courier right);
    // Gives the player the catalogue's sprite of this name and equips it in the first free slot. Slots 0, 1
    // and 2 fly right, left and centre. Call this between Start() and StartRun().
    using SpriteType = Zephrun::SpriteDefines::SpriteType;
    static std::shared_ptr<Zephrun::SpriteInstance>
    EquipSprite(std::string_view name, SpriteType type = SpriteType::Durable, int level = 0);
    // Three runners, and three companions at their top level.
    static void SetFullTeam();
    // Makes a junction due after each such time of running. Call this between Start() and StartRun().
    static void SetJunctionInterval(float seconds);

    // What the driver does when a death opens the revive page. `Pay` gives up when the premium rings run out or
    // the runner cannot be revived again, and with `Leave` the test has to answer itself.
    enum class ReviveChoice { GiveUp, Pay, Leave };
    void SetReviveChoice(ReviveChoice choice) { m_reviveChoice = choice; }
    static void SetPremiumRings(int count);

    void RunFrame() override;
    void RunFor(double seconds);
    // Lets this time pass without a frame, as while the device sleeps. Time::SetWallClock, in contrast, sets
    // the device's clock like a player does, and the server's stays right.
    void PassTime(platform::TimeSpan time);
    // Runs frames until the condition holds. Throws after `timeout` seconds of simulated time.
    void RunUntil(const std::function<bool()>& condition, double timeout = 30,
                  std::source_location caller = std::source_location::current());
    // Runs frames until no page is loading, opening or closing.
    void WaitForPages(std::source_location caller = std::source_location::current());

    // Presses the back key and runs one frame.
    void Back();
    // The same two gestures, for buttons and keys that open or close pages.
    void TapAndWait(std::string_view name, std::source_location caller = std::source_location::current()) {
        Tap(name);
        WaitForPages(caller);
    }
    void BackAndWait(std::source_location caller = std::source_location::current()) {
        Back();
        WaitForPages(caller);
    }
    // Presses the left or right arrow key and keeps it down, which swipes once and then tilts the device.
    // It releases the other key. Neither call runs a frame.
    void HoldKey(Direction direction);
    void ReleaseKey();
    // Hides or shows the window, which suspends or resumes the game in the next frame.
    void SetHidden(bool isHidden) { m_isHidden = isHidden; }

    // The visible texts from back to front, each followed by "|".
    static std::string ScreenText();
    static bool Shows(std::string_view texts) { return ScreenText().find(texts) != std::string::npos; }
    // Neither advances the game. A relative path starts at the project's root: Photograph("build/shop.png").
    platform::Pixels Photograph();
    void Photograph(const std::string& file) { Photograph().SavePng(file); }

    // Overrides a value of data/settings.xml, also after a restart.
    void SetSetting(const std::string& key, const std::string& value);
    // Puts a file in front of the game's `data` folder, also after a restart. Call it before the game
    // first loads that file, because assets are cached.
    void ReplaceData(const std::string& file, std::string_view content);
    // The default is 60.
    void SetFrameRate(int framesPerSecond) { m_frameSeconds = 1.0 / framesPerSecond; }

    // By default new players have finished the tutorial. Call this before Start() to begin with it.
    void PlayTutorial() { m_playsTutorial = true; }
    // By default there is no daily login bonus, because it would cover the landing page. Call this before
    // Start().
    void OfferDailyBonus();
    // By default the game server has no live events. Call this before Start(). For events of its own, a test
    // sets "standInServer.events" to the path of a file.
    void OfferEvents() { SetSetting("standInServer.events", "standins/events.xml"); }
    // By default each frame waits for the answers of the requests before it. Turn this off for a silent
    // server.
    void SetServerImmediate(bool isImmediate) { m_isServerImmediate = isImmediate; }

    // Where the game keeps its save.
    const TestFolder& DataFolder() const { return m_dataFolder; }
    platform::Engine& GameEngine() { return m_game->Engine(); }
    // Null if the settings name another game server.
    Zephrun::StandInServer* GameServer() { return m_game->Server(); }
    // Returns the errors that were logged since the last call. They then count as expected.
    std::vector<std::string> TakeErrors() { return m_errors.Take(); }

protected:
    // Quits the game and destroys its engine.
    void Stop() { m_game.reset(); }

private:
    struct Graphics;

    platform::Touches& TouchTarget() override { return m_game->TouchTarget(); }
    void CreateGame(platform::DateTime deviceTime, platform::TimeSpan uptime);
    void WaitForEndOfIntro();
    void AnswerReviveDialog();

    ErrorLog m_errors;
    const TestFolder m_dataFolder;
    const TestFolder m_replacedData;
    std::map<std::string, std::string> m_settings;
    std::uint64_t m_nextSeed;
    platform::DateTime m_serverTime;
    double m_frameSeconds = 1.0 / 60;
    bool m_isBackPressed = false;
    bool m_isHidden = false;
    bool m_isServerImmediate = true;
    bool m_playsTutorial = false;
    ReviveChoice m_reviveChoice = ReviveChoice::GiveUp;
    std::unique_ptr<Graphics> m_graphics;
    std::optional<Zephrun::GameHost> m_game;
};
