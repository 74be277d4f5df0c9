#include "core/unused/device/PlatformUtils.h"

#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;
using Zephrun::PlatformUtils;

class ClearCache : public testing::Test {
protected:
    ClearCache() {
        Files::SetDataFolder(m_folder.Path());
        Files::WriteWhole(m_folder / "save", "progress");
    }
    ~ClearCache() override { Files::SetDataFolder({}); }

    TestFolder m_folder;
};

TEST_F(ClearCache, DeletesOnlyExpiredFilesOfTheTemporaryFolder) {
    const std::string fresh = Files::TemporaryFolder() + "/fresh", old = Files::TemporaryFolder() + "/old";
    Files::WriteWhole(fresh, "");
    Files::WriteWhole(old, "");
    std::filesystem::last_write_time(old,
                                     std::filesystem::file_time_type::clock::now() - std::chrono::hours(2));
    std::filesystem::create_symlink(m_folder / "save", Files::TemporaryFolder() + "/link");

    EXPECT_TRUE(PlatformUtils::ClearCache(3600));
    EXPECT_TRUE(Files::Exists(fresh));
    EXPECT_FALSE(Files::Exists(old));
    EXPECT_TRUE(PlatformUtils::ClearCache());
    EXPECT_TRUE(Files::List(Files::TemporaryFolder()).empty());
    EXPECT_EQ(Files::ReadWhole(m_folder / "save"), "progress");
}

TEST_F(ClearCache, KeepsTheSavesIfBothFoldersAreTheSame) {
    std::filesystem::create_directory_symlink(m_folder.Path(), m_folder / "temporary");
    EXPECT_FALSE(PlatformUtils::ClearCache());
    EXPECT_EQ(Files::ReadWhole(m_folder / "save"), "progress");
}

} // namespace
