/*
 * Stores byte strings as compressed files, one for each name, in a subfolder that belongs to the
 * running build. Open chooses that folder and must come before Read and Write. Write adds a mark
 * behind the compressed bytes; Read checks it, renews the file's time and expands the rest.
 * MakeRoom goes by these times when the total exceeds the limit, and `mutex_` guards that total.
 */
#include "engine/base/kept_files.h"

#include <zstd.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <vector>

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr uintmax_t kRoomForOthers = 1u << 30;  // what is the player's comes first on a disk that is nearly full

// Tells builds apart by the time and size of the running program's file, which Linux links at
// /proc/self/exe.
std::string BuildName() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    const auto built = fs::last_write_time(program, error).time_since_epoch().count();
    return std::to_string(built) + "-" + std::to_string(fs::file_size(program, error));
}

// Returns an empty string on failure. Write then stores a mark alone, and Read treats such a file
// as absent.
std::string Compressed(std::string_view bytes) {
    constexpr int kQuick = 3;
    std::string packed(ZSTD_compressBound(bytes.size()), '\0');
    const size_t size = ZSTD_compress(packed.data(), packed.size(), bytes.data(), bytes.size(), kQuick);
    packed.resize(ZSTD_isError(size) ? 0 : size);
    return packed;
}
// Allocates as much as the frame's header names, so Read compares the mark first. A zstd error
// code differs from `size` and gives an empty string.
std::string Expanded(std::string_view packed) {
    const unsigned long long size = ZSTD_getFrameContentSize(packed.data(), packed.size());
    if (size == ZSTD_CONTENTSIZE_UNKNOWN || size == ZSTD_CONTENTSIZE_ERROR) return {};
    std::string bytes(size, '\0');
    return ZSTD_decompress(bytes.data(), size, packed.data(), packed.size()) == size ? bytes : std::string();
}

}  // namespace

// Takes eight bytes at a time and fills up the last piece with zeros. The length goes into the
// start value, so that a zero byte at the end still changes the mark.
uint64_t MarkOf(std::string_view bytes, uint64_t before) {
    uint64_t mark = before ^ bytes.size();
    for (size_t i = 0; i < bytes.size(); i += sizeof mark) {
        uint64_t some = 0;
        std::memcpy(&some, bytes.data() + i, std::min(sizeof some, bytes.size() - i));
        mark = (mark ^ some) * 1099511628211u;
        mark ^= mark >> 32;
    }
    return mark;
}

// Deletes everything else directly in `folder`, files too, so the folder must serve nothing but
// this. It sets `folder_` without the lock, so call it before other threads read or write.
void KeptFiles::Open(const fs::path& folder) {
    folder_.clear();
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = folder / BuildName();
    fs::create_directories(own, error);
    if (error) return;
    folder_ = own;
    for (const auto& other : fs::directory_iterator(folder, error))
        if (other.path() != own) fs::remove_all(other.path(), error);
    const std::lock_guard lock(mutex_);
    MakeRoom();
}

// Without slashes and dots, a name can't lead to another folder. "a.b" and "a_b" share one file.
fs::path KeptFiles::PathOf(std::string name) const {
    std::ranges::replace_if(
        name, [](char c) { return c == '/' || c == '.'; }, '_');
    return folder_ / name;
}

// A file ends with its mark: a machine that fails may have left another.
std::string KeptFiles::Read(const std::string& name) const {
    if (!IsOpen()) return {};
    const fs::path path = PathOf(name);
    std::error_code error;
    const uintmax_t size = fs::file_size(path, error);
    uint64_t mark = 0;
    if (error || size <= sizeof mark) return {};
    std::string packed(size - sizeof mark, '\0');
    std::ifstream file(path, std::ios::binary);
    file.read(packed.data(), std::streamsize(packed.size()));
    file.read(reinterpret_cast<char*>(&mark), sizeof mark);
    if (!file || mark != MarkOf(packed)) return {};
    fs::last_write_time(path, fs::file_time_type::clock::now(), error);  // it was wanted
    return Expanded(packed);
}

void KeptFiles::Write(const std::string& name, std::string_view bytes) {
    std::error_code error;
    if (!IsOpen()) return;
    if (const fs::space_info space = fs::space(folder_, error); error || space.available < kRoomForOthers) return;
    // The file gets its real name only when complete, so Read doesn't find a half-written one
    // under it.
    const fs::path path = PathOf(name), unfinished = path.string() + "~";
    std::ofstream file(unfinished, std::ios::binary);
    const std::string packed = Compressed(bytes);
    const uint64_t mark = MarkOf(packed);
    file.write(packed.data(), std::streamsize(packed.size()));
    file.write(reinterpret_cast<const char*>(&mark), sizeof mark);
    file.close();
    // Tested after close, because writing out the buffer can fail there too.
    if (!file) return void(fs::remove(unfinished, error));
    fs::rename(unfinished, path, error);
    const std::lock_guard lock(mutex_);
    // A rough sum: a replaced file still counts here until MakeRoom adds up the real sizes.
    all_ += packed.size();
    if (all_ > most_) MakeRoom();
}

// The caller must hold `mutex_`. Deletes the files unused for longest until four fifths of the
// limit are left, 240 MB of 300, so that the next few writes don't each cause another clean-up.
void KeptFiles::MakeRoom() {
    struct File {
        fs::file_time_type used;
        uintmax_t size;
        fs::path path;
    };
    std::vector<File> files;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folder_, error))
        files.push_back({entry.last_write_time(error), entry.file_size(error), entry.path()});
    std::ranges::sort(files, {}, &File::used);
    all_ = 0;
    for (const File& file : files) all_ += file.size;
    if (all_ <= most_) return;
    for (const File& file : files)
        if (all_ > most_ / 5 * 4 && fs::remove(file.path, error)) all_ -= file.size;
}

}  // namespace engine
