#pragma once
// The one gate through which the game reads its content files.
//
//   DataLoader* loader = DataLoader::Instance();
//   const auto levels = co_await loader->StreamJsonDataAsync<LevelList>("config/player_levels.json");
//   const auto config = co_await loader->StreamBsonDataAsync<ClientConfig>("config/ClientConfig.bde.encrypted");
//
// A file comes from the server, unless the copy in the player's folder is the one that the server's list of hashes
// names. His first copy comes from the package, if that has the file. What can't be had or read ends the game with a
// message that names the file; whoever awaits a file that can't be read gets an exception, and one that can't be had
// never comes.

#include <chrono>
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

// Where a text comes from.
struct TextSource {
    bool encrypted = true;
    bool useUniversalFolder = false;  // on the server, the folder for all versions of the game
    bool fromPersistentData = false;  // the player's folder, else the package; not the server
    bool ignoreCached = false;        // then only the package, whose copy replaces the player's
};

class DataLoaderBase : public MonoSingleton<DataLoader> {
public:
    struct FileHashInfo {
        std::string Filename;  // as callers ask for it
        std::string Hash;      // MD5: of the text in an encrypted text file, of a binary file as it is stored

        DESCRIBE(DataLoaderBase::FileHashInfo, fields(Filename, Hash))
    };
    using FileHashes = SerialisableDataList<FileHashInfo>;

    FileHashes ServerFileHashes;
    static inline bool IsLoaded = false;  // the keys and the hashes are there: content can be read
    bool DevInitOnStart = false;          // for scenes that are played on their own

    engine::Async<void> Initialise();
    void OnStart() override;
    void OnQuit() override { LogUsage(); }  // of a start that has come no further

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
    // These two give the empty text where there is no copy.
    engine::Async<std::string> StreamJsonPersistentAsync(std::string filePath, bool encrypted, bool fallbackToStreaming,
                                                         bool ignoreCached);
    engine::Async<std::string> StreamJsonLocalAsync(std::string filePath, bool encrypted);  // only of the package

    // ---- Objects and pictures ----

    template <class T>
    engine::Async<std::shared_ptr<T>> StreamBsonDataAsync(std::string fileName) {
        co_return std::static_pointer_cast<T>(co_await StreamBsonDataAsync(fileName, &BsonFileIO::Parse<T>));
    }
    engine::Async<std::shared_ptr<void>> StreamBsonDataAsync(std::string fileName, BsonFileIO::Parser parse);
    // Only of the package; null where there is none.
    template <class T>
    engine::Async<std::shared_ptr<T>> StreamBsonLocalAsync(std::string filePath) {
        const engine::FileContent file = engine::Package().Read(filePath);
        if (!file) co_return nullptr;
        co_return BsonFileIO::DecryptObjectFromByteArray<T>(engine::AsBytes(file.bytes), filePath);
    }
    engine::Async<engine::Sprite> StreamImageAsync(std::string fileName);

    // ---- News while the game runs ----

    // Found by the regular looks at the server, which begin with the two calls below. Acted on between two screens.
    bool PendingDataChanges = false;                                 // some content is newer
    bool PendingNewVersion = false;                                  // this version may not play any more, or not now
    std::shared_ptr<const VersionToServerEntry> CachedVersionEntry;  // why; null when the version is unknown

    void CheckForFileUpdatesFireAndForget();
    void CheckForBucketUpdatesFireAndForget();
    bool ShouldFetchNewData(const FileHashes& newHashes) const;
    engine::Async<bool> LookForNewData();  // one look, right now

    // Of a file on the server, in the folder of this version of the game.
    static std::string Address(const std::string& file);

    // The game can't go on without a file: the player is told, and whoever reads it gets an exception. The problem
    // begins with the name of the file.
    [[noreturn]] static void Fail(const std::string& problem);

    DESCRIBE(DataLoaderBase, fields(DevInitOnStart))

private:
    engine::Async<std::string> StreamBinaryAsync(std::string fileName);

    // These fail without a word to the player. An empty hash fits every file.
    engine::Async<std::string> Fetch(std::string path, std::string hash);
    std::optional<std::string> FreshCopy(const std::string& path, const std::string& hash);
    engine::Async<FileHashes> ReadHashes();
    engine::Async<bool> IsNews(std::string path, std::string hash);

    void ExpectNewData();
    engine::Async<void> LookForFileUpdates();
    engine::Async<void> LookForBucketUpdates();
    engine::Async<bool> LookForNewVersion();

    // What loading has cost so far, for the log.
    struct Usage {
        int downloaded = 0, copies = 0;
        std::chrono::steady_clock::time_point start, last;
        bool is_logged = false;
    } usage_;
    void Count(int& files);
    void LogUsage();  // once
};

}  // namespace game
