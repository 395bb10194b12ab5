#pragma once
// A cache on disk for what takes long to make: painted pictures, sounds, music. Each build of the program has its own,
// because it may paint differently. The limit is 300 MB, enough for a long evening with all its music. Beyond it, the
// least recently used files are deleted, music earlier than the rest.
//
//   std::string bytes = SharedDiskCache().Read("lake");  // empty if there is none; any thread may read and write
//   if (bytes.empty()) SharedDiskCache().Write("lake", bytes = Paint());

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>

namespace engine {

class DiskCache {
public:
    // Uses a subfolder of `folder`; with an empty path, nothing is cached. Other subfolders belong to other builds; the
    // first Write deletes them. Files beside the subfolders count towards `most_bytes` but are never deleted. Nothing
    // is written while the disk has less than `room_for_others` bytes free: the player's own files come first.
    void Open(const std::filesystem::path& folder, uintmax_t most_bytes = 300'000'000,
              uintmax_t room_for_others = 1u << 30);
    bool IsOpen() const { return !own_.empty(); }

    std::string Read(const std::string& name) const;  // empty if there is none or it is damaged
    void Write(const std::string& name, std::string_view bytes);

private:
    std::filesystem::path PathOf(std::string name) const;
    // EvictOldest makes room for this many bytes below the limit, and runs again once as many have been written.
    uintmax_t Spare() const { return most_ / 20; }
    void NoteWritten(uintmax_t bytes);
    void EvictOldest() const;

    std::filesystem::path folder_, own_;  // for all builds, and for this one
    uintmax_t most_ = 0, for_others_ = 0;
    std::mutex mutex_;
    std::atomic<uintmax_t> unseen_ = 0;  // bytes written since the last EvictOldest
};

DiskCache& SharedDiskCache();  // the game's cache

// Returns a hash of the bytes. To combine it with the hash of other bytes, pass that as `before`.
uint64_t HashOf(std::string_view bytes, uint64_t before = 14695981039346656037u);

}  // namespace engine
