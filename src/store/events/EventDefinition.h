#pragma once

#include "profile/missions/MissionCriteria.h"
#include "shell/CharacterDefines.h"
#include "store/events/EventReward.h"

namespace Zephrun {

// The server's description of a live event: when it runs, what it costs, how it is scored and what it pays.
// The texts and names in it are as the server sent them, so they may be invalid.
class EventDefinition {
public:
    enum class Classification : int32_t {
        Progress = 0, // pays tiers for the score of all runs
        Ranking = 1,  // ranks the player on a leaderboard, and moves the league rank
        Daily = 2,
        Global = 3 // adds up the score of all players
    };
    enum class State : int32_t { Inactive = 0, Open = 1, Closed = 2 };
    using LineUp = std::array<CharacterDefines::Type, 3>; // from left to right

    void CreateFromServerData(const EventDef& serverData);
    void OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const;
    void OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix);

    bool IsValid() const { return m_eventId > 0; }
    int32_t EventId() const { return m_eventId; }
    Classification EventClassification() const { return m_classification; }
    bool IsOpen() const { return m_state == State::Open; }
    bool IsClosed() const { return m_state == State::Closed; }
    void CloseEvent() { m_state = State::Closed; }
    int32_t DisplaySlot() const { return m_displaySlot; } // in the list of events
    int32_t Cost() const { return m_cost; }               // tickets for each run
    int32_t RequiredXP() const { return m_requiredXP; }   // the level as the player sees it, from 1

    // --- The run ---

    // What a run's score counts. Null if the game does not know the server's criterion.
    const MissionCriteria* Criteria() const { return m_criteria ? &*m_criteria : nullptr; }
    // Only this character's part of a run counts. `None` means that every character's does.
    CharacterDefines::Type RequiredCharacter() const { return m_requiredCharacter; }
    // The team that the event prescribes. `None` leaves a slot free.
    const LineUp& SpecialLineUp() const { return m_specialLineUp; }
    bool HasSpecialLineUp() const { return m_specialLineUp[1] != CharacterDefines::Type::None; }

    // --- Times, in UTC ---

    DateTime StartTime() const { return m_startTime; }
    DateTime Expiry() const { return m_expiry; }
    TimeSpan Duration() const;
    TimeSpan TimeUntilStart() const; // negative after the start
    // A progress event that only lasts a few hours.
    bool IsMiniProgress() const;

    // --- Texts ---

    // Localised. Empty until the language tables are loaded.
    const std::string& Title() const;
    // As the server sent it: the name of a text, a text or nothing.
    const std::string& Info() const { return m_info; }
    // The localised template of the event's objective; {0} stands for the target.
    std::string InfoFormat() const;
    std::string Goal() const { return m_criteria ? m_criteria->GoalText() : std::string(); }
    const std::string& BannerImage() const { return m_bannerImage; } // the name of a picture

    // --- Rewards, by ascending threshold ---

    const EventRewards& ProgressRewards() const { return m_progressRewards; }
    const EventRewards& RankingRewards() const { return m_rankingRewards; }
    // The score of the last progress tier; 0 without tiers.
    int32_t Target() const { return m_progressRewards.empty() ? 0 : m_progressRewards.back().Threshold(); }
    static void SortRewards(EventRewards& rewards);
    static bool SpritesIncludedInRewards(const EventRewards& rewards);

    // --- Parameters ---
    // A missing one is an empty text, false or -1.

    const std::string& SpecialTheme() const { return GetRawParameter("theme"); }
    const std::string& SpecialZones() const { return GetRawParameter("zones"); } // separated by commas
    const std::string& SpecialBoss() const { return GetRawParameter("boss"); }
    const std::string& TimeLimit() const { return GetRawParameter("timelimit"); }
    // The name of a group of section templates.
    const std::string& Track() const { return GetRawParameter("track"); }
    // The event announces itself with a dialog. The content id names that dialog's content, and the priority
    // decides between several events.
    bool ShowInterstitial() const { return StringToBool(GetRawParameter("showinterstitial")); }
    const std::string& ContentId() const { return GetRawParameter("contentid"); }
    int32_t Priority() const { return StringToInt(GetRawParameter("priority")); }
    // The list of events does not show it.
    bool IsHiddenEvent() const { return StringToBool(GetRawParameter("hidden")); }
    // The names of the texts that explain the event to players who have not taken part.
    const std::string& TutorialStringTop() const { return GetRawParameter("tutorialstringtop"); }
    const std::string& TutorialStringBottom() const { return GetRawParameter("tutorialstringbottom"); }
    // The best run counts, and not the sum of all runs.
    bool UpdateScoreNotAdd() const { return m_updateScoreNotAdd; }
    const std::string& GetRawParameter(std::string_view key) const;

    static bool StringToBool(std::string_view text) { return text.find("true") != std::string_view::npos; }
    // Accepts a whole number in any notation, such as "1,200", "1e2" or "(5)" for -5. Returns -1 for others.
    static int32_t StringToInt(std::string_view text);

    // Plans the player's reminders of the event. The first parameter has no effect.
    void SetupNotifications(bool hasStarted, bool enteredEvent) const;

private:
    using Parameters = std::map<std::string, std::string, std::less<>>;

    void SetParameters(Parameters parameters);
    void BringIntoRange();

    Classification m_classification = Classification::Progress;
    CharacterDefines::Type m_requiredCharacter = CharacterDefines::Type::None;
    LineUp m_specialLineUp{};
    std::string m_title = "Event";
    std::string m_info = "Objective";
    std::string m_bannerImage;
    mutable std::string m_cachedTitle;
    int32_t m_cost = 1;
    int32_t m_eventId = -1;
    int32_t m_displaySlot = 0;
    int32_t m_requiredXP = 0;
    State m_state = State::Inactive;
    std::optional<MissionCriteria> m_criteria;
    EventRewards m_progressRewards;
    EventRewards m_rankingRewards;
    DateTime m_expiry;
    DateTime m_startTime;
    Parameters m_parameters;
    bool m_updateScoreNotAdd = false; // read in every frame of a run
};

} // namespace Zephrun
