#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

class Event;
class MenuPage;
class PQPropertyList;

// A rule for one dialog that the game opens by itself. The rule is tested when the player enters or leaves a
// menu page, or after the daily bonus. Its flags select the conditions that must hold. The profile remembers
// when the dialog was shown.
class InterstitialTriggerController : public Component {
    REFLECTED
public:
    enum class TriggerType : int32_t {
        OnceDaily = 1,
        TimeInterval = 2,
        NumberOfImpressions = 4,
        NumberOfRuns = 8,
        DateInterval = 16,
        EventActive = 32, // InterstitialTriggerManager has given permission, and the event is open and new
        MinimumRunsToday = 64,
        MinimumRunsSession = 128,
        FacebookLogin = 256,
        OnceSession = 512
    };
    enum class LocationType : int32_t { PageLocation = 1, AfterDailyBonus = 2 };
    enum class WhenToShow : int32_t { EnteringPage = 0, LeavingPage = 1 };

    // Tests the rules that apply after the daily bonus, in the order of their creation, until one opens its
    // dialog. With an id, it only tests that rule.
    static bool TryToShowDialog(std::string_view dialogId);

    // Opens the dialog if all conditions hold. `afterDailyBonus` is false for a page's own rules.
    bool TryToDisplay(bool afterDailyBonus);
    bool TryToShow(bool afterDailyBonus) { return TryToDisplay(afterDailyBonus); }
    // Like TryToDisplay, but it only tests the conditions that do not depend on the player's account.
    bool CanShow();

    // Some of the conditions.
    bool HasPermissionToTrigger() const;
    static bool ShouldDialogBeShownToday(std::string_view dialogId);
    bool ShouldDialogBeShownSession() const { return !m_shownSession; }
    bool ImpressionRequirements();
    // Whether the live event is open. A rule without one takes the first that announces itself.
    bool EventRequirements();

    const std::string& DialogId() const { return m_dialogId; }
    void SetPermissionToShow(bool isPermitted) { m_canShow = isPermitted; }
    void SetEventInstance(std::shared_ptr<Event> event) { m_event = std::move(event); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
    // A last condition, which may have side effects.
    virtual bool TryToDisplay_Derived() { return true; }

private:
    void Event_MenuSystemPageOpened(MenuPage& page);
    void Event_MenuSystemPageClosing(MenuPage& page);
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_OnPropertyStoreLoad(PQPropertyList& properties);

    bool HasTrigger(TriggerType trigger) const;
    bool HasLocation(LocationType location) const;
    bool IsAt(const MenuPage& page, WhenToShow timing) const;

    bool HasIntervalPassed() const;
    bool HaveEnoughRunsPassed() const;
    bool IsInDateInterval() const;
    bool HaveEnoughRunsToday();
    bool HasLoginState() const;

    void MarkAsShown();
    Routine ShowSoon();
    void DialogShowComplete();
    static std::string StoredValue(std::string_view key, std::string_view dialogId);
    static DateTime LastShown(std::string_view dialogId);

    DialogPageIdentifier m_pageToOpen{};
    TriggerType m_triggerType = TriggerType::OnceDaily;
    bool m_killSwitch = false;
    bool m_allowInFtue = false;
    std::string m_dialogId; // names the dialog in the profile, and the content in a DialogContentController
    LocationType m_locationType = LocationType::PageLocation;
    MenuPageIdentifier m_location{};
    WhenToShow m_locationTiming = WhenToShow::EnteringPage;
    int32_t m_timesToShowTotal = -1;
    int32_t m_minRunCount = -1;    // before the first time
    int32_t m_intervalInRuns = -1; // between two times
    // The first one above 0 applies.
    float m_intervalInHours = -1;
    float m_intervalInMinutes = -1;
    int32_t m_intervalInDays = -1;
    std::string m_startDate = "12/11/2015 18:11"; // in the device's time
    std::string m_endDate = "18/11/2015 18:11";
    int32_t m_minRunsToday = -1;
    int32_t m_minRunsSession = -1;
    bool m_loginCheck = false; // whether the player must be logged in or out
    bool m_showAdIfDialogNotShown = false;

    int32_t m_timesShown = 0;
    bool m_shownSession = false;
    bool m_canShow = false;
    std::shared_ptr<Event> m_event;
    // MinimumRunsToday counts the runs of a day that begins with the first test.
    DateTime m_currentDayTracking;
    int64_t m_runCountAtDate = 0;
    bool m_dataLoaded = false;
};

// The rule of the offer that TargettedOfferManager chooses.
class TargettedOfferInterstitialTriggerController : public InterstitialTriggerController {
    REFLECTED
protected:
    bool TryToDisplay_Derived() override;
};

// The rule of a dialog that shows what an update has brought. Players who began after the update do not see
// it, because nothing in it is new to them.
class NewFeaturesTriggerController : public InterstitialTriggerController {
    REFLECTED
protected:
    bool TryToDisplay_Derived() override;

private:
    std::string m_updateDate; // in the format of m_startDate
};

// The rule of a dialog that announces a live event before it starts.
class EventTeaserTriggerController : public InterstitialTriggerController {
    REFLECTED
protected:
    bool TryToDisplay_Derived() override;

private:
    std::string m_contentId; // the event's
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::InterstitialTriggerController::TriggerType> = true;
template <>
inline constexpr bool platform::isFlagSet<Zephrun::InterstitialTriggerController::LocationType> = true;
