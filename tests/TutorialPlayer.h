#pragma once

#include "tests/GameDriver.h"

#include <optional>

// Plays the gameplay tutorial like a new player who does exactly what the prompts ask for, and nothing else.
//
//     PlayTutorial();
//     Start();
//     StartRun();
//     TutorialPlayer(*this).Finish();
class TutorialPlayer {
public:
    using Direction = TouchDriver::Direction;

    explicit TutorialPlayer(GameDriver& game) : m_game(game) {}

    // What the player is asked for at the moment.
    static std::optional<Direction> AskedSwipe();
    static bool IsAskedToDash();
    static bool IsAsked() { return AskedSwipe() || IsAskedToDash(); }

    // Runs one frame, or the frames of the move that a prompt asks for.
    void Step();
    // Both throw if the condition does not hold after `timeout` seconds.
    void PlayUntil(const std::function<bool()>& condition, double timeout = 60);
    // Plays until the tutorial is complete.
    void Finish();

private:
    void Dash();

    GameDriver& m_game;
    double m_askedSince = -1; // in real time
};
