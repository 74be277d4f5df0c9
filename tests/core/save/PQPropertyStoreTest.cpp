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
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace Zephrun;

constexpr std::string_view passPhrase = "a pass phrase";
constexpr std::string_view vector = "0123456789abcdef";

// Saves and loads what the test says.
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
        SettingsFile::Override("save.initialisationVector", vector);
        PQPropertyStore::SetKey(passPhrase);
    }
    ~SaveStore() override { Files::SetDataFolder({}); }

    void Save(std::string_view name, std::string_view value) {
        m_subscriber.m_onSave = [=](PQPropertyList& list) { list.AddProperty(name, value); };
        PQPropertyStore::Save();
    }
    std::string Load(std::string_view name) {
        std::string value = "not told";
        m_subscriber.m_onLoad = [&](PQPropertyList& list) {
            value = list.PropertyValid(name) ? list.AsString(name) : "absent";
        };
        PQPropertyStore::Load();
        return value;
    }
    // A whole file around lines of the test's own.
    static std::string FileWith(std::string_view lines) {
        const std::string cipherText = Aes128(ToBase64(passPhrase).substr(0, 16), vector).Encrypt(lines);
        return std::string("\3", 1) + static_cast<char>(cipherText.size()) + std::string(3, '\0') +
               cipherText;
    }

    TestFolder m_folder;
    std::string m_primary = m_folder / "save";
    std::string m_backup = m_folder / "save-backup";
    Subscriber& m_subscriber = Object::Make("subscriber").Add<Subscriber>();
};

TEST_F(SaveStore, KeepsEveryKindOfValue) {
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
    EXPECT_FALSE(PQPropertyStore::HasLoaded());
    PQPropertyStore::Save();
    PQPropertyStore::Load();
    EXPECT_TRUE(loaded);
    EXPECT_TRUE(PQPropertyStore::HasLoaded());

    m_subscriber.m_onLoad = [](PQPropertyList& list) { EXPECT_TRUE(list.Properties().empty()); };
    PQPropertyStore::Reset();
    EXPECT_TRUE(Files::Exists(m_primary));
}

TEST_F(SaveStore, AListHoldsOneValueAName) {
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

// Files that stand on players' devices must stay readable.
TEST_F(SaveStore, WritesTheKnownFormat) {
    Save("abc", "True");
    EXPECT_EQ(Files::ReadWhole(m_primary), FileWith("0\n1\n3403398717\nTrue\n"));
    EXPECT_EQ(Files::ReadWhole(m_backup), Files::ReadWhole(m_primary));

    PQPropertyStore::SetFileName("other");
    PQPropertyStore::SetSaveVersion(4);
    PQPropertyStore::SetClientVersion(1);
    Save("abc", "True");
    EXPECT_EQ(Files::ReadWhole(m_folder / "other"), "\4" + FileWith("1\n1\n3403398717\nTrue\n").substr(1));
}

TEST_F(SaveStore, LoadsTheBackupWhenTheSaveIsDamaged) {
    const std::string whole = FileWith("0\n1\n3403398717\nprimary\n");
    const std::string cases[] = {
        "",
        "\3",
        "\4" + whole.substr(1),                      // another version
        whole.substr(0, whole.size() - 1),           // no whole block
        whole.substr(0, 1) + std::string(4, '\xFF'), // a length below zero
        FileWith("1\n1\n3403398717\nprimary\n"),     // another client version
        FileWith("0\n2\n3403398717\nprimary\n"),     // fewer lines than it says
        whole.substr(0, whole.size() - 16),          // cut inside the last value
        FileWith("0\n-1\n"),
        FileWith("0\n4000000000\n3403398717\nprimary\n"),
        FileWith("0\n1\nabc\nprimary\n"),
        FileWith("0"),
    };
    Files::WriteWhole(m_backup, FileWith("0\r\n1\r\n3403398717\r\nbackup\r\n"));
    for (const std::string& damaged : cases) {
        Files::WriteWhole(m_primary, damaged);
        EXPECT_EQ(Load("abc"), "backup") << ToBase64(damaged);
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
    Files::Delete(m_backup);
    EXPECT_EQ(Load("abc"), "absent");
    EXPECT_EQ(TakeErrors().size(), 1u);
    Files::Delete(m_primary);
    EXPECT_EQ(Load("abc"), "absent") << "a new player's start is no error";

    Files::WriteWhole(m_primary, whole + "the end of a longer file");
    EXPECT_EQ(Load("abc"), "primary");
}

TEST_F(SaveStore, ALineBreakCostsNoOtherValue) {
    m_subscriber.m_onSave = [](PQPropertyList& list) {
        list.AddProperty("text", "one\r\ntwo\nthree\r");
        list.AddProperty("next", "whole");
    };
    PQPropertyStore::Save();
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"The saved value \"text\" loses its line breaks"});
    EXPECT_EQ(Load("text"), "one two three ");
    EXPECT_EQ(Load("next"), "whole");
}

TEST_F(SaveStore, TheFirstLoadFixesTheFileNames) {
    std::string openId = "a/../b%";
    PQPropertyStore::SetAccountSource([&] { return openId; });
    Load("abc");
    openId = "";
    Save("abc", "value");
    EXPECT_EQ(Files::List(m_folder.Path()),
              (std::vector<std::string>{"a%2F..%2Fb%25save", "a%2F..%2Fb%25save-backup"}));
}

TEST_F(SaveStore, DoesOneThingAtATime) {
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

TEST_F(SaveStore, TriesFiveTimes) {
    Files::WriteWhole(m_backup, "the last good copy");
    Files::MakeFolder(m_primary);
    Save("abc", "value");
    EXPECT_EQ(TakeErrors().size(), 2u) << "only the first failure is logged";
    EXPECT_EQ(Files::ReadWhole(m_backup), "the last good copy");
    EXPECT_TRUE(PQPropertyStore::CanSave());

    const int listener = Console::AddListener(
        [&](std::string_view, std::string_view, Console::Kind) { rmdir(m_primary.c_str()); });
    Save("abc", "value");
    Console::RemoveListener(listener);
    EXPECT_EQ(TakeErrors().back(), "Save succeeded on retry\n");
    EXPECT_EQ(Files::ReadWhole(m_backup), Files::ReadWhole(m_primary));
}

// Kills a process that saves without a pause, over and over. Every value of a state holds its number.
TEST_F(SaveStore, AKilledProcessLeavesOneWholeState) {
    // In memory, where no disk holds the process up between two writes.
    const TestFolder folder(std::filesystem::exists("/dev/shm") ? "/dev/shm" : m_folder.Path());
    Files::SetDataFolder(folder.Path());
    // Few long values: it is the writing that must take the time, not the gathering.
    const auto valueOf = [](int state) { return ToText(state) + std::string(4'000, '.'); };
    const auto countOf = [](int state) { return 10u + state % 5; };
    int state = 0;
    m_subscriber.m_onSave = [&](PQPropertyList& list) {
        for (unsigned i = 0; i < countOf(state); ++i) list.AddProperty(ToText(i), valueOf(state));
    };
    m_subscriber.m_onLoad = [&](PQPropertyList& list) {
        const int found = std::stoi(list.AsString("0", "0"));
        ASSERT_GT(found, state) << "a save that had ended is lost";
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
            // However busy the machine is, the kill comes only after one whole save.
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
