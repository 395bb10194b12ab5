#pragma once
// Reads the content files of the game.
//
//   DataLoader* loader = DataLoader::Instance();
//   const auto levels = co_await loader->StreamJsonDataAsync<LevelList>("config/player_levels.json");
//   const auto config = co_await loader->StreamBsonDataAsync<ClientConfig>("config/ClientConfig.bde.encrypted");
//
// A file comes from the server, unless the player's folder has a copy with the hash in the server's list. The first
// copy is taken from the package, if it contains the file. If a file can't be downloaded or read, the player gets an
// error message that names it, and the game ends. The caller gets an exception if the file can't be read; if it can't
// be downloaded, the call never completes.

#include <memory>
#include <optional>
#include <string>

#include "core/base/singleton.h"
#include "core/record/serialisable_data_list.h"
#include "data/storage/bson_file_io.h"
#include "engine/draw/sprite.h"

namespace game {

class DataLoader;
struct VersionToServerEntry;

struct TextSource {
    bool encrypted = true;
    bool useUniversalFolder = false;  // use the server's folder for all versions of the game; only if not encrypted
    bool fromPersistentData = false;  // read the player's folder or the package, never the server
    bool ignoreCached = false;        // with fromPersistentData: read only the package, and replace the player's copy
};

class DataLoaderBase : public MonoSingleton<DataLoader> {
public:
    struct FileHashInfo {
        std::string Filename;  // the path that callers use
        std::string Hash;      // MD5 of the text in an encrypted text file, or of a binary file as it is stored

        DESCRIBE(DataLoaderBase::FileHashInfo, fields(Filename, Hash))
    };
    using FileHashes = SerialisableDataList<FileHashInfo>;

    FileHashes ServerFileHashes;
    static inline bool IsLoaded = false;  // keys and hashes are loaded, so content can be read
    bool DevInitOnStart = false;          // calls Initialise(), for scenes that developers start directly

    engine::Async<void> Initialise();
    void OnStart() override;

    // ---- Texts ----

    engine::Async<std::string> StreamJsonDataAsync(std::string fileName, TextSource source = {});
    template <class T>
    engine::Async<std::shared_ptr<T>> StreamJsonDataAsync(std::string fileName, TextSource source = {}) {
        const std::string text = co_await StreamJsonDataAsync(fileName, source);
        std::shared_ptr<T> object = engine::FromJson<T>(text, fileName);
        if (!object) Fail(fileName + ": damaged");
        co_return object;
    }

    engine::Async<std::string> StreamJsonRemoteAsync(std::string filePath, bool encrypted, bool useUniversalFolder);
    // These two never ask the server. They return an empty text for a missing file; but with `fallbackToStreaming`, a
    // file that is in neither the player's folder nor the package is a fatal error.
    engine::Async<std::string> StreamJsonPersistentAsync(std::string filePath, bool encrypted, bool fallbackToStreaming,
                                                         bool ignoreCached);
    engine::Async<std::string> StreamJsonLocalAsync(std::string filePath, bool encrypted);  // reads only the package

    // ---- Objects and pictures ----

    template <class T>
    engine::Async<std::shared_ptr<T>> StreamBsonDataAsync(std::string fileName) {
        co_return std::static_pointer_cast<T>(co_await StreamBsonDataAsync(fileName, &BsonFileIO::Parse<T>));
    }
    engine::Async<std::shared_ptr<void>> StreamBsonDataAsync(std::string fileName, BsonFileIO::Parser parse);
    // Reads only the package. Returns null if the file is missing or damaged.
    template <class T>
    engine::Async<std::shared_ptr<T>> StreamBsonLocalAsync(std::string filePath) {
        const engine::FileContent file = engine::Package().Read(filePath);
        if (!file) co_return nullptr;
        co_return BsonFileIO::DecryptObjectFromByteArray<T>(engine::AsBytes(file.bytes), filePath);
    }
    engine::Async<engine::Sprite> StreamImageAsync(std::string fileName);

    // ---- Updates while the game runs ----

    // Usually set by the regular requests that the two functions below start. The player is told between two screens.
    bool PendingDataChanges = false;  // there is newer content
    bool PendingNewVersion = false;   // this version is no longer supported, or its server is in maintenance
    // Set with PendingNewVersion: the server's entry for this version; null if the server has none.
    std::shared_ptr<const VersionToServerEntry> CachedVersionEntry;

    void CheckForFileUpdatesFireAndForget();
    void CheckForBucketUpdatesFireAndForget();
    bool ShouldFetchNewData(const FileHashes& newHashes) const;
    engine::Async<bool> LookForNewData();  // asks once, right now

    // Returns the address of a file in the server's folder for this version of the game.
    static std::string Address(const std::string& file);

    // For files that the game can't do without: tells the player, and throws. `problem` begins with the file's name.
    [[noreturn]] static void Fail(const std::string& problem);

    DESCRIBE(DataLoaderBase, fields(DevInitOnStart))

private:
    engine::Async<std::string> StreamBinaryAsync(std::string fileName);

    // These don't tell the player about damaged files: callers do.
    engine::Async<std::string> Fetch(std::string path, std::string hash);  // an empty hash accepts what the server has
    std::optional<std::string> FreshCopy(const std::string& path, const std::string& hash);  // none for an empty hash
    engine::Async<FileHashes> ReadHashes();
    engine::Async<bool> IsNews(std::string path, std::string hash);

    void ExpectNewData();
    engine::Async<void> LookForFileUpdates();
    engine::Async<void> LookForBucketUpdates();
    engine::Async<bool> LookForNewVersion();
};

}  // namespace game
