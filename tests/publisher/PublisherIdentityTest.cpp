#include "standins/PublisherIdentity.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;
using Zephrun::PublisherIdentity;

// An installation with an identity file and a save.
class IdentityRecovery : public EngineTest {
protected:
    IdentityRecovery() {
        Files::SetDataFolder(m_folder.Path());
        m_identity = PublisherIdentity::LoadOrCreate();
        AddFile(m_identity.m_id + "save", /*hoursAgo*/ 2);
    }
    ~IdentityRecovery() override { Files::SetDataFolder({}); }

    void AddFile(const std::string& name, int hoursAgo) {
        Files::WriteWhole(m_folder / name, "content");
        std::filesystem::last_write_time(m_folder / name, std::filesystem::file_time_type::clock::now() -
                                                              std::chrono::hours(hoursAgo));
    }

    const TestFolder m_folder;
    const std::string m_file = m_folder / "publisher-identity";
    PublisherIdentity m_identity;
};

TEST_F(IdentityRecovery, TakesTheIdFromTheNewestSaveAndRepairsTheFile) {
    AddFile(std::string(32, '0') + "save", 3);
    AddFile(std::string(32, 'f') + "save", 3);
    AddFile(std::string(32, 'e') + "other", 1);
    const std::string intact = m_identity.m_id + m_identity.m_key;
    const std::optional<std::string> cases[] = {
        "#" + intact.substr(1),
        (intact[0] == 'a' ? "b" : "a") + intact.substr(1), // still looks valid
        intact.substr(0, 10),
        std::nullopt,
    };
    for (const std::optional<std::string>& content : cases) {
        SCOPED_TRACE(content.value_or("missing"));
        Files::Delete(m_file);
        if (content) Files::WriteWhole(m_file, *content);
        const PublisherIdentity recovered = PublisherIdentity::LoadOrCreate();
        EXPECT_EQ(recovered.m_id, m_identity.m_id);
        EXPECT_EQ(recovered.m_key == m_identity.m_key, content && content->ends_with(m_identity.m_key));
        EXPECT_EQ(Files::ReadWhole(m_file), recovered.m_id + recovered.m_key);
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
}

TEST_F(IdentityRecovery, PrefersTheSaveThatResemblesTheDamagedIdToANewerOne) {
    AddFile(std::string(32, '0') + "save", 1);
    const std::string intact = m_identity.m_id + m_identity.m_key;
    for (const char damage : {'#', intact[5] == 'a' ? 'b' : 'a'}) {
        Files::WriteWhole(m_file, intact.substr(0, 5) + damage + intact.substr(6));
        EXPECT_EQ(PublisherIdentity::LoadOrCreate().m_id, m_identity.m_id) << damage;
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
}

TEST_F(IdentityRecovery, DoesNotAdoptAnotherAccountAfterTheSaveIsDeleted) {
    AddFile(std::string(32, '0') + "save", 1);
    Files::Delete(m_folder / (m_identity.m_id + "save"));
    EXPECT_EQ(PublisherIdentity::LoadOrCreate().m_id, m_identity.m_id);
}

TEST_F(IdentityRecovery, KeepsAnIdThatHasOnlyABackup) {
    Files::Rename(m_folder / (m_identity.m_id + "save"), m_folder / (m_identity.m_id + "save-backup"));
    AddFile(std::string(32, '0') + "save", 1);
    Files::WriteWhole(m_file, m_identity.m_id); // the key is cut off
    EXPECT_EQ(PublisherIdentity::LoadOrCreate().m_id, m_identity.m_id);
}

TEST_F(IdentityRecovery, DoesNotOverwriteTheFileAfterAnIoError) {
    Files::Delete(m_file);
    std::filesystem::create_symlink(m_file, m_file); // cannot be opened
    EXPECT_EQ(PublisherIdentity::LoadOrCreate().m_id, m_identity.m_id);
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_TRUE(std::filesystem::is_symlink(m_file));
}

} // namespace
