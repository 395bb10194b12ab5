#include "services/local/records_file.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace services::records_file {
namespace {

constexpr const char* kFile = "cloud.db";

// The newest first. The game has read all of those of a start. What that of midnight holds is as it was written, but
// that may have been nonsense.
constexpr const char *kMidnight = "cloud.midnight.db", *kLastStart = "cloud.last_start.db",
                     *kStartBefore = "cloud.start_before.db";
constexpr const char* kCopies[] = {kMidnight, kLastStart, kStartBefore};

// What a copy leaves of the disk: the log of the records grows by four megabytes before it is moved over.
constexpr size_t kRoomForRecords = 5 << 20;

// Rows of its own.
constexpr const char* kIsOlderCopy = "is_older_copy/";  // until somebody has been told
constexpr const char* kIsUnproven = "is_unproven/";     // the game hasn't read all of it since it went back
constexpr const char* kIsTried = "is_tried/";           // comes and goes

struct Opened {
    int player = -1;  // whose data it belongs to
    std::unique_ptr<SealedFile> file;
    std::string seal;  // of the one that has gone, until it is there again
};
Opened opened;

void OrThrow(const engine::FileStatus& status) {
    if (!status) throw ServiceError(status.text);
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

constexpr const char* kBeside[] = {"-wal", "-shm"};  // what SQLite keeps beside a file

// For whoever can still read it. The file itself goes first: killed on the way, nobody takes the rest for all of it.
void PutAside(const std::string& file) {
    engine::Folder& data = engine::PlayerData();
    const std::string name = engine::Replace(file, ".db", ".damaged.db");
    if (data.Exists(file) && !HasContent(file)) {  // nothing to keep, and an older one may have that name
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

// ---- Going back ----

// The copy as the game goes on with it. Throws when it is damaged, too, or nobody may read it.
std::string ReadCopy(const char* name) {
    const engine::FileContent content = engine::PlayerData().Read(name);
    OrThrow(content);
    SealedFile copy(name, content.bytes);
    copy.Mark(kIsOlderCopy, true);
    copy.Mark(kIsUnproven, true);
    return copy.Bytes();
}

// Killed on the way, it begins again.
void GoBack(std::string reasons) {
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
        engine::LogError(reasons + ". The game goes on from " + name + ", and keeps what is damaged");
        for (const std::string& file : damaged) PutAside(file);
        return OrThrow(data.Write(kFile, copy));
    }
    for (std::string& file : damaged) file = data.PathOf(file).string();
    throw DamagedRecords(reasons, damaged);
}

// A bad disk or a power cut must not lock the player out for good.
std::unique_ptr<SealedFile> OpenOrGoBack() {
    try {
        // Opened, it would pass for a new one.
        if (!HasContent(kFile) && NewestCopy()) throw DamagedFile(std::string(kFile) + " is gone");
        auto file = std::make_unique<SealedFile>(kFile);
        if (file->LacksLastChanges()) {  // it is still newer than any copy
            engine::LogError("The log of " + std::string(kFile) + " is damaged. What was saved last is lost");
            file->Mark(kIsOlderCopy, true);
        }
        return file;
    } catch (const DamagedFile& damage) {
        GoBack(damage.what());
    }
    return std::make_unique<SealedFile>(kFile);
}

}  // namespace

// ---- Opening ----

SealedFile& Open() {
    if (opened.player != engine::PlayerDataOpened()) {
        opened = {};
        opened.player = engine::PlayerDataOpened();
    }
    if (opened.file) return *opened.file;
    auto file = OpenOrGoBack();
    if (!opened.seal.empty() && file->Seal() != opened.seal) {
        TellUnsaved(engine::FileProblem::Other);
        throw ServiceError(std::string(kFile) + " has come back with something else in it");
    }
    opened.seal.clear();
    opened.file = std::move(file);
    return *opened.file;
}

// Half of the game's memory and half of another evening would be neither, so only the same file will do. Where none is
// left, what the lost one held is written anew.
void TryAgain() {
    const bool is_lost = opened.file && (opened.file->IsAway() || engine::WhyUnsaved() == engine::FileProblem::Other);
    if (is_lost) {
        OrThrow(engine::HoldPlayerDataAgain());
        if (!HasContent(kFile)) {
            const std::string bytes = opened.file->Bytes();
            for (const char* part : kBeside) OrThrow(engine::PlayerData().Delete(std::string(kFile) + part));
            OrThrow(engine::PlayerData().Write(kFile, bytes));
        }
        opened.seal = opened.file->Seal();
        opened.file = nullptr;
    }
    for (const bool is_there : {true, false}) Open().Mark(kIsTried, is_there);
}

void BeginAnew() {
    opened = {};
    PutAside(kFile);
    for (const char* copy : kCopies) PutAside(copy);
    Open();
}

bool IsIn(const std::filesystem::path& folder) {
    const auto is_there = [&](const char* file) {
        std::error_code error;
        return std::filesystem::exists(folder / file, error);
    };
    return is_there(kFile) || std::ranges::any_of(kCopies, is_there);
}

// ---- The copies ----

namespace {

bool IsSound() {
    try {
        Open().Check();
        return true;
    } catch (const DamagedFile& damage) {
        engine::LogError(std::string(damage.what()) + ". No copy is made of it");
        return false;
    }
}

// As that of midnight, the newest one.
void WriteCopy() {
    engine::Folder& data = engine::PlayerData();
    if (data.Root().empty()) return;
    Open().EmptyLog();  // so a damaged one costs nothing of what the copy holds
    const std::string bytes = Open().Bytes();
    const auto has_room = [&] { return data.HasRoomFor(bytes.size() + kRoomForRecords); };
    if (!has_room() && !(engine::MakeRoom() && has_room()))
        throw ServiceError("There is no room for a copy of the records. Those of before are still there");
    OrThrow(data.Write(kMidnight, bytes));
}

}  // namespace

bool KeepDailyCopy() {
    if (!IsSound()) return false;
    WriteCopy();
    return true;
}

bool KeepCopy() {
    if (!IsSound()) return false;
    Open().Mark(kIsUnproven, false);
    WriteCopy();
    // One name after the other: whenever the game is killed, the newest is still found first.
    for (const auto& [copy, name] : {std::pair(kLastStart, kStartBefore), std::pair(kMidnight, kLastStart)})
        if (HasContent(copy)) OrThrow(engine::PlayerData().Rename(copy, name));
    return true;
}

void Distrust() {
    const char* copy = Open().At(kIsUnproven) ? NewestCopy() : nullptr;  // from which it came
    if (Open().Distrust() && copy) PutAside(copy);                       // going back there again would change nothing
}

bool TakeNewsOfOlderCopy() {
    const bool is_news = Open().At(kIsOlderCopy).has_value();
    Open().Mark(kIsOlderCopy, false);
    return is_news;
}

}  // namespace services::records_file
