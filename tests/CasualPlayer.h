#pragma once

#include "tests/Autopilot.h"

#include <random>

// Plays the game like a person who has just installed it. During a run it goes after prizes and missions, and
// now and then it looks away or swipes at random, less often with practice. Between runs it claims its
// prizes, buys runners, upgrades them with gold rings, sends companions along and sells those without a
// place. It acts only through touches, and throws when it finds no way on.
//
//     Start();
//     CasualPlayer player(*this);
//     for (int run = 0; run < 5; ++run) player.PlayRun();
class CasualPlayer {
public:
    explicit CasualPlayer(GameDriver& game, unsigned seed = 1);

    // With 2, the player makes half as many mistakes.
    void SetSkill(double skill) { m_skill = skill; }

    // From any menu page, claims the prizes and spends what the player has.
    void SpendPossessions();
    // From any menu page, spends what the player has, plays one run and leaves its results for the landing
    // page.
    void PlayRun();
    // The same, with a run of a live event. They take turns. Returns false if the next one cannot be played
    // now.
    bool PlayEventRun();
    // The same, with a run of this event. It costs no ticket, and the server does not hear of it.
    void PlayRunOf(const std::shared_ptr<Zephrun::Event>& event);
    // Plays until the results show. The runner must be ready.
    void FinishRun();
    // Leaves the results or any other menu page, and claims the prizes that are shown on the way.
    void GoToLandingPage();
    // Claims all prizes in the inbox. Call this on the landing page.
    void ClaimInbox();

    int Runs() const { return m_runs; }
    // How long the last run took, in seconds.
    double RunTime() const { return m_runTime; }

private:
    // --- The run ---
    void MakeMistake();
    void DashWhenCharged();
    // Jumps, rolls or changes lanes if a current mission or the live event asks for it.
    void WorkOnGoals();

    // --- The menus ---
    // Presses the button that leads on from the current dialog or page.
    void Continue();
    void AnswerDialogs();
    void Press(std::string_view button, double secondsOfThought = 0.7);
    void OpenSpriteDrop();
    // Equips and decides what a current mission asks for.
    void PrepareForMissions();
    // Makes room for the newest ones.
    void SellCompanions();
    void EquipCompanions();
    void BuyRunner();
    void UpgradeRunners();
    void UpgradeCompanion();

    double Draw(double from, double to) { return std::uniform_real_distribution(from, to)(m_random); }

    GameDriver& m_game;
    Autopilot m_autopilot;
    std::mt19937 m_random;
    double m_skill = 1;
    bool m_paysForRevives = false;
    double m_nextGoalMove = 0; // in real time
    std::size_t m_nextEvent = 0;
    int m_runs = 0;
    double m_runTime = 0;
};
