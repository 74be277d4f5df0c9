#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include <sqlite3.h>

namespace Zephrun {

// An SQLite database. All values are bound, never part of the SQL. A change is on the disk when Run() or,
// inside a transaction, Commit() returns.
class Database {
public:
    // The result of a query, read row by row.
    class Rows {
    public:
        bool Next();
        int64_t Integer(int column) const { return sqlite3_column_int64(m_statement.get(), column); }
        std::string Text(int column) const;

    private:
        friend class Database;
        Rows(const Database& database, std::string_view sql);
        void Bind(int64_t value) { sqlite3_bind_int64(m_statement.get(), ++m_parameters, value); }
        void Bind(std::string_view value) {
            sqlite3_bind_text(m_statement.get(), ++m_parameters, value.data(), static_cast<int>(value.size()),
                              SQLITE_TRANSIENT);
        }

        struct Release {
            void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
        };
        std::unique_ptr<sqlite3_stmt, Release> m_statement;
        int m_parameters = 0;
    };

    // Undoes all changes since its creation unless Commit() is called.
    class Transaction {
    public:
        explicit Transaction(Database& database) : m_database(database) { database.Run("BEGIN IMMEDIATE"); }
        ~Transaction();
        Transaction(const Transaction&) = delete;
        void Commit();

    private:
        Database& m_database;
        bool m_isCommitted = false;
    };

    // Creates the file and its tables if necessary. A damaged file is replaced by an empty database.
    Database(const std::string& path, const std::string& tables);

    // Each "?" takes the next value. These throw an Error if the statement fails.
    template <class... Values>
    Rows Query(std::string_view sql, const Values&... values) const {
        Rows rows(*this, sql);
        (rows.Bind(values), ...);
        return rows;
    }
    template <class... Values>
    void Run(std::string_view sql, const Values&... values) {
        Rows rows = Query(sql, values...);
        while (rows.Next()) {
        }
    }
    int ChangedRows() const { return sqlite3_changes(m_database.get()); }

private:
    // Returns SQLite's result code.
    int Open(const std::string& path, const std::string& tables);

    struct Close {
        void operator()(sqlite3* database) const { sqlite3_close_v2(database); }
    };
    std::unique_ptr<sqlite3, Close> m_database;
};

} // namespace Zephrun
