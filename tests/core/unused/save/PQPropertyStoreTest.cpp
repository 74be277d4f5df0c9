#include "core/unused/save/PQPropertyStore.h"

#include "core/unused/save/PQSaveMethodEncrypted.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <thread>

namespace {

using namespace platform;
using Corvane::PQPropertyList;
using Store = Corvane::PQPropertyStore;

class Player : public Component {
    REFLECTED
public:
    std::string m_name = "Velko";
    std::string m_calls;
    bool m_hasConflict = false;
    bool m_resolves = false;

    void OnSave(PQPropertyList& list) { list.AddProperty("name", m_name); }
    void RemoveItself(PQPropertyList&) { Store::RemoveSaveHandler({this, &Player::RemoveItself}); }
    bool OnModify(PQPropertyList&, bool&) { return m_hasConflict; }
    void OnConflict(PQPropertyList& list, bool, bool& changesApplied) {
        if (m_resolves) list.AddProperty("name", "resolved");
        changesApplied = m_resolves;
    }
    void OnSuccess(PQPropertyList&) { m_calls += "saved;"; }
    void OnLoad(PQPropertyList& list, bool isNewFile) {
        m_calls += isNewFile ? "new;" : list.AsString("name") + ";";
    }
};
DESCRIBE(Player, Component)

class StudioStore : public EngineTest {
protected:
    StudioStore() {
        Files::SetDataFolder(m_folder.Path());
        Store::AddSaveHandler({&m_player, &Player::OnSave});
        Store::AddModifySaveHandler({&m_player, &Player::OnModify});
        Store::AddResolveConflictHandler({&m_player, &Player::OnConflict});
        Store::AddSaveSuccessHandler({&m_player, &Player::OnSuccess});
        Store::AddLoadHandler({&m_player, &Player::OnLoad}, true);
    }
    ~StudioStore() override {
        m_store.ProcessSystemAction(Zephrun::SystemAction::AppShutdown, nullptr);
        Files::SetDataFolder({});
    }
    std::string TakeCalls() { return std::exchange(m_player.m_calls, {}); }

    static std::string_view PassPhrase() {
        SettingsFile::Override("save.initialisationVector", "0123456789abcdef");
        return "a pass phrase";
    }

    TestFolder m_folder;
    Player& m_player = Object::Make("player").Add<Player>();
    Store m_store{PassPhrase(), 3, "save"};
};

TEST_F(StudioStore, StoresSeveralSavesByIdentifier) {
    EXPECT_FALSE(Store::Save(false)) << "saving is rejected before the first load";
    Store::Load();
    EXPECT_TRUE(Store::Save(false));
    m_store.LoadFromIdentifier("two");
    m_player.m_name = "Fenlo";
    EXPECT_TRUE(Store::Save(false));
    EXPECT_EQ(TakeCalls(), "new;saved;new;saved;");
    EXPECT_EQ(Files::List(m_folder.Path()),
              (std::vector<std::string>{"save", "save-backup", "savetwo", "savetwo-backup"}));
    EXPECT_EQ(m_store.GetAllSaveIdentifiers(), (std::vector<std::string>{"", "two"}));

    EXPECT_EQ(m_store.GetPropertyValue("name"), "Fenlo");
    EXPECT_EQ(m_store.GetPropertyValueFromSave("", "name"), "Velko");
    EXPECT_TRUE(m_store.TrySetPropertyValueOnSave("", "level", 7));
    EXPECT_EQ(m_store.GetPropertyListFromSave("").AsInt("level"), 7);
    EXPECT_TRUE(m_store.TrySetPropertyValueOnSave("two", "two", int64_t{1} << 62));
    EXPECT_EQ(m_store.GetLastSaveIdentifier(), "two") << "the stored version outranks the file time";

    m_store.ClearSaveIdentifier();
    EXPECT_EQ(TakeCalls(), "Velko;");
    m_store.WipeAllSaveFiles();
    EXPECT_TRUE(Files::List(m_folder.Path()).empty());
}

TEST_F(StudioStore, SucceedsWhenConflictsAreResolved) {
    Store::Load();
    EXPECT_FALSE(Store::Save(true));
    m_player.m_hasConflict = true;
    EXPECT_FALSE(Store::Save(true));
    EXPECT_EQ(TakeCalls(), "new;");
    m_player.m_resolves = true;
    EXPECT_TRUE(Store::Save(true));
    Store::Load();
    EXPECT_EQ(TakeCalls(), "saved;resolved;");
}

TEST_F(StudioStore, AHandlerThatRemovesItselfDoesNotSkipTheNext) {
    Store::RemoveSaveHandler({&m_player, &Player::OnSave});
    EXPECT_FALSE(Store::IsThereAnySaveHandler());
    Store::AddSaveHandler({&m_player, &Player::RemoveItself});
    Store::AddSaveHandler({&m_player, &Player::OnSave});
    Store::Load();
    Store::Save(false);
    EXPECT_EQ(m_store.GetPropertyValue("name"), "Velko");
}

TEST_F(StudioStore, AnyThreadMayAddAndRemoveHandlers) {
    Store::RemoveSaveHandler({&m_player, &Player::OnSave});
    {
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread) {
            threads.emplace_back([this] {
                for (int i = 0; i < 100'000; ++i) {
                    Store::AddSaveHandler({&m_player, &Player::OnSave});
                    Store::RemoveSaveHandler({&m_player, &Player::OnSave});
                }
            });
        }
    }
    EXPECT_FALSE(Store::IsThereAnySaveHandler());
}

TEST_F(StudioStore, ASaveThatCannotBeExaminedHasNoVersion) {
    EXPECT_TRUE(m_store.TryGetSaveVersion("missing"));
    EXPECT_FALSE(m_store.TryGetSaveVersion(std::string(300, 'x'))) << "the file's name is too long";
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(StudioStore, FallsBackToTheBackupAndReportsFailures) {
    Store::Load();
    Store::Save(false);
    const std::string whole = *Files::ReadWhole(m_folder / "save");
    Files::WriteWhole(m_folder / "save", whole.substr(0, whole.size() - 1));
    const Corvane::PQSaveMethodEncrypted files(PassPhrase(), "save");
    EXPECT_EQ(files.LoadData(Corvane::IPQSaveMethod::FileType::Primary, ""), "");
    EXPECT_EQ(files.LoadData(Corvane::IPQSaveMethod::FileType::Primary, "missing"), std::nullopt);
    Store::Load();
    EXPECT_EQ(TakeCalls(), "new;saved;Velko;");

    m_store.Reset();
    EXPECT_FALSE(Store::Save(false));
    EXPECT_EQ(TakeCalls(), "new;");
    EXPECT_TRUE(m_store.TrySetPropertyValueOnSave("", "level", 7)) << "reads the file first";
    Store::Load();
    EXPECT_EQ(m_store.GetPropertyValue("name"), "Velko");

    const std::string cached = Files::TemporaryFolder() + "/page.html";
    Files::WriteWhole(cached, "");
    Files::Delete(m_folder / "save");
    Files::MakeFolder(m_folder / "save/in the way");
    EXPECT_FALSE(Store::Save(false));
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{"Unable to save PQPropertyStore data of save identifier ''."});
    EXPECT_FALSE(Files::Exists(cached)) << "a failed save makes room";
}

} // namespace
