/*
 * Tests what a writer turns into a transaction and when. Edits reach the live profile at once,
 * while the transaction is made when the writer is disposed or destroyed. Its updates are measured
 * against the last commit, but its currency deltas against the moment the writer was opened.
 * Opening a writer needs a loaded profile, and closing one needs the manager.
 */
#include "tests/profile/ProfileTest.h"

namespace {

using namespace Zephrun;
using Texts = std::vector<std::string>;

class ProfileWriters : public ProfileTest {
protected:
    ProfileWriters() { Load(); }

    // Returns the updates of the newest transaction as "path=value" strings.
    Texts Updates() const {
        Texts updates;
        // The local copy keeps the transactions alive while the loop reads the newest. At least
        // one must be pending.
        const auto transactions = m_manager.PlayerStateDataTransactions();
        for (const auto& [key, text] : *transactions.back().m_updates.m_playerStateData) {
            // Skip the play time, which changes every frame.
            if (key.find("TimeGameOpen") == key.npos) updates.push_back(key + "=" + text);
        }
        return updates;
    }
};

TEST_F(ProfileWriters, RecordChangesAndCurrencyDeltas) {
    PlayerStateWriter("start").Dispose();
    {
        NonCriticalPlayerStateWriter setUp;
        setUp.PlayerState.AddFreeKorrinRings(4);
        setUp.PlayerState.AddPurchasedKorrinRings(20);
    }
    PlayerStateWriter writer("purchase");
    // Free rings go first: 4 free and 6 of the 20 purchased pay for the 10, which leaves 14.
    writer.PlayerState.SpendKorrinRings(10);
    writer.PlayerState.AddRings(250);
    EXPECT_EQ(Live().Rings, 250) << "changes count at once";
    writer.Dispose();
    // A second call must not record the transaction again.
    writer.Dispose();

    EXPECT_EQ(Pending(), (Texts{"StateCreationTransactionName", "purchase"}));
    const PlayerStateDataTransaction transaction = m_manager.PlayerStateDataTransactions().back();
    // The non-critical writer's changes are included in the updates, but not in the currency deltas.
    EXPECT_EQ(Updates(), (Texts{"KorrinRingsPurchased=14", "Rings=250"}));
    EXPECT_EQ(transaction.m_korrinRingsFreeDelta, -4);
    EXPECT_EQ(transaction.m_korrinRingsPurchasedDelta, -6);
    EXPECT_EQ(transaction.m_goldRingsDelta, 250);
    EXPECT_EQ(transaction.m_conflictLocalBaseVersion, -1);
    EXPECT_EQ(m_manager.CurrentDictionary(), Flat());
}

TEST_F(ProfileWriters, RecordNothingWithoutAChange) {
    PlayerStateWriter("nothing").Dispose();
    // A message claim does not make a transaction by itself, but purchase data does, even with no
    // change to the profile.
    PlayerStateWriter claim("claim");
    claim.AttachMessageClaim({.m_messageId = 5});
    claim.Dispose();
    EXPECT_EQ(Pending().size(), 1u);

    PlayerStateWriter purchase("purchase");
    purchase.AttachIAPData({.m_productId = "rings"});
    purchase.Dispose();
    const PlayerStateDataTransaction transaction = m_manager.PlayerStateDataTransactions().at(1);
    EXPECT_EQ(transaction.m_iapInfo->m_productId, "rings");
    EXPECT_TRUE(transaction.m_additions.m_playerStateData->empty());
    EXPECT_TRUE(transaction.m_removals.m_playerStateData->empty());
    EXPECT_TRUE(transaction.m_updates.m_playerStateData->empty());
}

TEST_F(ProfileWriters, AttachedScoresAndClaimsSurviveARestart) {
    PlayerStateWriter run("run");
    // A score is enough to record a transaction without any change to the profile.
    run.AttachHiScoreData({.m_score = 900});
    run.Dispose();
    PlayerStateWriter event("event");
    event.AttachEventScoreData({.m_eventId = 4});
    event.AttachMessageClaim({.m_messageId = 5});
    event.Dispose();

    Load();
    const auto transactions = m_manager.PlayerStateDataTransactions();
    ASSERT_EQ(transactions.size(), 3u);
    EXPECT_EQ(transactions[1].m_hiScore.value().m_score, 900);
    EXPECT_FALSE(transactions[1].m_eventScore);
    EXPECT_EQ(transactions[2].m_eventScore.value().m_eventId, 4);
    EXPECT_EQ(transactions[2].m_messageClaim.value().m_messageId, 5);
}

TEST_F(ProfileWriters, NestedWriterIncludesTheOuterWritersChanges) {
    PlayerStateWriter outer("outer");
    outer.PlayerState.AddRings(1);
    {
        PlayerStateWriter inner("inner");
        inner.PlayerState.AddRings(10);
        EXPECT_TRUE(PlayerStateWriter::TransationActive());
    }
    EXPECT_FALSE(PlayerStateWriter::TransationActive()) << "a flag, not a count";
    // The inner updates include the outer writer's ring, 1 + 10 = 11, but the inner delta is the
    // 10 added since it was opened.
    EXPECT_EQ(Updates(), Texts{"Rings=11"});
    outer.PlayerState.AddRings(100);
    outer.Dispose();
    EXPECT_EQ(Updates(), Texts{"Rings=111"});
    const auto transactions = m_manager.PlayerStateDataTransactions();
    EXPECT_EQ(transactions[1].m_goldRingsDelta, 10);
    // The outer delta covers everything since the outer writer was opened, 1 + 10 + 100, including
    // the inner writer's part.
    EXPECT_EQ(transactions[2].m_goldRingsDelta, 111);
}

TEST_F(ProfileWriters, RecordChangesMadeBeforeAnException) {
    const auto fail = [] {
        // The exception destroys the writer on its way out, and that commits the 5 rings already
        // added.
        PlayerStateWriter writer("half done");
        writer.PlayerState.AddRings(5);
        throw Error("the rest fails");
    };
    EXPECT_THROW(fail(), Error);
    Load();
    EXPECT_EQ(Pending().back(), "half done");
    EXPECT_EQ(Live().Rings, 5);
}

TEST_F(ProfileWriters, CloseEvenIfRecordingFails) {
    PlayerStateWriter writer("late");
    writer.PlayerState.AddRings(1);
    Object::DestroyNow(&m_manager.Owner());
    // An explicit Dispose passes the failure on to the caller, but it has to clear the active flag
    // first.
    EXPECT_THROW(writer.Dispose(), InvalidOperationError);
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
    { PlayerStateWriter forgotten("forgotten"); }
    // A destructor must not throw, so a writer that was not disposed reports the failure as an
    // error instead.
    EXPECT_EQ(TakeErrors(),
              Texts{"Failed to record the transaction \"forgotten\": There is no PlayerStateManager"});
}

class WithoutAProfile : public ProfileTest {};

TEST_F(WithoutAProfile, OpeningAWriterThrows) {
    EXPECT_EQ(PlayerState::Instance(), nullptr);
    EXPECT_THROW(PlayerStateWriter("too early"), InvalidOperationError);
    // The failed constructor must not leave the flag set, since no destructor will run to clear
    // it.
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
}

} // namespace
