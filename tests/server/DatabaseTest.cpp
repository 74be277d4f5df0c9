#include "standins/server/Database.h"

#include "tests/TestFolder.h"

#include <sys/syscall.h>
#include <unistd.h>

namespace {

// The second folder receives what a power cut would leave of the first one: each file as it was when it was
// last synced, and no file that was deleted before the folder was synced.
const TestFolder* s_folder = nullptr;
const TestFolder* s_disk = nullptr;

} // namespace

// Replaces the system's function, also for the SQLite library.
extern "C" int fdatasync(int file) {
    using namespace std::filesystem;
    const path synced = read_symlink("/proc/self/fd/" + std::to_string(file));
    if (s_folder && synced == s_folder->Path()) {
        for (const directory_entry& entry : directory_iterator(s_disk->Path()))
            if (!exists(synced / entry.path().filename())) remove(entry);
    } else if (s_folder && synced.parent_path() == s_folder->Path()) {
        copy_file(synced, *s_disk / synced.filename(), copy_options::overwrite_existing);
    }
    return static_cast<int>(syscall(SYS_fdatasync, file));
}

namespace {

using Zephrun::Database;

TEST(DatabaseTest, AChangeSurvivesAPowerCutAsSoonAsTheCallReturns) {
    const TestFolder folder, disk;
    const std::string tables = "CREATE TABLE IF NOT EXISTS ring (id INTEGER);";
    s_folder = &folder;
    s_disk = &disk;
    Database database(folder / "accounts.db", tables);
    for (int64_t count = 1; count <= 3; ++count) {
        if (count == 2) {
            Database::Transaction change(database);
            database.Run("INSERT INTO ring VALUES (?)", count);
            change.Commit();
        } else {
            database.Run("INSERT INTO ring VALUES (?)", count);
        }
        const TestFolder afterPowerCut;
        std::filesystem::copy(disk.Path(), afterPowerCut.Path());
        const Database restored(afterPowerCut / "accounts.db", tables);
        Database::Rows rings = restored.Query("SELECT count(*) FROM ring");
        ASSERT_TRUE(rings.Next());
        EXPECT_EQ(rings.Integer(0), count);
    }
    s_folder = s_disk = nullptr;
}

} // namespace
