/*
 * Reads content files by comparing local copies with the server's list of hashes and downloading
 * what doesn't match. Initialise() has to finish first: it loads the keys, then the list into
 * ServerFileHashes, where later reads look up their hash. An encrypted read from the server goes
 * to Fetch, which tries FreshCopy, then downloads, and keeps what it accepts. Failures in these
 * steps are plain exceptions until Required turns them into a message for the player. Unencrypted
 * texts from the server and pictures use neither hashes nor the cache.
 */
#include "content/loader/data_loader_base.h"

#include <algorithm>
#include <stdexcept>

#include "content/bundles/bundle_loader.h"
#include "content/config/build_settings.h"
#include "content/loader/data_loader.h"
#include "content/util/extension_methods.h"
#include "content/util/helpers.h"
#include "core/log/orvane_debug.h"
#include "data/storage/data_encryption.h"
#include "data/storage/data_saver.h"
#include "online/exponential_fall_off.h"
#include "online/server_connector.h"

namespace game {
namespace {

constexpr const char* kHashes = "hashes/hashes.json";
constexpr const char* kRollableHashes = "hashes_rollables/hashes_rollables.json.encrypted";
constexpr int kMaxAttempts = 10;
constexpr auto kChannel = OrvaneDebug::Channel::Network;

// IsLoaded is static and would stay true after a reload, before the keys and hashes are loaded
// again.
const bool reset = engine::Loop::OnReload([] { DataLoaderBase::IsLoaded = false; });

// An entry in the list of hashes for loot tables, which is a file of its own.
struct FileHashData {
    std::string FilePath, Hash;
    DESCRIBE(FileHashData, fields(FilePath, Hash))
};

// An unlisted file gives an empty hash, which makes Fetch skip the local copy and accept what the
// server has. If a path is listed twice, the first entry counts.
std::string HashIn(const DataLoaderBase::FileHashes& hashes, const std::string& path) {
    const auto entry = std::ranges::find(hashes.DataList, path, &DataLoaderBase::FileHashInfo::Filename);
    return entry == hashes.DataList.end() ? "" : entry->Hash;
}

std::string UniversalAddress(const std::string& file) {
    return BuildSettings::Current().ContentAddress + BuildSettings::Current().UniversalBucket + "/" + file;
}

engine::Async<std::string> Download(const std::string& address, const std::string& path) {
    return WebRequestExponentialFallOff(ExtensionMethods::URLAntiCacheRandomizer(address),
                                        {.errorType = ErrorType::GCDownloadFailed,
                                         .additionalError = path,
                                         .callingFunctionName = path,
                                         .maxAttempts = kMaxAttempts});
}

// Awaits a read. If it fails, the player gets an error message.
template <class T>
engine::Async<T> Required(engine::Async<T> read) {
    try {
        co_return co_await read;
    } catch (const std::exception& error) {
        // Fail throws a new runtime_error with the same text, so callers don't see the original
        // exception type.
        DataLoaderBase::Fail(error.what());
    }
}

}  // namespace

std::string DataLoaderBase::Address(const std::string& file) {
    const auto& server = ServerConnector::Instance()->VersionToServer;
    if (!server)
        throw std::runtime_error(
            file + ": can't be downloaded yet, because the game is restarting and doesn't know the server");
    return BuildSettings::Current().ContentAddress + server->GCBucket + "/" + file;
}

void DataLoaderBase::Fail(const std::string& problem) {
    ServerConnector::Instance()->CriticalError(ErrorType::GCDownloadFailed, "", problem);
    throw std::runtime_error(problem);
}

void DataLoaderBase::OnStart() {
    if (DevInitOnStart) Initialise();
}

engine::Async<void> DataLoaderBase::Initialise() {
    // A scene that a developer starts directly hasn't connected to the server yet.
    if (!ServerConnector::Instance()->VersionToServer) co_await ServerConnector::Instance()->Initialise();
    // The order matters: the list of hashes is itself encrypted, so the keys come before it.
    // IsLoaded is set last and stays false if a step throws.
    co_await DataEncryption::Instance()->LoadFileEncryption();
    ServerFileHashes = co_await Required(ReadHashes());
    co_await BundleLoader::Instance()->Initialise();
    IsLoaded = true;
}

// ---- Files with a hash ----

namespace {

// Texts are stored under the name that callers use, with this ending. The names of binary files already contain it.
constexpr const char* kEncryptedEnding = ".encrypted";

bool IsText(const std::string& path) {
    return !path.ends_with(kEncryptedEnding);
}
// For example, "config/player_levels.json" is stored as "config/player_levels.json.encrypted",
// while "config/ClientConfig.bde.encrypted" keeps its name. The list of loot tables counts as
// binary too, because its name has the ending.
std::string StoredName(const std::string& path) {
    return IsText(path) ? path + kEncryptedEnding : path;
}

// Returns the content from which the hash of a file is calculated: the decrypted text, or a binary file as it is
// stored. Returns nullopt if a text can't be decrypted. Other damage only shows in the hash.
std::optional<std::string> Open(const std::string& path, std::string bytes) {
    return IsText(path) ? DataEncryption::Instance()->Decrypt(engine::AsBytes(bytes)) : std::move(bytes);
}

std::string CopyOf(const std::string& path) {
    // The MD5 turns a path with folders into a single file name. It is taken from the path that
    // callers use, not from the stored name.
    return std::string(engine::kCacheFolder) + UtilityMethods::Md5Sum(path);
}

// Expects the bytes as they were delivered, still encrypted, because FreshCopy opens them again. A
// failed write is only logged, since the caller already has the content.
void Keep(const std::string& path, const std::string& bytes) {
    const engine::FileStatus status = engine::PlayerData().WriteCacheFile(CopyOf(path), bytes);
    static bool is_told = false;  // one warning is enough: the others usually have the same reason
    // A successful write returns before the exchange, so it doesn't use up the one warning.
    if (status || std::exchange(is_told, true)) return;
    const std::string what =
        status.problem == engine::FileProblem::Full ? "The disk is almost full, so content" : "Content";
    OrvaneDebug::LogWarning(what + " isn't kept, and has to be loaded again next time: " + status.text, kChannel);
}

}  // namespace

// Returns the content of the local copy only if its MD5 equals the given hash. A copy that is
// outdated, can't be decrypted or is empty counts as none, and Fetch then downloads the file.
std::optional<std::string> DataLoaderBase::FreshCopy(const std::string& path, const std::string& hash) {
    if (hash.empty()) return std::nullopt;
    engine::FileContent copy = engine::PlayerData().Read(CopyOf(path));
    // The package is read only if the cache has no copy at all. An outdated copy in the cache
    // isn't compared with the package.
    if (!copy) {
        copy = engine::Package().Read(StoredName(path));
        if (!copy) return std::nullopt;
        // Kept before its hash is checked; if it proves outdated, a later download overwrites it
        // under the same name.
        Keep(path, copy.bytes);
    }
    std::optional<std::string> content = Open(path, std::move(copy.bytes));
    if (!content || content->empty() || engine::Md5(*content) != hash) return std::nullopt;
    return content;
}

// The parameters are values because this coroutine is suspended during downloads, when references
// to a caller's temporaries could dangle.
engine::Async<std::string> DataLoaderBase::Fetch(std::string path, std::string hash) {
    if (auto copy = FreshCopy(path, hash)) co_return std::move(*copy);

    // Download repeats failed requests by itself. This loop is for files that arrive but can't be
    // decrypted or have the wrong hash.
    const int most = fall_off::AttemptsAt(Address(path), kMaxAttempts);
    for (int attempt = 1; attempt <= most; ++attempt) {
        const std::string bytes = co_await Download(Address(StoredName(path)), path);
        std::optional<std::string> content = Open(path, bytes);
        if (!content && hash.empty()) break;  // without a hash there is no reason to expect another file next time
        const std::string found = content ? engine::Md5(*content) : "";
        // The checks run from cheap to costly, and IsNews downloads the list again only for a
        // readable file with an unexpected hash. Suppose the list says A, but the server has since
        // replaced the file and its hash is B: the file is accepted if the newer list says B.
        // Content is present whenever this is true, because an unreadable file leaves `found`
        // empty and the hash isn't empty here.
        const bool is_right = hash.empty() || found == hash || (content && co_await IsNews(path, found));
        if (is_right) {
            // Also keeps files that were fetched without a hash. The list of loot tables needs
            // this: ReadHashes can find it here next time and check it against the first list.
            Keep(path, bytes);
            co_return std::move(*content);
        }
        OrvaneDebug::LogWarning(path + " doesn't match its hash in the list: it is damaged or out of date", kChannel);
        co_await fall_off::PauseAfter(attempt);
    }
    throw std::runtime_error(path + ": damaged, or encrypted with another key");
}

// Returns whether the server has a newer list by now, which contains this hash for the file.
engine::Async<bool> DataLoaderBase::IsNews(std::string path, std::string hash) {
    // This can't recurse without end: ReadHashes fetches with empty hashes, and for those Fetch
    // never calls IsNews. The new list is only compared here, not stored in ServerFileHashes.
    const bool is_news = HashIn(co_await ReadHashes(), path) == hash;
    if (is_news) ExpectNewData();
    co_return is_news;
}

engine::Async<DataLoaderBase::FileHashes> DataLoaderBase::ReadHashes() {
    // The empty hash forces a download, since no other list could tell whether a local copy of
    // this one is current.
    const std::string text = co_await Fetch(kHashes, "");
    const auto hashes = engine::FromJson<FileHashes>(text, kHashes);
    if (!hashes) throw std::runtime_error(std::string(kHashes) + ": damaged");

    // Loot tables have a list of their own. Its hash in the first list tells whether the local copy is up to date.
    // A downloaded list may already be newer than that hash, so it isn't checked.
    std::optional<std::string> bytes = FreshCopy(kRollableHashes, HashIn(*hashes, kRollableHashes));
    if (!bytes) bytes = co_await Fetch(kRollableHashes, "");
    const auto more =
        BsonFileIO::DecryptObjectFromByteArray<std::vector<FileHashData>>(engine::AsBytes(*bytes), kRollableHashes);
    if (!more) throw std::runtime_error(std::string(kRollableHashes) + ": damaged");
    // With both lists in one, HashIn finds loot tables like other files. They come last, so an
    // entry of the first list wins if a path is in both.
    for (const FileHashData& file : *more) hashes->DataList.push_back({file.FilePath, file.Hash});
    co_return std::move(*hashes);
}

// ---- Texts ----

engine::Async<std::string> DataLoaderBase::StreamJsonDataAsync(std::string fileName, TextSource source) {
    // The `true` is fallbackToStreaming, so a file missing from both the player's folder and the
    // package is fatal here, not an empty text. useUniversalFolder has no effect on this branch.
    return source.fromPersistentData ? StreamJsonPersistentAsync(fileName, source.encrypted, true, source.ignoreCached)
                                     : StreamJsonRemoteAsync(fileName, source.encrypted, source.useUniversalFolder);
}

engine::Async<std::string> DataLoaderBase::StreamJsonRemoteAsync(std::string filePath, bool encrypted,
                                                                 bool useUniversalFolder) {
    // An encrypted text ignores useUniversalFolder, because Fetch uses the folder of this version.
    // An unencrypted one is downloaded on each call.
    if (encrypted) return Required(Fetch(filePath, HashIn(ServerFileHashes, filePath)));
    return Download(useUniversalFolder ? UniversalAddress(filePath) : Address(filePath), filePath);
}

engine::Async<std::string> DataLoaderBase::StreamJsonPersistentAsync(std::string filePath, bool encrypted,
                                                                     bool fallbackToStreaming, bool ignoreCached) {
    if (!ignoreCached) {
        // This copy lies outside the cache folder, so it is separate from the one that Keep writes
        // for the same path.
        const engine::FileContent copy = engine::PlayerData().Read(UtilityMethods::Md5Sum(filePath));
        if (copy && !encrypted) co_return copy.bytes;
        if (copy) {
            // If the copy can't be decrypted, fallbackToStreaming decides: with it, the text from
            // the package takes its place below; without it, the damage is fatal.
            if (auto text = DataEncryption::Instance()->Decrypt(engine::AsBytes(copy.bytes)))
                co_return std::move(*text);
            if (!fallbackToStreaming) Fail(filePath + ": damaged");
        }
    }
    if (!fallbackToStreaming) co_return "";
    // The package is read under the plain name and its text returned without decryption.
    // `encrypted` is only passed on for saving the player's copy.
    const engine::FileContent packaged = engine::Package().Read(filePath);
    if (!packaged) Fail(filePath + ": missing in the package");
    const engine::FileStatus saved = DataSaver::Instance()->SaveJsonData(filePath, packaged.bytes, encrypted);
    // Not fatal, because the text is already at hand.
    if (!saved) OrvaneDebug::LogWarning(filePath + " can't be saved: " + saved.text, kChannel);
    co_return packaged.bytes;
}

engine::Async<std::string> DataLoaderBase::StreamJsonLocalAsync(std::string filePath, bool encrypted) {
    const engine::FileContent file = engine::Package().Read(encrypted ? StoredName(filePath) : filePath);
    if (!file) co_return "";
    // A text that can't be decrypted gives the same empty result as a missing file, so callers
    // can't tell them apart.
    co_return encrypted ? Open(filePath, file.bytes).value_or("") : file.bytes;
}

// ---- Objects and pictures ----

engine::Async<std::shared_ptr<void>> DataLoaderBase::StreamBsonDataAsync(std::string fileName,
                                                                         BsonFileIO::Parser parse) {
    // The parser hides the type, so this code needn't be a template. The one in the header casts
    // the result to T, so its parser has to create exactly a T.
    const std::string bytes = co_await StreamBinaryAsync(fileName);
    std::shared_ptr<void> object = parse(engine::AsBytes(bytes), fileName);
    if (!object) Fail(fileName + ": damaged, or written for another version of the game");
    co_return object;
}

engine::Async<std::string> DataLoaderBase::StreamBinaryAsync(std::string fileName) {
    // The name has to end in ".encrypted". Otherwise Fetch would take the file for a text, append
    // the ending and decrypt it.
    return Required(Fetch(fileName, HashIn(ServerFileHashes, fileName)));
}

engine::Async<engine::Sprite> DataLoaderBase::StreamImageAsync(std::string fileName) {
    // Pictures have no hash check and aren't kept, so each call downloads the file again.
    const std::string bytes = co_await Download(Address(fileName), fileName);
    co_return engine::Sprite::Decode(std::as_bytes(std::span(bytes)), fileName);
}

}  // namespace game
