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

// Refused: no permission to write or read, a path that leaves its folder, or a folder that another running game uses.
enum class FileProblem { None, Missing, Refused, Full, Other };

// The result of a file operation. The text names file and reason: "/home/ada/3.png: No space left on device".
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
    // Refers to a folder. Writing creates it if necessary, unless it exists now and disappears later: perhaps its disk
    // is only unmounted. With an empty root, nothing can be read or written.
    explicit Folder(std::filesystem::path root = {}, bool read_only = false);
    // Returns a folder inside this one, which need not exist.
    Folder Inner(std::string_view path) const;

    FileContent Read(std::string_view path) const;

    // Creates missing folders. Whatever happens meanwhile, the file holds either the old bytes or the new ones.
    FileStatus Write(std::string_view path, std::string_view bytes);
    // Like Write, but much faster, for files that can be replaced: a power cut may damage them. Fails on a nearly full
    // disk, so that the player's own files still fit.
    FileStatus WriteCacheFile(std::string_view path, std::string_view bytes);

    bool HasRoomFor(size_t bytes) const;  // on the folder's disk; true if that can't be found out

    FileStatus Rename(std::string_view path, std::string_view new_path);
    FileStatus Delete(std::string_view path);  // a file, or a folder with its contents; harmless if absent
    bool Exists(std::string_view path) const;

    // Returns the sorted paths of the files in a folder and below it, as Read takes them.
    std::vector<std::string> List(std::string_view path = "") const;

    // Returns the full path, for libraries that open files themselves. Empty if the path would leave the folder, or if
    // Root() is empty.
    std::filesystem::path PathOf(std::string_view path) const;
    const std::filesystem::path& Root() const { return root_; }

    // Adds the files of another folder to this one; a file of the same name in this one hides the other. Only for
    // folders that are never written.
    void Add(Folder other) { others_.push_back(std::move(other)); }
    void Remove(const std::filesystem::path& other_root);

private:
    FileStatus CheckWritable(std::string_view path) const;
    bool IsOpen() const;                                          // false if home_ has disappeared or can't be written
    FileStatus CreateParentFolders(std::string_view path) const;  // fails if home_ has disappeared
    FileStatus Write(std::string_view path, std::string_view bytes, bool to_disk);
    void TellUnsaved(FileProblem problem) const;  // updates WhyUnsaved() after a write; None: it succeeded
    std::filesystem::path OwnPathOf(std::string_view path) const;

    std::filesystem::path root_;
    std::filesystem::path home_;  // must still exist when anything is written; empty: no condition
    bool read_only_;
    std::vector<Folder> others_;
};

Folder& Package();
Folder& PlayerData();

// The part of the player's data with files that can be replaced. They are deleted if other files no longer fit.
inline constexpr std::string_view kCacheFolder = "copies/";
bool DeleteCacheFiles();  // false if the folder doesn't exist or can't be deleted

// Returns why the player's data can't be saved at present, for example because the disk is full or the folder is gone.
// None if no such problem is known.
FileProblem WhyUnsaved();
inline bool IsUnsaved() {
    return WhyUnsaved() != FileProblem::None;
}
void ReportUnsaved(FileProblem why);  // for code that writes without a Folder, such as the database

FileStatus OpenPackage(const std::filesystem::path& root);

// Creates the folder if necessary, and locks it if its disk allows that. Fails if another running game has locked it.
FileStatus OpenPlayerData(const std::filesystem::path& root);
void ClosePlayerData();
// Locks the folder again, and creates it first if it has disappeared. Doesn't create its parents, so this usually fails
// while its disk is removed.
FileStatus ReopenPlayerData();
// Changes with each OpenPlayerData and ClosePlayerData: anything cached from the data must then be read again.
int PlayerDataGeneration();

// Returns where this desktop keeps the data of the program; empty if that can't be found out.
std::filesystem::path DefaultDataFolder(std::string_view program);

}  // namespace engine
