/*
 * Takes friend codes through their life in FriendRequestManager: added, sent, answered by the
 * server and shown as leaderboard rows. The requests are kept in the live profile, which is why
 * the fixture loads one. Answers arrive as events carrying the response and the code, as Answer
 * raises them.
 */
#include "server/friends/FriendRequestManager.h"
#include "server/records/FriendRecords.h"
#include "store/events/EventLeaderboard.h"
#include "tests/profile/ProfileTest.h"

namespace Zephrun {
namespace {

class FriendRequestTest : public ProfileTest {
protected:
    FriendRequestTest() { Load(); }

    static void Answer(const std::string& code, CustomFriendResponse::FriendResultCode result) {
        CustomFriendResponse response;
        response.m_result = result;
        // The event carries a pointer to a local object, which is gone once Answer returns.
        const CustomFriendResponse* const answer = &response;
        PQEventDispatch::GenerateEvent(EventNames::AddCustomFriendResponse, answer, code);
    }

    FriendRequestManager& m_requests = Object::Make("requests").Add<FriendRequestManager>();
};

TEST_F(FriendRequestTest, KeepsCodesUntilTheServerHasAccepted) {
    // The second "AAA" is not added again, so three requests remain.
    for (const char* code : {"AAA", "BBB", "CCC", "AAA"}) m_requests.AddRequest(code);
    ASSERT_EQ(Live().FriendsRequests.size(), 3);
    EXPECT_EQ(Live().FriendsRequests[1].RequestId, -10001);
    EXPECT_EQ(m_requests.NumPendingRequests(), 3);
    EXPECT_EQ(m_requests.GetFirstPendingRequestCode(), "AAA");

    m_requests.ChangeRequestStatus("AAA", FriendRequestManager::RequestStatus::Sent);
    EXPECT_EQ(m_requests.GetFirstPendingRequestCode(), "BBB");
    // A friend who is already in the list counts as success and leaves no row. The other two
    // failures keep their requests as rows with an error, though they are no longer pending. An
    // answer to an unknown code changes nothing.
    Answer("AAA", CustomFriendResponse::FriendAlreadyInList);
    Answer("BBB", CustomFriendResponse::NotFound);
    Answer("CCC", CustomFriendResponse::FriendsLimitReached);
    Answer("unknown", CustomFriendResponse::OK);
    EXPECT_EQ(m_requests.NumPendingRequests(), 0);
    EXPECT_EQ(m_requests.GetFirstPendingRequestCode(), "");

    const std::vector<EventLeaderboardScore>& rows = m_requests.GetRequestsScoresForLeaderboard();
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].m_name, "BBB");
    EXPECT_EQ(rows[0].Status, FriendRequestManager::RequestStatus::Error_NotFound);
    EXPECT_EQ(rows[1].Status, FriendRequestManager::RequestStatus::Error_Limit);
}

} // namespace
} // namespace Zephrun
