/*
 * Shows one row of a leaderboard and lets the player remove that friend. SetLeaderboardIndex puts
 * the row into state shared outside the dialog, as a copy to read from and the original to edit,
 * and Show fills the parts from the copy. A removal runs over several frames: RemoveFriend starts
 * the wait, the response event only stores a result, and OnFrame finishes the work once the wait
 * is over.
 */
#include "ui/dialogs/FriendInfoDialog.h"

#include "content/sprites/SpriteDatabase.h"
#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/team/CharacterSpecificContent.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageUtilities.h"
#include "store/events/EventLeaderboard.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(FriendInfoDialog, DialogPage, RemoveFriend, IsRemoving, CanClose, HasTeam,
         Event_RemoveCustomFriendResponse, m_userName, m_userScore, m_userImage, m_userRank, m_vipImage,
         m_facebookFriendButton, m_gamecenterFriendButton, m_removeFriendButton, m_character0, m_character1,
         m_character2, m_sprite0, m_sprite1, m_sprite2)

namespace {

struct SelectedLeaderboardRow {
    // A copy, because an answer may rebuild the leaderboard while another dialog covers this one.
    std::shared_ptr<const EventLeaderboard> m_leaderboard;
    int32_t m_leaderboardIndex = -1;
    std::shared_ptr<EventLeaderboard> m_original; // a removed friend leaves it at once
};
SelectedLeaderboardRow& Selection() { return Engine::State<SelectedLeaderboardRow>(); }

// Stands for a call that failed. ServerAnswerWait reports only results above 0 as refusals, and the server's
// own codes are small.
constexpr int32_t RemovalFailed = 100;

// Any result other than the two known codes, RemovalFailed included, gets the general error text.
LanguageStringIdentifier RemovalText(int32_t result) {
    switch (result) {
    case CustomFriendResponse::OK:
        return LanguageStringIdentifier::LABEL_FRIEND_REMOVED;
    case CustomFriendResponse::NotFound:
        return LanguageStringIdentifier::LABEL_FRIEND_NOT_FOUND;
    default:
        return LanguageStringIdentifier::LABEL_FRIEND_ERROR;
    }
}

} // namespace

// The copy must be made before the pointer is moved into the selection. A null leaderboard leaves
// both pointers null, and Show then fills nothing.
void FriendInfoDialog::SetLeaderboardIndex(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index) {
    auto copy = leaderboard ? std::make_shared<EventLeaderboard>(*leaderboard) : nullptr;
    Selection() = {std::move(copy), index, std::move(leaderboard)};
}

void FriendInfoDialog::OnCreate() {
    DialogPage::OnCreate();
    // Keeps the layout's own picture before Show can replace it, as it is the fallback for players
    // without one.
    if (m_userImage) m_defaultProfilePic = m_userImage->sprite;
    PQEventDispatch::RegisterInterest(EventNames::RemoveCustomFriendResponse, this);
}

void FriendInfoDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    const auto& [leaderboard, index, original] = Selection();
    if (!leaderboard) return;
    m_playerId = leaderboard->GetPlayerId(index);

    if (m_userName) m_userName->text = leaderboard->GetUserName(index);
    if (PQLanguageUtilities* const language = PQLanguage::Utilities(); language && m_userScore)
        m_userScore->text = language->FormatNumber(leaderboard->GetUserScore(index));
    if (m_userImage) {
        std::shared_ptr<Picture> picture = leaderboard->GetUserImage(index);
        // Assigning the fallback also removes the picture of the player shown before.
        m_userImage->sprite = picture ? std::move(picture) : m_defaultProfilePic;
    }
    if (m_vipImage) m_vipImage->SetActive(leaderboard->IsUserVip(index));
    if (m_userRank) LeaderboardController::LoadRankIcon(*m_userRank, leaderboard->GetUserRank(index));
    // ShowTeamSlot only ever sets this to true, so it has to be reset for each player. One filled
    // slot is enough to make a team.
    m_hasTeam = false;
    for (int32_t slot = 0; slot < 3; ++slot) ShowTeamSlot(slot);
    ShowRelationship();
}

void FriendInfoDialog::ShowTeamSlot(int32_t slot) {
    const auto& [leaderboard, index, original] = Selection();
    const CharacterDefines::Type type = leaderboard->GetCharacter(index, slot);
    // Set before the parts are looked up, so that HasTeam() depends on the row and not on the
    // layout.
    if (type != CharacterDefines::Type::None) m_hasTeam = true;
    if (const Ref<CharacterSpecificContent> character =
            std::array{m_character0, m_character1, m_character2}[slot]) {
        character->SetCharacter(type);
        character->RefreshContent();
    }
    if (const Ref<Image> image = std::array{m_sprite0, m_sprite1, m_sprite2}[slot]) {
        const Sprite* const sprite = SpriteDatabase::GetSpriteByUniqueId(leaderboard->GetSprite(index, slot));
        // An empty slot hides the whole object, or the sprite of the previous player would stay
        // visible.
        image->Owner().SetActive(sprite != nullptr);
        if (sprite) image->sprite = GetSpriteImage(*sprite, leaderboard->GetSpriteLevel(index, slot));
    }
}

// Only durable sprites have a picture for each level; for consumable ones the level is ignored. A
// sprite of neither kind gives null.
std::shared_ptr<Picture> FriendInfoDialog::GetSpriteImage(const Sprite& sprite, int32_t level) {
    if (const auto* const durable = dynamic_cast<const DurableSprite*>(&sprite))
        return durable->DisplayImage(static_cast<DurableSprite::Level>(level));
    const auto* const consumable = dynamic_cast<const ConsumableSprite*>(&sprite);
    return consumable ? consumable->DisplayImage() : nullptr;
}

// Shows at most one of the three parts. Being added by code comes first: such a friend with a
// Facebook id gets the remove button and no mark. Strangers, the local player and a missing
// friends dispatch hide all three.
void FriendInfoDialog::ShowRelationship() const {
    const ServerDispatchFriends* const friends = ServerDispatch::FriendsDispatch();
    const ActiveFriend* const record = friends ? friends->FindUser(m_playerId) : nullptr;
    const bool isFriend = record && m_playerId != ServerDispatch::SafeLocalPlayerID();
    const bool isAddedByCode = isFriend && record->m_type == ActiveFriend::AddedByCode;
    // A missing id and an empty one count the same.
    const bool hasFacebookId = isFriend && !record->m_facebookId.value_or("").empty();
    ShowPart(m_removeFriendButton, isAddedByCode);
    ShowPart(m_facebookFriendButton, isFriend && !isAddedByCode && hasFacebookId);
    ShowPart(m_gamecenterFriendButton, isFriend && !isAddedByCode && !hasFacebookId);
}

// --- Removing the friend ---

void FriendInfoDialog::RemoveFriend() {
    // A second tap during the wait would send the request again.
    if (IsRemoving()) return;
    if (ServerDispatch* const session = ServerDispatch::Instance())
        session->RequestRemoveCustomFriend(m_playerId);
    m_answer.Begin();
}

void FriendInfoDialog::Event_RemoveCustomFriendResponse(const CustomFriendResponse& response) {
    // Zero and negative results become RemovalFailed, so that -1, for example, is stored as 100
    // and gets the error text.
    m_answer.SetResult(response.m_result > 0 ? response.m_result : RemovalFailed);
}

void FriendInfoDialog::OnFrame() {
    DialogPage::OnFrame();
    using enum LanguageStringIdentifier;
    if (!m_answer.Update(ACTION_REMOVE_FRIEND, ACTION_REMOVE_FRIEND, RemovalText)) return;
    // The entry is removed only on success, but the fetch below follows every finished wait, so a
    // failed removal also refreshes the list.
    if (m_answer.Result() == CustomFriendResponse::OK) OnRemoved();
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
}

void FriendInfoDialog::OnRemoved() {
    // Changes the original that other holders share. The dialog's own copy keeps the row, so what
    // it shows stays valid.
    EventLeaderboard& leaderboard = *Selection().m_original;
    // Looks the player up by id because the selected index may be out of date. Rankings count from
    // 1 and entries from 0, so ranking 4 removes entry 3.
    leaderboard.RemoveEntry(leaderboard.GetRanking(m_playerId) - 1);
    // The list does not wait for the answer to the fetch that follows.
    PQEventDispatch::GenerateEvent(EventNames::LeaderboardFriendRequestChanged, std::string(), true);
}

} // namespace Zephrun
