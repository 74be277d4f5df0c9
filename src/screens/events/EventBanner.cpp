/*
 * Draws one live event as a banner and keeps it current in every frame. Setup() fills in what is
 * fixed for an event, then Refresh() runs there and in each OnFrame(): it derives the state from
 * the event, applies it and updates the numbers. m_previousState, m_shownSeconds, m_shownRanking
 * and m_shownPercentage remember what was last shown, so that work is skipped while nothing
 * changes. Resetting such a member forces a fresh write, which Setup() and OnEnable() rely on.
 */
#include "screens/events/EventBanner.h"

#include "platform/drawing/pictures/Picture.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/events/EventInfo.h"
#include "screens/events/EventThemeController.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"
#include "ui/effects/Gradient.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/widgets/OptionalParts.h"

DESCRIBE_ENUM(Zephrun::EventBanner::EventBannerState, None, NotEligible, Active, Finished, NotStarted,
              FinishingSoon, CalculatingRewards)

namespace Zephrun {

DESCRIBE_RECORD(EventBanner::StateToThemeMapping, m_name, m_eventState, m_themeState)
DESCRIBE(EventBanner, Component, ShowEventInfo, m_eventSpecialImage, m_prizeImage, m_bannerBackgroundImage,
         m_bannerImage, m_insertImage, m_rankingPanel, m_fill, m_dailyIcon, m_globalIcon, m_progressIcon,
         m_rankingIcon, m_titleText, m_eventLabelText, m_timeLeftLabelText, m_timeStartLabelText, m_rankText,
         m_totalText, m_boxTagText, m_prizeTextLabel, m_boxTag, m_timeLeftLabel, m_timeStartLabel, m_progress,
         m_progressLabel, m_rankingProgressLabel, m_ranking, m_runButton, m_infoButton, m_calculatingRibbon,
         m_comingSoonRibbon, m_finishedRibbon, m_lockedUntilLevelRibbon, m_EventIconParant, m_prizeInfoParant,
         m_finishingSoonCurve, m_eventStateToThemeMapping)
DESCRIBE(EventLevelLockedInfo, Component, UpdateRequiredLevel)

namespace {

void SetGradient(const Ref<Image>& image, const Color& start, const Color& end) {
    if (image) SetPartColours(image->Get<Gradient>(), start, end);
}

} // namespace

void EventBanner::Setup(std::shared_ptr<Event> theEvent) {
    m_myEvent = std::move(theEvent);
    m_previousState = EventBannerState::None; // another event may have another theme
    if (m_myEvent) {
        DoIcons();
        DoTitle();
        DoRightBar();
        // Drops the old countdown, so that Refresh() below writes the numbers of the new event
        // even if both events have the same seconds left.
        m_shownSeconds = -1;
    }
    Refresh();
    // Comes last, so that a hidden banner gets its content before it appears.
    Owner().SetActive(m_myEvent != nullptr);
}

void EventBanner::OnEnable() {
    Component::OnEnable();
    m_previousState = EventBannerState::None; // so that the next refresh applies the state in full
}

void EventBanner::OnFrame() { Refresh(); }

void EventBanner::Refresh() {
    m_flashTime += Time::Delta();
    // Subtracting keeps the remainder, so the flashing stays in step: 0.98 plus a frame of 0.05
    // gives 1.03, then 0.03.
    if (m_flashTime > 1) m_flashTime -= 1;
    UpdateContent(CalculateState());
    // RefreshNumbers() uses the event without a check, unlike the two calls above.
    if (m_myEvent) RefreshNumbers();
}

void EventBanner::RefreshNumbers() {
    const int64_t seconds = m_myEvent->CountdownSeconds();
    // exchange() stores the new value and returns the old one, so of the frames within one second
    // only the first gets past here.
    if (std::exchange(m_shownSeconds, seconds) == seconds) return;
    DoTime();
    DoRanking();
    DoProgress();
}

void EventBanner::DoIcons() const {
    const EventDefinition::Classification classification = m_myEvent->EventClassification();
    ShowPart(m_dailyIcon, classification == EventDefinition::Classification::Daily);
    ShowPart(m_globalIcon, classification == EventDefinition::Classification::Global);
    ShowPart(m_progressIcon, classification == EventDefinition::Classification::Progress);
    ShowPart(m_rankingIcon, classification == EventDefinition::Classification::Ranking);
}

void EventBanner::DoTitle() const {
    SetPartText(m_titleText, m_myEvent->Title());
    SetPartText(m_eventLabelText, m_myEvent->Info());
}

void EventBanner::DoTime() const {
    SetPartText(m_timeLeftLabelText, m_myEvent->TimeStatus());
    SetPartText(m_timeStartLabelText, m_myEvent->TimeStatus());
}

void EventBanner::DoRanking() {
    const bool isRanking = m_myEvent->EventClassification() == EventDefinition::Classification::Ranking;
    ShowPart(m_ranking, isRanking);
    if (!isRanking) return;
    std::pair<int32_t, int32_t> ranking;
    m_myEvent->LocalPlayerRanking(ranking.first, ranking.second);
    // The pair is compared as a whole: a change in either the rank or the total rewrites both
    // texts.
    if (std::exchange(m_shownRanking, ranking) == ranking) return;
    SetPartText(m_rankText, ranking.first > 0 ? ToText(ranking.first, ",") : "--");
    SetPartText(m_totalText, Format("/{0:,}", ranking.second));
    ShowPart(m_totalText, ranking.second > 0); // "--/0" would look like a fault
}

void EventBanner::DoProgress() {
    const bool hasProgress = m_myEvent->EventClassification() != EventDefinition::Classification::Ranking;
    ShowPart(m_progress, hasProgress);
    if (!hasProgress) return;
    const float percentage = m_myEvent->PercentageComplete();
    // The bar follows the exact value, the text only whole percents: from 42.2 to 42.7 the fill
    // goes from 0.422 to 0.427 and the text stays at 42.
    if (m_fill) m_fill->fillAmount = percentage / 100;
    const auto shown = static_cast<int32_t>(percentage);
    if (std::exchange(m_shownPercentage, shown) != shown)
        SetPartText(m_progressLabel,
                    Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_PROGRESS_PERCENTAGE), shown));
}

void EventBanner::DoRightBar() const {
    // The picture stands for the whole prize area: without it, the name and the quantity are not
    // filled in either.
    if (!m_prizeImage) return;
    std::string productId;
    int32_t quantity = 0;
    m_myEvent->TopPrize(productId, quantity);
    m_prizeImage->sprite = PrizeManager::FindPicture(productId);
    SetPartText(m_prizeTextLabel, PrizeManager::FindName(productId));
    ShowPart(m_boxTag, quantity > 1);
    SetPartText(m_boxTagText,
                Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER), quantity));
}

// --- The state ---

EventBanner::EventBannerState EventBanner::CalculateState() const {
    using enum EventBannerState;
    // The first match wins, so the order matters: a player who is not eligible gets NotEligible
    // even after the event has finished. When no time remains but the event has not finished,
    // those who entered it see CalculatingRewards and the others still see Active. With 59 minutes
    // left the result is FinishingSoon, with exactly one hour it is still Active.
    if (!m_myEvent) return Active;
    if (!m_myEvent->IsEligible()) return NotEligible;
    if (m_myEvent->HasFinished()) return Finished;
    if (!m_myEvent->HasStarted()) return NotStarted;
    const TimeSpan remaining = m_myEvent->TimeRemaining();
    if (remaining <= TimeSpan(0))
        return EventsController::HasEnteredEvent(m_myEvent->EventId()) ? CalculatingRewards : Active;
    return remaining < std::chrono::hours(1) ? FinishingSoon : Active;
}

void EventBanner::UpdateContent(EventBannerState state) {
    using enum EventBannerState;
    // Since CalculateState() never returns None, a previous state of None always gets in here.
    if (std::exchange(m_previousState, state) != state) {
        const bool isRunning = state == Active || state == FinishingSoon;
        // A player who is not eligible still sees the countdown, but gets no run button.
        ShowPart(m_timeLeftLabel, isRunning || state == NotEligible);
        ShowPart(m_timeStartLabel, state == NotStarted);
        ShowPart(m_runButton, isRunning);
        ShowPart(m_infoButton, state == Finished);
        ShowPart(m_calculatingRibbon, state == CalculatingRewards);
        ShowPart(m_comingSoonRibbon, state == NotStarted);
        ShowPart(m_finishedRibbon, state == Finished);
        ShowPart(m_lockedUntilLevelRibbon, state == NotEligible);
        // The receiver is looked up by this name, so it has to match the method that
        // EventLevelLockedInfo describes.
        if (state == NotEligible && m_myEvent)
            Owner().SendToSubtree("UpdateRequiredLevel", m_myEvent->Def().RequiredXP());
        UpdateBannerFromTheme(state);
        // Follows the theme, which also sets this text's colour, and undoes an alpha that the
        // flashing left behind, such as 0.3 at the moment the state changed.
        SetLeftTimeAlpha(1);
    }
    if (state == FinishingSoon) SetLeftTimeAlpha(m_finishingSoonCurve.At(m_flashTime));
}

void EventBanner::SetLeftTimeAlpha(float alpha) {
    if (m_timeLeftLabelText) m_timeLeftLabelText->color.A = alpha;
}

// --- The theme ---

void EventBanner::UpdateBannerFromTheme(EventBannerState state) {
    // Without a controller, or without settings for the state, the banner keeps its present look.
    if (EventThemeController::IsNull()) return;
    const std::string_view themeId =
        m_myEvent ? std::string_view(m_myEvent->Def().SpecialTheme()) : "default";
    const EventStateThemeSetting* settings =
        EventThemeController::Instance()->GetThemeSettings(ConvertEventStateToThemeState(state), themeId);
    if (settings) ApplyThemeSettings(*settings);
}

// The result can point into m_eventStateToThemeMapping, so it holds only while that list is
// unchanged. If a state is listed twice, the first entry wins.
std::string_view EventBanner::ConvertEventStateToThemeState(EventBannerState state) const {
    const auto found =
        std::ranges::find(m_eventStateToThemeMapping, state, &StateToThemeMapping::m_eventState);
    return found == m_eventStateToThemeMapping.end() ? "active" : std::string_view(found->m_themeState);
}

void EventBanner::ApplyThemeSettings(const EventStateThemeSetting& settings) {
    SetGradient(m_bannerBackgroundImage, settings.m_banner_background_StartColour,
                settings.m_banner_background_EndColour);
    SetGradient(m_bannerImage, settings.m_banner_startColour, settings.m_banner_endColour);
    SetGradient(m_rankingPanel, settings.m_banner_startColour, settings.m_banner_endColour);
    if (m_insertImage) m_insertImage->color = settings.m_banner_insetColour;
    for (const Ref<Image>& icon : {m_dailyIcon, m_globalIcon, m_progressIcon, m_rankingIcon})
        if (icon) icon->color = settings.m_banner_typeColour;
    ShowPart(m_EventIconParant, settings.m_banner_typeImageActive);
    ShowPart(m_prizeInfoParant, settings.m_banner_prizeImageActive);
    ShowPart(m_eventSpecialImage, settings.m_banner_specialImageActive);
    if (m_eventSpecialImage) {
        // The theme's picture wins if it is active and set. Otherwise the event's own picture is
        // used; without an event the theme's value is taken even if it is empty.
        const bool hasImage = settings.m_banner_specialImageActive && settings.m_banner_specialImage;
        m_eventSpecialImage->sprite =
            hasImage || !m_myEvent ? settings.m_banner_specialImage : m_myEvent->Image();
    }
    SetPartColour(m_titleText, settings.m_banner_textColour);
    if (m_titleText) m_titleText->outline = settings.m_banner_textEffectColour;
    SetPartColour(m_eventLabelText, settings.m_banner_textSecondaryColour);
    SetPartColour(m_rankingProgressLabel, settings.m_banner_textSecondaryColour);
    SetPartColour(m_progressLabel, settings.m_banner_textSecondaryColour);
    SetPartColour(m_prizeTextLabel, settings.m_banner_textTertiaryColour);
    SetPartColour(m_timeLeftLabelText, settings.m_banner_textTertiaryColour);
    SetPartColour(m_timeStartLabelText, settings.m_banner_textTertiaryColour);
}

// Stops at once without a connection. The event goes to EventInfo before the page opens; a banner
// without an event passes null and still opens the page.
void EventBanner::ShowEventInfo() {
    if (!ServerDispatch::EnsureConnectionNotifyUser()) return;
    EventInfo::SetEvent(m_myEvent);
    if (m_myEvent) EventsController::DelayedRefreshEventData(m_myEvent->EventId(), 0, false);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
}

// --- EventLevelLockedInfo ---

void EventLevelLockedInfo::UpdateRequiredLevel(int32_t requiredLevel) {
    // Does nothing on an object without a text.
    if (auto* const label = Get<Text>())
        label->text = Format(PQLanguage::GetText(LanguageStringIdentifier::CHARACTER_UNLOCK_REQUIREMENTS),
                             requiredLevel);
}

} // namespace Zephrun
