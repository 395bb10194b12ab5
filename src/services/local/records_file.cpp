#include "services/local/records_file.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "services/analytics.h"

namespace services::records_file {
namespace {

constexpr const char* kFile = "cloud.db";

// The copies, sorted from the newest to the oldest. The two from a start were made after the game had read all records
// without a problem. The copy of midnight isn't damaged either, but may contain records that the game can't read.
constexpr const char *kMidnight = "cloud.midnight.db", *kLastStart = "cloud.last_start.db",
                     *kStartBefore = "cloud.start_before.db";
constexpr const char* kCopies[] = {kMidnight, kLastStart, kStartBefore};

// This much of the disk must stay free after a copy, because the log of the file usually grows to 4 MB.
constexpr size_t kRoomForRecords = 5 << 20;

// Flags that are stored in the file itself.
constexpr const char* kIsOlderCopy = "is_older_copy/";  // something was lost, and the player hasn't been told yet
constexpr const char* kIsUnproven = "is_unproven/";     // restored from a copy, and the game hasn't read it all yet
constexpr const char* kIsTried = "is_tried/";           // set and removed again to test whether writing works

struct Opened {
    int player = -1;  // engine::PlayerDataGeneration() when this file was opened
    std::unique_ptr<ChecksummedFile> file;
    // Set if the file was lost while the game ran: its checksum. Open() then rejects a file with a different checksum.
    std::string seal;
};
Opened opened;

void OrThrow(const engine::FileStatus& status) {
    if (!status) throw ServiceError(status.text);
}

// An empty file counts as missing: it can be left by a power cut.
bool HasContent(const std::string& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(engine::PlayerData().PathOf(file), error);
    return !error && size > 0;
}

// Returns null if there is no copy.
const char* NewestCopy() {
    const auto* copy = std::ranges::find_if(kCopies, HasContent);
    return copy == std::end(kCopies) ? nullptr : *copy;
}

constexpr const char* kExtraEndings[] = {"-wal", "-shm"};  // of the additional files that SQLite creates

void Delete(const std::string& file) {
    OrThrow(engine::PlayerData().Delete(file));
    for (const char* part : kExtraEndings) OrThrow(engine::PlayerData().Delete(file + part));
}

// Keeps a damaged file under another name. The main file is renamed first: if the program is killed after that, the
// files that are left can't be mistaken for a database.
void PutAside(const std::string& file) {
    engine::Folder& data = engine::PlayerData();
    const std::string name = engine::Replace(file, ".db", ".damaged.db");
    if (data.Exists(file) && !HasContent(file)) return Delete(file);  // it must not replace an earlier damaged one
    if (data.Exists(file)) {
        for (const char* part : kExtraEndings)
            OrThrow(data.Delete(name + part));  // left over from an earlier damaged file
        OrThrow(data.Rename(file, name));
    }
    for (const char* part : kExtraEndings)
        if (data.Exists(file + part)) OrThrow(data.Rename(file + part, name + part));
}

// ---- Returning to a copy ----

// Returns the content of a copy, marked as such. Throws if the copy is damaged, too, or can't be read.
std::string ReadCopy(const char* name) {
    const engine::FileContent content = engine::PlayerData().Read(name);
    OrThrow(content);
    ChecksummedFile copy(name, content.bytes);
    copy.Mark(kIsOlderCopy, true);
    copy.Mark(kIsUnproven, true);
    return copy.Bytes();
}

// Replaces the damaged file with the newest intact copy. The next start repeats this if the program is killed.
void RestoreBackup(std::string reasons) {
    engine::Folder& data = engine::PlayerData();
    std::vector<std::string> damaged = {kFile};
    for (const char* name : kCopies) {
        if (!HasContent(name)) continue;
        std::string copy;
        try {
            copy = ReadCopy(name);
        } catch (const ServiceError& fault) {
            reasons += std::string("; ") + fault.what();
            damaged.push_back(name);
            continue;
        }
        const bool is_kept = std::ranges::any_of(damaged, HasContent);
        engine::LogError("The player's progress was damaged. The game continues with the backup " +
                         data.PathOf(name).string() + ", and what was done since then is lost. Reason: " + reasons +
                         (is_kept ? ". Damaged files are renamed and kept" : ""));
        for (const std::string& file : damaged) PutAside(file);
        return OrThrow(data.Write(kFile, copy));
    }
    for (std::string& file : damaged) file = data.PathOf(file).string();
    throw DamagedRecords(reasons, damaged);
}

// Opens the file, or a copy if it is damaged: a bad disk or a power cut must not keep the player out of the game.
std::unique_ptr<ChecksummedFile> OpenOrRestoreBackup() {
    try {
        // A missing file that has copies was lost. Opening it would create an empty one.
        if (!HasContent(kFile) && NewestCopy()) throw DamagedFile(std::string(kFile) + " is missing");
        auto file = std::make_unique<ChecksummedFile>(kFile);
        // Keep the file even if its log is damaged: it is still newer than any copy.
        if (file->LacksLastChanges()) {
            engine::LogError("The player's last changes are lost: " + engine::PlayerData().PathOf(kFile).string() +
                             "-wal is damaged");
            file->Mark(kIsOlderCopy, true);
        }
        return file;
    } catch (const DamagedFile& damage) {
        RestoreBackup(damage.what());
    }
    return std::make_unique<ChecksummedFile>(kFile);
}

}  // namespace

// ---- Opening ----

ChecksummedFile& Open() {
    if (opened.player != engine::PlayerDataGeneration()) {
        opened = {};
        opened.player = engine::PlayerDataGeneration();
    }
    if (opened.file) return *opened.file;
    auto file = OpenOrRestoreBackup();
    if (!opened.seal.empty() && file->Seal() != opened.seal) {
        TellUnsaved(engine::FileProblem::Other);
        throw ServiceError(std::string(kFile) + " was missing for a while, and now has other content");
    }
    opened.seal.clear();
    opened.file = std::move(file);
    return *opened.file;
}

// If the file was lost, its content is written to a new one. But if there is a file again, that must have the same
// content as the lost one: otherwise records in memory would be mixed with those of another day.
void TryAgain() {
    const bool is_lost =
        opened.file && (opened.file->IsUnavailable() || engine::WhyUnsaved() == engine::FileProblem::Other);
    if (is_lost) {
        OrThrow(engine::ReopenPlayerData());
        if (!HasContent(kFile)) {
            const std::string bytes = opened.file->Bytes();
            for (const char* part : kExtraEndings) OrThrow(engine::PlayerData().Delete(std::string(kFile) + part));
            OrThrow(engine::PlayerData().Write(kFile, bytes));
        }
        opened.seal = opened.file->Seal();
        opened.file = nullptr;
    }
    for (const bool is_there : {true, false}) Open().Mark(kIsTried, is_there);
}

void BeginAnew() {
    opened = {};
    try {
        // If the disk was full, an earlier attempt has already put the damaged files aside. The new file, which other
        // code may have created since then, must not replace them.
        Open();
    } catch (const DamagedRecords&) {
        PutAside(kFile);
        for (const char* copy : kCopies) PutAside(copy);
        Open();
    }
}

bool IsIn(const std::filesystem::path& folder) {
    const auto is_there = [&](const char* file) {
        std::error_code error;
        return std::filesystem::exists(folder / file, error);
    };
    return is_there(kFile) || std::ranges::any_of(kCopies, is_there);
}

bool IsLost() {
    return !HasContent(kFile) && !NewestCopy() && engine::PlayerData().Exists(kAnalyticsLog);
}

// ---- The copies ----

namespace {

bool IsSound() {
    try {
        Open().Check();
        return true;
    } catch (const DamagedFile& damage) {
        engine::LogError("The player's progress has been damaged while the game ran, so it isn't backed up: " +
                         std::string(damage.what()));
        return false;
    }
}

// Writes the copy of midnight. At a start, MakeBackup then renames it.
void WriteCopy() {
    engine::Folder& data = engine::PlayerData();
    if (data.Root().empty()) return;
    Open().EmptyLog();  // so that the file isn't older than its copy if the log gets damaged later
    const std::string bytes = Open().Bytes();
    const auto has_room = [&] { return data.HasRoomFor(bytes.size() + kRoomForRecords); };
    if (!has_room() && !(engine::DeleteCacheFiles() && has_room()))
        throw ServiceError("the disk is almost full: " + data.Root().string());
    OrThrow(data.Write(kMidnight, bytes));
}

// The game can go on without a new backup.
void TellNotBackedUp(const ServiceError& error) {
    engine::LogWarning(std::string("The player's progress can't be backed up now, so the older backups are kept: ") +
                       error.what());
}

}  // namespace

bool MakeDailyBackup() {
    if (!IsSound()) return false;
    try {
        WriteCopy();
    } catch (const ServiceError& error) {
        TellNotBackedUp(error);
    }
    return true;
}

bool MakeBackup() {
    if (!IsSound()) return false;
    try {
        Open().Mark(kIsUnproven, false);
        WriteCopy();
        // Rename the older copy first, because the newer one takes its name. If the game is killed in between, the
        // newest copy is still found first.
        for (const auto& [copy, name] : {std::pair(kLastStart, kStartBefore), std::pair(kMidnight, kLastStart)})
            if (HasContent(copy)) OrThrow(engine::PlayerData().Rename(copy, name));
    } catch (const ServiceError& error) {
        TellNotBackedUp(error);
    }
    return true;
}

void MarkDamaged() {
    // If the file was restored from the newest copy, that copy has the same problem and must not be used again.
    const char* copy = Open().At(kIsUnproven) ? NewestCopy() : nullptr;
    if (Open().MarkDamaged() && copy) PutAside(copy);
}

bool TakeRestoreNotice() {
    const bool is_news = Open().At(kIsOlderCopy).has_value();
    Open().Mark(kIsOlderCopy, false);
    return is_news;
}

}  // namespace services::records_file
