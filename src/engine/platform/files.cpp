/*
 * Reads and writes files below a root folder, and keeps the two folders that the game uses. Each
 * operation turns its relative path into a full one through PathOf or OwnPathOf, which return an
 * empty path if it would leave the root. Writes go to an unfinished copy that is then renamed, one
 * at a time under a shared mutex. OpenPlayerData must succeed before the player's data can be
 * used: it creates the folder, locks it and only then sets player_data. Write results also update
 * unsaved_file, from which WhyUnsaved tells whether saving works at present.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <mutex>
#include <system_error>
#include <thread>

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kUnfinishedEnding = ".unfinished";  // of a file that is still being written
constexpr const char* kLockName = ".lock";
constexpr size_t kRoomForOthers = 16 << 20;  // bytes that WriteCacheFile leaves free on the disk

// Sorts errno values into the few kinds that callers tell apart. Full matters most: it makes
// Folder::Write delete the cache files and try again. A value in none of the lists, such as
// EISDIR, stays Other.
FileStatus Problem(std::string_view path, int error) {
    FileProblem problem = FileProblem::Other;
    if (error == ENOENT || error == ENOTDIR) problem = FileProblem::Missing;
    if (error == EACCES || error == EPERM || error == EROFS) problem = FileProblem::Refused;
    if (error == ENOSPC || error == EDQUOT || error == EFBIG) problem = FileProblem::Full;
    return {problem, std::string(path) + ": " + std::generic_category().message(error)};
}

class OpenFile {
public:
    OpenFile(const fs::path& path, int flags) : number_(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~OpenFile() {
        if (number_ >= 0) close(number_);
    }
    // A copy would close the same descriptor a second time, perhaps after the system has given its
    // number to another file.
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    bool IsOpen() const { return number_ >= 0; }
    int Number() const { return number_; }

    // The system may take fewer bytes than offered, so the loop goes on with the rest: if 4096 of
    // 10000 bytes are written, the next call offers 5904. A signal that interrupts the call is no
    // failure. After false, errno still holds the reason.
    bool WriteAll(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t written = write(number_, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            bytes.remove_prefix(size_t(written));
        }
        return true;
    }
    bool ToDisk() { return fsync(number_) == 0; }

    bool ReadAll(std::string& bytes) {
        char block[1 << 16];
        while (true) {
            const ssize_t count = read(number_, block, sizeof block);
            if (count < 0 && errno == EINTR) continue;
            // Zero is the end of the file and a success; a negative count is an error, with its
            // reason in errno.
            if (count <= 0) return count == 0;
            bytes.append(block, size_t(count));
        }
    }

private:
    int number_;
};

// Two threads that write the same file must not share its unfinished copy.
std::mutex writing;

Folder package;
Folder player_data;
int player_data_opened = 0;
// Two separate reports, so that a successful file write doesn't clear a problem that ReportUnsaved
// has set. They are atomic because files may be written on several threads.
std::atomic<FileProblem> unsaved_file = FileProblem::None, unsaved_elsewhere = FileProblem::None;
int player_data_lock = -1;  // the system releases it when the program ends, even after a crash

FileStatus Lock(const fs::path& folder) {
    const fs::path file = folder / kLockName;
    const int lock = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (lock < 0) {
        // Saved at once, because the exists call below may change errno. The message names the
        // lock file if there is one, otherwise the folder.
        const int reason = errno;
        std::error_code ignored;
        return Problem((fs::exists(file, ignored) ? file : folder).string(), reason);
    }
    // The old descriptor must go before flock is tried: flock treats two openings of one file as
    // rivals even within one program, so reopening the same folder would wait for our own lock.
    if (player_data_lock >= 0) close(player_data_lock);
    player_data_lock = lock;
    // A game that was closed a moment ago may still be saving.
    for (int attempt = 0; flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++attempt) {
        // Ten pauses of 100 milliseconds, so about a second, pass before this gives up. Errors
        // other than EWOULDBLOCK end the loop instead, and the folder is then used without a lock.
        if (attempt == 10)
            return {FileProblem::Refused, folder.string() + ": a game that is already running uses this folder"};
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return {};
}

}  // namespace

// Sets home_ only if the root exists at this moment. OpenPlayerData therefore creates its folder
// before it constructs the Folder.
Folder::Folder(fs::path root, bool read_only) : root_(std::move(root)), read_only_(read_only) {
    std::error_code ignored;
    if (!root_.empty() && fs::exists(root_, ignored)) home_ = root_;
}

// The inner folder keeps the outer home_ instead of its own root. It can thus be created by a
// first write, but only while the outer folder still exists.
Folder Folder::Inner(std::string_view path) const {
    Folder inner(PathOf(path), read_only_);
    inner.home_ = home_;
    return inner;
}

// Works on the text of the path alone: "a/../b" becomes "b", while "a/../../b" becomes "../b" and
// is rejected. A zero byte is rejected too, because system calls would take the path to end there.
fs::path Folder::OwnPathOf(std::string_view path) const {
    const fs::path inside = fs::path(path).lexically_normal();
    const bool leaves = inside.is_absolute() || (!inside.empty() && *inside.begin() == "..");
    if (root_.empty() || leaves || path.find('\0') != path.npos) return {};
    return root_ / inside;
}

// Added folders are searched, in the order of their Add calls, only if this folder lacks the file.
// If none has it, the own path is returned, so that a new file can be created there and errors
// name it.
fs::path Folder::PathOf(std::string_view path) const {
    const fs::path own = OwnPathOf(path);
    std::error_code ignored;
    if (!own.empty() && !others_.empty() && !fs::exists(own, ignored))
        for (const Folder& other : others_)
            if (other.Exists(path)) return other.PathOf(path);
    return own;
}

void Folder::Remove(const fs::path& other_root) {
    std::erase_if(others_, [&](const Folder& other) { return other.root_ == other_root; });
}

FileContent Folder::Read(std::string_view path) const {
    const fs::path full = PathOf(path);
    if (full.empty()) return {Problem(path, root_.empty() ? ENOENT : EACCES), {}};
    OpenFile file(full, O_RDONLY);
    FileContent content;
    if (!file.IsOpen() || !file.ReadAll(content.bytes)) return {Problem(full.string(), errno), {}};
    return content;
}

FileStatus Folder::CheckWritable(std::string_view path) const {
    const fs::path full = PathOf(path);
    if (full.empty()) return Problem(path, read_only_ ? EROFS : EACCES);
    if (read_only_) return Problem(full.string(), EROFS);
    // Protects the root itself. Paths like "", "." and "photos/.." all lead to it, and Delete
    // would otherwise remove everything. The added "/" gives both sides the same ending for the
    // comparison.
    if (full.lexically_normal() == (root_ / "").lexically_normal()) return Problem(full.string(), EISDIR);
    return {};
}

FileStatus Folder::Write(std::string_view path, std::string_view bytes) {
    FileStatus status = Write(path, bytes, true);
    // Tries once more, and only if there were cache files to delete. The status of the second
    // attempt is then the one reported.
    if (status.problem == FileProblem::Full && DeleteCacheFiles()) status = Write(path, bytes, true);
    TellUnsaved(status.problem);
    return status;
}

FileStatus Folder::WriteCacheFile(std::string_view path, std::string_view bytes) {
    // A file of 1 MiB needs 17 MiB of free space, for example. This and other failures here leave
    // WhyUnsaved as it was.
    if (!HasRoomFor(bytes.size() + kRoomForOthers)) return Problem(PathOf(path).string(), ENOSPC);
    const FileStatus status = Write(path, bytes, false);
    // Saving may work again. Without this, the report of an earlier failure would last until the next Write.
    if (status) TellUnsaved(FileProblem::None);
    return status;
}

void Folder::TellUnsaved(FileProblem problem) const {
    // While the folder is writable, only a full disk is a problem for all files: other failures concern a single one.
    // While it isn't, a success in one of its subfolders doesn't mean that other files can be written again.
    if (IsOpen() && problem != FileProblem::Full)
        problem = FileProblem::None;
    else if (problem == FileProblem::None)
        return;
    unsaved_file = problem;
}

bool Folder::HasRoomFor(size_t bytes) const {
    struct statvfs disk;
    // f_bavail counts the blocks that ordinary users may fill, in units of f_frsize. If the root
    // doesn't exist yet, statvfs fails and the answer is true, so a first write isn't prevented.
    return statvfs(root_.c_str(), &disk) != 0 || disk.f_bavail * disk.f_frsize >= bytes;
}

bool Folder::IsOpen() const {
    return home_.empty() || faccessat(AT_FDCWD, home_.c_str(), W_OK, AT_EACCESS) == 0;
}

FileStatus Folder::CreateParentFolders(std::string_view path) const {
    std::error_code error;
    // Must come before create_directories, which would otherwise build the lost folder anew, for
    // example on the disk below an empty mount point.
    if (!home_.empty() && !fs::exists(home_, error)) return Problem(home_.string(), ENOENT);
    const fs::path parent = PathOf(path).parent_path();
    fs::create_directories(parent, error);
    return error ? Problem(parent.string(), error.value()) : FileStatus{};
}

// The unfinished copy lies beside the file, thus normally on the same disk, where rename replaces
// the old file in one step. The order matters: the bytes must reach the disk before the rename, or
// a power cut could leave the new name with incomplete contents. With to_disk false, both fsync
// calls are left out.
FileStatus Folder::Write(std::string_view path, std::string_view bytes, bool to_disk) {
    if (FileStatus status = CheckWritable(path); !status) return status;
    const fs::path full = PathOf(path);
    const fs::path unfinished = full.string() + std::string(kUnfinishedEnding);

    std::lock_guard lock(writing);
    if (FileStatus status = CreateParentFolders(path); !status) return status;

    int reason = 0;
    {
        // The inner block closes the file before the rename. errno is copied inside it, because
        // the close could change it.
        OpenFile file(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
        if (!file.IsOpen() || !file.WriteAll(bytes) || (to_disk && !file.ToDisk())) reason = errno;
    }
    if (!reason && rename(unfinished.c_str(), full.c_str()) != 0) reason = errno;
    if (reason) {
        unlink(unfinished.c_str());
        return Problem(full.string(), reason);
    }
    if (!to_disk) return {};
    // The new name itself must survive a power cut, too.
    if (OpenFile folder(full.parent_path(), O_RDONLY | O_DIRECTORY); folder.IsOpen()) fsync(folder.Number());
    return {};
}

// Both paths must be writable, since a rename changes both folders. A file that already has the
// new name is replaced.
FileStatus Folder::Rename(std::string_view path, std::string_view new_path) {
    for (std::string_view each : {path, new_path})
        if (FileStatus status = CheckWritable(each); !status) return status;
    if (FileStatus status = CreateParentFolders(new_path); !status) return status;
    const fs::path full = PathOf(path), new_full = PathOf(new_path);
    if (rename(full.c_str(), new_full.c_str()) != 0) return Problem(full.string(), errno);
    return {};
}

FileStatus Folder::Delete(std::string_view path) {
    if (FileStatus status = CheckWritable(path); !status) return status;
    const fs::path full = PathOf(path);
    std::error_code error;
    // remove_all reports no error for a path that doesn't exist, so deleting an absent file
    // succeeds.
    fs::remove_all(full, error);
    return error ? Problem(full.string(), error.value()) : FileStatus{};
}

bool Folder::Exists(std::string_view path) const {
    std::error_code ignored;
    const fs::path full = PathOf(path);
    return !full.empty() && fs::exists(full, ignored);
}

// Returns paths from the root, not from the listed folder: List("photos") gives "photos/3.png".
// Lock files and unfinished copies are left out. A folder that doesn't exist yields no files of
// its own, but added folders are still searched.
std::vector<std::string> Folder::List(std::string_view path) const {
    std::vector<std::string> files;
    const fs::path full = OwnPathOf(path);
    if (full.empty()) return files;
    std::error_code error;
    for (fs::recursive_directory_iterator at(full, error), end; !error && at != end; at.increment(error)) {
        const std::string name = at->path().filename();
        if (at->is_regular_file(error) && !name.ends_with(kUnfinishedEnding) && name != kLockName)
            files.push_back(at->path().lexically_relative(root_.lexically_normal()).generic_string());
    }
    for (const Folder& other : others_) std::ranges::copy(other.List(path), std::back_inserter(files));
    std::ranges::sort(files);
    // unique only drops equal neighbours, so this relies on the sort. Duplicates arise when an
    // added folder has a file of the same name.
    files.erase(std::ranges::unique(files).begin(), files.end());
    return files;
}

Folder& Package() {
    return package;
}
Folder& PlayerData() {
    return player_data;
}
int PlayerDataGeneration() {
    return player_data_opened;
}

bool DeleteCacheFiles() {
    return PlayerData().Exists(kCacheFolder) && PlayerData().Delete(kCacheFolder);
}
FileProblem WhyUnsaved() {
    const FileProblem elsewhere = unsaved_elsewhere;
    return elsewhere != FileProblem::None ? elsewhere : unsaved_file.load();
}
void ReportUnsaved(FileProblem why) {
    unsaved_elsewhere = why;
}

FileStatus OpenPackage(const fs::path& root) {
    std::error_code error;
    if (!fs::is_directory(root, error)) return Problem(root.string(), ENOENT);
    package = Folder(fs::absolute(root).lexically_normal(), true);
    return {};
}

// Closes the old data first, so after any failure here PlayerData is an empty folder that can't be
// read or written, and the generation has changed. player_data is set last, when the lock is no
// longer refused.
FileStatus OpenPlayerData(const fs::path& root) {
    ClosePlayerData();
    std::error_code error;
    const fs::path full = fs::absolute(root, error).lexically_normal();
    if (!error) fs::create_directories(full, error);
    if (error) return Problem(root.string(), error.value());

    if (FileStatus status = Lock(full); !status) return status;
    player_data = Folder(full);
    return {};
}

// Keeps player_data and its generation. The lock must be taken anew, because a recreated folder
// has a new lock file and the old descriptor still refers to the lost one.
FileStatus ReopenPlayerData() {
    // Creates no parents: if the disk was removed, this must fail. Its mount point is then usually gone, or belongs to
    // root.
    std::error_code error;
    fs::create_directory(player_data.Root(), error);
    return error ? Problem(player_data.Root().string(), error.value()) : Lock(player_data.Root());
}

void ClosePlayerData() {
    if (player_data_lock >= 0) close(player_data_lock);
    player_data_lock = -1;
    player_data = Folder();
    ++player_data_opened;
    unsaved_file = unsaved_elsewhere = FileProblem::None;
}

// Takes XDG_DATA_HOME only if it is an absolute path, then HOME, then the home folder in the user
// database. With HOME=/home/me and the program "game", the result is /home/me/.local/share/game.
fs::path DefaultDataFolder(std::string_view program) {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return fs::path(data) / program;
    const char* home = std::getenv("HOME");
    if (!home || !*home)
        if (const passwd* user = getpwuid(getuid())) home = user->pw_dir;
    return home && *home ? fs::path(home) / ".local/share" / program : fs::path();
}

}  // namespace engine
