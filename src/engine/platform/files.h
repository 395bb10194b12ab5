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

// The result of a file operation. The text names file and reason: "photos/3.png: No space left on device".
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
    // Refers to a folder. Writing creates it if necessary, unless it exists now and disappears later: its disk may only
    // be unmounted. With an empty root, all files are missing.
    explicit Folder(std::filesystem::path root = {}, bool read_only = false);
    // Returns a folder inside this one. It need not exist yet, and can be written whenever this one can.
    Folder Inner(std::string_view path) const;

    FileContent Read(std::string_view path) const;

    // Creates missing folders. Whatever happens meanwhile, the file holds either the old bytes or the new ones.
    FileStatus Write(std::string_view path, std::string_view bytes);
    // Like Write, but much faster, for files that can be replaced: a power cut may damage them, and on a nearly full
    // disk they are refused, so that the player's own files still fit.
    FileStatus WriteCacheFile(std::string_view path, std::string_view bytes);

    bool HasRoomFor(size_t bytes) const;  // on the folder's disk; true if that can't be found out

    FileStatus Rename(std::string_view path, std::string_view new_path);
    FileStatus Delete(std::string_view path);  // a file, or a folder with its contents; harmless if absent
    bool Exists(std::string_view path) const;

    // Returns the sorted paths of all files in a folder and below it, as Read takes them.
    std::vector<std::string> List(std::string_view path = "") const;

    // Returns the full path, for libraries that open files themselves. Empty if the path would leave the folder.
    std::filesystem::path PathOf(std::string_view path) const;
    const std::filesystem::path& Root() const { return root_; }

    // Adds the files of another folder to this one; a file of the same name in this one hides the other. Only for
    // folders that are never written.
    void Add(Folder other) { others_.push_back(std::move(other)); }
    void Remove(const std::filesystem::path& other_root);

private:
    FileStatus CheckWritable(std::string_view path) const;
    bool IsOpen() const;                                          // whether home_ still exists and can be written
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

// The part of the player's data with files that can be replaced. All of them are deleted when the disk is full.
inline constexpr std::string_view kCacheFolder = "copies/";
bool DeleteCacheFiles();  // false if there were none, or they can't be deleted

// Returns why the player's data can't be saved at present, for example because the disk is full or the folder is gone.
// None if no such problem is known.
FileProblem WhyUnsaved();
inline bool IsUnsaved() {
    return WhyUnsaved() != FileProblem::None;
}
void ReportUnsaved(FileProblem why);  // for code that writes without a Folder, such as the database

FileStatus OpenPackage(const std::filesystem::path& root);

// Creates the folder if necessary and locks it, so that two running games never write into the same data.
FileStatus OpenPlayerData(const std::filesystem::path& root);
void ClosePlayerData();
// If the folder has disappeared, creates and locks it again. Doesn't create its parents, so this fails while the disk
// is removed.
FileStatus ReopenPlayerData();
// Changes with each opening and closing: anything cached from the data must then be read again.
int PlayerDataGeneration();

// Returns where this desktop keeps the data of the program; empty if the user's home folder is unknown.
std::filesystem::path DefaultDataFolder(std::string_view program);

}  // namespace engine
