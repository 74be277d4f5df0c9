#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

class Mission;
class PlayerStateWriter;

// A long-term goal. It listens for the event of its type and then computes its progress from the profile's
// statistics; AchievementsManager stores it. The progress is saved under the object's name, so that name must
// never change and must contain neither "." nor "]".
class Achievement : public Component {
    REFLECTED
public:
    enum class AchievementType : int32_t {
        UnlockCharacter = 0,
        UpgradeCharacter = 1,
        UnlockSprite = 2, // unlocks a companion's slot
        EvolveSprite = 3,
        PlayEvent = 4,
        IncreaseRanking = 5,
        ReachRankingLevel = 6,
        ReachXPLevel = 7,
        CompleteMission = 8,
        SwapCharacter = 9
    };

    AchievementType AType() const { return m_Type; }
    int32_t Target() const { return m_NumericalTarget; }
    bool Partial() const { return m_Partial; }
    bool Maximum() const { return m_Maximum; }
    // The identifier for the platform's social service.
    const std::string& AchievementID() const { return m_AchievementID_Google; }

    std::string Title() const;
    std::string Info() const;
    const std::shared_ptr<Picture>& Image() const { return m_Image; }
    void SetTitleStringId(LanguageStringIdentifier identifier) { m_titleStringId = identifier; }
    void SetInfoStringId(LanguageStringIdentifier identifier) { m_infoStringId = identifier; }

    // The stored percentage.
    float Progress() const;
    bool Unlocked() const { return Progress() >= 100; }

    // Holds a new percentage until the manager stores it.
    void AwardAchievement(float percentComplete);
    // Returns the percentage that is waiting, if there is one.
    std::optional<float> PendingCompletion() const {
        return m_dirty ? std::optional(m_pendingCompletion) : std::nullopt;
    }
    void ClearPendingCompletion();

protected:
    void OnStart() override;

private:
    void Event_OnUnlockCharacter(PlayerStateWriter&) { Recalculate(); }
    void Event_OnUpgradeCharacter() { Recalculate(); }
    void Event_OnUnlockSprite() { Recalculate(); }
    void Event_OnEvolveSprite() { Recalculate(); }
    void Event_OnEventCompleted() { Recalculate(); }
    void Event_EventPlayerRankChanged() { Recalculate(); }
    void Event_OnIncreaseXPLevel() { Recalculate(); }
    void Event_OnMissionCompleted(Mission&) { Recalculate(); }
    void Event_EndTeamSwap() { Recalculate(); }

    void Recalculate();
    // Returns nothing if the stored progress is to stay as it is.
    std::optional<float> CalculateProgress() const;

    LanguageStringIdentifier m_titleStringId{};
    LanguageStringIdentifier m_infoStringId{};
    AchievementType m_Type = AchievementType::UnlockCharacter;
    std::string m_AchievementID;
    std::string m_AchievementID_Google;
    int32_t m_NumericalTarget = 1;
    bool m_Partial = false; // EvolveSprite: the first evolution is enough
    bool m_Maximum = false; // PlayEvent: the target is every kind of event
    std::shared_ptr<Picture> m_Image;

    bool m_dirty = false;
    float m_pendingCompletion = 0;
};

} // namespace Zephrun
