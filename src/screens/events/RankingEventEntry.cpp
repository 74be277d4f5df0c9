#include "screens/events/RankingEventEntry.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/Event.h"
#include "store/events/EventLeaderboard.h"

namespace Zephrun {

DESCRIBE(RankingEventEntry, Component, PrizeImageSprite, m_userNameLabel, m_userScoreLabel, m_entryRankLabel,
         m_playerRankUpLabel, m_playerRankDownLabel, m_prizeText, m_profilePic, m_prizeImage, m_boxTag,
         m_rankPic)

namespace {

// Friends' names and pictures may arrive after the row was shown.
constexpr double secondsBetweenNameChecks = 1;

bool IsGlobalEvent(const Event* theEvent) {
    return theEvent && theEvent->EventClassification() == EventDefinition::Classification::Global;
}

std::string FormatText(LanguageStringIdentifier identifier, const auto& value) {
    return Format(PQLanguage::GetText(identifier), value);
}

} // namespace

bool RankingEventEntry::IsPlayersRow(const Event* theEvent, const EventLeaderboard* theLeaderboard,
                                     int32_t leaderboardIndex) {
    if (theLeaderboard)
        return theLeaderboard->GetPlayerId(leaderboardIndex) == ServerDispatch::SafeLocalPlayerID();
    if (!theEvent) return true;
    if (IsGlobalEvent(theEvent)) return theEvent->IsPlayerSegment(leaderboardIndex);
    return leaderboardIndex < 0 ||
           theEvent->GetPlayerId(leaderboardIndex) == ServerDispatch::SafeLocalPlayerID();
}

int32_t RankingEventEntry::RankOfRow(const Event* theEvent, int32_t leaderboardIndex, int32_t fakeRank) {
    if (fakeRank > 0) return fakeRank;
    if (leaderboardIndex >= 0 || !theEvent) return leaderboardIndex + 1;
    int32_t position = 0, total = 0;
    theEvent->LocalPlayerRanking(position, total);
    return position;
}

RankingEventEntry::Content RankingEventEntry::ReadContent(const Event* theEvent,
                                                          const EventLeaderboard* theLeaderboard,
                                                          int32_t leaderboardIndex, int32_t fakeRank) {
    Content content{.Leaderboard = theLeaderboard,
                    .Index = leaderboardIndex,
                    .Rank = RankOfRow(theEvent, leaderboardIndex, fakeRank),
                    .IsPlayers = IsPlayersRow(theEvent, theLeaderboard, leaderboardIndex)};
    if (theEvent) content.Definition = &theEvent->Def();
    if (theLeaderboard) {
        content.PlayerId = theLeaderboard->GetPlayerId(leaderboardIndex);
        content.Score = theLeaderboard->GetUserScore(leaderboardIndex);
        content.LeagueRank = theLeaderboard->GetUserRank(leaderboardIndex);
    } else if (IsGlobalEvent(theEvent)) {
        content.Percentage = theEvent->GetSegmentPercentage(leaderboardIndex);
        if (content.IsPlayers) content.Score = theEvent->PlayerGlobalPercentage();
    } else if (theEvent) {
        content.PlayerId = theEvent->GetPlayerId(leaderboardIndex);
        content.Score =
            leaderboardIndex < 0 ? theEvent->Progress() : theEvent->GetUserScore(leaderboardIndex);
    }
    return content;
}

void RankingEventEntry::RefreshLayout(Event* theEvent, const EventLeaderboard* theLeaderboard,
                                      int32_t leaderboardIndex, int32_t fakeRank) {
    const Content content = ReadContent(theEvent, theLeaderboard, leaderboardIndex, fakeRank);
    if (theEvent && content.IsPlayers && !std::exchange(m_isRankChangeShown, true)) ShowRankChange(*theEvent);
    const double now = Time::Real();
    const bool hasChanged = std::exchange(m_content, content) != content;
    if (!hasChanged && now < m_nextNameCheck) return;
    m_nextNameCheck = now + secondsBetweenNameChecks;
    RefreshName(leaderboardIndex, theEvent, theLeaderboard);
    RefreshProfilePic(leaderboardIndex, theEvent, theLeaderboard);
    if (!hasChanged) return;

    const bool isGlobal = IsGlobalEvent(theEvent);
    if (isGlobal)
        m_entryRankLabel.Set(
            FormatText(LanguageStringIdentifier::LABEL_GLOBAL_PERCENTAGE, content.Percentage));
    else if (theEvent && (content.Rank <= 0 || !theEvent->IsRankingPlaceRewarded(content.Rank)))
        m_entryRankLabel.Set(std::string("-"));
    else
        m_entryRankLabel.Set(content.Rank);
    if (!isGlobal || theLeaderboard)
        m_userScoreLabel.Set(content.Score);
    else
        m_userScoreLabel.Set(content.IsPlayers
                                 ? FormatText(LanguageStringIdentifier::LABEL_GLOBAL_PROGRESS, content.Score)
                                 : std::string());
    if (theEvent) ShowPrize(*theEvent, fakeRank);
    RefreshRankingPic();
}

void RankingEventEntry::ShowRankChange(Event& theEvent) {
    const int32_t change = theEvent.RankingChange();
    m_playerRankUpLabel.Set(change > 0);
    m_playerRankDownLabel.Set(change < 0);
    theEvent.StoreLeaderboardPosition(); // the next change counts from here
}

void RankingEventEntry::ShowPrize(const Event& theEvent, int32_t fakeRank) {
    const EventReward* reward = nullptr;
    if (IsGlobalEvent(&theEvent))
        reward = theEvent.GetRankingReward(fakeRank > 0 ? fakeRank - 1 : m_content->Index);
    else if (m_content->Rank > 0)
        reward = theEvent.GetRankingReward(theEvent.CalcRewardIndexFromRank(m_content->Rank - 1));

    std::string productId;
    int32_t quantity = 0;
    if (reward) reward->GetTopPrize(productId, quantity);
    if (m_prizeImage) {
        m_prizeImage->sprite = reward ? PrizeManager::FindPicture(productId) : nullptr;
        m_prizeImage->Owner().SetActive(m_prizeImage->sprite != nullptr);
    }
    m_prizeText.Set(reward ? PrizeManager::ProductIdToPrizeText(productId) : std::string());
    if (!m_boxTag) return;
    m_boxTag->SetActive(quantity > 1);
    if (Text* const label = m_boxTag->GetInSubtree<Text>(Object::Include::Inactive))
        label->text = FormatText(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER, quantity);
}

void RankingEventEntry::RefreshName(int32_t leaderboardIndex, const Event* theEvent,
                                    const EventLeaderboard* theLeaderboard) {
    if (!m_userNameLabel.IsValid()) return;
    using enum LanguageStringIdentifier;
    if (theLeaderboard)
        m_userNameLabel.Set(theLeaderboard->GetUserName(leaderboardIndex));
    else if (IsGlobalEvent(theEvent))
        m_userNameLabel.Set(m_content->IsPlayers ? FormatText(LABEL_GLOBAL_PROGRESS, m_content->Score)
                                                 : std::string());
    else if (leaderboardIndex < 0 || !theEvent)
        m_userNameLabel.Set(PQLanguage::GetText(LABEL_YOUR_SCORE));
    else
        m_userNameLabel.Set(theEvent->GetUserName(leaderboardIndex));
}

void RankingEventEntry::RefreshProfilePic(int32_t leaderboardIndex, const Event* theEvent,
                                          const EventLeaderboard* theLeaderboard) {
    if (!m_profilePic.IsValid()) return;
    std::shared_ptr<Picture> picture;
    if (theLeaderboard)
        picture = theLeaderboard->GetUserImage(leaderboardIndex);
    else if (theEvent && !IsGlobalEvent(theEvent))
        picture = theEvent->GetUserImage(leaderboardIndex);
    auto* const component = dynamic_cast<Component*>(m_profilePic.Target());
    if (component) component->Owner().SetActive(picture != nullptr);
    if (picture) m_profilePic.Set(picture);
}

void RankingEventEntry::RefreshRankingPic() {
    if (m_rankPic && std::exchange(m_currentRank, m_content->LeagueRank) != m_content->LeagueRank)
        LeaderboardController::LoadRankIcon(*m_rankPic, m_currentRank);
}

std::shared_ptr<Picture> RankingEventEntry::PrizeImageSprite() const {
    return m_prizeImage ? m_prizeImage->sprite : nullptr;
}

} // namespace Zephrun
