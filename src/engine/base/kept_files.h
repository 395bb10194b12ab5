#pragma once
// What took long to make, kept on disk for the next start: painted pictures, sounds, music. Each build of the program
// has its own, because it may make others. All of it shares 300 MB, enough for a long evening with all its music. When
// they are full, those go that were not wanted for longest, and music before the rest.
//
//   std::string bytes = Kept().Read("lake");  // from any thread, like the next; empty when there is none
//   if (bytes.empty()) Kept().Write("lake", bytes = Paint());

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>

namespace engine {

class KeptFiles {
public:
    // Without a folder nothing is kept. Files that others have in it count, and stay; its folders are those of other
    // builds, and go. Nothing is kept either while the disk has less room than that for others: what is the player's
    // comes first.
    void Open(const std::filesystem::path& folder, uintmax_t most_bytes = 300'000'000,
              uintmax_t room_for_others = 1u << 30);
    bool IsOpen() const { return !own_.empty(); }

    std::string Read(const std::string& name) const;  // empty also when the file is damaged
    void Write(const std::string& name, std::string_view bytes);

private:
    std::filesystem::path PathOf(std::string name) const;
    uintmax_t Spare() const { return most_ / 20; }  // free after each look at all files, and taken before the next
    void NoteWritten(uintmax_t bytes);
    void MakeRoom() const;

    std::filesystem::path folder_, own_;  // for all builds, and for this one
    uintmax_t most_ = 0, for_others_ = 0;
    std::mutex mutex_;
    std::atomic<uintmax_t> unseen_ = 0;  // bytes written since that look
};

KeptFiles& Kept();  // the game's

// A number for some bytes: others have another one, as good as always.
uint64_t MarkOf(std::string_view bytes, uint64_t before = 14695981039346656037u);

}  // namespace engine
