#pragma once

#include "platform/drawing/Color.h"
#include "ui/pages/MenuPage.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class Event;
class RankingPrizeBoxEntry;

// The page after a run. It supplies the run's figures to the layout, controls when the counters count, and
// chooses the next page. State that must survive a visit to another page is in ResultsRunState.
class ResultsPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    // The counters count at the first showing. After a return from the leaderboards they jump to their end.
    void ResetCounters();
    void StartCounters();
    void SkipCounters();

    void GotoNextScreen();
    void ShowFriendsLeaderboard();
    void WatchAdvertToDoubleRings();

    // --- Score ---

    // After an event run, this is the event's score.
    int64_t ScoreValue() const;
    int64_t ScoreValueFromDistance() const;
    int64_t ScoreValueFromEnemies() const;
    int64_t ScoreValueFromCombo() const;
    int64_t ScoreValueFromOthers() const;
    int64_t PreviousBestScore() const;
    // Both follow the score counter as it passes the previous best score.
    int64_t BestScoreDisplay() const { return std::max(PreviousBestScore(), ScoreCounterValue); }
    bool IsNewBestScore() const { return IsFreeRun() && ScoreCounterValue > PreviousBestScore(); }
    std::string DistanceValueAsString() const;

    // The layout binds the score counter's output to this.
    int64_t ScoreCounterValue = 0;

    // --- Multiplier ---

    bool MultiplierNeeded() const;
    float GlobalMultiplier() const;
    std::string GlobalMultiplierAsPercentageString() const;
    bool HasLevelMultiplier() const; // the first levels add nothing
    std::string GlobalMultiplierAsMultiplier() const;
    // Includes the companion's bonus, like the multiplier that the run's display shows.
    std::string RunMultiplierAsString() const;
    int32_t PlayerLevel() const;
    std::string PlayerLevelAsString() const;

    // --- Rings ---

    // The balance after and before the run.
    int32_t RingsValue() const;
    int32_t PreviousRingsValue() const;
    int32_t RingsBankedValue() const;
    int32_t KRRThisRun() const;
    bool DidCollectRings() const;
    bool CanWatchAdvertToDoubleRings() const;

    // --- Companion sprites ---

    bool IsMultiplierSpriteUsed() const { return m_multiplierSprite.IsUsed; }
    std::shared_ptr<platform::Picture> SpriteMultiplierImage() const { return m_multiplierSprite.Image; }
    platform::Color SpriteMultiplierColor() const { return m_multiplierSprite.Tint; }
    float SpriteMultiplierValue() const { return m_multiplierSprite.Factor; }
    std::string SpriteMultiplierValueAsPercentageString() const { return m_multiplierSprite.Percentage(); }

    bool IsRingsSpriteUsed() const { return m_ringsSprite.IsUsed; }
    std::shared_ptr<platform::Picture> SpriteRingsImage() const { return m_ringsSprite.Image; }
    platform::Color SpriteRingsColor() const { return m_ringsSprite.Tint; }
    float SpriteRingsValue() const { return m_ringsSprite.Factor; }
    std::string SpriteRingsValueAsPercentageString() const { return m_ringsSprite.Percentage(); }
    // The layout shows this form, because the percentage reads "+200%" for twice the rings.
    std::string SpriteRingsValueAsMultiplier() const;

    // --- Live event; the texts are empty after a free run ---

    bool IsFreeRun() const { return !m_theEvent; }
    std::string EventTitle() const;
    std::string EventInfo() const;
    std::string EventGoal() const;
    // What this run has scored. ScoreValue() is the best or the sum of the runs that count.
    int64_t EventRunScore() const;
    std::shared_ptr<platform::Picture> EventImage() const;
    bool HasEventProgress() const; // the event has progress rewards
    float EventProgress() const;   // 0 to 1
    std::string EventProgressAsString() const;
    // The player's rank with this run, from 1. 0 if the event has no ranking.
    int32_t EventRank() const;
    bool HasEventRank() const { return EventRank() > 0; }
    bool HasRisenInEvent() const;

protected:
    void OnFrame() override;

private:
    // A copy of what the page shows of a sprite, because the run's sprites are unloaded while it is open.
    struct SpriteBonus {
        std::string Percentage() const;

        bool IsUsed = false;
        std::shared_ptr<platform::Picture> Image;
        platform::Color Tint{0, 0, 0, 1};
        float Factor = 0;
    };

    template <class Behaviour, class Getter>
    static SpriteBonus FindSpriteBonus(Getter factor);
    void PlaceEventObjects();
    void ShowPrizeOfRank(int32_t rank) const;
    MenuPageIdentifier ChooseNextPage() const;

    EventList m_onFreeRunScores;
    EventList m_onEventScores;
    EventList m_onResetCounters;
    EventList m_onStartCounters;
    EventList m_onNextClicked;
    EventList m_onDoubleRings;
    std::vector<Ref<Object>> m_eventMovingObjects; // moved up after an event run
    float m_eventVerticalMovingAmount = 0;
    Ref<RankingPrizeBoxEntry> m_rankPrize; // what the player's rank earns in a ranking event

    float m_appliedEventOffset = 0;
    std::shared_ptr<Event> m_theEvent; // null after a free run
    int32_t m_rankOfPrize = -1;        // the rank for which m_rankPrize was set up
    SpriteBonus m_multiplierSprite;
    SpriteBonus m_ringsSprite;
};

} // namespace Zephrun
