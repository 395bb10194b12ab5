#include "services/local/database.h"

#include <sys/stat.h>

#include <algorithm>
#include <cerrno>
#include <system_error>
#include <utility>

#include "engine/platform/files.h"

namespace services {

namespace {

constexpr int kBusyTimeout = 1000;  // milliseconds; another program may have locked the file, for example to copy it

bool has_failed = false;

// Returns 0 if the file doesn't exist or can't be reached.
dev_t DiskOf(const std::filesystem::path& path) {
    struct stat found;
    return stat(path.c_str(), &found) == 0 ? found.st_dev : 0;
}

// Returns None unless SQLite couldn't open, read or write the file.
engine::FileProblem ProblemOf(int result, int system_error) {
    using enum engine::FileProblem;
    if (result == SQLITE_FULL) return Full;
    if (result == SQLITE_READONLY) return Refused;
    if (result != SQLITE_IOERR && result != SQLITE_CANTOPEN) return None;
    if (system_error == ENOSPC || system_error == EDQUOT || system_error == EFBIG) return Full;
    return system_error == EROFS || system_error == EACCES || system_error == EPERM ? Refused : Other;
}

}  // namespace

void TellUnsaved(engine::FileProblem why) {
    has_failed = true;
    engine::ReportUnsaved(why);
}

Database::Database(const std::string& file, const char* setup) : file_(file) {
    const std::filesystem::path path = engine::PlayerData().PathOf(file);
    Open(path);
    // SQLite also opens a file that is read-only, but would then refuse every change.
    if (sqlite3_db_readonly(handle_.get(), "main") == 1)
        throw ServiceError(file + " can't be written: Permission denied");
    int result = sqlite3_exec(handle_.get(), setup, nullptr, nullptr, nullptr);
    // A network folder may have no shared memory. SQLite doesn't need it if it locks the file for itself.
    if (result == SQLITE_IOERR && sqlite3_extended_errcode(handle_.get()) == SQLITE_IOERR_SHMMAP) {
        Open(path);
        sqlite3_exec(handle_.get(), "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
        result = sqlite3_exec(handle_.get(), setup, nullptr, nullptr, nullptr);
    }
    Check(result);
    // SQLite reads the header when it runs `setup`. If it then considers the file read-only, the header is damaged.
    if (sqlite3_db_readonly(handle_.get(), "main") == 1) throw DamagedFile(file + " has a damaged header");
    disk_ = DiskOf(path);
}

Database::Database(const std::string& file, const char* setup, std::string_view bytes) : file_(file) {
    Open({});
    auto* own = static_cast<unsigned char*>(sqlite3_malloc64(bytes.size()));
    if (!own) throw ServiceError(file + " can't be read: out of memory");
    std::ranges::copy(bytes, own);
    // Two bytes of the header say that the file has a write-ahead log. In memory there is none.
    constexpr size_t kHowItIsWritten = 18, kHowItIsRead = 19;
    for (const size_t place : {kHowItIsWritten, kHowItIsRead})
        if (place < bytes.size()) own[place] = 1;
    const auto size = sqlite3_int64(bytes.size());
    constexpr unsigned kFlags = SQLITE_DESERIALIZE_FREEONCLOSE | SQLITE_DESERIALIZE_RESIZEABLE;
    Check(sqlite3_deserialize(handle_.get(), "main", own, size, size, kFlags));
    Check(sqlite3_exec(handle_.get(), setup, nullptr, nullptr, nullptr));
}

void Database::Open(const std::filesystem::path& path) {
    sqlite3* handle = nullptr;
    constexpr int kFlags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;  // only one thread uses it
    const int result = sqlite3_open_v2(path.empty() ? ":memory:" : path.c_str(), &handle, kFlags, nullptr);
    handle_.reset(handle);
    Check(result);
    sqlite3_busy_timeout(handle, kBusyTimeout);
}

std::vector<Database::Row> Database::Run(const char* sql, std::initializer_list<std::string_view> texts) {
    sqlite3_stmt* statement = Prepare(sql);
    int place = 0;
    for (const std::string_view text : texts)
        Check(sqlite3_bind_text(statement, ++place, text.data(), int(text.size()), SQLITE_STATIC));

    const auto column = [&](int index) -> std::string {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, index));
        return text ? std::string(text, size_t(sqlite3_column_bytes(statement, index))) : "";
    };
    std::vector<Row> rows;
    while (sqlite3_step(statement) == SQLITE_ROW) rows.emplace_back(column(0), column(1));
    Check(sqlite3_reset(statement));  // returns the error of the last step again
    return rows;
}

std::string Database::Bytes() {
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, Closer<sqlite3_free>> bytes(
        sqlite3_serialize(handle_.get(), "main", &size, 0));
    if (!bytes) throw ServiceError(file_ + " can't be copied");
    return {reinterpret_cast<const char*>(bytes.get()), size_t(size)};
}

sqlite3_stmt* Database::Prepare(const char* sql) {
    if (const auto found = statements_.find(sql); found != statements_.end()) return found->second.get();
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v3(handle_.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    return statements_.emplace(sql, statement).first->second.get();
}

void Database::Check(int result) const {
    if (result == SQLITE_OK) return;
    const int system_error = sqlite3_system_errno(handle_.get());
    const engine::FileProblem problem = ProblemOf(result, system_error);
    const bool is_full = problem == engine::FileProblem::Full;
    // If DeleteCacheFiles has deleted something, the caller's next attempt may succeed, so the player isn't told yet.
    if (problem != engine::FileProblem::None && !(is_full && engine::DeleteCacheFiles())) TellUnsaved(problem);
    std::string reason = file_ + ": " + (is_full ? "the disk is full" : sqlite3_errmsg(handle_.get()));
    if (problem == engine::FileProblem::Refused && result == SQLITE_CANTOPEN)  // SQLite doesn't say why
        reason = file_ + ": " + std::generic_category().message(system_error);
    // SQLITE_ERROR also means damage: the statements are correct, so if a table is missing, the file has been damaged.
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR) throw DamagedFile(reason);
    throw ServiceError(reason);
}

engine::FileProblem Database::WhyUnavailable() const {
    int has_moved = 0;
    const int result = sqlite3_file_control(handle_.get(), "main", SQLITE_FCNTL_HAS_MOVED, &has_moved);
    // SQLite compares only the inode. That stays the same if a disk is unplugged and plugged in again.
    const std::filesystem::path path = engine::PlayerData().PathOf(file_);
    if (disk_ != 0 && DiskOf(path) != disk_) has_moved = 1;
    if (result != SQLITE_OK || !has_moved) return engine::FileProblem::None;
    std::error_code ignored;
    const auto what_is_there = std::filesystem::status(path, ignored).type();
    return what_is_there == std::filesystem::file_type::none ? engine::FileProblem::Refused
                                                             : engine::FileProblem::Missing;
}

void Transaction::Commit() {
    // Otherwise SQLite would write to a file that is no longer at its path, and the changes would be lost.
    if (const engine::FileProblem why = database_.WhyUnavailable(); why != engine::FileProblem::None) {
        TellUnsaved(why);
        throw ServiceError("The file with the player's records has disappeared");
    }
    database_.Run("COMMIT");
    open_ = false;
    if (std::exchange(has_failed, false)) engine::ReportUnsaved(engine::FileProblem::None);
}

Transaction::~Transaction() {
    if (!open_) return;
    try {
        database_.Run("ROLLBACK");
    } catch (const ServiceError&) {
        // The failure that brought us here has ended the transaction already.
    }
}

}  // namespace services
