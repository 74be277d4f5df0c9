#pragma once

#include "platform/drawing/Color.h"
#include "shell/text/CachedNumbers.h"
#include "ui/pages/OverlayPage.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class DistanceRunLabel;
class GlobalMultiplierBehaviour;
class Mission;
class PlayerStateWriter;
class SpriteInstance;

// The overlay that stays over the track during a run. Its layout binds to the values below and animates in
// response to the event lists. When the run ends, it closes the other overlays of the run.
class GameplayHud : public OverlayPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void HideComplete() override;
    void ShowPreRunTip(bool show);
    void ShowDashPrompt();

    // --- The dash meter ---

    bool IsDashCharged() const;
    bool IsDashing() const;
    bool IsDashLit() const { return IsDashCharged() || IsDashing(); }

    // --- The score ---

    // The first read after the score has passed the previous best raises m_onHighscoreReached.
    int64_t CurrentScore();
    int32_t CurrentRings() const;
    // The premium rings of this run, less those that were already paid out and spent on revives.
    int32_t CurrentKorrinRings() const;

    // --- The multiplier ---

    const std::string& BaseGlobalMultiplier();
    // Includes the sprite, the turbo charger and the score doubler.
    const std::string& UpdatedGlobalMultiplier();
    float ScoreDoublerModeRemaining() const; // 0 to 1
    // These describe the sprite that UpdatedGlobalMultiplier has found.
    bool IsMultiplierSpriteUsed() const { return m_spriteInstance != nullptr; }
    std::shared_ptr<Picture> SpriteMultiplierImage() const;
    Color SpriteMultiplierColor() const;
    float SpriteMultiplierValue() const;
    const std::string& SpriteMultiplierValueAsPercentageString();

    // --- The live event ---

    // A ranking event has no progress rewards.
    bool ProgressEventIsActive() const;
    const std::string& CurrentEvent() const; // its title; empty without one
    int64_t CurrentEventScore() const;
    float CurrentEventProgress() const; // 0 to 1
    bool ShowsEventScore() const;
    bool ShowsEventCaption() const { return !ProgressEventIsActive(); }
    bool EventUsingSprite() const;
    bool EventScoreOverThousand() const;

    bool IsFirstGotoRun = false; // the next show is the first of a run, and shows the tip
    float DashFill = 0;          // 0 to 1
    // The texts of the latest completion notices.
    std::string MissionText;
    std::string EventHeaderText;
    std::string EventText;
    // Texts for debug overlays. The game itself leaves them empty.
    std::string Section;
    std::string Speed;
    std::string RunningTime;
    std::string DifficultyTime;
    std::string DifficultyTimeAtGenerationPoint;
    std::string Difficulty;
    std::string DifficultyAtGenerationPoint;
    std::string PlayerState;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_OnDashFilled() { m_onDashFilled.Raise(); }
    void Event_OnDashActivated();
    void Event_OnDashEnded() { m_onDashEnded.Raise(); }
    void Event_ShowMissionCompleted(Mission& mission);
    void Event_ShowEventCompleted(const std::string& headerText, const std::string& displayText);
    void Event_DoubleScoreModeStarted() { m_onDoubleScoreModeStart.Raise(); }
    void Event_DoubleScoreModeEnded() { m_onDoubleScoreModeEnd.Raise(); }

    Routine ShowPreRunTipForAWhile();

    EventList m_onDashFilled;
    EventList m_onDashRestoreFilledState; // the page is shown while the meter is full
    EventList m_onDashActivated;
    EventList m_onDashEnded; // also at the start and the end of a run
    EventList m_onMissionCompleted;
    EventList m_onEventCompleted;
    EventList m_onHighscoreReached;
    EventList m_onHideHighScoreBadge;
    EventList m_onDoubleScoreModeStart;
    EventList m_onDoubleScoreModeEnd;
    Ref<DistanceRunLabel> m_distanceLabel;

    CachedStringFormatInt m_distanceMetersFormatted{"{0}米"};
    CachedStringFormatInt m_distanceKilometersFormatted{"{0}千米"};
    CachedStringFormatFloat m_baseMultiplierString{"x{0:,}"};
    CachedStringFormatFloat m_updatedMultiplierString{"x{0:,}"};
    CachedStringFormatFloat m_spritePercentageString{"+{0:,}%"};

    // The multiplier sprite of this run.
    std::shared_ptr<SpriteInstance> m_spriteInstance;
    Ref<GlobalMultiplierBehaviour> m_globalMultiplierBehaviour;
    bool m_running = false;
    int32_t m_dashesWithPrompt = 0; // in this run
    bool m_highScoreReached = false;
    bool m_friendScorePendingToOpen = false; // it was hidden together with this page
};

} // namespace Zephrun
