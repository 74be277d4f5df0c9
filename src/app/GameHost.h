#pragma once

#include "platform/drawing/pictures/Pixels.h"
#include "platform/objects/Engine.h"

#include <filesystem>
#include <string_view>

namespace platform {
class Renderer;
class Touches;
} // namespace platform

namespace Zephrun {

class StandInServer;

// The engine, set up for this game: settings, data, modules and stand-ins. The program and the tests both run
// the game through this class, so a new module or stand-in is added here and nowhere else.
class GameHost {
public:
    static constexpr std::string_view FirstScene = "start";

    // Without a renderer the frames draw nothing. Without sound, clips play silently.
    explicit GameHost(platform::Renderer* renderer = nullptr, bool hasSound = false);
    // Quits the game, which saves, unless it has quit already.
    ~GameHost();

    // Searches the executable's folder and its ancestors for the project's `data` folder.
    static std::filesystem::path FindData();
    // Searches likewise for the build's folder `generated`, which holds the sounds.
    static std::filesystem::path FindGeneratedData();
    // Adds both folders to Resources. Only code that runs without a GameHost needs to call this.
    static void AddDataFolders();

    // Requests the scene. If it cannot be loaded, the next RunFrame throws.
    void Launch(std::string_view scene = FirstScene);

    // Where the caller reports touches between two frames: a system dialog's input while one is open,
    // otherwise the game's.
    platform::Touches& TouchTarget();
    // Call before each frame, after reporting touches. Handles the back key and the system dialog, and
    // suspends the game while a dialog is open or the window is hidden.
    void HandleInput(bool isBackPressed, bool isHidden);
    void RunFrame(double realSeconds);

    // Call this in every frame after the player has closed the window, and quit when it returns true. It ends
    // a run and waits briefly for its upload.
    static bool IsReadyToQuit();

    // Draws the current state without advancing the game. Waits until all pictures are at full resolution.
    platform::Pixels Photograph(platform::Renderer& renderer);

    platform::Engine& Engine() { return m_engine; }
    // The game server in this process. Null before Launch(), and if the settings name another server.
    StandInServer* Server() const { return m_server.get(); }

private:
    void StartServer();

    std::unique_ptr<StandInServer> m_server; // outlives the engine, whose requests it answers
    platform::Engine m_engine;
    bool m_hasLaunchFailed = false;
};

} // namespace Zephrun
