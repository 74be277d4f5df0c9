/*
 * Tests how a player's profile survives restarts, uploads, downloads and conflicts with the
 * server. The checks mostly compare three forms of one profile: the live one that writers edit,
 * the manager's dictionary, and the copy rebuilt from the saved properties. A commit adds a
 * pending transaction, and an upload folds the oldest ones into the base and sets its version.
 * When the versions of device and server differ, a conflict has to be resolved for one side.
 * Scripted cases check single rules, then a randomised run mixes the same steps against a
 * simulated server.
 */
#include "content/sprites/SpriteInstance.h"
#include "platform/data/Resources.h"
#include "publisher/plugin/PQPluginController.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "tests/profile/ProfileTest.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

#include <fstream>

namespace {

using namespace Zephrun;
using Texts = std::vector<std::string>;

void Write(std::string description, int32_t rings) {
    PlayerStateWriter writer(std::move(description));
    writer.PlayerState.AddRings(rings);
    writer.Dispose();
}

// Returns the last saved base with all saved transactions applied.
PlayerStateDictionary Saved() {
    const PQPropertyList& list = PQPropertyStore::ActiveProperties();
    const auto read = [&](const std::string& key) {
        return *PQNetJSONSerializer::Decode(list.AsString(key));
    };
    PlayerStateDictionary saved = PlayerStateDictionary::FromPlayerStateDataDictionary(
        *PlayerStateDataPairArray::fromObject(read("PSM_BasePlayerState")));
    // The count's key is also the prefix of the entries: a count of 2 means PSM_TransactionCount_0
    // and PSM_TransactionCount_1. They are applied oldest first, since a later update overwrites
    // an earlier value.
    for (int i = 0; i < list.AsInt("PSM_TransactionCount"); ++i) {
        saved.ApplyTransaction(
            *PlayerStateDataTransaction::fromObject(read("PSM_TransactionCount_" + std::to_string(i))));
    }
    return saved;
}

class ProfileSync : public ProfileTest {};

TEST_F(ProfileSync, RestartLoadsTheLastCommit) {
    Load();
    Write("a", 5);
    Write("b", 6);
    const Dictionary committed = Flat();
    {
        NonCriticalPlayerStateWriter lost;
        lost.PlayerState.AddRings(100);
    }
    Load();
    EXPECT_EQ(Flat(), committed);
    EXPECT_EQ(Pending(), (Texts{"StateCreationTransactionName", "a", "b"}));
    EXPECT_TRUE(m_manager.HasTransactionsPending());
}

TEST_F(ProfileSync, UploadedTransactionsAreMergedIntoTheBase) {
    Load();
    Write("a", 5);
    Write("b", 6);
    // Three transactions are pending: the creation, a and b. Asking for 10 returns the 3 there
    // are.
    EXPECT_EQ(m_manager.GetPlayerStateDataTransactions(2).size(), 2u);
    EXPECT_EQ(m_manager.GetPlayerStateDataTransactions(10).size(), 3u);
    // Acknowledges the two oldest, the creation and a. Their changes move into the base, so the
    // saved base plus b still gives the live profile.
    m_manager.OnSeverTransactionUploadComplete(2, 17);
    EXPECT_EQ(Pending(), Texts{"b"});
    EXPECT_EQ(m_manager.GetInitialStateVersion(), 17);
    EXPECT_EQ(Saved(), Flat());
    // The count may exceed what is pending: with b alone left, 5 empties the queue.
    m_manager.OnSeverTransactionUploadComplete(5, 18);
    EXPECT_EQ(Pending(), Texts{});
    EXPECT_EQ(Saved(), Flat());
}

// The local profile wins through a transaction that turns the server's profile back into the local
// base. Local changes that were still pending stay behind it in the queue.
TEST_F(ProfileSync, AcceptingTheLocalProfileRevertsTheServer) {
    Load();
    Write("a", 300);
    // The base is now version 5 with 300 rings. The next write stays pending and brings the live
    // profile to 301.
    m_manager.OnSeverTransactionUploadComplete(2, 5);
    Write("b", 1);
    const Dictionary live = Flat();
    Dictionary server = m_manager.CurrentDictionary();
    server.ApplyTransaction(*PlayerStateManager::GenerateTransaction(
        "", server, DictionaryOf({{"Rings", "500"}, {"KorrinRingsFree", "x"}}), false));
    m_manager.OnConflict(server, 9);
    EXPECT_FALSE(m_manager.AutoResolveConflict()) << "the player chooses";
    m_manager.ResolveConflictAcceptLocalVersion();
    m_manager.ResolveConflictAcceptLocalVersion(); // simulates a double tap
    EXPECT_FALSE(m_manager.IsInConflict());

    EXPECT_EQ(Pending(), (Texts{"conflict: reverting from version 5 to 9", "b"}));
    const PlayerStateDataTransaction revert = m_manager.PlayerStateDataTransactions()[0];
    // Going from the server's 500 rings back to the base's 300 is -200. Transaction b then leads
    // to the live 301.
    EXPECT_EQ(revert.m_goldRingsDelta, -200);
    EXPECT_EQ(revert.m_conflictLocalBaseVersion, 5);
    EXPECT_EQ(m_manager.GetInitialStateVersion(), 9);
    EXPECT_EQ(Saved(), live);
    EXPECT_EQ(Flat(), live);

    m_manager.OnSeverTransactionUploadComplete(2, 10);
    // The server's content is the same under another version, so accepting the local profile needs
    // no revert transaction.
    m_manager.OnConflict(live, 11);
    m_manager.ResolveConflictAcceptLocalVersion();
    EXPECT_EQ(Pending(), Texts{}) << "there was nothing to take back";
}

TEST_F(ProfileSync, AcceptingTheServerProfileDropsLocalChanges) {
    Load();
    Write("a", 300);
    m_manager.OnConflict(
        DictionaryOf({{"ProfileAPIVersion", "8"}, {"ProfileDevelopmentVersion", "1"}, {"Rings", "7"}}), 9);
    m_manager.ResolveConflictAcceptServerVersion();
    EXPECT_FALSE(m_manager.IsInConflict());
    EXPECT_EQ(Pending(), Texts{});
    EXPECT_EQ(Live().Rings, 7);
}

TEST_F(ProfileSync, EmptyServerProfileDoesNotWipeTheLocalOne) {
    Load();
    Write("a", 300);
    // An empty profile is refused as a download. As a conflict it is resolved in favour of the
    // local profile without asking the player.
    EXPECT_FALSE(m_manager.OnDownloadedNewState({}, 3));
    m_manager.OnConflict({}, 4);
    EXPECT_TRUE(m_manager.AutoResolveConflict());
    EXPECT_EQ(Live().Rings, 300);
    EXPECT_EQ(Saved(), Flat());
}

TEST_F(ProfileSync, AProfileThatOnlyANewerGameCanReadChangesNeitherSide) {
    Load();
    Write("a", 300);
    const Texts pending = Pending();
    // Format 8 is the current one, so it is the development version 2, above this game's 1, that
    // makes the profile unreadable here. It has to be refused before a conflict opens or version 3
    // is adopted.
    const Dictionary newer =
        DictionaryOf({{"ProfileAPIVersion", "8"}, {"ProfileDevelopmentVersion", "2"}, {"Rings", "777"}});
    EXPECT_FALSE(m_manager.OnDownloadedNewState(newer, 3));
    EXPECT_FALSE(m_manager.OnConflict(newer, 3));
    EXPECT_FALSE(m_manager.IsInConflict());
    EXPECT_EQ(Live().Rings, 300);
    EXPECT_EQ(Pending(), pending);
    EXPECT_EQ(m_manager.GetInitialStateVersion(), 0);
}

// A newer game has stored values that this one does not know.
TEST_F(ProfileSync, UnknownValuesStayAsTheyAre) {
    const Dictionary unknown = DictionaryOf({{"Pets", "5"},
                                             {"Garden.Item[3].Flower", "rose"},
                                             {"LastClaimDate.Place", "home"},
                                             {"CharacterStates.Item[Velko].Hats.Item[1]", "red"},
                                             {"LocalInboxItems.Item[0].Colour", "blue"}});
    Dictionary server = DictionaryOf({{"ProfileAPIVersion", "8"},
                                      {"ProfileDevelopmentVersion", "1"},
                                      {"SeenTicketsOverPopup", "True"},
                                      {"EnteredEvents.Item[2000000000]", "1"},
                                      {"CharacterStates.Item[Velko].UpgradableLevel", "3"},
                                      {"LocalInboxItems.Item[0].MessageID", "7"}});
    server.ApplyTransaction(*PlayerStateManager::GenerateTransaction("", {}, unknown, false));
    // Returns which of the unknown values the device would leave on the server.
    const auto left = [&] {
        // Replays the pending transactions on a copy, as an upload would, so server stays
        // unchanged for the next call.
        Dictionary uploaded = server;
        for (const auto& transaction : m_manager.PlayerStateDataTransactions())
            uploaded.ApplyTransaction(transaction);
        EXPECT_EQ(uploaded, m_manager.CurrentDictionary());
        EXPECT_EQ(uploaded, Saved());
        EXPECT_EQ(uploaded.ExtractData("SeenTicketsOverPopup"), "") << "obsolete, not unknown";
        EXPECT_EQ(uploaded.ExtractData("EnteredEvents.Item[2000000000]"), "") << "damaged, not unknown";
        std::string values;
        // Values are joined in path order, from CharacterStates to Pets. A missing one leaves just
        // its space, which shows as two spaces in a row.
        for (const auto& [path, value] : unknown.getDictionary()) values += uploaded.ExtractData(path) + " ";
        return values;
    };

    Load();
    m_manager.OnDownloadedNewState(server, 1);
    const auto upgrade = [] {
        PlayerStateWriter writer("Upgrade");
        writer.PlayerState.SetCharacterState(CharacterDefines::Type::Velko, {4});
    };
    upgrade();
    EXPECT_EQ(left(), "red rose home blue 5 ");
    Load();
    Write("a", 1);
    EXPECT_EQ(left(), "red rose home blue 5 ");

    // The newer game changes a value, and the player then keeps this device's profile.
    server.ApplyTransaction(*PlayerStateManager::GenerateTransaction("", DictionaryOf({{"Pets", "5"}}),
                                                                     DictionaryOf({{"Pets", "6"}}), false));
    // The local rings win here, but for a value that this game does not know, the server's newer 6
    // must replace the 5 downloaded earlier.
    m_manager.OnConflict(server, 2);
    m_manager.ResolveConflictAcceptLocalVersion();
    EXPECT_EQ(left(), "red rose home blue 6 ");
    EXPECT_EQ(Live().Rings, 1);

    // A value belongs to its element of a list, and must not move to another one.
    PlayerStateWriter writer("Another message");
    // The new message takes index 0 from message 7. The colour belonged to message 7, so it must
    // vanish instead of passing to message 8.
    writer.PlayerState.RemoveFromInbox(0);
    writer.PlayerState.AddToInbox({.MessageID = 8});
    writer.Dispose();
    EXPECT_EQ(left(), "red rose home  6 ");
}

TEST_F(ProfileSync, DamagedSaveKeepsItsReadableParts) {
    Load();
    Write("a", 5);
    Write("b", 6);
    Write("c", 7);
    PQPropertyList list = PQPropertyStore::ActiveProperties();
    // Of the four saved entries, a becomes empty and b goes missing. Each costs one error, and
    // loading still goes on to c.
    list.AddProperty("PSM_TransactionCount_1", "{}");
    list.RemoveProperty("PSM_TransactionCount_2");
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list);
    EXPECT_EQ(Pending(), (Texts{"StateCreationTransactionName", "c"}));
    // The transaction of c stores the resulting 18, not the added 7, so the total survives the
    // loss of a and b.
    EXPECT_EQ(Live().Rings, 18);
    EXPECT_EQ(TakeErrors().size(), 2u);

    // A damaged count must not lead to an error for every entry it promises. Loading has to give
    // up early and keep what it could read.
    list.AddProperty("PSM_TransactionCount", 2'000'000'000);
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list);
    EXPECT_EQ(Live().Rings, 18);
    EXPECT_LT(TakeErrors().size(), 100u);

    // Without a readable base the transactions are dropped as well and a new profile is created.
    // One error covers the whole loss.
    list.AddProperty("PSM_BasePlayerState", "[");
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list);
    EXPECT_EQ(Pending(), Texts{"StateCreationTransactionName"});
    EXPECT_EQ(Live().Rings, 0);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(ProfileSync, ResetCreatesANewProfile) {
    Load();
    Write("a", 5);
    m_manager.OnSeverTransactionUploadComplete(2, 17);
    m_manager.ResetPlayerState();
    Load();
    EXPECT_EQ(Live().Rings, 0);
    EXPECT_EQ(m_manager.GetInitialStateVersion(), 0);
    EXPECT_EQ(Pending(), Texts{"StateCreationTransactionName"});
}

// A quit listener that subscribes after PlayerStateManager, which unsubscribes during its own callback.
class QuitListener : public Component {
    REFLECTED
public:
    void ApplicationQuit() { m_wasNotified = true; }
    bool m_wasNotified = false;
};
DESCRIBE(QuitListener, Component)

class Quitting : public ProfileTest {
protected:
    Quitting() {
        Object::Make("plug-ins").Add<PQPluginController>();
        PQPluginController::OnGameApplicationQuit() += {&m_quitListener, &QuitListener::ApplicationQuit};
        RunFrames(1);
    }

    QuitListener& m_quitListener = Object::Make("witness").Add<QuitListener>();
};

// With no profile loaded, quitting must not create a save, and it must still reach the listeners
// after the manager.
TEST_F(Quitting, SavesNothingBeforeAProfileIsLoaded) {
    m_engine.Quit();
    EXPECT_FALSE(Files::Exists(m_folder / "save"));
    EXPECT_TRUE(m_quitListener.m_wasNotified);
}

TEST_F(Quitting, CommitsUnrecordedChanges) {
    Load();
    NonCriticalPlayerStateWriter writer;
    // Disposing this writer records no transaction. Quitting has to commit the leftover 100 rings
    // itself, under the name Closing Game.
    writer.PlayerState.AddRings(100);
    writer.Dispose();
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
    m_engine.Quit();
    EXPECT_TRUE(m_quitListener.m_wasNotified);
    Load();
    EXPECT_EQ(Live().Rings, 100);
    EXPECT_EQ(Pending().back(), "Closing Game");
}

// A downloaded profile with development version 2 is refused, but the device's own save with that
// version is replaced by a new profile, and the game returns to the splash page.
TEST_F(ProfileSync, ProfileWithAnotherDevelopmentVersionIsReset) {
    std::filesystem::create_directories(m_folder / "scenes");
    std::ofstream(m_folder / "scenes/s_menu_splash.xml") << R"(<page kind="Menu" id="splash"/>)";
    Resources::AddFolder(m_folder.Path());
    Load();
    PQPropertyList list;
    list.AddProperty("PSM_BasePlayerState", R"({"playerStateData":[{"k":"ProfileAPIVersion","v":"8"},
        {"k":"ProfileDevelopmentVersion","v":"2"},{"k":"Rings","v":"7"}]})");
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list);
    RunFrames(2);
    EXPECT_EQ(Live().Rings, 0);
    EXPECT_EQ(Live().ProfileDevelopmentVersion, 1);
    EXPECT_EQ(Pending().front(), "StateCreationTransactionName");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
    Resources::Reset();
}

TEST_F(ProfileSync, SessionTimeIsUpdatedWhileTheGameRuns) {
    Load();
    const auto setClocks = [](int deviceSeconds, int uptimeSeconds) {
        Time::SetWallClock(DateTime::FromUnixMilliseconds(deviceSeconds * 1000));
        Time::SetUptime(std::chrono::seconds(uptimeSeconds));
    };
    setClocks(100, 5000);
    m_manager.SendDurationTime();
    // The session's time is its start plus the elapsed uptime: 100 + (5007 - 5000) = 107. The wall
    // clock's jump to 90,000 must not count.
    setClocks(90'000, 5007); // the player sets the device's clock
    RunFrames(60, 0.1);
    PQPropertyStore::Save();
    Load();
    EXPECT_EQ(m_manager.GetPlayerSessionStartTime(), 100);
    EXPECT_EQ(m_manager.GetPlayerSessionDurationTime(), 107);
}

// --- Randomised consistency test ---

// Simulates a player with two devices and a server for a thousand random steps. No change may be lost, and
// none may appear that the player did not make.
class ProfileHistory : public ProfileTest {
protected:
    // Gives 0 to below - 1, so below must be at least 1.
    int Draw(int below) { return std::uniform_int_distribution(0, below - 1)(m_random); }

    void Edit(PlayerState::EditablePlayerState& edit) {
        const PlayerState& state = edit.Instance();
        const std::string key(1, static_cast<char>('a' + Draw(5)));
        switch (Draw(12)) {
        case 0:
            return edit.AddRings(Draw(1000) - 300);
        case 1:
            return edit.SpendKorrinRings(Draw(9));
        case 2:
            return edit.AddFreeKorrinRings(Draw(20));
        case 3:
            return edit.AddToInventory(key, Draw(3));
        case 4:
            return edit.AddToInbox({.ProductId = key, .MessageID = Draw(1000)});
        case 5:
            return state.LocalInboxItems.empty() ? void() : edit.RemoveFromInbox(0);
        case 6:
            return edit.SetSpriteInventory(std::vector(Draw(5), m_sprite), std::array{Draw(5), 0, -1});
        case 7:
            // Most sevenths have no exact decimal form, so this tests whether a float keeps its
            // value when it is stored as text.
            return edit.SetAchievementProgress(key, static_cast<float>(Draw(1000)) / 7);
        case 8:
            return edit.SetDialogManagerProperty(key, "\"行\\" + std::to_string(Draw(100)));
        // The quote, the non-ASCII character and the backslash have to survive the JSON encoding.
        case 9:
            return Draw(2) ? edit.ResetTargettedOfferPurchaseHistory()
                           : edit.IncreaseTargettedOfferPurchaseHistory(key);
        case 10:
            return edit.SetCurrentTargettedOffer(Draw(2) ? std::optional(key) : std::nullopt);
        default:
            return PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsCollected, Draw(50));
        }
    }

    void Commit() {
        PlayerStateWriter writer("step");
        // The loop includes 0, so a commit holds one to three edits.
        for (int i = Draw(3); i >= 0; --i) Edit(writer.PlayerState);
        writer.Dispose();
    }

    void Upload() {
        // A different version means that the server has changed. Nothing is sent then; the
        // conflict stays open until a later step resolves it.
        if (m_manager.GetInitialStateVersion() != m_serverVersion) {
            m_manager.OnConflict(m_server, m_serverVersion);
            return;
        }
        // Takes 0 to 49 transactions. An empty batch is allowed and still raises the version on
        // both sides.
        const auto transactions = m_manager.GetPlayerStateDataTransactions(Draw(50));
        for (const auto& transaction : transactions) m_server.ApplyTransaction(transaction);
        m_manager.OnSeverTransactionUploadComplete(static_cast<int32_t>(transactions.size()),
                                                   ++m_serverVersion);
    }

    void Download() {
        // A download replaces the local profile, so it is skipped while changes are pending. An
        // empty server has nothing to give.
        if (m_manager.HasTransactionsPending() || !m_server.HasContents()) return;
        m_manager.OnDownloadedNewState(m_server, m_serverVersion);
        EXPECT_EQ(Flat(), m_server);
    }

    void Restart() {
        // The live profile may hold unrecorded edits that a restart drops, so the manager's
        // dictionary is the one to compare with.
        const Dictionary committed = m_manager.CurrentDictionary();
        Load();
        EXPECT_EQ(Flat(), committed);
    }

    // Rewrites the server's profile as a whole, without a transaction. The higher version turns
    // this device's next upload into a conflict unless it downloads first.
    void PlayOnOtherDevice() {
        if (!m_server.HasContents()) return;
        const auto state = std::make_shared<PlayerState>();
        Dictionary::ToPlayerState(m_server, *state);
        PlayerState::EditablePlayerState edit(state);
        Edit(edit);
        m_server = Dictionary::FromPlayerState(*state);
        ++m_serverVersion;
    }

    // This step is also drawn when no conflict is open, and the copies have to agree after that
    // too.
    void Resolve() {
        if (Draw(2))
            m_manager.ResolveConflictAcceptLocalVersion();
        else
            m_manager.ResolveConflictAcceptServerVersion();
    }

    const std::shared_ptr<SpriteInstance> m_sprite =
        std::make_shared<ConsumableSpriteInstance>(Object::Make("sprite").Add<ConsumableSprite>(), nullptr);
    std::mt19937 m_random{7};
    Dictionary m_server;
    int32_t m_serverVersion = 0;
};

TEST_F(ProfileHistory, AllCopiesAgreeAfterEveryCommit) {
    Load();
    PQPropertyStore::Save();
    for (int step = 0; step < 1000 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        switch (Draw(12)) {
        case 0:
            Restart();
            break;
        case 1:
        case 2:
            Upload();
            break;
        case 3:
            PlayOnOtherDevice();
            Download();
            break;
        case 4:
            Resolve();
            break;
        case 5: {
            // Unrecorded edits let the live profile run ahead of the manager's dictionary, so
            // those two are compared after a commit and not after this step.
            NonCriticalPlayerStateWriter writer;
            Edit(writer.PlayerState);
            break;
        }
        default:
            Commit();
            EXPECT_EQ(m_manager.CurrentDictionary(), Flat());
        }
        EXPECT_EQ(Saved(), m_manager.CurrentDictionary());
    }

    // Records edits that a non-critical writer may have left, as they would otherwise never reach
    // the server.
    Commit();
    if (m_manager.GetInitialStateVersion() != m_serverVersion) {
        // Sends nothing, because the versions differ, but opens the conflict. Accepting the local
        // profile then adopts the server's version, so that the loop below can upload the rest.
        Upload();
        m_manager.ResolveConflictAcceptLocalVersion();
    }
    while (!m_manager.PlayerStateDataTransactions().empty()) Upload();
    EXPECT_EQ(m_server, Flat()) << "the server ends with what the player sees";
}

} // namespace
