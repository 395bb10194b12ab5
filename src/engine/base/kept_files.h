#pragma once
// What took long to make, kept on disk for the next start: painted pictures, sounds. Each build of the program has its
// own, because it may make others. When there are too many bytes, those go that weren't wanted for longest.
//
//   KeptFiles pictures(100 << 20);
//   pictures.Open(folder);
//   std::string bytes = pictures.Read("lake");       // from any thread, like the next; empty when there is none
//   if (bytes.empty()) pictures.Write("lake", bytes = Paint());

#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>

namespace engine {

class KeptFiles {
public:
    explicit KeptFiles(uintmax_t most_bytes) : most_(most_bytes) {}

    // Without a folder nothing is kept. What other builds have left in it is deleted.
    void Open(const std::filesystem::path& folder);
    bool IsOpen() const { return !folder_.empty(); }

    std::string Read(const std::string& name) const;  // empty also when the file is damaged
    void Write(const std::string& name, std::string_view bytes);

private:
    std::filesystem::path PathOf(std::string name) const;
    void MakeRoom();

    const uintmax_t most_;
    std::filesystem::path folder_;
    std::mutex mutex_;
    uintmax_t all_ = 0;
};

// A number for some bytes: others have another one, as good as always.
uint64_t MarkOf(std::string_view bytes, uint64_t before = 14695981039346656037u);

}  // namespace engine
