/*
 * Collects the files in memory, encodes them and writes them in one step. The Add functions store
 * bytes by path in files_; texts and binary files also leave an MD5 hash under their path without
 * the bucket. Write() must come last and only once: it adds the key files and the lists of hashes,
 * which need the hashes of everything before them. Then it writes what differs from the folder and
 * removes what is no longer published.
 */
#include "publication.h"

#include "engine/data/formats.h"

namespace builder {
namespace {

std::string Encrypted(std::string_view plain, const engine::CipherKey& key, engine::Padding padding) {
    return std::string(engine::AsText(engine::Encrypt(engine::AsBytes(plain), key, padding)));
}

}  // namespace

void Publication::Add(const std::string& path, std::string bytes) {
    if (!files_.TryAdd(path, std::move(bytes))) Report(path, "", "two tables are published under this name");
}

void Publication::AddText(const std::string& path, const Json& content) {
    const std::string text = content.dump();
    Add(bucket_ + "/" + path + ".encrypted", Encrypted(text, keys_.Text(), engine::Padding::Pkcs7));
    hashes_[path] = engine::Md5(text);
}

// The start of the path decides which list gets the hash: "rollabletables/..." goes to
// loot_hashes_, other paths to hashes_. The hash covers the encrypted bytes, whereas AddText()
// takes it from the plain text.
void Publication::AddBinary(const std::string& path, const Json& content) {
    const std::string bytes = Seal(content);
    (path.starts_with("rollabletables/") ? loot_hashes_ : hashes_)[path] = engine::Md5(bytes);
    Add(bucket_ + "/" + path, bytes);
}

void Publication::AddMap(const std::string& path, const Json& entries) {
    Json map = {{"$type", "Map"}};
    map.update(entries);
    AddBinary(path, map);
}

// Plain files and bundles leave no hash, so a change in them doesn't show in the lists.
void Publication::AddPlain(const std::string& path, const Json& content) {
    Add(path, content.dump(1, ' '));
}

void Publication::AddBundle(const std::string& file, std::string packed) {
    Add(bucket_ + "/bundles/android/" + file, std::move(packed));
}

std::string Publication::Seal(const Json& content) const {
    Json document = content;
    if (content.is_array()) {  // a binary document must be an object, so a list becomes one with members "0", "1" ...
        document = Json::object();
        for (const Json& item : content) document.push_back({std::to_string(document.size()), item});
    }
    std::vector<uint8_t> bytes = Json::to_bson(document);
    return Encrypted(engine::AsText(bytes), keys_.Content(), engine::Padding::Zero);
}

// The game reads the key and the vector for texts from these two files.
void Publication::AddKeyFiles() {
    Add(bucket_ + "/tallowin.txt.encrypted", Encrypted(keys_.TextKey, keys_.Start(), engine::Padding::Pkcs7));
    Add(bucket_ + "/literallyanythingelse.txt.encrypted",
        Encrypted(keys_.TextVector, keys_.Start(), engine::Padding::Pkcs7));
}

void Publication::AddHashes() {
    Json loot = Json::array();
    for (const auto& [path, hash] : loot_hashes_) loot.push_back({{"FilePath", path}, {"Hash", hash}});
    AddBinary("hashes_rollables/hashes_rollables.json.encrypted", loot);

    // The main list comes last: it also contains the hash of the list above, so that the game notices changes there.
    Json list = Json::array();
    // The list is complete before AddText() stores its hash in hashes_, so it doesn't contain
    // itself.
    for (const auto& [path, hash] : hashes_) list.push_back({{"Filename", path}, {"Hash", hash}});
    AddText("hashes/hashes.json", {{"DataList", list}});
}

// Removes only files that an earlier run has written: the folder may contain others.
int Publication::RemoveOld(engine::Folder& folder) const {
    // Names the files of the last run. If it is missing or can't be read, nothing is deleted and a
    // new list is written.
    const std::string list_file = "files.json";
    const engine::FileContent old_list = folder.Read(list_file);
    const auto old = old_list ? engine::FromJson<std::vector<std::string>>(old_list.bytes, list_file) : nullptr;
    int removed = 0;
    for (const std::string& path : old ? *old : std::vector<std::string>()) {
        if (files_.Contains(path)) continue;
        ++removed;
        if (const engine::FileStatus status = folder.Delete(path); !status) Report(path, "", status.text);
    }
    std::vector<std::string> now;
    for (const auto& [path, bytes] : files_) now.push_back(path);
    if (old && *old == now) return removed;
    if (const engine::FileStatus status = folder.Write(list_file, engine::ToJson(now)); !status)
        Report(list_file, "", status.text);
    return removed;
}

Publication::Result Publication::Write(engine::Folder& folder) {
    // Plain files outside the bucket, such as the list of versions, are written last.
    engine::OrderedMap<std::string, std::string> outside;
    engine::OrderedMap<std::string, std::string> inside;
    // Files are written in the order in which they enter files_. Splitting them here and adding
    // the outside ones again at the end gives the order: content of the bucket, key files, lists
    // of hashes, plain files.
    for (auto& [path, bytes] : files_) (path.starts_with(bucket_ + "/") ? inside : outside)[path] = std::move(bytes);
    files_ = std::move(inside);
    AddKeyFiles();
    AddHashes();
    for (auto& [path, bytes] : outside) Add(path, std::move(bytes));

    Result result;
    for (const auto& [path, bytes] : files_) {
        ++result.files;
        const engine::FileContent old = folder.Read(path);
        // The keys and vectors stay the same between runs, so unchanged content encrypts to the
        // same bytes and its file isn't touched.
        if (old && old.bytes == bytes) continue;
        ++result.written;
        if (const engine::FileStatus status = folder.WriteCacheFile(path, bytes); !status)
            Report(path, "", status.text);
    }
    // Old files go only after the loop above, when the new lists have been dealt with.
    result.removed = RemoveOld(folder);
    return result;
}

}  // namespace builder
