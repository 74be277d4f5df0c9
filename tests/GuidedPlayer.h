#pragma once

#include "presentation/tutorial/FTUEManager.h"
#include "tests/GameDriver.h"
#include "ui/pages/PageIdentifiersFwd.h"

#include <set>

// Plays like a new player who lets the tutorial lead the way. On the pages it touches only what the hand
// points at, and in a run it makes the moves that the prompts ask for. While no tutorial is active it plays
// like a CasualPlayer, because the next one opens with a level of the XP ladder. The hand must not hide any
// words.
//
//     PlayTutorial();
//     Start();
//     GuidedPlayer(*this).PlayTo(FTUEManager::Phase::FTUE_Run_With_Sprite);
class GuidedPlayer {
public:
    using Phase = Zephrun::FTUEManager::Phase;

    explicit GuidedPlayer(GameDriver& game) : m_game(game) {}

    // Plays until this phase is complete, and stops at once, even during a run. Throws if there is no way on.
    void PlayTo(Phase phase);
    // Waits for the hand, and touches the place at which it points. Declines a dialog without a hand.
    void FollowHand();
    // Called once at each place, instead of touching what the hand points at.
    void SetInterrupt(std::function<void()> interrupt) { m_interrupt = std::move(interrupt); }

    // Whether the hand has pointed at something on this dialog.
    bool HasVisited(Zephrun::DialogPageIdentifier dialog) const;
    // The hands on the screen. There must never be more than one.
    static std::ptrdiff_t CountHands();

private:
    void PlayRun(Phase phase);

    GameDriver& m_game;
    std::function<void()> m_interrupt;
    std::set<std::string> m_visited;
    int m_steps = 0;
};
