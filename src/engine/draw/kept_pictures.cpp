#include "engine/draw/kept_pictures.h"

#include <algorithm>
#include <fstream>

namespace engine::KeptPictures {
namespace {

namespace fs = std::filesystem;

constexpr uintmax_t kRoomForOthers = 1u << 30;  // what is the player's comes first on a disk that is nearly full

fs::path& Folder() {
    static auto* folder = new fs::path;
    return *folder;
}

std::string BuildName() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    const auto built = fs::last_write_time(program, error).time_since_epoch().count();
    return std::to_string(built) + "-" + std::to_string(fs::file_size(program, error));
}

fs::path PathOf(std::string name) {
    std::ranges::replace_if(name, [](char c) { return c == '/' || c == '.'; }, '_');
    return Folder() / (name + ".pixels");
}

struct Head {
    int32_t width, height;
};

}  // namespace

void Open(const fs::path& folder) {
    Folder().clear();
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = folder / BuildName();
    fs::create_directories(own, error);
    if (error) return;
    Folder() = own;
    for (const auto& other : fs::directory_iterator(folder, error))
        if (other.path() != own) fs::remove_all(other.path(), error);
}

Bitmap Load(const std::string& name) {
    if (Folder().empty()) return {};
    std::ifstream file(PathOf(name), std::ios::binary);
    Head head{};
    constexpr int kMost = 1 << 14;
    if (!file.read(reinterpret_cast<char*>(&head), sizeof head) || std::min(head.width, head.height) <= 0 ||
        std::max(head.width, head.height) > kMost)
        return {};
    Bitmap bitmap(head.width, head.height);
    const bool whole =
        bool(file.read(reinterpret_cast<char*>(bitmap.pixels.data()), std::streamsize(bitmap.pixels.size() * 4)));
    return whole ? bitmap : Bitmap();
}

void Save(const std::string& name, const Bitmap& bitmap) {
    if (Folder().empty()) return;
    std::error_code error;
    if (const fs::space_info space = fs::space(Folder(), error); error || space.available < kRoomForOthers) return;
    const fs::path path = PathOf(name), unfinished = path.string() + "~";
    std::ofstream file(unfinished, std::ios::binary);
    const Head head{bitmap.width, bitmap.height};
    file.write(reinterpret_cast<const char*>(&head), sizeof head);
    file.write(reinterpret_cast<const char*>(bitmap.pixels.data()), std::streamsize(bitmap.pixels.size() * 4));
    file.close();
    if (file)
        fs::rename(unfinished, path, error);
    else
        fs::remove(unfinished, error);
}

}  // namespace engine::KeptPictures
