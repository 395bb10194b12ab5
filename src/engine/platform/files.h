#pragma once
// The game's two folders: the package (scenes, texts, sounds; read only) and the player's data.
// Paths use forward slashes, start inside their folder and cannot leave it.
//
//   if (FileStatus status = PlayerData().Write("photos/3.png", bytes); !status) LogError(status.text);

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class FileProblem { None, Missing, Refused, Full, Other };  // Refused: read only, or a path that leaves its folder

// How a call on a file ended. The text names file and reason: "photos/3.png: No space left on device".
struct [[nodiscard]] FileStatus {
    FileProblem problem = FileProblem::None;
    std::string text;
    explicit operator bool() const { return problem == FileProblem::None; }
};

struct [[nodiscard]] FileContent : FileStatus {
    std::string bytes;
};

class Folder {
public:
    // Names a folder. One that is there isn't made again when it goes: its files may only lie elsewhere. An empty root is
    // no folder at all: everything in it is missing.
    explicit Folder(std::filesystem::path root = {}, bool read_only = false);
    // One in this folder, there or not yet. It goes with this one, and isn't made again without it.
    Folder Inner(std::string_view path) const;

    FileContent Read(std::string_view path) const;

    // The file holds either the old bytes or the new ones, whatever happens meanwhile. Makes folders on the way.
    FileStatus Write(std::string_view path, std::string_view bytes);
    // The same, but much quicker: only a power cut can damage the file. For what can be had again. It leaves the last
    // of the disk to what can't.
    FileStatus WriteCopy(std::string_view path, std::string_view bytes);

    bool HasRoomFor(size_t bytes) const;  // on its disk

    FileStatus Rename(std::string_view path, std::string_view new_path);
    FileStatus Delete(std::string_view path);  // a file, or a folder with all in it; harmless if absent
    bool Exists(std::string_view path) const;

    // All files in a folder and below it, ready for Read, in order of name.
    std::vector<std::string> List(std::string_view path = "") const;

    // For libraries that open files themselves. Empty when the path would leave the folder.
    std::filesystem::path PathOf(std::string_view path) const;
    const std::filesystem::path& Root() const { return root_; }

    // From now on the files of the other folder are found here, too, where this one has none of that name. For folders
    // that are only read.
    void Add(Folder other) { others_.push_back(std::move(other)); }
    void Remove(const std::filesystem::path& other_root);

private:
    FileStatus CheckWritable(std::string_view path) const;
    bool IsOpen() const;                                // nobody has taken it away, or made it read-only
    FileStatus MakeWayTo(std::string_view path) const;  // the folders that lead there
    FileStatus Write(std::string_view path, std::string_view bytes, bool to_disk);
    void TellUnsaved(FileProblem problem) const;  // what a write says of all others; None: it went well
    std::filesystem::path OwnPathOf(std::string_view path) const;

    std::filesystem::path root_;
    std::filesystem::path home_;  // what must still be there for anything to be written; empty: nothing
    bool read_only_;
    std::vector<Folder> others_;
};

Folder& Package();
Folder& PlayerData();

// Where the player's data keeps what can be had again. All of it gives way when the disk is full.
inline constexpr std::string_view kCopies = "copies/";
bool MakeRoom();  // lets the copies go; false when there were none

// Why what the player did last could not be saved; None: it could.
FileProblem WhyUnsaved();
inline bool IsUnsaved() {
    return WhyUnsaved() != FileProblem::None;
}
void ReportUnsaved(FileProblem why);  // by whoever writes there without a Folder

FileStatus OpenPackage(const std::filesystem::path& root);

// Makes the folder if need be and holds it for this program alone: two games never write into one another's data.
FileStatus OpenPlayerData(const std::filesystem::path& root);
void ClosePlayerData();
// When the folder has gone meanwhile: makes it again, unless that would be on another disk, and holds it as before.
FileStatus HoldPlayerDataAgain();
int PlayerDataOpened();  // changes with each opening and closing: what is kept in memory must then be read anew

// Where this desktop keeps the data of a program of that name.
std::filesystem::path UsualDataFolder(std::string_view program);

}  // namespace engine
