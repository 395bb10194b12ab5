#pragma once
// An SQLite file in the player's data. Statements are prepared only once, and texts are always passed as parameters.

#include <sqlite3.h>
#include <unistd.h>

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/files.h"
#include "services/service.h"

namespace services {

void TellUnsaved(engine::FileProblem why);  // reports the problem until a write succeeds

struct DamagedFile : ServiceError {
    using ServiceError::ServiceError;
};

// Closes the file only in the process that has opened it. If a forked process also closed it, SQLite would delete the
// log that the first process is still using.
struct CloseWhereOpened {
    pid_t opened_by = getpid();
    void operator()(sqlite3* handle) const {
        if (getpid() == opened_by) sqlite3_close(handle);
    }
};

class Database {
public:
    // Opens or creates the file, then runs the statements in `setup`. Without a folder for the player's data, the
    // database is only in memory. The constructors, Run and Bytes throw a ServiceError with the reason if they fail.
    Database(const std::string& file, const char* setup);
    // Opens a database in memory, with the content of a file.
    Database(const std::string& file, const char* setup, std::string_view bytes);

    // Runs a statement with these texts for its "?" parameters. Returns the first two columns of each row.
    using Row = std::pair<std::string, std::string>;
    std::vector<Row> Run(const char* sql, std::initializer_list<std::string_view> texts = {});

    // Returns the current content of the file, to make a copy. Don't open the file itself for that: closing it again
    // would release SQLite's lock.
    std::string Bytes();

    // Returns Missing if the file or its disk was removed or replaced, and Refused if its folder can't be accessed any
    // more. In both cases, what is written could be lost.
    engine::FileProblem WhyUnavailable() const;
    bool IsUnavailable() const { return WhyUnavailable() != engine::FileProblem::None; }

private:
    template <auto close>
    struct Closer {
        void operator()(auto* handle) const { close(handle); }
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer<sqlite3_finalize>>;

    void Open(const std::filesystem::path& path);  // empty: in memory
    sqlite3_stmt* Prepare(const char* sql);
    void Check(int result) const;

    const std::string file_;
    std::unique_ptr<sqlite3, CloseWhereOpened> handle_;
    dev_t disk_ = 0;  // the disk of the file when it was opened
    std::map<std::string, Statement, std::less<>> statements_;
};

// Everything that is written while this object exists takes effect at Commit. Without a Commit, it is undone.
class Transaction {
public:
    explicit Transaction(Database& database) : database_(database) { database_.Run("BEGIN IMMEDIATE"); }
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    void Commit();

private:
    Database& database_;
    bool open_ = true;
};

}  // namespace services
