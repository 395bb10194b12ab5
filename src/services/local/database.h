#pragma once
// An SQLite file in the player's data. Statements are prepared once, and texts reach them only as values.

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

void TellUnsaved(engine::FileProblem why);  // until something has been written

struct DamagedFile : ServiceError {
    using ServiceError::ServiceError;
};

// A process that was forked leaves the file to the one that has opened it: to close it there, too, would delete the log
// that the first one goes on writing.
struct CloseWhereOpened {
    pid_t opened_by = getpid();
    void operator()(sqlite3* handle) const {
        if (getpid() == opened_by) sqlite3_close(handle);
    }
};

class Database {
public:
    // Opens or creates the file and makes it ready with some statements of the program's own. Without a folder for the
    // player's data it lasts as long as this object. Like all calls, throws a ServiceError that names the reason.
    Database(const std::string& file, const char* setup);
    // Only in memory: as the file would be with these bytes.
    Database(const std::string& file, const char* setup, std::string_view bytes);

    // Runs a statement with these texts in place of its "?"s. Gives the first two columns of each row.
    using Row = std::pair<std::string, std::string>;
    std::vector<Row> Run(const char* sql, std::initializer_list<std::string_view> texts = {});

    // The whole file as it is now, ready to be written elsewhere. Nobody else may open the file while SQLite has it:
    // closing it again would drop the lock.
    std::string Bytes();

    // Its file has gone from where it lay, be it into the bin or with its disk, or nobody is let in there any more
    // (Refused). What is written now would be lost.
    engine::FileProblem WhyAway() const;
    bool IsAway() const { return WhyAway() != engine::FileProblem::None; }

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
    dev_t disk_ = 0;  // where the file lay when it was opened
    std::map<std::string, Statement, std::less<>> statements_;
};

// What is written while it lives is written at Commit, or not at all.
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
