/*
 * Fills one row of a leaderboard and handles its buttons. SetupEntry stores the leaderboard, the
 * event and the index, sets the place and the picture, and then fills the texts in one of three
 * ways: a ranked player of an event, a tier of prizes, or an entry of the friends' leaderboard.
 * Rows are reused for other entries, so a part that was shown before must be set again or hidden.
 * The buttons later use the stored index, which is valid only while the leaderboard keeps its
 * order.
 */
#include "screens/leaderboards/LeaderboardUIEntry.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/prizes/PrizeManager.h"
#include "publisher/legal/AgeLimitManager.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageUtilities.h"
#include "store/events/Event.h"
#include "ui/dialogs/FriendInfoDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/widgets/OptionalParts.h"

DESCRIBE_ENUM(Zephrun::EventLeaderboardScore::LeaderboardEntryType, Player, Friend, FakeFriend, Request)

namespace Zephrun {

DESCRIBE(LeaderboardUIEntry, Component, ShowPlayerInfo, RemoveRequest, m_type, m_position, m_name, m_score,
         m_pendingText, m_errorText, m_prizeText, m_boxTag, m_image, m_prizeImage, m_imageObject,
         m_facebookButton, m_PrizeObject, m_pendingContent, m_errorContent, m_sentContent, m_changeNameButton,
         m_noPictureSprite, m_places)

void LeaderboardUIEntry::SetupEntry(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index,
                                    std::shared_ptr<Event> rankingEvent) {
    NumEntry = index;
    m_rankingEvent = std::move(rankingEvent);
    m_leaderboard = std::move(leaderboard);
    m_playerId = m_leaderboard->GetPlayerId(index);
    ShowPlace();
    ShowPicture(m_rankingEvent ? m_rankingEvent->GetUserImage(index) : m_leaderboard->GetUserImage(index));
    if (m_rankingEvent)
        ShowEventRow();
    else
        ShowFriendsRow();
}

void LeaderboardUIEntry::ShowPlace() const {
    // The last part stands for all further places. With four parts, entries 0 to 2 have their own
    // and entry 3 and later ones share the fourth. Without parts, `last` is -1 and the loop does
    // not run.
    const auto last = static_cast<int32_t>(m_places.size()) - 1;
    for (int32_t place = 0; place <= last; ++place)
        ShowPart(m_places[place], place == std::min(NumEntry, last));
}

void LeaderboardUIEntry::ShowPicture(std::shared_ptr<Picture> picture) {
    // Evaluated before the picture is moved into the image below, after which the pointer would be
    // empty. The login button replaces the picture only if there is none, the player is not logged
    // in, and the age limit allows social features.
    const bool asksForLogin =
        !picture && m_facebookButton && !BXPluginSocial::IsSocialLoggedIn() &&
        !AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Social);
    if (m_image) m_image->sprite = picture ? std::move(picture) : m_noPictureSprite;
    ShowPart(m_facebookButton, asksForLogin);
    ShowPart(m_imageObject, !asksForLogin);
}

void LeaderboardUIEntry::ShowEventRow() {
    // Without ranked players the index means a tier, so the calls below that read a player must
    // not be reached.
    if (!m_rankingEvent->HasRankedPlayers()) return ShowTier();
    const int32_t rank = NumEntry + 1;
    SetPartText(m_position, m_rankingEvent->IsRankingPlaceRewarded(rank) ? ToText(rank, ",") : "-");
    SetPartText(m_name, m_rankingEvent->GetUserName(NumEntry));
    SetPartText(m_score, ToText(m_rankingEvent->GetUserScore(NumEntry), ","));

    // A reused row may still show the prize of another place.
    const EventReward* const reward =
        m_rankingEvent->GetRankingReward(m_rankingEvent->CalcRewardIndexFromRank(NumEntry));
    ShowPart(m_PrizeObject, reward && m_prizeImage && m_prizeText);
    // The prize object is already hidden at this point if there is no reward, so returning leaves
    // no old prize behind.
    if (!reward || !m_PrizeObject || !m_prizeImage || !m_prizeText) return;
    std::string productId;
    int32_t quantity = 0;
    reward->GetTopPrize(productId, quantity);
    std::shared_ptr<Picture> picture = PrizeManager::FindPicture(productId);
    m_prizeImage->Owner().SetActive(picture != nullptr); // this version may not know the product
    m_prizeImage->sprite = std::move(picture);
    SetPartText(m_prizeText, PrizeManager::FindName(productId));
    ShowPart(m_boxTag, quantity > 1);
    // Inactive objects are searched too, because the tag has just been hidden if the quantity is
    // 1.
    if (Text* const label = m_boxTag ? m_boxTag->GetInSubtree<Text>(Object::Include::Inactive) : nullptr)
        label->text = Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER), quantity);
}

// The row stands for many players, so the prize takes the place of the name and the picture.
void LeaderboardUIEntry::ShowTier() {
    using enum LanguageStringIdentifier;
    // Can be null for a tier without a reward; the texts are then empty and the picture is hidden.
    const EventReward* const reward = m_rankingEvent->GetRankingReward(NumEntry);
    std::string productId;
    int32_t quantity = 0;
    if (reward) reward->GetTopPrize(productId, quantity);
    std::shared_ptr<Picture> picture = reward ? PrizeManager::FindPicture(productId) : nullptr;
    ShowPart(m_PrizeObject, false);
    // Together with the next line this overrides what ShowPicture chose for the row, so a tier
    // never asks for a login.
    ShowPart(m_facebookButton, false);
    ShowPart(m_imageObject, picture != nullptr);
    if (m_image) m_image->sprite = std::move(picture);
    const std::string prize = reward ? PrizeManager::FindName(productId) : "";
    const std::string count = reward ? Format(PQLanguage::GetText(LABEL_PRIZE_MULTIPLIER), quantity) : "";
    SetPartText(m_name, prize);
    SetPartText(m_score, count);

    if (m_rankingEvent->EventClassification() != EventDefinition::Classification::Global) {
        // A tier starts one rank after the threshold of the tier before it, and the first starts
        // at 1. Thresholds of 1, 10 and 50 give "1", "2-10" and "11-50". Without a reward only the
        // first rank is shown.
        const EventReward* const better = m_rankingEvent->GetRankingReward(NumEntry - 1);
        const int32_t first = better ? better->Threshold() + 1 : 1;
        const int32_t last = reward ? reward->Threshold() : first;
        SetPartText(m_position, first < last ? Format("{0:,}-{1:,}", first, last) : ToText(last, ","));
        return;
    }
    SetPartText(m_position, Format(PQLanguage::GetText(LABEL_GLOBAL_PERCENTAGE),
                                   m_rankingEvent->GetSegmentPercentage(NumEntry)));
    // In the player's own band, the name also takes the count, which frees the score for the
    // player's progress.
    if (m_rankingEvent->IsPlayerSegment(NumEntry)) {
        SetPartText(m_name, prize + " " + count);
        SetPartText(m_score, Format(PQLanguage::GetText(LABEL_GLOBAL_PROGRESS),
                                    m_rankingEvent->PlayerGlobalPercentage()));
    }
}

void LeaderboardUIEntry::ShowFriendsRow() {
    SetPartText(m_position, ToText(NumEntry + 1, ","));
    SetPartText(m_name, m_leaderboard->GetUserName(NumEntry));
    if (PQLanguageUtilities* const language = PQLanguage::Utilities())
        SetPartText(m_score, language->FormatNumber(m_leaderboard->GetUserScore(NumEntry)));
    ShowPart(m_changeNameButton, false);
    // Entries without a status skip this, and their request parts stay as they are.
    if (const auto status = m_leaderboard->GetEntryRequestStatus(NumEntry)) ShowRequestStatus(*status);
}

void LeaderboardUIEntry::ShowRequestStatus(EventLeaderboardScore::RequestStatus status) {
    using enum LanguageStringIdentifier;
    using RequestStatus = EventLeaderboardScore::RequestStatus;
    // Pending shows the pending and the sent parts. The two failures show the error part with a
    // text that gives the reason. Any other status shows the error and the sent parts without that
    // text.
    ShowPart(m_pendingContent, status == RequestStatus::Pending);
    ShowPart(m_errorContent, status != RequestStatus::Pending);

    const bool hasFailed = status == RequestStatus::Error_Limit || status == RequestStatus::Error_NotFound;
    ShowPart(m_sentContent, !hasFailed);
    if (m_errorText) m_errorText->Owner().SetActive(hasFailed);
    if (hasFailed)
        SetPartText(m_errorText,
                    PQLanguage::GetText(status == RequestStatus::Error_Limit ? LABEL_FRIEND_LIMIT_REACHED
                                                                             : LABEL_FRIEND_NOT_FOUND));
    // A missing connection is checked first, as it explains more than a server that cannot be
    // reached. The text is set even when the pending part is hidden.
    const bool isOffline =
        ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet;
    SetPartText(m_pendingText,
                PQLanguage::GetText(isOffline                          ? NO_INTERNET_TITLE
                                    : ServerDispatch::IsServerOnline() ? LABEL_LEADERBOARD_PENDING
                                                                       : SERVER_CONNECTING));
}

void LeaderboardUIEntry::ShowPlayerInfo() {
    // A request has no player to show yet, and a tier stands for many players, so neither opens
    // the dialog.
    if (m_type == LeaderboardEntryType::Request || !m_leaderboard) return;
    if (m_rankingEvent && !m_rankingEvent->HasRankedPlayers()) return;
    FriendInfoDialog::SetLeaderboardIndex(m_rankingEvent ? m_rankingEvent->GetLeaderboard() : m_leaderboard,
                                          NumEntry);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::friend_info);
}

void LeaderboardUIEntry::RemoveRequest() {
    if (m_type != LeaderboardEntryType::Request || !m_leaderboard) return;
    // The request must be gone before the event is sent, since the list is rebuilt from this
    // leaderboard in response. That rebuild can give this row to another entry, so nothing of the
    // row is read afterwards. The arguments, an empty code and true, keep the list from scrolling.
    m_leaderboard->RemoveRequest(NumEntry);
    PQEventDispatch::GenerateEvent(EventNames::LeaderboardFriendRequestChanged, std::string(), true);
}

} // namespace Zephrun
