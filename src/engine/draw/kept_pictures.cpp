/*
 * Keeps slowly painted bitmaps as files, one for each name, in a folder that belongs to the
 * running build of the program. Open() chooses that folder and deletes what other builds left;
 * until it has succeeded, Get() simply paints. After that, Get() tries the file first, and on a
 * miss paints and, if that took long, saves the result. The folder's path is shared without a
 * lock, so Open() has to return before other threads call Get().
 */
#include "engine/draw/kept_pictures.h"

#include <algorithm>
#include <chrono>
#include <fstream>

namespace engine::KeptPictures {
namespace {

namespace fs = std::filesystem;

constexpr uintmax_t kRoomForOthers = 1u << 30;  // what is the player's comes first on a disk that is nearly full

fs::path& Folder() {
    static auto* folder = new fs::path;
    return *folder;
}

// The time and size of the program file stand for the build, so a new build starts with an empty
// folder and can't load what older painters made.
std::string BuildName() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    const auto built = fs::last_write_time(program, error).time_since_epoch().count();
    return std::to_string(built) + "-" + std::to_string(fs::file_size(program, error));
}

// Slashes and dots are replaced so that a name stays a single file in the folder: "lake/1.2"
// becomes "lake_1_2.pixels".
fs::path PathOf(std::string name) {
    std::ranges::replace_if(name, [](char c) { return c == '/' || c == '.'; }, '_');
    return Folder() / (name + ".pixels");
}

struct Head {
    int32_t width, height;
    uint64_t made_of;
    uint64_t sum;  // of the pixels
    bool operator==(const Head&) const = default;
};

// Tells whether the pixels are those that were written: a machine that fails may leave others.
uint64_t Sum(const Bitmap& bitmap) {
    uint64_t sum = 14695981039346656037u;
    for (const uint32_t pixel : bitmap.pixels) sum = (sum ^ pixel) * 1099511628211u;
    return sum;
}

Head HeadOf(const Wanted& wanted, const Bitmap& bitmap) {
    return {bitmap.width, bitmap.height, wanted.made_of, Sum(bitmap)};
}

// None when it isn't there, shows something else, or isn't whole.
Bitmap Load(const Wanted& wanted) {
    std::ifstream file(PathOf(wanted.name), std::ios::binary);
    Head head{};
    // The size is compared before the bitmap is allocated, so a damaged head can't ask for a huge
    // one.
    if (!file.read(reinterpret_cast<char*>(&head), sizeof head) || head.width != wanted.width ||
        head.height != wanted.height || head.made_of != wanted.made_of)
        return {};
    Bitmap bitmap(head.width, head.height);
    file.read(reinterpret_cast<char*>(bitmap.pixels.data()), std::streamsize(bitmap.pixels.size() * 4));
    // A file that is too short fails the read; wrong pixels give another sum, and so another head.
    return file && head == HeadOf(wanted, bitmap) ? bitmap : Bitmap();
}

void Save(const Wanted& wanted, const Bitmap& bitmap) {
    std::error_code error;
    if (const fs::space_info space = fs::space(Folder(), error); error || space.available < kRoomForOthers) return;
    // The file gets its real name only when it is complete, so Load() doesn't find a half-written
    // one there.
    const fs::path path = PathOf(wanted.name), unfinished = path.string() + "~";
    std::ofstream file(unfinished, std::ios::binary);
    const Head head = HeadOf(wanted, bitmap);
    file.write(reinterpret_cast<const char*>(&head), sizeof head);
    file.write(reinterpret_cast<const char*>(bitmap.pixels.data()), std::streamsize(bitmap.pixels.size() * 4));
    // Closing writes out what is still buffered, which can fail too, so it has to come before the
    // check.
    file.close();
    if (file)
        fs::rename(unfinished, path, error);
    else
        fs::remove(unfinished, error);
}

}  // namespace

void Open(const fs::path& folder) {
    // Cleared first, so that each early return below leaves keeping switched off.
    Folder().clear();
    if (folder.empty()) return;
    std::error_code error;
    const fs::path own = folder / BuildName();
    fs::create_directories(own, error);
    if (error) return;
    Folder() = own;
    // Removes everything else in `folder`, whatever it is: the caller must pass one that is used
    // for nothing but this.
    for (const auto& other : fs::directory_iterator(folder, error))
        if (other.path() != own) fs::remove_all(other.path(), error);
}

Bitmap Get(const Wanted& wanted, const std::function<Bitmap()>& paint) {
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kLong(20);
    if (Folder().empty()) return paint();
    if (Bitmap kept = Load(wanted)) return kept;
    const Time::time_point start = Time::now();
    Bitmap painted = paint();
    if (Time::now() - start > kLong) Save(wanted, painted);
    return painted;
}

}  // namespace engine::KeptPictures
