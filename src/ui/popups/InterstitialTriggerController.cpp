/*
 * Decides when a dialog may pop up and queues it. A rule is tested when its menu page opens or
 * closes, or when TryToShowDialog goes through the shared list. Both ways lead to TryToDisplay,
 * which checks the general blocks, then the conditions whose flags are set, then the subclass's
 * own test, and stops at the first failure. A rule that passes records the time, the count and the
 * run in the player state at once, and queues its dialog a moment later. Later tests read these
 * records back.
 */
#include "ui/popups/InterstitialTriggerController.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyList.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "publisher/legal/AgeLimitManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "server/friends/BXPluginSocial.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "store/offers/TargettedOfferManager.h"
#include "ui/pages/MenuPage.h"
#include "ui/popups/DialogContentController.h"
#include "ui/popups/InterstitialTriggerManager.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::InterstitialTriggerController::TriggerType, OnceDaily, TimeInterval,
              NumberOfImpressions, NumberOfRuns, DateInterval, EventActive, MinimumRunsToday,
              MinimumRunsSession, FacebookLogin, OnceSession)
DESCRIBE_ENUM(Zephrun::InterstitialTriggerController::LocationType, PageLocation, AfterDailyBonus)
DESCRIBE_ENUM(Zephrun::InterstitialTriggerController::WhenToShow, EnteringPage, LeavingPage)

namespace Zephrun {

DESCRIBE(InterstitialTriggerController, Component, Event_MenuSystemPageOpened, Event_MenuSystemPageClosing,
         Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad, m_pageToOpen, m_triggerType, m_killSwitch,
         m_allowInFtue, m_dialogId, m_locationType, m_location, m_locationTiming, m_timesToShowTotal,
         m_minRunCount, m_intervalInRuns, m_intervalInHours, m_intervalInMinutes, m_intervalInDays,
         m_startDate, m_endDate, m_minRunsToday, m_minRunsSession, m_loginCheck, m_showAdIfDialogNotShown)
DESCRIBE(TargettedOfferInterstitialTriggerController, InterstitialTriggerController)
DESCRIBE(NewFeaturesTriggerController, InterstitialTriggerController, m_updateDate)
DESCRIBE(EventTeaserTriggerController, InterstitialTriggerController, m_contentId)

namespace {

// The dialog's name is appended to each key. The first three are kept in the player state, the
// last two in the property store. A changed key no longer finds the values saved under the old
// one.
constexpr std::string_view timeKey = "DialogTimeLastShown_";
constexpr std::string_view timesKey = "DialogTimesShown_";
constexpr std::string_view runKey = "DialogRunLastShown_";
constexpr std::string_view dayKey = "DialogDateTracked";
constexpr std::string_view runsAtDayKey = "RunCountAtDate";

constexpr float secondsToDialog = 0.2f; // lets the menu page appear first

// Rules are not taken out again; TryToShowDialog skips references that have become empty.
struct AllRules {
    std::vector<Ref<InterstitialTriggerController>> List; // in the order of their creation
};

int64_t TotalRuns() { return PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile); }

std::string ToStored(DateTime date) { return date.ToText(PQTime::PQDateTimeStringFormat); }
// Gives no value for text in another format. The callers choose what that means: LastShown takes
// it as never, IsInDateInterval as outside the interval.
std::optional<DateTime> FromStored(std::string_view text) {
    return DateTime::Parse(text, PQTime::PQDateTimeStringFormat);
}

void ReportDate(const std::string& text) {
    PQOutput::LogError("Parsing date failed: " + text + "\nthe format is " +
                       std::string(PQTime::PQDateTimeStringFormat));
}

// Stands for never, as a time long before any day that is compared with it.
DateTime UnixEpoch() { return DateTime::FromUnixMilliseconds(0); }

} // namespace

// --- When a rule is tested ---

void InterstitialTriggerController::OnCreate() {
    Component::OnCreate();
    Engine::State<AllRules>().List.push_back(this);
    if (InterstitialTriggerManager* manager = InterstitialTriggerManager::Instance())
        manager->RegisterDialogTriggers(*this);
    // This is more than 24 hours ago, so HaveEnoughRunsToday starts a new period unless a load
    // brings a later time.
    m_currentDayTracking = UnixEpoch();
}

void InterstitialTriggerController::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemPageOpened, this);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemPageClosing, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    if (m_showAdIfDialogNotShown && InterstitialAdsManager::NotNull())
        InterstitialAdsManager::Instance()->RegisterForAds(m_dialogId, EnumName(m_location));
}

void InterstitialTriggerController::OnDisable() {
    PQEventDispatch::UnregisterAllInterests(this);
    Component::OnDisable();
}

// Compares names, so the location's enumerator must be spelled like the page's identifier.
bool InterstitialTriggerController::IsAt(const MenuPage& page, WhenToShow timing) const {
    return HasLocation(LocationType::PageLocation) && m_locationTiming == timing &&
           EnumName(m_location) == page.Identifier();
}

void InterstitialTriggerController::Event_MenuSystemPageOpened(MenuPage& page) {
    if (IsAt(page, WhenToShow::EnteringPage)) TryToDisplay(false);
}

void InterstitialTriggerController::Event_MenuSystemPageClosing(MenuPage& page) {
    if (IsAt(page, WhenToShow::LeavingPage)) TryToDisplay(false);
}

// With an empty name, the rules are tried in order until one is shown. With a name, only the first
// rule for that dialog is tried and its result is final, even if a later rule has the same dialog.
bool InterstitialTriggerController::TryToShowDialog(std::string_view dialogId) {
    if (XPProgressManager::LevelUpShownSinceLastRun()) return false;
    for (const Ref<InterstitialTriggerController>& rule : Engine::State<AllRules>().List) {
        if (!rule || (!dialogId.empty() && rule->m_dialogId != dialogId)) continue;
        const bool isShown = rule->TryToDisplay(true);
        if (isShown || !dialogId.empty()) return isShown;
    }
    return false;
}

// --- The conditions ---

bool InterstitialTriggerController::HasTrigger(TriggerType trigger) const {
    return HasFlag(m_triggerType, trigger);
}
bool InterstitialTriggerController::HasLocation(LocationType location) const {
    return HasFlag(m_locationType, location);
}

bool InterstitialTriggerController::TryToDisplay(bool afterDailyBonus) {
    using enum TriggerType;
    if (!HasPermissionToTrigger() || m_killSwitch) return false;
    // Since then, the event may have ended, or the player may have found it without help.
    if (HasTrigger(EventActive) && !(m_event && InterstitialTriggerManager::IsInvitationDue(*m_event)))
        return false;
    if (!FTUEManager::IsEventFTUEComplete() && !m_allowInFtue) return false;
    // The page events pass false, since IsAt has already checked their location.
    if (afterDailyBonus && !HasLocation(LocationType::AfterDailyBonus)) return false;
    // The subclass's test comes last because it can report an offer to telemetry, which must not
    // happen for a rule that fails another condition.
    if (!CanShow() || (HasTrigger(FacebookLogin) && !HasLoginState()) || !TryToDisplay_Derived())
        return false;
    // Recorded before the delay, so that a daily rule tested again in the meantime already counts
    // as shown. The result true thus means that the dialog is on its way, not that it is open.
    MarkAsShown();
    StartRoutine(ShowSoon());
    return true;
}

// Only rules with EventActive need m_canShow, which DialogShowComplete clears after each showing.
bool InterstitialTriggerController::HasPermissionToTrigger() const {
    return !HasTrigger(TriggerType::EventActive) || m_canShow;
}

// Keeps the first event it finds and searches again only while it has none, so repeated calls
// judge the same event.
bool InterstitialTriggerController::EventRequirements() {
    if (!m_event) m_event = EventsController::GetEventWithInterstitial();
    return m_event && m_event->IsOpen();
}

// All conditions with a set flag must hold, and one without its flag counts as met, so a rule with
// no flags passes. EventActive and FacebookLogin are left to TryToDisplay.
bool InterstitialTriggerController::CanShow() {
    using enum TriggerType;
    return (!HasTrigger(OnceDaily) || ShouldDialogBeShownToday(m_dialogId)) &&
           (!HasTrigger(TimeInterval) || HasIntervalPassed()) &&
           (!HasTrigger(NumberOfRuns) || HaveEnoughRunsPassed()) &&
           (!HasTrigger(NumberOfImpressions) || ImpressionRequirements()) &&
           (!HasTrigger(DateInterval) || IsInDateInterval()) &&
           (!HasTrigger(MinimumRunsToday) || HaveEnoughRunsToday()) &&
           (!HasTrigger(MinimumRunsSession) ||
            PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_Session) >= m_minRunsSession) &&
           (!HasTrigger(OnceSession) || ShouldDialogBeShownSession());
}

// A dialog without a record gives an empty string, for which each caller has its own default.
std::string InterstitialTriggerController::StoredValue(std::string_view key, std::string_view dialogId) {
    const TextMap<std::string>& values = PlayerState::Instance()->DialogManager;
    const auto value = values.find(std::string(key).append(dialogId));
    return value == values.end() ? std::string() : value->second;
}

// A time that a wrong clock set far in the future counts as never. The time zone can change by up to a day.
DateTime InterstitialTriggerController::LastShown(std::string_view dialogId) {
    const DateTime time = FromStored(StoredValue(timeKey, dialogId)).value_or(UnixEpoch());
    // A time 20 hours ahead is kept, one 30 hours ahead becomes the epoch.
    return time - PQTime::LocalNow() > std::chrono::days(1) ? UnixEpoch() : time;
}

// A time in the future counts too, so that a flight to the west shows no dialog again.
bool InterstitialTriggerController::ShouldDialogBeShownToday(std::string_view dialogId) {
    // Compares calendar days, not spans of 24 hours: a dialog shown at 23:50 is due again at
    // 00:10.
    return LastShown(dialogId).Midnight() < PQTime::LocalNow().Midnight();
}

bool InterstitialTriggerController::HasIntervalPassed() const {
    const double hours =
        std::chrono::duration<double, std::ratio<3600>>(PQTime::LocalNow() - LastShown(m_dialogId)).count();
    // Only the first interval above 0 counts, in the order hours, minutes, days. With 12 hours and
    // 3 days set, 13 hours are enough. If all are 0, the condition never holds.
    if (m_intervalInHours > 0) return hours > m_intervalInHours;
    if (m_intervalInMinutes > 0) return hours * 60 > m_intervalInMinutes;
    return m_intervalInDays > 0 && hours / 24 > m_intervalInDays;
}

bool InterstitialTriggerController::HaveEnoughRunsPassed() const {
    const int64_t last = ParseNumber<int64_t>(StoredValue(runKey, m_dialogId)).value_or(-1);
    // Before the first showing the total must reach m_minRunCount; after it, only the distance
    // counts. Last shown at run 40 with an interval of 10, the dialog is due from run 50 on. No
    // run count is negative, so -1 can mark a missing record.
    return last == -1 ? TotalRuns() >= m_minRunCount : TotalRuns() - last >= m_intervalInRuns;
}

bool InterstitialTriggerController::ImpressionRequirements() {
    // The stored count goes into the member because MarkAsShown increases and saves it. With a
    // limit of 3, the counts 0, 1 and 2 pass.
    m_timesShown = ParseNumber<int32_t>(StoredValue(timesKey, m_dialogId)).value_or(0);
    return m_timesShown < m_timesToShowTotal;
}

bool InterstitialTriggerController::IsInDateInterval() const {
    // Both ends are required: an interval with an open end never holds.
    if (m_startDate.empty() || m_endDate.empty()) return false;
    const std::optional<DateTime> start = FromStored(m_startDate);
    const std::optional<DateTime> end = FromStored(m_endDate);
    if (!start || !end) {
        // Both texts are logged, even if only one of them is unreadable.
        ReportDate(m_startDate);
        ReportDate(m_endDate);
        return false;
    }
    return *start <= PQTime::LocalNow() && PQTime::LocalNow() <= *end;
}

// A day here is a period of 24 hours from m_currentDayTracking, not a calendar day. When it is
// over, or before the saved data is loaded, the test starts a new period at the current total and
// fails. With a base of 100 runs and a minimum of 3, it passes from run 103 on.
bool InterstitialTriggerController::HaveEnoughRunsToday() {
    const DateTime now = PQTime::LocalNow();
    if (m_dataLoaded && now - m_currentDayTracking <= std::chrono::hours(24))
        return TotalRuns() - m_runCountAtDate >= m_minRunsToday;
    m_currentDayTracking = now;
    m_runCountAtDate = TotalRuns();
    return false;
}

bool InterstitialTriggerController::HasLoginState() const {
    // m_loginCheck names the state that fits: true asks for a player who is logged in, false for
    // one who is not. The age limit blocks both.
    return BXPluginSocial::IsSocialLoggedIn() == m_loginCheck &&
           !AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Social);
}

// --- Showing the dialog ---

void InterstitialTriggerController::MarkAsShown() {
    ++m_timesShown;
    // Unlike the three values below, this one is not written to the player state.
    m_shownSession = true;
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState.SetDialogManagerProperty(std::string(timeKey) + m_dialogId,
                                                ToStored(PQTime::LocalNow()));
    writer.PlayerState.SetDialogManagerProperty(std::string(timesKey) + m_dialogId, ToText(m_timesShown));
    writer.PlayerState.SetDialogManagerProperty(std::string(runKey) + m_dialogId, ToText(TotalRuns()));
}

Routine InterstitialTriggerController::ShowSoon() {
    co_await Seconds(secondsToDialog);
    // The name and the event are copied, because the queued page can open after this routine has
    // ended. A page without a DialogContentController opens unchanged.
    const auto setContent = [id = m_dialogId, event = m_event](GuiPage& page) {
        if (auto* const content = page.Get<DialogContentController>()) content->SetContent(id, event);
    };
    DialogSystem::Instance()->EnqueuePage(m_pageToOpen, {}, setContent);
    DialogShowComplete();
}

void InterstitialTriggerController::DialogShowComplete() {
    if (InterstitialTriggerManager* manager = InterstitialTriggerManager::Instance())
        manager->CheckDialogTriggers();
    // Cleared after the manager's check, so a permission given to this rule during that check
    // would not last.
    m_canShow = false;
}

// --- Saving ---

void InterstitialTriggerController::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    if (!HasTrigger(TriggerType::MinimumRunsToday)) return;
    properties.AddProperty(std::string(dayKey) + m_dialogId, ToStored(m_currentDayTracking));
    properties.AddProperty(std::string(runsAtDayKey) + m_dialogId, m_runCountAtDate);
}

void InterstitialTriggerController::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    // From here on HaveEnoughRunsToday can continue a saved period; before, each test begins a new
    // one.
    m_dataLoaded = true;
    if (!HasTrigger(TriggerType::MinimumRunsToday)) return;
    // A missing date becomes the epoch, so the next test starts a new period. An unreadable one is
    // logged and leaves the tracked time as it was.
    const std::string day = properties.AsString(std::string(dayKey) + m_dialogId, ToStored(UnixEpoch()));
    if (const std::optional<DateTime> date = FromStored(day))
        m_currentDayTracking = *date;
    else
        ReportDate(day);
    // Without a saved count the current total is the base, so no earlier run counts for the
    // period.
    m_runCountAtDate = properties.AsLong(std::string(runsAtDayKey) + m_dialogId, TotalRuns());
}

// --- TargettedOfferInterstitialTriggerController ---

// An offer that is blank is reported like the others, but not shown.
bool TargettedOfferInterstitialTriggerController::TryToDisplay_Derived() {
    // These checks come before the report, so telemetry hears of no offer while the tutorial phase
    // is incomplete.
    if (!FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character) ||
        TargettedOfferManager::IsNull())
        return false;
    const auto& offer = TargettedOfferManager::Instance()->DetermineCurrentOffer();
    if (!offer) return false;
    Telemetry::A28_TargettedOfferAction("Offer Shown", offer->ProductId, offer->isBlank);
    return !offer->isBlank;
}

// --- NewFeaturesTriggerController ---

bool NewFeaturesTriggerController::TryToDisplay_Derived() {
    const std::optional<DateTime> update = FromStored(m_updateDate);
    if (!update) ReportDate(m_updateDate);
    // Passes only for players who started before the update, since later ones have known nothing
    // else. An unreadable date shows nothing.
    return update && PlayerState::Instance()->FirstPlayedDate < *update;
}

// --- EventTeaserTriggerController ---

bool EventTeaserTriggerController::TryToDisplay_Derived() {
    const std::shared_ptr<Event> event = EventsController::GetEventWithInterstitialById(m_contentId);
    // Handed over before the tests and even when null, so the rule is given the result of this
    // search and not of an earlier one.
    SetEventInstance(event);
    // A teaser makes sense only before the start: once no time is left until then, the rule fails.
    return event && event->Def().ShowInterstitial() && event->TimeUntilStart() > TimeSpan(0);
}

} // namespace Zephrun
