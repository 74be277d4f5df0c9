#include "core/save/PQPropertyStore.h"

#include "core/events/PQEventDispatch.h"
#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "shell/CharacterDefines.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace Zephrun;

constexpr std::string_view passPhrase = "a pass phrase";
constexpr std::string_view testIv = "0123456789abcdef";

// Forwards the store's events to callbacks that the test sets.
class Subscriber : public Component {
    REFLECTED
public:
    std::function<void(PQPropertyList&)> m_onSave = [](PQPropertyList&) {};
    std::function<void(PQPropertyList&)> m_onLoad = [](PQPropertyList&) {};

protected:
    void OnCreate() override {
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    }

private:
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList) { m_onSave(propertyList); }
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList) { m_onLoad(propertyList); }
};
DESCRIBE(Subscriber, Component, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)

class SaveStore : public EngineTest {
protected:
    SaveStore() {
        Files::SetDataFolder(m_folder.Path());
        SettingsFile::Override("save.initialisationVector", testIv);
        PQPropertyStore::SetKey(passPhrase);
    }
    ~SaveStore() override { Files::SetDataFolder({}); }

    bool Save(std::string_view name, std::string_view value) {
        m_subscriber.m_onSave = [=](PQPropertyList& list) { list.AddProperty(name, value); };
        return PQPropertyStore::Save();
    }
    std::string Load(std::string_view name) {
        std::string value = "not notified";
        m_subscriber.m_onLoad = [&](PQPropertyList& list) {
            value = list.PropertyValid(name) ? list.AsString(name) : "absent";
        };
        PQPropertyStore::Load();
        m_subscriber.m_onLoad = [](PQPropertyList&) {};
        return value;
    }
    // Returns a save file without a checksum, as older clients wrote it, that holds the given plain text.
    static std::string FileWith(std::string_view lines) {
        const std::string cipherText = Aes128(ToBase64(passPhrase).substr(0, 16), testIv).Encrypt(lines);
        return std::string("\3", 1) + static_cast<char>(cipherText.size()) + std::string(3, '\0') +
               cipherText;
    }
    std::string SavedBytes(std::string_view value) {
        Save("abc", value);
        return PQPropertyStore::GetSaveFileAsWholeString().value();
    }
    static std::string WithFlippedBit(std::string bytes, std::size_t bit) {
        bytes[bit / 8] ^= static_cast<char>(1 << bit % 8);
        return bytes;
    }
    std::string MemoryFolder() const {
        return std::filesystem::exists("/dev/shm") ? "/dev/shm" : m_folder.Path();
    }

    TestFolder m_folder;
    std::string m_primary = m_folder / "save";
    std::string m_backup = m_folder / "save-backup";
    Subscriber& m_subscriber = Object::Make("subscriber").Add<Subscriber>();
};

TEST_F(SaveStore, RoundTripsEveryValueType) {
    m_subscriber.m_onSave = [](PQPropertyList& list) {
        list.AddProperty("Save Property Int", 56);
        list.AddProperty("Save Property Long", int64_t{999999999999999999});
        list.AddProperty("Save Property Float", 2.3f);
        list.AddProperty("Save Property Double", 99.99);
        list.AddProperty("Save Property String", "String Value");
        list.AddProperty("Save Property Bool", true);
        list.AddProperty("Empty", "");
        list.AddProperty("Enumeration", CharacterDefines::Type::None);
    };
    bool loaded = false;
    m_subscriber.m_onLoad = [&](PQPropertyList& list) {
        EXPECT_EQ(list.AsInt("save property INT"), 56);
        EXPECT_EQ(list.AsLong("Save Property Long"), 999999999999999999);
        EXPECT_EQ(list.AsFloat("Save Property Float"), 2.3f);
        EXPECT_EQ(list.AsDouble("Save Property Double"), 99.99);
        EXPECT_EQ(list.AsString("Save Property String"), "String Value");
        EXPECT_TRUE(list.AsBool("Save Property Bool"));
        EXPECT_TRUE(list.PropertyValid("Empty"));
        EXPECT_EQ(list.AsString("Enumeration"), "None");
        EXPECT_EQ(list.AsInt("missing"), 0);
        EXPECT_EQ(list.AsInt("Save Property String"), 0) << "a key that was read with the wrong type";
        loaded = true;
    };
    EXPECT_TRUE(PQPropertyStore::Save());
    PQPropertyStore::Load();
    EXPECT_TRUE(loaded);

    m_subscriber.m_onLoad = [](PQPropertyList& list) { EXPECT_TRUE(list.Properties().empty()); };
    PQPropertyStore::Reset();
    EXPECT_TRUE(Files::Exists(m_primary));
}

TEST_F(SaveStore, SavesBeforeTheFirstLoad) {
    for (const std::string value : {"first", "second"}) {
        m_subscriber.m_onSave = [=](PQPropertyList& list) { list.AddProperty("abc", value); };
        EXPECT_TRUE(PQPropertyStore::Save());
    }
    EXPECT_EQ(Load("abc"), "second");
}

TEST_F(SaveStore, ReplacesNoEarlierSaveBeforeTheFirstLoad) {
    std::string openId;
    PQPropertyStore::SetAccountSource([&] { return openId; });
    const std::string progress = FileWith("0\n1\n3403398717\nprogress\n");
    Files::WriteWhole(m_folder / "other", progress);
    Files::WriteWhole(m_folder / "playersave-backup", progress);
    EXPECT_TRUE(PQPropertyStore::Save()) << "a new player";
    PQPropertyStore::SetFileName("other");
    EXPECT_FALSE(PQPropertyStore::Save());
    PQPropertyStore::SetFileName("save");
    openId = "player";
    EXPECT_FALSE(PQPropertyStore::Save());
    PQPropertyStore::SaveBeforeQuit();
    EXPECT_EQ(Load("abc"), "progress");
    TakeErrors();
}

TEST_F(SaveStore, ReplacesNoSaveAfterALoadThatFailed) {
    Save("abc", "a new player");
    Load("abc");
    Save("abc", "progress");
    m_subscriber.m_onLoad = [](PQPropertyList&) { throw InvalidOperationError("no"); };
    EXPECT_THROW(PQPropertyStore::Load(), InvalidOperationError);
    PQPropertyStore::SaveBeforeQuit();
    EXPECT_FALSE(Save("abc", "a new profile"));
    EXPECT_EQ(Load("abc"), "progress");
}

TEST_F(SaveStore, SavesNothingAfterADeletionForGood) {
    Save("abc", "progress");
    PQPropertyStore::DeleteForGood();
    EXPECT_FALSE(PQPropertyStore::Save());
    PQPropertyStore::SaveBeforeQuit();
    EXPECT_TRUE(Files::List(m_folder.Path()).empty());
}

TEST_F(SaveStore, AListHoldsOneValuePerName) {
    PQPropertyList list;
    list.AddProperty(PQCRC32::Generate("first", PQCRC32::Case::Lower), "loaded");
    list.AddProperty("second", 2);
    list.AddProperty("FIRST", "changed");
    list.AddProperty("second", std::optional<std::string>());
    list.AddProperty("", 3);
    ASSERT_EQ(list.Properties().size(), 2u);
    EXPECT_EQ(list.Properties()[0].m_name, "FIRST");
    EXPECT_EQ(list.Properties()[0].m_value, "changed");
    EXPECT_EQ(list.AsInt("second"), 2);
}

// Existing files on players' devices must stay readable, and older clients must be able to read new ones.
TEST_F(SaveStore, WritesTheKnownFormat) {
    PQPropertyStore::SetFileName("other");
    Save("abc", "True");
    EXPECT_EQ(Files::ReadWhole(m_folder / "other"),
              FileWith("0\n1\n3403398717\nTrue\n") + "CRC1\xB9\x30\x80\x64");
    EXPECT_EQ(Files::ReadWhole(m_folder / "other-backup"), Files::ReadWhole(m_folder / "other"));

    PQPropertyStore::SetSaveVersion(4);
    PQPropertyStore::SetClientVersion(1);
    Save("abc", "True");
    const std::string otherVersions = "\4" + FileWith("1\n1\n3403398717\nTrue\n").substr(1);
    EXPECT_TRUE(Files::ReadWhole(m_folder / "other")->starts_with(otherVersions + "CRC1"));
}

TEST_F(SaveStore, LoadsTheBackupWhenTheSaveIsDamaged) {
    const std::string whole = FileWith("0\n1\n3403398717\nprimary\n");
    const std::string cases[] = {
        "",
        "\3",
        "\4" + whole.substr(1),                        // another version
        whole.substr(0, whole.size() - 1),             // a partial block
        whole.substr(0, 4) + '\x80' + whole.substr(5), // a negative length
        FileWith("1\n1\n3403398717\nprimary\n"),       // another client version
        FileWith("0\n2\n3403398717\nprimary\n"),       // fewer properties than the count
        whole.substr(0, whole.size() - 16),            // truncated inside the last value
        FileWith("0\n-1\n"),
        FileWith("0\n4000000000\n3403398717\nprimary\n"),
        FileWith("0\n1\nabc\nprimary\n"),
        FileWith("0"),
    };
    Files::WriteWhole(m_backup, FileWith("0\r\n1\r\n3403398717\r\nbackup\r\n"));
    for (const std::string& damaged : cases) {
        Files::WriteWhole(m_primary, damaged);
        EXPECT_EQ(Load("abc"), "backup") << ToBase64(damaged);
        EXPECT_EQ(TakeErrors().size(), 2u);
    }
    Files::Delete(m_backup);
    EXPECT_EQ(Load("abc"), "absent") << "a missing save is not an error";
}

TEST_F(SaveStore, LoadsAFileWithoutAChecksum) {
    const std::string longerFile = SavedBytes("a value that makes this file longer by several blocks");
    const std::string oldFile = FileWith("0\n1\n3403398717\nprimary\n");
    // Older clients overwrite the start of a file and leave the rest.
    for (const std::string& tail : {std::string(), std::string(32, 'x'), longerFile.substr(oldFile.size())}) {
        Files::WriteWhole(m_primary, oldFile + tail);
        EXPECT_EQ(Load("abc"), "primary") << tail.size();
    }
}

TEST_F(SaveStore, NoFlippedBitBeatsAnIntactBackup) {
    const TestFolder folder(MemoryFolder());
    Files::SetDataFolder(folder.Path());
    const std::string intact = SavedBytes("a value that is long enough to fill a few cipher blocks");
    Save("abc", "backup");
    testing::internal::CaptureStderr(); // every load logs two lines
    for (std::size_t bit = 0; bit < 8 * intact.size(); ++bit) {
        Files::WriteWhole(folder / "save", WithFlippedBit(intact, bit));
        EXPECT_EQ(Load("abc"), "backup") << "bit " << bit;
        Files::Delete(folder / "save-damaged-1");
    }
    testing::internal::GetCapturedStderr();
    TakeErrors();
}

TEST_F(SaveStore, LoadsAWrongChecksumOnlyWithoutABetterCopy) {
    const auto withWrongChecksum = [&](std::string_view value) {
        const std::string bytes = SavedBytes(value);
        return WithFlippedBit(bytes, 8 * bytes.size() - 1);
    };
    const std::string primary = withWrongChecksum("primary");
    const std::string backup = withWrongChecksum("backup");
    const std::string cases[][3] = {
        {primary, FileWith("0\n1\n3403398717\nbackup\n"), "backup"},
        {primary, backup, "primary"},
        {primary, "unreadable", "primary"},
        {"unreadable", backup, "backup"},
    };
    for (const auto& [primaryBytes, backupBytes, expected] : cases) {
        Files::WriteWhole(m_primary, primaryBytes);
        Files::WriteWhole(m_backup, backupBytes);
        EXPECT_EQ(Load("abc"), expected);
        EXPECT_EQ(Files::ReadWhole(m_primary + "-damaged-1"), primaryBytes);
        EXPECT_EQ(Load("abc"), expected) << "after a restart without a save";
        TakeErrors();
        for (const std::string& name : Files::List(m_folder.Path())) Files::Delete(m_folder / name);
    }
}

TEST_F(SaveStore, KeepsUnreadableCopiesUnderNewNames) {
    for (const std::string number : {"1", "2"}) {
        Files::WriteWhole(m_primary, "primary " + number);
        Files::WriteWhole(m_backup, "backup " + number);
        EXPECT_EQ(Load("abc"), "absent");
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), 3u);
        EXPECT_TRUE(errors[1].ends_with(m_primary + "-damaged-" + number)) << errors[1];
        EXPECT_TRUE(errors[2].ends_with(m_backup + "-damaged-" + number)) << errors[2];
        Save("abc", "new");
        EXPECT_EQ(Load("abc"), "new");
    }
    for (const std::string number : {"1", "2"}) {
        EXPECT_EQ(Files::ReadWhole(m_primary + "-damaged-" + number), "primary " + number);
        EXPECT_EQ(Files::ReadWhole(m_backup + "-damaged-" + number), "backup " + number);
    }
}

TEST_F(SaveStore, DoesNotSaveOverFilesAfterAnIoError) {
    Save("abc", "progress");
    // A link to itself cannot be opened, like a file with a temporary I/O error.
    for (const std::string& path : {m_primary, m_backup}) {
        Files::Rename(path, path + "-intact");
        std::filesystem::create_symlink(path, path);
    }
    EXPECT_EQ(Load("abc"), "absent");
    EXPECT_TRUE(TakeErrors().back().starts_with("Saving is turned off"));
    for (const std::string& path : {m_primary, m_backup}) {
        EXPECT_TRUE(std::filesystem::is_symlink(path)) << "the file must stay in place";
        Files::Rename(path + "-intact", path);
    }

    EXPECT_FALSE(Save("abc", "a new profile"));
    EXPECT_TRUE(PQPropertyStore::HasFailed());
    EXPECT_EQ(Load("abc"), "progress");
    EXPECT_FALSE(PQPropertyStore::HasFailed());
    EXPECT_TRUE(Save("abc", "more progress"));
    EXPECT_EQ(Load("abc"), "more progress");
}

// The game's own server cannot start then, and the pages must not blame the network.
TEST_F(SaveStore, ALoadNoticesAFullDisk) {
    Save("abc", "progress");
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{.rlim_cur = 0, .rlim_max = usual.rlim_max};
    const auto usualHandler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const std::string loaded = Load("abc");
    const bool hasFailed = PQPropertyStore::HasFailed();
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, usualHandler);

    EXPECT_EQ(loaded, "progress");
    EXPECT_TRUE(hasFailed);
    EXPECT_TRUE(Save("abc", "more progress"));
    EXPECT_FALSE(PQPropertyStore::HasFailed());
    EXPECT_EQ(Files::List(m_folder.Path()).size(), 2u) << "the save and its backup";
}

TEST_F(SaveStore, KeepsSavingAfterAnIoErrorIfTheBackupIsValid) {
    Save("abc", "progress");
    Files::Delete(m_primary);
    Files::MakeFolder(m_primary); // reading a folder fails
    EXPECT_EQ(Load("abc"), "progress");
    EXPECT_EQ(TakeErrors().size(), 3u);
    Save("abc", "more progress");
    EXPECT_EQ(Load("abc"), "more progress");
    EXPECT_TRUE(std::filesystem::is_directory(m_primary + "-damaged-1"));
}

TEST_F(SaveStore, AWipeKeepsOnlyFilesThatTheLoadProtected) {
    const std::string intact = SavedBytes("progress");
    PQPropertyStore::DebugWipeSaveFile();
    EXPECT_TRUE(Files::List(m_folder.Path()).empty());

    Files::WriteWhole(m_primary, WithFlippedBit(intact, 8 * intact.size() - 1));
    Files::MakeFolder(m_backup); // reading a folder fails
    Load("abc");
    std::filesystem::remove(m_backup); // the error has passed
    Files::WriteWhole(m_backup, intact);
    PQPropertyStore::DebugWipeSaveFile();
    EXPECT_EQ(Files::ReadWhole(m_backup + "-damaged-1"), intact);
    EXPECT_FALSE(Files::Exists(m_primary) || Files::Exists(m_backup));
    TakeErrors();
    Save("abc", "new");
    EXPECT_EQ(Load("abc"), "new");
}

TEST_F(SaveStore, ALineBreakDoesNotDamageOtherValues) {
    m_subscriber.m_onSave = [](PQPropertyList& list) {
        list.AddProperty("text", "one\r\ntwo\nthree\r");
        list.AddProperty("next", "whole");
    };
    PQPropertyStore::Save();
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"The saved value \"text\" loses its line breaks"});
    EXPECT_EQ(Load("text"), "one two three ");
    EXPECT_EQ(Load("next"), "whole");
}

TEST_F(SaveStore, KeepsTheAccountUntilTheNextLoad) {
    std::string openId = "a/../b%";
    PQPropertyStore::SetAccountSource([&] { return openId; });
    Load("abc");
    openId = "";
    Save("abc", "value");
    EXPECT_EQ(Files::List(m_folder.Path()),
              (std::vector<std::string>{"a%2F%2E%2E%2Fb%25save", "a%2F%2E%2E%2Fb%25save-backup"}));
    EXPECT_EQ(Load("abc"), "absent");
    EXPECT_EQ(PQPropertyStore::GetFilePath(PQPropertyStore::FileType::Primary), m_primary);
    PQPropertyStore::SetFileName("other");
    Save("abc", "value");
    EXPECT_TRUE(Files::Exists(m_folder / "other-backup"));
}

TEST_F(SaveStore, IgnoresCallsWhileItIsBusy) {
    m_subscriber.m_onLoad = [](PQPropertyList&) {
        EXPECT_FALSE(PQPropertyStore::CanSave());
        PQPropertyStore::Save();
    };
    PQPropertyStore::Load();
    EXPECT_FALSE(Files::Exists(m_primary));

    m_subscriber.m_onSave = [](PQPropertyList&) { throw InvalidOperationError("no"); };
    EXPECT_THROW(PQPropertyStore::Save(), InvalidOperationError);
    EXPECT_FALSE(PQPropertyStore::CanSave());
    PQPropertyStore::ResetState();
    Save("abc", "value");
    EXPECT_TRUE(Files::Exists(m_primary));
}

TEST_F(SaveStore, SavesBeforeQuitAfterASaveThatFailedInTheSameFrame) {
    Load("abc");
    m_subscriber.m_onSave = [](PQPropertyList&) { throw InvalidOperationError("no"); };
    EXPECT_THROW(PQPropertyStore::Save(), InvalidOperationError);
    m_subscriber.m_onSave = [](PQPropertyList& list) { list.AddProperty("abc", "value"); };
    PQPropertyStore::SaveBeforeQuit();
    EXPECT_EQ(Load("abc"), "value");
}

TEST_F(SaveStore, RetriesAFailedWriteAndKeepsTheBackup) {
    Load("abc");
    Files::WriteWhole(m_backup, "the last good copy");
    Files::MakeFolder(m_primary);
    EXPECT_FALSE(Save("abc", "value"));
    EXPECT_EQ(TakeErrors().size(), 2u) << "only the first failure is logged";
    EXPECT_EQ(Files::ReadWhole(m_backup), "the last good copy");
    EXPECT_TRUE(PQPropertyStore::CanSave());

    const int listener = Console::AddListener(
        [&](std::string_view, std::string_view, Console::Kind) { rmdir(m_primary.c_str()); });
    EXPECT_TRUE(Save("abc", "value"));
    Console::RemoveListener(listener);
    EXPECT_EQ(TakeErrors().back(), "Save succeeded on retry\n");
    EXPECT_EQ(Files::ReadWhole(m_backup), Files::ReadWhole(m_primary));
}

// Repeatedly kills a process that saves in a loop. Every value holds the number of the save that wrote it.
TEST_F(SaveStore, AKilledProcessLeavesAConsistentSave) {
    // A folder in memory, so that the process does not spend its time waiting for the disk.
    const TestFolder folder(MemoryFolder());
    Files::SetDataFolder(folder.Path());
    PQPropertyStore::Load();
    // A few long values, so that most of the time goes into writing, not into collecting properties.
    const auto valueOf = [](int state) { return ToText(state) + std::string(4'000, '.'); };
    const auto countOf = [](int state) { return 10u + state % 5; };
    int state = 0;
    m_subscriber.m_onSave = [&](PQPropertyList& list) {
        for (unsigned i = 0; i < countOf(state); ++i) list.AddProperty(ToText(i), valueOf(state));
    };
    m_subscriber.m_onLoad = [&](PQPropertyList& list) {
        const int found = std::stoi(list.AsString("0", "0"));
        ASSERT_GT(found, state) << "a completed save is lost";
        ASSERT_EQ(list.Properties().size(), countOf(found));
        for (const auto& property : list.Properties()) ASSERT_TRUE(property.m_value == valueOf(found));
        state = found;
    };
    std::mt19937 random(1);
    for (int round = 0; round < 300 && !HasFailure(); ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            // The parent waits for one complete save, however busy the machine is.
            ++state;
            PQPropertyStore::Save();
            close(ends[1]);
            alarm(60); // in case the test itself is killed
            while (true) {
                ++state;
                PQPropertyStore::Save();
            }
        }
        close(ends[1]);
        char nothing;
        EXPECT_EQ(read(ends[0], &nothing, 1), 0); // waits until the child has closed its end
        close(ends[0]);
        usleep(std::uniform_int_distribution(0, 8'000)(random)); // a few saves
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        PQPropertyStore::Load(); // logs an error if it needs the backup
        EXPECT_EQ(TakeErrors(), std::vector<std::string>());
    }
}

} // namespace
