#include "standins/server/Database.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"

namespace Zephrun {

using namespace platform;

Database::Rows::Rows(const Database& database, std::string_view sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3* const handle = database.m_database.get();
    if (sqlite3_prepare_v2(handle, sql.data(), static_cast<int>(sql.size()), &statement, nullptr) !=
        SQLITE_OK)
        throw Error(std::string("The stand-in server's database failed: ") + sqlite3_errmsg(handle));
    m_statement.reset(statement);
}

bool Database::Rows::Next() {
    // After this has returned false, another call would run the statement from its start again, so
    // a caller stops there.
    const int result = sqlite3_step(m_statement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE) {
        throw Error(std::string("The stand-in server's database failed: ") +
                    sqlite3_errmsg(sqlite3_db_handle(m_statement.get())));
    }
    return result == SQLITE_ROW;
}

std::string Database::Rows::Text(int column) const {
    // The blob has to be read before its size. It is null for NULL and for an empty value, and
    // both give an empty string.
    const void* const text = sqlite3_column_blob(m_statement.get(), column);
    const int size = sqlite3_column_bytes(m_statement.get(), column);
    return text ? std::string(static_cast<const char*>(text), size) : std::string();
}

Database::Transaction::~Transaction() {
    if (!m_isCommitted) sqlite3_exec(m_database.m_database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    m_database.Run("COMMIT");
    // Set only after COMMIT has succeeded, so a failed one is still rolled back.
    m_isCommitted = true;
}

Database::Database(const std::string& path, const std::string& tables) {
    int result = Open(path, tables);
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) {
        Console::LogError(path + " is damaged. It starts again, and the game uploads its profile.");
        // The connection has to close before its files go. A log left behind would belong to the
        // old database.
        m_database.reset();
        for (const char* const part : {"", "-wal", "-shm"}) Files::Delete(path + part);
        result = Open(path, tables);
    }
    // Any other error may be temporary, so the accounts must stay.
    if (result != SQLITE_OK) throw Error("Cannot open " + path + ": " + sqlite3_errstr(result));
}

int Database::Open(const std::string& path, const std::string& tables) {
    sqlite3* database = nullptr;
    const int result = sqlite3_open(path.c_str(), &database);
    // SQLite may return a handle even when opening fails, and that one needs closing too.
    m_database.reset(database);
    if (result != SQLITE_OK) return result;
    sqlite3_busy_timeout(database, 1000);
    // FULL also syncs the log at each commit. The game deletes its own copy of a change once the server has
    // answered, so the change has to survive a power cut.
    const std::string script =
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; BEGIN;" + tables + "COMMIT;";
    return sqlite3_exec(database, script.c_str(), nullptr, nullptr, nullptr);
}

} // namespace Zephrun
