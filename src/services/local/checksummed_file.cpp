#include "services/local/checksummed_file.h"

#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace services {
namespace {

constexpr const char* kIsDistrusted = "is_distrusted/";

// There is one row for each single value. Its key is the path of the value, with a "/" at the end. So everything below
// a path is a range of rows, and a write only touches what has changed. With these settings, nothing is lost if the
// program is killed; a power cut may cost what was written last.
constexpr const char* kSetup =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS leaf (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS seal (sum TEXT NOT NULL);";

// Returns the checksum of a row. That of the file is the sum over all rows, so a change only has to add the difference.
uint64_t RowChecksum(std::string_view path, std::string_view value) {
    uint64_t hash = 0xcbf29ce484222325;
    for (const std::string_view text : {path, std::string_view("\0", 1), value})
        for (const char letter : text) hash = (hash ^ uint8_t(letter)) * 0x100000001b3;
    return hash;
}

// ---- The log ----
// The latest changes are in a separate file, in frames of one page each, until SQLite moves them to the main file. It
// takes a damaged frame for the end of the log, and silently ignores all later ones. Counting them reveals that.

constexpr size_t kLogHeader = 32, kFrameHeader = 24, kPage = 4096;

// Returns how many frames, of one page each, the log has up to the end of the last complete change.
int CountFrames(const std::string& log_file) {
    const std::string log = engine::PlayerData().Read(log_file).bytes;
    if (log.size() < kLogHeader) return 0;
    if (!log.starts_with("\x37\x7f\x06"))  // SQLite ignores the whole log if its header is damaged
        return int((log.size() - kLogHeader) / (kFrameHeader + kPage));
    // Frames that are left over from an older log have another salt.
    const std::string_view salt = std::string_view(log).substr(16, 8);
    int count = 0, number = 0;
    for (size_t at = kLogHeader; at + kFrameHeader + kPage <= log.size(); at += kFrameHeader + kPage) {
        ++number;
        const bool ends_a_change = log.compare(at + 4, 4, std::string(4, '\0')) != 0;
        if (ends_a_change && log.compare(at + 8, 8, salt) == 0) count = number;
    }
    return count;
}

}  // namespace

ChecksummedFile::ChecksummedFile(const char* name) : ChecksummedFile(name, CountFrames(std::string(name) + "-wal")) {}

ChecksummedFile::ChecksummedFile(const char* name, int written) : name_(name), database_(name_, kSetup) {
    Check();
    if (written == 0) return;
    const auto log = database_.Run("PRAGMA wal_checkpoint");  // second column: the frames that SQLite has found
    lacks_last_changes_ = !log.empty() && engine::ParseNumber<int>(log[0].second).value_or(0) < written;
}

ChecksummedFile::ChecksummedFile(const char* name, std::string_view bytes)
    : name_(name), database_(name_, kSetup, bytes) {
    Check();
}

void ChecksummedFile::Check() {
    const auto faults = database_.Run("PRAGMA quick_check(1)");
    if (faults.empty() || faults[0].first != "ok") throw DamagedFile(name_ + " is damaged");
    uint64_t sum = 0;
    bool is_readable = true;
    const auto seal = database_.Run("SELECT sum FROM seal");
    for (const auto& [path, value] : database_.Run("SELECT path, value FROM leaf")) {
        sum += RowChecksum(path, value);
        if (seal.empty()) is_readable &= engine::ParseJson(value, path) != nullptr;
    }
    seal_ = std::to_string(sum);
    if (seal.empty() && is_readable)  // the file is new, or from a version without checksums
        database_.Run("INSERT INTO seal VALUES (?)", {seal_});
    else if (seal.empty() || seal[0].first != seal_)
        throw DamagedFile(name_ + " is damaged: its checksum is wrong");
    if (At(kIsDistrusted)) throw DamagedFile(name_ + " holds records that can't be read");
    Transaction(database_).Commit();  // throws if the file is gone or locked by another program
}

bool ChecksummedFile::MarkDamaged() {
    if (At(kIsDistrusted)) return false;
    Mark(kIsDistrusted, true);
    return true;
}

void ChecksummedFile::EmptyLog() {
    database_.Run("PRAGMA wal_checkpoint(TRUNCATE)");
}

// ---- Rows ----

std::vector<Database::Row> ChecksummedFile::Below(const std::string& place) {
    std::string end = place;
    end.back() = '/' + 1;
    return database_.Run("SELECT path, value FROM leaf WHERE path >= ? AND path < ? ORDER BY path", {place, end});
}

std::optional<std::string> ChecksummedFile::At(const std::string& path) {
    const auto rows = database_.Run("SELECT value FROM leaf WHERE path = ?", {path});
    return rows.empty() ? std::nullopt : std::optional(rows[0].first);
}

void ChecksummedFile::Mark(const char* path, bool set) {
    if (At(path).has_value() == set) return;
    Change change(*this);
    set ? change.Put(path, "true") : change.Remove(path);
    change.Commit();
}

void ChecksummedFile::Change::Put(const std::string& path, const std::string& value) {
    if (const auto old = file_.At(path)) difference_ -= RowChecksum(path, *old);
    difference_ += RowChecksum(path, value);
    file_.database_.Run("INSERT OR REPLACE INTO leaf VALUES (?, ?)", {path, value});
}

void ChecksummedFile::Change::Remove(const std::string& path) {
    if (const auto old = file_.At(path)) difference_ -= RowChecksum(path, *old);
    file_.database_.Run("DELETE FROM leaf WHERE path = ?", {path});
}

void ChecksummedFile::Change::Commit() {
    std::string new_seal = file_.seal_;
    if (difference_ != 0) {
        const auto seal = file_.database_.Run("SELECT sum FROM seal");
        const auto sum = seal.empty() ? std::nullopt : engine::ParseNumber<uint64_t>(seal[0].first);
        if (!sum) throw DamagedFile("The checksum is missing");
        new_seal = std::to_string(*sum + difference_);
        file_.database_.Run("UPDATE seal SET sum = ?", {new_seal});
    }
    transaction_.Commit();
    file_.seal_ = new_seal;
}

}  // namespace services
