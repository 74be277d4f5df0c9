/*
 * Owns the game's engine and advances it together with the clocks, one frame at a time. The
 * waiting methods all come down to RunFrame(), which moves time, lets the server answer, passes on
 * the input and then runs the game. Each kind of restart destroys the engine with Stop() before
 * CreateGame() makes the next one. Settings and replaced files belong to the driver, so
 * CreateGame() can apply them to every new engine.
 */
#include "tests/GameDriver.h"

#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/drawing/Renderer.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/input/Input.h"
#include "platform/net/BlockingJobs.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "publisher/session/MarovoPlugin.h"
#include "standins/server/StandInServer.h"
#include "tests/FinishedTutorial.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <ctime>

using namespace Zephrun;

namespace {

constexpr const char* dailyBonusScene = "scenes/s_daily_login_bonuses.xml";

bool IsAnyPageChanging() {
    return MenuSystem::Instance()->IsTransitioning() || DialogSystem::Instance()->IsTransitioning() ||
           std::ranges::any_of(Scenes::FindAll<GuiPage>(), &GuiPage::IsTranstioning);
}

} // namespace

// Created by the first photograph, because most tests take none.
struct GameDriver::Graphics {
    // Members are built from top to bottom and destroyed in reverse, so the context exists for the
    // renderer's whole life.
    Offscreen Context{Screen::Size()};
    platform::Renderer Renderer;
};

GameDriver::GameDriver(std::uint64_t seed) : m_nextSeed(seed) {
    using namespace std::chrono;
    // The developer's own settings and time zone must not change the game.
    unsetenv("ZEPHRUN_SETTINGS");
    setenv("TZ", "UTC0", /*overwrite*/ 1);
    tzset();
    Files::SetDataFolder(m_dataFolder.Path());
    m_settings["standInServer.content"] = ""; // no gifts or friends
    m_settings["standInServer.events"] = "";
    m_serverTime = DateTime(2027y / March / 3, 12h, DateTime::Kind::Utc);
    CreateGame(m_serverTime, /*uptime*/ 1min);
    ReplaceData(dailyBonusScene, "<scene/>");
}

GameDriver::~GameDriver() {
    // The game quits while the data folder is still set, so what it saves then stays in the test's
    // folder.
    Stop();
    Files::SetDataFolder("");
}

void GameDriver::CreateGame(DateTime deviceTime, TimeSpan uptime) {
    m_game.emplace();
    // With a seed of 1, the first engine draws from 1 and the next from 2.
    Random::Seed(m_nextSeed++); // a restarted game must not repeat the identifiers that it drew before
    Time::SetWallClock(deviceTime);
    Time::SetUptime(uptime);
    Resources::AddFolder(m_replacedData.Path());
    for (const auto& [key, value] : m_settings) SettingsFile::Override(key, value);
}

void GameDriver::Launch(std::string_view scene) {
    if (!m_playsTutorial) {
        // The listener must exist before the player's state is created, so its host is made ahead
        // of the first scene and survives scene changes.
        Object& host = Object::Make("Finished tutorial");
        host.Add<FinishedTutorial>();
        Scenes::MakePersistent(host);
    }
    m_game->Launch(scene);
}

void GameDriver::Start() {
    Launch();
    RunUntil([] { return MarovoPlugin::Instance().IsInitFinish(); });
    WaitForPages();
}

void GameDriver::Restart() {
    const DateTime deviceTime = Time::UtcNow();
    const TimeSpan uptime = Time::Uptime();
    Stop();
    m_isHidden = false;
    CreateGame(deviceTime, uptime);
    Start();
}

void GameDriver::Reboot(TimeSpan timeOff) {
    // The device's clock and the server's move on, but the uptime begins again: two hours off from
    // noon give 14:00 and an uptime of one minute.
    const DateTime deviceTime = Time::UtcNow() + timeOff;
    Stop();
    m_isHidden = false;
    m_serverTime = m_serverTime + timeOff;
    CreateGame(deviceTime, /*uptime*/ std::chrono::minutes(1));
    Start();
}

void GameDriver::RestartAfterKill() {
    using std::filesystem::copy_options;
    const std::string folder = Files::DataFolder(); // a test may have moved the game to another device
    const TestFolder saved;
    // Stop() quits in the ordinary way, which may write to the folder. So the files are copied
    // first, and putting them back into the emptied folder undoes those writes, new files
    // included.
    std::filesystem::copy(folder, saved.Path(), copy_options::recursive);
    const DateTime deviceTime = Time::UtcNow();
    const TimeSpan uptime = Time::Uptime();
    Stop();
    for (const auto& entry : std::filesystem::directory_iterator(folder)) std::filesystem::remove_all(entry);
    std::filesystem::copy(saved.Path(), folder, copy_options::recursive);
    m_isHidden = false;
    CreateGame(deviceTime, uptime);
    Start();
}

void GameDriver::PassTime(TimeSpan time) {
    // All three clocks move by the same amount, so a device clock that a test has set wrong keeps
    // its distance from the server's.
    Time::SetWallClock(Time::UtcNow() + time);
    Time::SetUptime(Time::Uptime() + time);
    m_serverTime = m_serverTime + time;
}

void GameDriver::RunFrame() {
    PassTime(std::chrono::round<TimeSpan>(std::chrono::duration<double>(m_frameSeconds)));
    // Every answer of the server arrives in the next frame, so the network does not change the game's course.
    if (m_isServerImmediate) BlockingJobs::Get().Wait();
    if (StandInServer* const server = m_game->Server()) server->SetTime(m_serverTime);
    // The exchange hands a back press to one frame only, while the hidden state lasts until it is
    // changed.
    m_game->HandleInput(std::exchange(m_isBackPressed, false), m_isHidden);
    m_game->RunFrame(m_frameSeconds);
    AnswerReviveDialog();
}

void GameDriver::HoldKey(Direction direction) {
    const bool isLeft = direction == Direction::Left;
    Input::PressKey(isLeft ? Key::Left : Key::Right);
    Input::SetTilt(isLeft ? -1 : 1);
}

void GameDriver::ReleaseKey() { Input::SetTilt(0); }

void GameDriver::RunFor(double seconds) {
    // Half a second at 60 frames a second gives 30 frames. Rounding keeps a quotient just below 30
    // from losing one, and less than half a frame runs none.
    for (long frames = std::lround(seconds / m_frameSeconds); frames > 0; --frames) RunFrame();
}

void GameDriver::RunUntil(const std::function<bool()>& condition, double timeout,
                          std::source_location caller) {
    const double end = Time::Real() + timeout;
    // The condition is checked before the first frame, so one that already holds runs none.
    while (!condition()) {
        if (Time::Real() >= end) {
            throw Error(Format("{0}:{1}: still waiting after {2} s. The screen shows: {3}",
                               caller.file_name(), static_cast<int>(caller.line()), timeout, ScreenText()));
        }
        RunFrame();
    }
}

void GameDriver::WaitForPages(std::source_location caller) {
    // A few frames may pass between the end of one transition and the start of the next.
    int quietFrames = 0;
    // Any change sets the count back to 0, and the fourth quiet check in a row ends the wait. Even
    // with still pages, three frames therefore run.
    RunUntil([&] { return (quietFrames = IsAnyPageChanging() ? 0 : quietFrames + 1) > 3; }, 10, caller);
}

void GameDriver::Back() {
    m_isBackPressed = true;
    RunFrame();
}

std::string GameDriver::ScreenText() {
    std::string all;
    for (const std::string& text : VisibleTexts()) all += text + "|";
    return all;
}

Pixels GameDriver::Photograph() {
    // The context keeps the size it was made with, so another screen size needs new graphics.
    if (m_graphics && m_graphics->Context.Size() != Screen::Size()) m_graphics.reset();
    if (!m_graphics) m_graphics = std::make_unique<Graphics>();
    return m_game->Photograph(m_graphics->Renderer);
}

void GameDriver::SetSetting(const std::string& key, const std::string& value) {
    m_settings[key] = value;
    SettingsFile::Override(key, value);
}

void GameDriver::OfferDailyBonus() {
    // Reads the original from the game's own data folder, because the constructor has put an empty
    // scene in front of it.
    ReplaceData(dailyBonusScene, *Files::ReadText((GameHost::FindData() / dailyBonusScene).string()));
}

void GameDriver::ReplaceData(const std::string& file, std::string_view content) {
    const std::filesystem::path path = m_replacedData / file;
    Files::MakeFolder(path.parent_path());
    Files::WriteWhole(path, content);
    Resources::AddFolder(m_replacedData.Path()); // lists the new file
}
