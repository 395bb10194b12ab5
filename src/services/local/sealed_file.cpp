#include "services/local/sealed_file.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/forms.h"
#include "engine/platform/files.h"

namespace services {
namespace {

constexpr const char* kFile = "cloud.db";

// As it was then. The game has read all of the older one, and nobody that of midnight: what it holds is as it was
// written, but that may have been nonsense.
constexpr const char *kLastStart = "cloud.last_start.db", *kMidnight = "cloud.midnight.db";
constexpr const char* kCopies[] = {kMidnight, kLastStart};  // the newest first

// Rows of the file's own.
constexpr const char* kIsOlderCopy = "is_older_copy/";  // until somebody has been told
constexpr const char* kIsUnproven = "is_unproven/";     // the game hasn't read all of it since it went back
constexpr const char* kIsDistrusted = "is_distrusted/";
constexpr const char* kIsTried = "is_tried/";  // comes and goes

// One row for each single value, under its path with a "/" at the end. So all that lies below a path is one range of
// rows, and a write costs as much as it changes. Whoever kills the program loses nothing with these settings; a power
// cut may cost the last seconds.
constexpr const char* kSetup =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS leaf (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS seal (sum TEXT NOT NULL);";

// The seal is the sum over all rows, so each change costs only what it changes.
uint64_t Weigh(std::string_view path, std::string_view value) {
    uint64_t hash = 0xcbf29ce484222325;
    for (const std::string_view text : {path, std::string_view("\0", 1), value})
        for (const char letter : text) hash = (hash ^ uint8_t(letter)) * 0x100000001b3;
    return hash;
}

// A power cut can also leave an empty file.
bool HasContent(const std::string& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(engine::PlayerData().PathOf(file), error);
    return !error && size > 0;
}

// None: null.
const char* NewestCopy() {
    const auto* copy = std::ranges::find_if(kCopies, HasContent);
    return copy == std::end(kCopies) ? nullptr : *copy;
}

void OrThrow(const engine::FileStatus& status) {
    if (!status) throw ServiceError(status.text);
}

constexpr const char* kBeside[] = {"-wal", "-shm"};  // what SQLite keeps beside a file

// For whoever can still read it. The file itself goes first: killed on the way, nobody takes the rest for all of it.
void PutAside(const std::string& file) {
    engine::Folder& data = engine::PlayerData();
    const std::string name = engine::Replace(file, ".db", ".damaged.db");
    if (data.Exists(file) && !HasContent(file) && HasContent(name)) {
        // It lies there since a start that then found the disk full. This empty one has only taken its place.
        OrThrow(data.Delete(file));
        for (const char* part : kBeside) OrThrow(data.Delete(file + part));
        return;
    }
    if (data.Exists(file)) {
        for (const char* part : kBeside) OrThrow(data.Delete(name + part));  // of an older one
        OrThrow(data.Rename(file, name));
    }
    for (const char* part : kBeside)
        if (data.Exists(file + part)) OrThrow(data.Rename(file + part, name + part));
}

// ---- The log ----
// What was written last stands in a file beside the other, in frames of one page each, until SQLite moves it over. It
// takes a damaged frame for the end, and says nothing of those behind it.

constexpr const char* kLog = "cloud.db-wal";
constexpr size_t kLogHeader = 32, kFrameHeader = 24, kPage = 4096;

// How many frames were written completely.
int CountFrames() {
    const std::string log = engine::PlayerData().Read(kLog).bytes;
    if (log.size() < kLogHeader) return 0;
    const std::string_view salt = std::string_view(log).substr(16, 8);  // older frames have another one
    int count = 0, number = 0;
    for (size_t at = kLogHeader; at + kFrameHeader + kPage <= log.size(); at += kFrameHeader + kPage) {
        ++number;
        const bool ends_a_change = log.compare(at + 4, 4, std::string(4, '\0')) != 0;
        if (ends_a_change && log.compare(at + 8, 8, salt) == 0) count = number;
    }
    return count;
}

struct Opened {
    int player = -1;  // whose data it belongs to
    std::unique_ptr<SealedFile> file;
    std::string seal;  // of the one that has gone, until it is there again
};
Opened opened;

}  // namespace

// ---- Opening ----

SealedFile& SealedFile::Open() {
    if (opened.player != engine::PlayerDataOpened()) {
        opened = {};
        opened.player = engine::PlayerDataOpened();
    }
    if (opened.file) return *opened.file;
    auto file = OpenOrGoBack();
    if (!opened.seal.empty() && file->seal_ != opened.seal) {
        TellUnsaved(engine::FileProblem::Other);
        throw ServiceError(std::string(kFile) + " has come back with something else in it");
    }
    opened.seal.clear();
    opened.file = std::move(file);
    return *opened.file;
}

// Half of the game's memory and half of another evening would be neither, so only the same file will do. Where none is
// left, what the lost one held is written anew.
void SealedFile::TryAgain() {
    const bool is_lost =
        opened.file && (opened.file->database_.IsAway() || engine::WhyUnsaved() == engine::FileProblem::Other);
    if (is_lost) {
        OrThrow(engine::HoldPlayerDataAgain());
        if (!HasContent(kFile)) {
            const std::string bytes = opened.file->database_.Bytes();
            for (const char* part : kBeside) OrThrow(engine::PlayerData().Delete(std::string(kFile) + part));
            OrThrow(engine::PlayerData().Write(kFile, bytes));
        }
        opened.seal = opened.file->seal_;
        opened.file = nullptr;
    }
    for (const bool is_there : {true, false}) Open().Mark(kIsTried, is_there);
}

SealedFile::SealedFile(const char* name) : database_(name, kSetup) {
    Check();
    if (At(kIsDistrusted)) throw DamagedFile(std::string(name) + " holds records that can't be read");
}

void SealedFile::Check() {
    const auto faults = database_.Run("PRAGMA quick_check(1)");
    if (faults.empty() || faults[0].first != "ok") throw DamagedFile("The file of the records is damaged");
    uint64_t sum = 0;
    bool is_readable = true;
    const auto seal = database_.Run("SELECT sum FROM seal");
    for (const auto& [path, value] : database_.Run("SELECT path, value FROM leaf")) {
        sum += Weigh(path, value);
        if (seal.empty()) is_readable &= engine::ParseJson(value, path) != nullptr;
    }
    seal_ = std::to_string(sum);
    if (seal.empty() && is_readable)  // it is new, or older than the seal
        database_.Run("INSERT INTO seal VALUES (?)", {seal_});
    else if (seal.empty() || seal[0].first != seal_)
        throw DamagedFile("A record has changed by itself");
    Transaction(database_).Commit();  // a damaged file can also be one that is only read
}

// Without its last changes the file is still newer than the copy.
void SealedFile::CheckLog(int written) {
    if (written == 0) return;
    const auto log = database_.Run("PRAGMA wal_checkpoint");  // its second column: how many frames it knows
    if (log.empty() || engine::ParseNumber<int>(log[0].second).value_or(0) >= written) return;
    engine::LogError(std::string(kLog) + " is damaged. What was saved last is lost");
    Mark(kIsOlderCopy, true);
}

// A bad disk or a power cut must not lock the player out for good: he goes on from the last copy.
std::unique_ptr<SealedFile> SealedFile::OpenOrGoBack() {
    try {
        // Opened, it would pass for a new one.
        if (!HasContent(kFile) && NewestCopy()) throw DamagedFile(std::string(kFile) + " is gone");
        const int written = CountFrames();
        auto file = std::make_unique<SealedFile>(kFile);
        file->CheckLog(written);
        return file;
    } catch (const DamagedFile& damage) {
        GoBack(damage.what());
    }
    auto file = std::make_unique<SealedFile>(kFile);
    file->Mark(kIsOlderCopy, true);
    file->Mark(kIsUnproven, true);
    return file;
}

// Killed on the way, it begins again.
void SealedFile::GoBack(const std::string& reason) {
    engine::Folder& data = engine::PlayerData();
    const std::string folder = data.Root().string();
    std::string reasons = reason;
    std::vector<std::string> damaged = {folder + '/' + kFile};
    for (const char* copy : kCopies) {
        if (!HasContent(copy)) continue;
        try {
            SealedFile last(copy);
        } catch (const DamagedFile& damage) {
            reasons += std::string(", and so is ") + copy + ": " + damage.what();
            damaged.push_back(folder + '/' + copy);
            continue;
        }
        engine::LogError(reasons + ". The game goes on from " + copy + ", and keeps what is damaged");
        const engine::FileContent last = data.Read(copy);
        OrThrow(last);
        PutAside(kFile);
        return OrThrow(data.Write(kFile, last.bytes));
    }
    throw DamagedRecords(reasons, damaged);
}

void SealedFile::BeginAnew() {
    opened = {};
    PutAside(kFile);
    for (const char* copy : kCopies) PutAside(copy);
    Open();
}

// ---- The copies ----

bool SealedFile::KeepCopy(bool could_be_read) {
    engine::Folder& data = engine::PlayerData();
    if (data.Root().empty() || At(kIsDistrusted)) return true;
    try {
        Check();
    } catch (const DamagedFile& damage) {
        engine::LogError(std::string(damage.what()) + ". No copy is made of it");
        return false;
    }
    if (could_be_read) Mark(kIsUnproven, false);
    database_.Run("PRAGMA wal_checkpoint(TRUNCATE)");  // so a damaged log costs nothing of what the copy holds
    engine::FileStatus status = data.WriteCopy(kMidnight, database_.Bytes());
    if (status && could_be_read) status = data.Rename(kMidnight, kLastStart);  // until then it is the newest, too
    if (!status) engine::LogWarning(status.text);                              // the copies before are still there
    return true;
}

void SealedFile::Distrust() {
    if (At(kIsDistrusted)) return;
    if (const char* copy = NewestCopy(); copy && At(kIsUnproven)) PutAside(copy);  // once more would change nothing
    Mark(kIsDistrusted, true);
}

bool SealedFile::TakeNewsOfOlderCopy() {
    const bool is_news = At(kIsOlderCopy).has_value();
    Mark(kIsOlderCopy, false);
    return is_news;
}

void SealedFile::Mark(const char* path, bool set) {
    if (At(path).has_value() == set) return;
    Change change(*this);
    set ? change.Put(path, "true") : change.Remove(path);
    change.Commit();
}

// ---- Rows ----

std::vector<Database::Row> SealedFile::Below(const std::string& place) {
    std::string end = place;
    end.back() = '/' + 1;
    return database_.Run("SELECT path, value FROM leaf WHERE path >= ? AND path < ? ORDER BY path", {place, end});
}

std::optional<std::string> SealedFile::At(const std::string& path) {
    const auto rows = database_.Run("SELECT value FROM leaf WHERE path = ?", {path});
    return rows.empty() ? std::nullopt : std::optional(rows[0].first);
}

void SealedFile::Change::Put(const std::string& path, const std::string& value) {
    if (const auto old = file_.At(path)) difference_ -= Weigh(path, *old);
    difference_ += Weigh(path, value);
    file_.database_.Run("INSERT OR REPLACE INTO leaf VALUES (?, ?)", {path, value});
}

void SealedFile::Change::Remove(const std::string& path) {
    if (const auto old = file_.At(path)) difference_ -= Weigh(path, *old);
    file_.database_.Run("DELETE FROM leaf WHERE path = ?", {path});
}

void SealedFile::Change::Commit() {
    std::string now = file_.seal_;
    if (difference_ != 0) {
        const auto seal = file_.database_.Run("SELECT sum FROM seal");
        const auto sum = seal.empty() ? std::nullopt : engine::ParseNumber<uint64_t>(seal[0].first);
        if (!sum) throw DamagedFile("The seal is gone");
        now = std::to_string(*sum + difference_);
        file_.database_.Run("UPDATE seal SET sum = ?", {now});
    }
    transaction_.Commit();
    file_.seal_ = now;
}

}  // namespace services
