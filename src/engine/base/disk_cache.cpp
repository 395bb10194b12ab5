/*
 * Keeps named pieces of data in compressed files, in a subfolder for the running build of the
 * program. Open chooses the folder and must come before Read and Write. Read answers with an empty
 * string when a file is absent or damaged. Write adds up what it has stored, and when that reaches
 * Spare, one thread removes the folders of other builds and then the files unused for longest.
 */
#include "engine/base/disk_cache.h"

#include <zstd.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <fstream>
#include <vector>

namespace engine {
namespace {

namespace fs = std::filesystem;

// Time and size of the executable, so that a rebuilt program gets a new folder and never reads
// what the old one wrote.
std::string BuildName() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    const auto built = fs::last_write_time(program, error).time_since_epoch().count();
    return std::to_string(built) + "-" + std::to_string(fs::file_size(program, error));
}

std::string Compressed(std::string_view bytes) {
    constexpr int kCompressionLevel = 3;
    // The bound is the largest possible result, so the buffer can't be too small. It is cut to the
    // real size below.
    std::string packed(ZSTD_compressBound(bytes.size()), '\0');
    const size_t size = ZSTD_compress(packed.data(), packed.size(), bytes.data(), bytes.size(), kCompressionLevel);
    packed.resize(ZSTD_isError(size) ? 0 : size);
    return packed;
}
std::string Expanded(std::string_view packed) {
    const unsigned long long size = ZSTD_getFrameContentSize(packed.data(), packed.size());
    // The size comes from the header of the compressed data. Without one there is no telling how
    // large a buffer is needed.
    if (size == ZSTD_CONTENTSIZE_UNKNOWN || size == ZSTD_CONTENTSIZE_ERROR) return {};
    std::string bytes(size, '\0');
    return ZSTD_decompress(bytes.data(), size, packed.data(), packed.size()) == size ? bytes : std::string();
}

struct File {
    fs::path path;
    uintmax_t size;
    fs::file_time_type wanted;  // when it was last read or written
};

// Lists everything before the caller acts on it, so that deleting doesn't disturb the iteration. A
// folder that can't be read ends the list early instead of throwing.
std::vector<fs::directory_entry> EntriesOf(const fs::path& folder) {
    std::vector<fs::directory_entry> entries;
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
        entries.push_back(*at);
    return entries;
}

// Skips files that disappear meanwhile: the player or another running game may delete some.
std::vector<File> FilesOf(const fs::path& folder) {
    std::vector<File> files;
    for (const fs::directory_entry& entry : EntriesOf(folder)) {
        std::error_code error;
        if (entry.is_directory(error)) continue;
        File file{entry.path(), entry.file_size(error), {}};
        // Asked only if the size was found, because a successful call would clear the earlier
        // error.
        if (!error) file.wanted = entry.last_write_time(error);
        if (!error) files.push_back(std::move(file));
    }
    return files;
}

uintmax_t BytesOf(const std::vector<File>& files) {
    uintmax_t all = 0;
    for (const File& file : files) all += file.size;
    return all;
}

}  // namespace

// Takes eight bytes at a time and fills up the last chunk with zeros. The length goes in at the
// start, so that data differing only in zeros at the end doesn't begin with the same hash.
// `before` can carry the hash of preceding data.
uint64_t HashOf(std::string_view bytes, uint64_t before) {
    uint64_t hash = before ^ bytes.size();
    for (size_t i = 0; i < bytes.size(); i += sizeof hash) {
        uint64_t chunk = 0;
        std::memcpy(&chunk, bytes.data() + i, std::min(sizeof chunk, bytes.size() - i));
        hash = (hash ^ chunk) * 1099511628211u;
        // A multiplication carries only upwards, so this brings the high bits down again.
        hash ^= hash >> 32;
    }
    return hash;
}

void DiskCache::Open(const fs::path& folder, uintmax_t most_bytes, uintmax_t room_for_others) {
    folder_ = folder;
    own_.clear();
    for_others_ = room_for_others;
    most_ = unseen_ = most_bytes;  // unseen_ starts full: the first write calls EvictOldest, so that Open needn't
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = folder / BuildName();
    fs::create_directories(own, error);
    // If the folder can't be made, own_ stays empty.
    if (!error) own_ = own;
}

fs::path DiskCache::PathOf(std::string name) const {
    // Keeps a name within one folder: "a/b.png" becomes "a_b_png". Names that differ only in these
    // characters share a file.
    std::ranges::replace_if(name, [](char c) { return c == '/' || c == '.'; }, '_');
    return own_ / name;
}

// A file ends with a hash of its bytes, because a crash of the machine may have left it incomplete.
std::string DiskCache::Read(const std::string& name) const {
    if (!IsOpen()) return {};
    const fs::path path = PathOf(name);
    std::error_code error;
    const uintmax_t size = fs::file_size(path, error);
    uint64_t hash = 0;
    if (error || size <= sizeof hash) return {};
    std::string packed(size - sizeof hash, '\0');
    std::ifstream file(path, std::ios::binary);
    file.read(packed.data(), std::streamsize(packed.size()));
    file.read(reinterpret_cast<char*>(&hash), sizeof hash);
    if (!file || hash != HashOf(packed)) return {};
    fs::last_write_time(path, fs::file_time_type::clock::now(), error);  // marks it as recently used
    return Expanded(packed);
}

void DiskCache::Write(const std::string& name, std::string_view bytes) {
    std::error_code error;
    if (!IsOpen()) return;
    if (const fs::space_info space = fs::space(own_, error); error || space.available < for_others_)
        return NoteWritten(0);  // may still call EvictOldest, which deletes what other builds have left
    // Written under another name and then renamed, so that readers find the old file or the new
    // one, not a half-written one. Leftovers with "~" after a crash count as ordinary files and
    // are evicted in time.
    const fs::path path = PathOf(name), unfinished = path.string() + "~";
    std::ofstream file(unfinished, std::ios::binary);
    const std::string packed = Compressed(bytes);
    const uint64_t hash = HashOf(packed);
    file.write(packed.data(), std::streamsize(packed.size()));
    file.write(reinterpret_cast<const char*>(&hash), sizeof hash);
    file.close();
    // Checked after close, which writes out the last buffered bytes and may be the first to notice
    // a full disk.
    if (!file) return void(fs::remove(unfinished, error));
    fs::rename(unfinished, path, error);
    NoteWritten(packed.size());
}

void DiskCache::NoteWritten(uintmax_t bytes) {
    if ((unseen_ += bytes) < Spare()) return;
    const std::unique_lock lock(mutex_, std::try_to_lock);
    if (!lock) return;  // another thread is already making room
    // Reset before the eviction, so that what other threads write meanwhile counts towards the
    // next one.
    unseen_ = 0;
    EvictOldest();
}

void DiskCache::EvictOldest() const {
    std::error_code error;
    for (const fs::directory_entry& entry : EntriesOf(folder_))
        if (entry.is_directory(error) && entry.path() != own_) fs::remove_all(entry.path(), error);
    std::vector<File> files = FilesOf(own_);
    // Files lying directly in folder_ count towards the total, but only those in own_ are deleted
    // below.
    uintmax_t all = BytesOf(files) + BytesOf(FilesOf(folder_));
    // Files this large are usually music. For their size they save little time, so they count as a week older.
    std::ranges::sort(files, {}, [this](const File& file) {
        return file.wanted - std::chrono::days(file.size > most_ / 100 ? 7 : 0);
    });
    for (const File& file : files) {
        // Leaves Spare free below the limit, as about that much may be written before the next
        // eviction.
        if (all + Spare() <= most_) return;
        fs::remove(file.path, error);
        // A file that couldn't be deleted still takes up room, so more of the others have to go.
        if (!error) all -= file.size;
    }
}

DiskCache& SharedDiskCache() {
    static auto* files = new DiskCache;  // never destroyed: threads may still paint when the program ends
    return *files;
}

}  // namespace engine
