#include "services/local/database.h"

#include <cerrno>
#include <utility>

#include "engine/platform/files.h"
#include "engine/platform/preferences.h"

namespace services {

namespace {

constexpr int kPatience = 1000;  // milliseconds, while another program copies the file, for example

bool was_full = false;  // the disk, when something was to be written

void ReportRoom() {
    if (!std::exchange(was_full, false)) return;
    engine::ReportFullDisk(false);
    engine::Preferences::Save();  // these may not have found any either
}

}  // namespace

Database::Database(const std::string& file, const char* setup) : file_(file) {
    const std::filesystem::path path = engine::PlayerData().PathOf(file);
    sqlite3* handle = nullptr;
    constexpr int kFlags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;  // for one thread
    const int result = sqlite3_open_v2(path.empty() ? ":memory:" : path.c_str(), &handle, kFlags, nullptr);
    handle_.reset(handle);
    Check(result);
    // SQLite opens such a file all the same, and would refuse each change later.
    if (sqlite3_db_readonly(handle, "main") == 1) throw ServiceError(file + " can't be written: Permission denied");
    sqlite3_busy_timeout(handle, kPatience);
    Check(sqlite3_exec(handle, setup, nullptr, nullptr, nullptr));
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
    Check(sqlite3_reset(statement));  // repeats what went wrong in the last step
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
    const bool is_full = result == SQLITE_FULL || sqlite3_system_errno(handle_.get()) == ENOSPC;
    // The caller tries again, and then there is room, if there were copies.
    if (is_full) engine::ReportFullDisk(was_full = !engine::MakeRoom());
    const std::string reason = file_ + ": " + (is_full ? "the disk is full" : sqlite3_errmsg(handle_.get()));
    // The program's own statements are right, so what they don't find has been damaged.
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR) throw DamagedFile(reason);
    throw ServiceError(reason);
}

void Transaction::Commit() {
    database_.Run("COMMIT");
    open_ = false;
    ReportRoom();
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
