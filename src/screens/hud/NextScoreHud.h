#pragma once

#include "core/Platform.h"

namespace platform {
class Animator;
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class EventLeaderboard;

// The content of the overlay "ingame_friend_score". During a run, it shows the next player on the friends'
// leaderboard whom the running score has not passed yet, and the points that are missing.
class NextScoreHud : public Component {
    REFLECTED
public:
    // The end of the closing animation calls this. Without the call, no second rival appears.
    void FinishedClosing();

    // False for a made-up rival.
    bool ShowFriendName() const { return m_showFriendName; }

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    static const EventLeaderboard* Leaderboard();
    static int64_t CurrentScore();
    // Returns an index of the leaderboard, or -1 if nobody is above the player.
    static int32_t GetNextScoreToBeatIndex();
    // Returns the index of the first boundary that is still to be announced.
    int32_t GetStartingIndexForNextScore(int64_t scoreDifference) const;
    void BeginChange();
    Routine ChangeScore();
    // The server's answer may arrive during the run and move or remove the shown row.
    void FindShownRival(const EventLeaderboard& leaderboard);
    void ShowName(const EventLeaderboard& leaderboard);

    Ref<Animator> m_hudAnimator; // with the triggers "open", "close" and "boundary"
    Ref<Image> m_friendImage;
    Ref<Text> m_friendScore;
    Ref<Text> m_friendScoreBoundary;
    Ref<Text> m_friendName;
    int32_t m_friendNameMaxLength = 10;
    float m_waitingTimeBetweenScores = 0.5f; // seconds
    std::vector<int64_t> m_aproachingScores; // the announced gaps, the largest first

    int32_t m_aproachingScoreIndex = -1;
    int32_t m_currentShownScoreIndex = -1;
    int64_t m_shownPlayerId = 0;
    bool m_changingScore = false; // from the start of the closing animation until the next rival opens
    bool m_showFriendName = false;
};

// Lets the clips of the animated object reach the HUD.
class NextScoreHudAnimHelper : public Component {
    REFLECTED
public:
    void FinishedClosing();

private:
    Ref<NextScoreHud> m_nextScoreHud;
};

} // namespace Zephrun
